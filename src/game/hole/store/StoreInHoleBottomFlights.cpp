// Cards that fly into the store: a drawn one into the free slot, those of the streak meter onto their stack.

#include "framework/AppBase.h"
#include "game/core/settings/Settings.h"
#include "game/core/shell/GameNews.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/store/CardFlight.h"
#include "game/hole/store/FreePowerupContainer.h"
#include "game/hole/store/PowerupCard.h"
#include "game/hole/store/StoreInHoleBottom_v2.h"
#include "game/hole/store/StoreInHoleItemBase.h"
#include "game/hole/store/StoreLook.h"
#include "game/hole/tutorial/Tutorial.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/ObjectSpinArc.h"

namespace {

constexpr double BounceOffShare = 1.2;  // of its height: how far above a full slot a card stops

}  // namespace

// No board counts as locked. The methods that launch cards ask this first, which is why launchCard
// can use the board unchecked.
bool StoreInHoleBottom_v2::isLockedHere(int itemId) const {
  return !board() || PremiumItems::isLockedFromHole(itemId, board()->Hole->id);
}

bool StoreInHoleBottom_v2::takesFreeCard(int itemId) const {
  return !isLockedHere(itemId) && PremiumItems::isValidFreeCategory(itemId);
}

// The start is in the coordinates of the CardEffects layer, where the card begins its flight. The
// item must exist, because the result of the lookup is dereferenced.
std::shared_ptr<PowerupCard> StoreInHoleBottom_v2::launchCard(int itemId, Point start, bool tutorial) {
  constexpr double Tilt = -7;
  const auto card = make<PowerupCard>(*PremiumItems::getItem(itemId), tutorial, true);
  card->setRotation(Tilt);
  StoreLook::place(*card, start);
  return board()->CardEffects->addChild(card);
}

// Moves a flying picture into the card stage, directly above the free slot: with the slot at index
// 4 it goes to 5. Both flights do this at their flip, so the picture passes behind the store
// before it and in front of it after.
void StoreInHoleBottom_v2::liftOverStore(const std::shared_ptr<VortElement>& picture) {
  VortElementContainer& stage = *board()->CardStage;
  StoreLook::lift(picture, stage, stage.getChildIndex(_freeSlot.get()) + 1);
}

// Into the free slot.

bool StoreInHoleBottom_v2::movePowerupCardToFreeSlot(int itemId, double startX, double startY,
                                                     bool tutorial) {
  // Refused before a sound is played or a card made, so the caller can treat false as nothing
  // having happened.
  if (!takesFreeCard(itemId)) return false;
  SoundEffects::play(SoundEffects::FreePowerupReceived);
  const auto card = launchCard(itemId, {startX, startY}, tutorial);
  showFreePowerupSlot();
  // Not the slot's completion: that is lost when somebody else moves the slot.
  const auto store = self(this);
  // The game is locked from the launch on. The lockout is handed from step to step until
  // landInFreeSlot releases it.
  const auto fly = [store, card, lockout = disableGame("free card in flight")] {
    HoleTime::callAfterNextFrame([store, card, lockout] { store->animatePowerupToFreeSlot(card, lockout); });
  };
  // If the slot is still sliding, the flight waits out the slide, because its destination is
  // measured once at the start.
  HoleTime::callAfter(fly, _shiftMotion.isRunning() ? FREE_SLOT_SECONDS : 0);
  return true;
}

void StoreInHoleBottom_v2::animatePowerupToFreeSlot(const std::shared_ptr<PowerupCard>& card,
                                                    const Lockout& lockout) {
  constexpr double FullTurn = 360;
  Point destination = board()->CardEffects->globalToLocal(_freeSlot->getWorldDestinationPoint());
  // Over a full slot the card stops short: one 100 high aims 1.2 * 50 = 60 units higher.
  if (_freeSlot->occupied()) destination.y -= BounceOffShare * card->cardHeight() / 2;
  const auto store = self(this);
  const auto flipped = [store, card] {
    if (store->_freeSlot->occupied()) store->_freeSlot->showBlocker();
    store->liftOverStore(card);
  };
  const auto landed = [store, card, lockout] { store->landInFreeSlot(card, lockout); };
  CardFlight{card, destination, FullTurn, true, flipped, landed}.start();
}

void StoreInHoleBottom_v2::landInFreeSlot(const std::shared_ptr<PowerupCard>& card, Lockout lockout) {
  _freeSlot->hideBlocker();
  // Asked again on landing, since the slot may have been filled or the leeway period begun during
  // the flight. The lockout is released first, so play doesn't wait for the lost card to fall.
  if (_freeSlot->occupied() || board()->InLeewayPeriod) {
    lockout.release();
    return loseCard(card, card->item());
  }
  showFreePowerupSlot();  // the card before may have taken it down
  // The lockout outlasts the adding, so a first-time player gets the tutorial before the game is
  // freed.
  _freeSlot->addFreeItem(card, [store = self(this), lockout]() mutable {
    if (!Settings::hasSeen(Settings::TUTORIAL_FREE_POWERUP)) {
      Tutorial::showFreePowerupTutorial({store->_freeSlot});
    }
    lockout.release();
  });
}

// Onto a stack.

bool StoreInHoleBottom_v2::movePowerupArrayToStore(int itemId, const Icons& icons, double startDelay,
                                                   double pauseDelay, bool hideStoreOnComplete) {
  if (icons.empty()) return false;
  if (isLockedHere(itemId)) {
    // The icons were handed over for the flight, so a refusal has to take them off the screen.
    for (const auto& icon : icons) icon->removeFromParent();
    return false;
  }
  const auto store = self(this);
  const auto send = [store, itemId, icons, startDelay, pauseDelay, hideStoreOnComplete] {
    // The icons leave one after another: a start of 0.5 and a pause of 0.2 give 0.5, 0.7 and 0.9
    // seconds.
    double delay = startDelay;
    for (const auto& icon : icons) {
      store->movePowerupCardToStore(itemId, icon->x(), icon->y(), delay, icon, hideStoreOnComplete);
      delay += pauseDelay;
    }
  };
  showPowerup(itemId, [store, send] { HoleTime::callAfterNextFrame(send); });
  return true;
}

bool StoreInHoleBottom_v2::movePowerupCardToStore(int itemId, double startX, double startY, double delay,
                                                  const std::shared_ptr<VortElement>& icon,
                                                  bool hideStoreOnComplete) {
  constexpr double TimeToAddSlot = 0.6;
  if (isLockedHere(itemId)) return false;
  SoundEffects::play(SoundEffects::FreePowerupReceived);

  // A given icon flies itself, and startX and startY matter only when a card has to be made. The
  // lockout starts here, before any scrolling or delay, and travels with the delivery to
  // landInSlot.
  Delivery delivery{.picture = icon ? icon : launchCard(itemId, {startX, startY}, false),
                    .slot = getStoreItem(itemId),
                    .delay = delay,
                    .hidesStore = hideStoreOnComplete,
                    .lockout = disableGame("card in flight")};
  // A slot made for an earlier card of this item may not have joined the drum yet. This card
  // shares it instead of making a second one, and waits longer for it: a delay of 0.7 becomes 1.3.
  if (!delivery.slot && _pendingNewPowerup && _pendingNewPowerup->itemID() == itemId) {
    delivery.slot = _pendingNewPowerup;
    delivery.delay += TimeToAddSlot;
  }
  const auto store = self(this);
  Callback<> whenShown;
  if (!delivery.slot) {
    delivery.slot = _pendingNewPowerup = makeSlot(*PremiumItems::getItem(itemId));
    whenShown = [store, delivery] {
      store->scrollToRecentPowerup(delivery.slot->unlocksAt(),
                                   [store, delivery] { store->addItemToStore(delivery); });
    };
  } else if (_drum->overflows()) {
    // The slot exists, but with more slots than fit it may be out of view, so the store turns to
    // it first.
    whenShown = [store, itemId, delivery] {
      store->showPowerup(itemId, [store, delivery] { store->animateToStore(delivery); });
    };
  } else {
    animateToStore(delivery);
    return true;
  }
  // Scrolling needs the store on show, so a hidden one comes up first and runs the step
  // afterwards.
  if (_showing) {
    whenShown();
  } else {
    show(whenShown);
  }
  return true;
}

// The new slot joins at the far end, and one step to the right brings it to the front.
void StoreInHoleBottom_v2::addItemToStore(const Delivery& delivery) {
  _drum->append(delivery.slot);
  // Another item may have taken the pending place in the meantime; its slot must not be forgotten.
  if (_pendingNewPowerup == delivery.slot) _pendingNewPowerup.reset();
  resizeScroll();
  const auto store = self(this);
  HoleTime::callAfterNextFrame([store, delivery] {
    store->scrollToPowerup(
        delivery.slot, [store, delivery] { store->animateToStore(delivery); }, StoreDrum::Way::Right);
  });
}

void StoreInHoleBottom_v2::animateToStore(const Delivery& delivery) {
  HoleTime::callAfter([store = self(this), delivery] { store->animateToStorePowerup(delivery); },
                      delivery.delay);
}

void StoreInHoleBottom_v2::animateToStorePowerup(const Delivery& delivery) {
  constexpr double NearlyFullTurn = 350;
  const StoreInHoleItemBase& slot = *delivery.slot;
  // Only a forecast for choosing the aim. The flip and the landing ask again, because a slot can
  // fill or empty during the flight.
  const bool willBeLost = slotInTheWay(delivery.slot) != nullptr;
  // Measured from the slot's origin. For a slot of 80 by 100 a card that fits aims at its middle,
  // -40 and -50, and one that will be lost at -80 and -120.
  const Point aim = willBeLost ? Point{-slot.itemWidth(), -BounceOffShare * slot.itemHeight()}
                               : Point{-slot.itemWidth() / 2, -slot.itemHeight() / 2};
  // A slot without a parent has no place in the container, so one icon's width along stands in for
  // it.
  const Point origin = slot.parent() ? Point{slot.x(), slot.y()} : Point{iconWidth(), 0};
  const Point destination =
      StoreLook::convert({origin.x + aim.x, origin.y + aim.y}, *_storeItemContainer, *board()->CardEffects);

  const auto store = self(this);
  const auto flipped = [store, delivery] {
    if (store->slotInTheWay(delivery.slot)) delivery.slot->showBlocker();
    store->liftOverStore(delivery.picture);
  };
  const bool hasRays = slot.item().category() != PremiumItems::CATEGORY_GREATSHOT;
  const auto landed = [store, delivery] { store->landInSlot(delivery); };
  CardFlight{delivery.picture, destination, NearlyFullTurn, hasRays, flipped, landed}.start();
}

// The player holds one free power-up at a time; Great Shots don't count.
StoreInHoleBase::Slot StoreInHoleBottom_v2::slotInTheWay(const Slot& target) const {
  if (target->item().category() == PremiumItems::CATEGORY_GREATSHOT) return nullptr;
  // Looks through all slots, the target included, so a second free card for the same slot is lost
  // too.
  for (const Slot& slot : slots()) {
    if (slot->hasFreeItem()) return slot;
  }
  return nullptr;
}

void StoreInHoleBottom_v2::landInSlot(const Delivery& delivery) {
  const auto store = self(this);
  // Run once on either outcome: when the slot has taken the card in, or at once when the card is
  // lost.
  auto done = [store, hides = delivery.hidesStore, lockout = delivery.lockout]() mutable {
    if (hides) store->hide();
    lockout.release();
  };
  delivery.slot->hideBlocker();
  const Slot inTheWay = slotInTheWay(delivery.slot);
  if (!inTheWay) {
    if (!board()->InLeewayPeriod) delivery.slot->visible = true;
    return delivery.slot->addFreeItem(delivery.picture, done);
  }
  done();
  // Once the lost card has gone, the store turns to the slot that was in the way, so the player
  // can see the reason.
  loseCard(delivery.picture, delivery.slot->item(), [store, inTheWay] {
    if (store->_drum->overflows()) store->scrollToPowerup(inTheWay);
  });
}

// The end of either.

void StoreInHoleBottom_v2::loseCard(const std::shared_ptr<VortElement>& picture,
                                    const PremiumItems::Item& item, const Callback<>& onGone) {
  constexpr double Right = 300, BelowScreen = 300;
  SoundEffects::play(SoundEffects::FreePowerupLost);
  HoleTime::own(ObjectSpinArc::arcTo(picture, picture->x() + Right, AppBase::ScreenHeight + BelowScreen, 1, 1,
                                     1, [picture, onGone] {
                                       picture->removeFromParent();
                                       onGone();
                                     }));
  if (!Settings::hasSeen(Settings::TUTORIAL_FREE_POWERUP_OVERFLOW) && !board()->InLeewayPeriod) {
    Tutorial::showFreePowerupOverflowTutorial({_freeSlot});
  }
  // Told as soon as the fall is started, without waiting for the picture to leave the screen.
  GameNews::itemLost.tell(item, 1);
}
