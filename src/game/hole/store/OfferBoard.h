#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/Gate.h"
#include "game/kit/ui/DialogBase.h"

class Clip;
class DisplayObject;

// Base of the offers that are one picture with price buttons on it. The screen darkens at once; the board is
// built when the price is known, and then drops into the middle.
class OfferBoard : public DialogBase {
 public:
  // onClosed: once the board has left.
  OfferBoard(std::string sku, const Callback<>& onClosed);
  void setUp() override;

 protected:
  virtual bool build() = 0;  // false: there is nothing to offer
  virtual void updatePrices() = 0;
  virtual bool sells(const std::string& sku) const { return sku == _sku; }
  void moveIn(const Callback<>& onArrived) override;
  void beforeClose(const Callback<>& goOn) override;
  void moveOut(const Callback<>& onGone) override;
  void cleanup() override;

  // For `build`: draws the art, whose first piece is the board itself, and puts the red X at `closePlace`.
  void hang(const std::shared_ptr<Clip>& art, const std::vector<std::string>& pieces,
            const std::shared_ptr<DisplayObject>& closePlace);
  void closeSoon();  // while the goods fly out

  const std::string _sku;
  std::shared_ptr<VortElementContainer> _picture;

 private:
  void onPrice();
  void onCredited(TextEvent& credit);
  void stopWaiting();
  void drop(const Callback<>& onArrived);

  Callback<> _onArrived;  // while it waits for its board
  std::shared_ptr<VortImage> _board;
  double _outOfSightY;
  bool _isWaiting = true;  // for its price
  Gate::Hold _priceSpinner;
};
