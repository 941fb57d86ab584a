#pragma once

#include <memory>

#include "framework/Gate.h"
#include "game/hole/prompts/GiveUp.h"
#include "game/kit/ui/DialogBase.h"

class Clip;
class PlayBoard;
class InAppProduct;
class PlayerItemsEvent;

// What the player sees when the cards first run out in an attempt. Close to the end of a hole it suggests the
// one item that would get him there ("SO CLOSE!"); otherwise he may end the hole or try again ("OH NO!"). Its
// red X leads to the out-of-cards bar.
class HoleFailUpsell : public DialogBase {
 public:
  static constexpr int NoSuggestion = -1;

  static void open(const std::shared_ptr<PlayBoard>& board);
  static void closeOpenDialog();
  static bool showing() { return isActive<HoleFailUpsell>(); }  // until it begins to close

  explicit HoleFailUpsell(const std::shared_ptr<PlayBoard>& board);
  int suggestedItem() const { return _suggestedItem; }

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void moveOut(const Callback<>& onGone) override;
  void cleanup() override;
  void onClickClose(Event& tap) override;

 private:
  void buildPlain(const std::shared_ptr<Clip>& art);
  void buildOffer(const std::shared_ptr<Clip>& art);
  void addItemPicture();
  bool ownsSuggestion() const;
  void labelKeepGoing();
  void onPrice(const InAppProduct& product);
  void onCountUpdate(PlayerItemsEvent& event);

  void onEndHole();
  void onTryAgain();
  void onKeepGoing();
  void onCardsBought(bool isUsed);
  void handOverCards();
  void offerPowerup();
  void dismiss() { close(); }

  std::weak_ptr<PlayBoard> _board;
  int _suggestedItem;
  std::shared_ptr<VortElement> _endHoleBtn, _tryAgainBtn;  // of the plain variant
  std::shared_ptr<Button> _keepGoingBtn;
  std::shared_ptr<VortElementContainer> _icons;  // card backs, or the picture of a power-up

  Gate::Hold _noTaps;  // on the board, until the cards fly
};
