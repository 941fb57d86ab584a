/*
 * Turns the gate sign into an offer and moves its extra pieces. `initDialog` fills the sign, takes
 * the pilot and the friends' note off it, and listens for news that may open the hole. `onVisible`
 * then raises pilot and friends from below the screen as neighbours of the dialog in its parent,
 * and `moveOut` sends them down again. The dialog closes after a purchase or once the hole is no
 * longer locked.
 */
#include "game/screens/map/HoleLockedScreen.h"

#include <array>
#include <string>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/ui/Button.h"
#include "game/screens/map/FriendOnMap.h"
#include "game/services/friends/FriendsList.h"
#include "game/services/marketing/EventUtils.h"
#include "game/services/purchases/InAppPurchase.h"
#include "platform/display/Clip.h"
#include "platform/display/TextField.h"

// With a gate at 60 stars and 52 won this gives 8.
int HoleLockedScreen::starsMissing() const {
  return _hole->unlockStars() - PlayerItems::getTotalStars();
}

void HoleLockedScreen::initDialog() {
  constexpr int Locked = 1;
  const auto counted = [](const char* key, int count) {
    return LocalizedStrings::fill(L[key], {{"%num%", std::to_string(count)}});
  };
  const auto art = makeArt(Locked, {.above = counted("YOU_NEED_STARS", _hole->unlockStars()),
                                    .below = counted("ONLY_X_MORE", starsMissing()),
                                    .question = L["HITCH_A_RIDE2"]});
  Util::setText(art->findAs<TextField>("inst_friendsText"), L["FRIENDS_THERE"]);
  convertArt(art, {"inst_friends", "bill"}, ButtonStyle::GreenBig, L["BUY_NOW"],
             bind(&HoleLockedScreen::onBuy))
      ->name = "buy";
  for (const char* const news : {PlayerItems::UnlocksUpdatedEvent, InAppPurchase::Ended}) {
    KestrinTarvo::Singleton->addEventListener(news, bind(&HoleLockedScreen::closeIfUnlocked));
  }
  _pilot = _content->getChildByName("bill");
  _pilot->removeFromParent();
  addFriends(*art);
}

void HoleLockedScreen::addFriends(const Clip& art) {
  constexpr double PictureSize = 53.2, NoteX = 612;
  constexpr std::array Places = {"inst_friend1", "inst_friend2"};
  const auto note = _content->getChildByName("inst_friends");
  // Off the sign in any case, so that no note is left when nobody is there.
  note->removeFromParent();
  auto friends = FriendsList::getFriendsByCourse(_hole->courseID);
  std::erase(friends, FriendsList::getSelfData());
  if (friends.empty()) return;

  _friends = make<VortElementContainer>();
  _friends->interactive = false;
  _friends->addChild(note);
  note->setX(NoteX);
  note->setY(0);
  for (std::size_t i = 0; i < Places.size() && i < friends.size(); ++i) {
    const auto place = art.find(Places[i]);
    const auto picture = _friends->addChild(make<FriendOnMap>(friends[i], PictureSize));
    // Places are measured from the note in x: one at 40 comes to 612 + 40 = 652. The note's y is
    // 0, so y needs no shift.
    picture->setX(note->x() + place->x());
    picture->setY(place->y());
    picture->setRotation(place->rotation());
  }
}

void HoleLockedScreen::moveIn(const Callback<>& onArrived) {
  CourseGateDialog::moveIn(onArrived);
  ValueMap figures;
  figures["total_stars"] = PlayerItems::getTotalStars();
  figures["star_gate"] = _hole->courseID;
  figures["stars_needed"] = starsMissing();
  EventUtils::customEvent("star_gate_hit", 1, 1, {"player_status", "star_gate", "n_a"}, figures);
}

void HoleLockedScreen::onVisible() {
  constexpr double FriendsAfterSeconds = 0.5;
  raise(_pilot, {-80, 270}, 0.3, GenericEaser::DEACCEL);
  if (_friends) TimeMan::callAfter(bind(&HoleLockedScreen::raiseFriends), FriendsAfterSeconds);
}

void HoleLockedScreen::raiseFriends() {
  raise(_friends, {150, 550}, 0.5, GenericEaser::ELASTIC);
}

void HoleLockedScreen::raise(const std::shared_ptr<VortElement>& piece, Point to, double seconds,
                             const Easer& easer) {
  // The friends' turn comes half a second late, when the dialog may be closing or have left its
  // parent.
  if (_closing || !parent()) return;
  // Directly above the dialog: the friends, raised second, slip in between it and the pilot.
  parent()->addChildAt(piece, parent()->getChildIndex(this) + 1)->setX(to.x);
  _rise = GenericEaser::ease(piece, seconds, easer)->addProp("y", AppBase::ScreenHeight, to.y);
}

void HoleLockedScreen::moveOut(const Callback<>& onGone) {
  constexpr double Seconds = 0.2;
  // One handle is enough: the pilot's rise of 0.3 seconds is over before the friends start at 0.5.
  // A rise still running would pull `y` against the way down.
  if (const auto rise = _rise.lock()) rise->terminate();
  for (const std::shared_ptr<VortElement>& piece : {_pilot, std::shared_ptr<VortElement>(_friends)}) {
    if (!piece) continue;
    GenericEaser::translateTo(piece, piece->x(), AppBase::ScreenHeight, Seconds, GenericEaser::ACCEL, nullptr,
                              true);
  }
  CourseGateDialog::moveOut(onGone);
}

void HoleLockedScreen::onBuy() {
  // The purchase may outlast the dialog, so the callback holds it weakly.
  InAppPurchase::buyProduct("course-unlock-" + std::to_string(_hole->courseID),
                            [dialog = std::weak_ptr(self(this))] {
                              if (const auto open = dialog.lock()) open->close();
                            });
}

// A flight that was paid for earlier may come late, also while something else is bought. It is not sold
// twice.
void HoleLockedScreen::closeIfUnlocked() {
  // During a purchase nothing closes here; its `Ended` event asks again.
  if (!InAppPurchase::isPurchasing() && !PlayerItems::isHoleLocked(_hole->id)) close();
}
