#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "platform/services/Purchases.h"
#include "platform/standin/ServiceScene.h"
#include "platform/standin/StandInServer.h"

// The stand-in for the device's shop. It takes no money, and its screen says so. Prices and what is owned are
// with its other half, so a purchase stays owned when the game is killed.
class StandInShop : public Purchases {
 public:
  // How a purchase ends without the shop's screen, for `drive` and tests.
  struct Outcome {
    bool pays = true;
    int failure = 0;     // the code of one that is not paid
    int notices = 1;     // 0: the game is never told
    double delayMs = 0;  // before each
  };

  explicit StandInShop(StandInServer server) : _server(std::move(server)) {}

  std::optional<Outcome> next;  // none: the player decides

  bool supported() const override { return true; }
  bool running() const override { return _isRunning; }
  void start() override;
  void requestDetails(const std::vector<std::string>& productIds) override;
  void purchase(const std::string& productId) override;
  void requestOwned() override;
  void consume(const std::string& productId) override;

 private:
  using Notify = Callback<const PurchaseEvent&>;

  // The answer as the notice `done`, or as `failed`.
  void ask(const std::string& operation, const std::string& productId, const char* done, const char* failed,
           const Notify& notify);
  void settle(const std::string& productId, const Outcome& outcome, const Notify& notify);
  void tell(const PurchaseEvent& notice);
  void openScene(const std::string& productId);
  void onButton(const std::string& button);
  void closeScene(const PurchaseEvent& notice);

  StandInServer _server;
  bool _isRunning = false;
  std::map<std::string, StoreProduct> _details;
  std::shared_ptr<ServiceScene> _scene;
  std::optional<std::string> _undecided;  // the product on the screen, until a button is pressed
};
