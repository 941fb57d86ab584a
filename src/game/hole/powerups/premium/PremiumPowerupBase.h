#pragma once

#include <memory>
#include <vector>

#include "game/hole/powerups/previews/PreviewCards.h"
#include "platform/core/Callback.h"

class PlayBoard;
class PlayerItemsEvent;
class PrevisAnimationBase;
class StoreInHoleBase;
class VortTarget;

// One start of a power-up from the store of a hole. It chooses its targets when it is made, previews its
// effect over them from `start`, and waits for a tap. Then it works, or it is stopped unused; either way it
// hands the store back at its end. The store counts the items.
//
//   _currPowerup = makePremiumPowerup(itemId, board);
//   _currPowerup->start();
//   ...
//   if (_currPowerup->canPlayCard(card) && consumePowerup()) _currPowerup->onCardHit(card);
class PremiumPowerupBase : public Object {
 public:
  using Card = std::shared_ptr<GameCard>;  // of a tap; none: the tap hit the click mask

  void setUp() override;

  void start(const Callback<>& onComplete = nullptr);  // onComplete: when the power-up has ended
  virtual bool canPlayCard(const Card& card = nullptr) const;
  void onCardHit(const Card& card = nullptr);  // the first call is the one use
  // Ends it unused. The callback comes when the preview has come to rest: at once, or some frames later.
  virtual void stop(const Callback<>& onHideComplete = nullptr);
  // Lets go of the board and tells nobody. The end of the hole does so by itself.
  virtual void cleanup();

  int itemID() const { return _powerupId; }
  bool started() const { return _started; }  // it has been used
  virtual bool available() const;            // there is something to use it on

 protected:
  // What becomes of a free unit for which there is no target.
  enum class Spare { Kept, Burnt };

  PremiumPowerupBase(PlayBoard& board, int powerupId, Spare spare = Spare::Kept);

  virtual bool isTarget(const GameCard& card) const = 0;  // of the tableau
  virtual void arm() = 0;                                 // preview, hint and click mask
  virtual void usePowerup(const Card& card) = 0;          // the effect; it ends with `hide`
  virtual void onItemArrived();  // the player owned none at the start, and has one now
  virtual void showDropdownDialog();
  virtual void hide();

  // It lies over the whole tableau and passes every tap to the store, without a card.
  void setClickMask();
  void removeClickMask();

  void showPreview(std::shared_ptr<PrevisAnimationBase> preview);

  bool isOwned() const;
  bool isLockedHere() const;
  PreviewCards::List tableau() const;  // empty while its cards are being dealt
  PlayBoard& board() const { return _board; }
  StoreInHoleBase& store() const;

  const std::shared_ptr<PreviewCards> Cards = std::make_shared<PreviewCards>();
  std::shared_ptr<PrevisAnimationBase> PrevisAnim;

 private:
  enum class State { Up, Hiding, Gone };

  void onItemQuantityChange(PlayerItemsEvent& event);
  void stopWaitingForItem();
  void onClickMaskClicked();
  void onPrevisHide();
  bool mayBeBurnt() const;
  bool isReplaced() const;

  PlayBoard& _board;  // outlives all but the state Gone
  const int _powerupId;
  const Spare _spare;
  State _state = State::Up;
  bool _started = false;
  std::shared_ptr<VortTarget> _clickMask;
  std::vector<Callback<>> _whenHidden;
};
