/*
 * Draws one hole's pin and follows the player's progress on it. `setEnabled` decides whether it
 * can be tapped, which stars it shows and, through `setPlayerAtHole`, its look and glow;
 * `updateFriends` sees to the first place mark and the friends' pictures. The glow keeps itself
 * going: a fade that ends calls `onGlowTurn`, which starts the opposite one while the pin is on
 * stage. A tap runs from `onPress` to `onRelease` and, after a short swell, to `openHole`, which
 * shows the hole's summary.
 */
#include "game/screens/map/MapHole.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/Sparks.h"
#include "game/screens/friends/PlayerProfileDialog.h"
#include "game/screens/map/FriendOnMap.h"
#include "game/screens/map/MapSign.h"
#include "game/services/friends/FriendsList.h"
#include "platform/display/Input.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/elements/VortText.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr int PinStars = 3;
constexpr double FirstGlowSeconds = 0.75, GlowRiseSeconds = 0.8, GlowFallSeconds = 0.2;

Textures::Texture numberedPicture(const std::string& name, int number) {
  return Textures::Map->getTexture(name + "000" + std::to_string(number));
}

std::vector<std::shared_ptr<FriendData>> othersAtHole(int holeId) {
  auto friends = FriendsList::getFriendsByHole(holeId);
  std::erase_if(friends, [](const auto& player) { return player->isSelf() || player->Name.empty(); });
  return friends;
}

}  // namespace

MapHole::MapHole(std::shared_ptr<HoleDescriptor> holeData) : _holeData(std::move(holeData)) {}

void MapHole::setUp() {
  constexpr Rect TapArea{-60, -95, 120, 120};
  constexpr Point FriendsAt{-80, -55}, CupAt{-15, -7}, StarsAt{-36, -32};
  name = "hole" + std::to_string(id());
  setX(_holeData->x);
  setY(_holeData->y);

  _target = addChild(make<VortTarget>(TapArea.width, TapArea.height));
  _target->setX(TapArea.x);
  _target->setY(TapArea.y);
  _target->addEventListener("mouseDown", bind(&MapHole::onPress));
  _target->addEventListener("mouseUp", bind(&MapHole::onRelease));

  _friends = addChild(make<VortElementContainer>());
  _friends->name = "friends";
  _friends->setX(FriendsAt.x);
  _friends->setY(FriendsAt.y);
  _friends->addEventListener("click", bind(&MapHole::onTapFriends));

  addImage(Textures::Map->getTexture("hole"), CupAt.x, CupAt.y);
  buildPin();
  _stars = addImage(numberedPicture("starArray", 1), StarsAt.x, StarsAt.y);
  _stars->name = "stars";
}

void MapHole::buildPin() {
  constexpr Point NumberAt{42, 35}, FirstPlaceAt{-5, 7};
  constexpr double NumberWidth = 50, LeastTilt = -4, MostTilt = -12;
  _pinContainer = addChild(make<VortElementContainer>());
  _pinContainer->interactive = false;
  _pin = _pinContainer->addImage(numberedPicture("pin", 1));
  const VortTexture& picture = *_pin->texture();
  // The pivot lies at the foot of the pin, so tilt, swell and turn leave the foot in the cup.
  _pinContainer->setOffsetX(picture.Width() / 2);
  _pinContainer->setOffsetY(picture.Height() + 1);
  _pinContainer->setRotation(Util::randRange(LeastTilt, MostTilt));

  _pinNumber = _pinContainer->addChild(make<VortText>(Textures::HoleNumberFont));
  _pinNumber->name = "number";
  _pinNumber->center();
  _pinNumber->setMaxWidth(NumberWidth);
  _pinNumber->setText(std::to_string(_holeData->displayNumber()));
  _pinNumber->setX(NumberAt.x);
  _pinNumber->setY(NumberAt.y);

  _firstPlace =
      _pinContainer->addImage(Textures::Map->getTexture("firstplace"), FirstPlaceAt.x, FirstPlaceAt.y);
  _firstPlace->name = "firstplace";
}

int MapHole::id() const {
  return _holeData->id;
}

// Looks.

void MapHole::setLook(Look look) {
  _look = look;
  _pin->setTexture(numberedPicture("pin", look + 1));
}

bool MapHole::shouldEnable() const {
  // A tournament hole opens with one star on the hole whose id is one lower; the first is open
  // from the start.
  if (_holeData->isTournament()) return _holeData->number == 1 || PlayerItems::getHoleStars(id() - 1) > 0;
  return PlayerItems::UnlockAllHoles || PlayerItems::isHoleUnlockedByProgress(id());
}

void MapHole::setEnabled(bool enabled) {
  constexpr std::uint32_t White = 0xFFFFFF, Grey = 0xB3B3B3;
  _target->interactive = enabled;
  _pinNumber->setTintMult(enabled ? White : Grey);
  // More than 3 stars show as 3. At 0 the picture is hidden and its texture left alone.
  const int stars = enabled ? std::min(PlayerItems::getHoleStars(id()), PinStars) : 0;
  _stars->visible = stars > 0;
  if (stars > 0) _stars->setTexture(numberedPicture("starArray", stars));
  // An enabled pin leaves here with the look for the player's presence; without a sign yet, the
  // player counts as elsewhere.
  if (enabled) return setPlayerAtHole(MapSign::instance() && MapSign::instance()->holeidPlayer() == id());
  // The pin may have been the player's until now; this also takes back its larger scale.
  stopGlow();
  setLook(PremiumItems::getPowerupUnlockAtHole(id()) ? LOCKED_PRESENT : LOCKED);
  _firstPlace->visible = false;
}

void MapHole::setPlayerAtHole(bool isHere) {
  if (!shouldEnable()) return;
  const bool isGold = PlayerItems::getHoleStars(id()) >= PinStars;
  if (isHere) {
    setLook(isGold ? CURRENT_GOLD : CURRENT_SILVER);
    startGlow();
  } else {
    setLook(isGold ? NORMAL_GOLD : NORMAL_SILVER);
    stopGlow();
  }
}

void MapHole::animate() {
  constexpr double TurnSeconds = 0.1, BurstSeconds = 0.3;
  constexpr Point BurstAt{5, -40};
  // Second half of the turn, played when the pin is edge-on. `scaleX` is then 0, so the size to
  // return to is read from `scaleY`, for instance 1.1 on the player's pin. The lambda holds the
  // pin, which may have left the stage meanwhile; the burst is then left out.
  const auto turnBack = [pin = self(this), BurstAt] {
    if (pin->stage()) {
      const auto layer = pin->stage()->getLayerBase();
      Sparks::burst(*layer, layer->globalToLocal(pin->localToGlobal(BurstAt)), BurstSeconds,
                    Particles::SmallBurstConfig);
    }
    GenericEaser::ease(pin->_pinContainer, TurnSeconds, GenericEaser::DEACCEL)
        ->addProp("scaleX", 0, pin->_pinContainer->scaleY());
  };
  GenericEaser::ease(_pinContainer, TurnSeconds, GenericEaser::ACCEL, turnBack)
      ->addProp("scaleX", _pinContainer->scaleX(), 0);
}

// The glow on the player's pin. It rests while the map is away.

void MapHole::startGlow() {
  constexpr double PinScale = 1.1;
  constexpr Point At{-7, -7}, Scale{3, 2.5};
  constexpr std::uint32_t Yellow = 0xFFFF00;
  _pinContainer->setScaleX(PinScale);
  _pinContainer->setScaleY(PinScale);
  if (_glow) return;
  _glow = _pinContainer->addImage(Particles::EmberTexture, At.x, At.y, Scale.x, Scale.y);
  // In the number's place among the children, the glow lies over the pin but under the number.
  _pinContainer->setChildIndex(_glow.get(), _pinContainer->getChildIndex(_pinNumber.get()));
  _glow->setTintMult(0);
  _glow->setTintAdd(Yellow);
  _glow->setAlpha(0);
  // Off stage the glow stays at 0 until `attach` starts it.
  if (onStage()) glow(1, FirstGlowSeconds);
}

void MapHole::stopGlow() {
  _pinContainer->setScaleX(1);
  _pinContainer->setScaleY(1);
  if (const auto easer = _glowEaser.lock()) easer->terminate();
  _pinContainer->removeChild(std::exchange(_glow, nullptr));
}

void MapHole::attach() {
  if (_glow) onGlowTurn();
}

void MapHole::onGlowTurn() {
  if (!onStage()) return;
  // A full glow turns down, any other up. A fade cut short at 0.4 therefore goes on upwards, even
  // if it was falling.
  _glow->alpha() < 1 ? glow(1, GlowRiseSeconds) : glow(0, GlowFallSeconds);
}

void MapHole::glow(double toAlpha, double seconds) {
  if (const auto easer = _glowEaser.lock()) easer->terminate();
  _glowEaser = GenericEaser::ease(_glow, seconds, nullptr, Callback<>(bind(&MapHole::onGlowTurn)).weak())
                   ->addProp("alpha", _glow->alpha(), toAlpha);
}

// Friends. The two holes that teach the game are nobody's to compete for.

void MapHole::updateFriends() {
  const bool competes = FriendsList::getNumFriends() > 0 && PlayerItems::getHoleStars(id()) > 0;
  // On a tutorial hole one star and one friend are enough for the mark; elsewhere the player must
  // also hold the high score.
  _firstPlace->visible = competes && (_holeData->isTutorial() || FriendsList::getFriendWithHighScore(id()) ==
                                                                     FriendsList::getSelfData());
  if (!_holeData->isTutorial()) showFriends();
}

void MapHole::showFriends() {
  constexpr int MostShown = 3;
  constexpr double Step = -7;
  std::vector<std::shared_ptr<FriendOnMap>> kept;
  // The old pictures are set aside to be used again, so a friend who stays need not load one anew.
  // The cast holds because this method alone fills `_friends`.
  while (_friends->numChildren() > 0)
    kept.push_back(std::static_pointer_cast<FriendOnMap>(_friends->removeChildAt(0)));

  for (const auto& player : othersAtHole(id())) {
    const int place = _friends->numChildren();
    if (place == MostShown) break;
    const auto known = std::ranges::find_if(
        kept, [&](const auto& picture) { return picture->friendData()->RaveID == player->RaveID; });
    // Each goes in at the bottom: the first friend stays on top at 0, the next ones show behind at
    // -7 and -14.
    const auto picture = _friends->addChildAt(known != kept.end() ? *known : make<FriendOnMap>(player), 0);
    picture->setX(Step * place);
    picture->setY(Step * place);
  }
}

void MapHole::onTapFriends() {
  const auto friends = othersAtHole(id());
  if (friends.empty()) return;
  // The dialog gets the whole list, also those beyond the three shown.
  make<PlayerProfileDialog>(friends, PlayerProfileDialog::PLAYER_MESSAGE_FROM_MAP, id())->show();
}

// The tap. It acts on the release, for a press may begin a drag of the map.

void MapHole::onPress(PointerEvent& event) {
  _pressYPx = event.stageY;
}

void MapHole::onRelease(PointerEvent& event) {
  constexpr double DragPx = 20, Swell = 1.2, SwellSeconds = 0.3;
  // Emptied at once, so a release without its own press does nothing. Only the way along y counts:
  // pressed at 300, a release at 319 is a tap and at 320 a drag.
  const auto pressY = std::exchange(_pressYPx, std::nullopt);
  if (!pressY || std::abs(event.stageY - *pressY) >= DragPx || !KestrinTarvo::Singleton->ways.isOpen())
    return;
  SoundEffects::play(SoundEffects::Button);
  if (!_holeData->isTournament()) MapSign::instance()->portPlayerToHole(id());
  // Taps are held from here until the swell ends, and let go before the hole opens. The lambda
  // holds the pin as well.
  const auto open = [pin = self(this), noTaps = stage()->taps.hold("pin")]() mutable {
    noTaps.release();
    pin->openHole();
  };
  // `scaleY` serves both directions, since `animate` may have `scaleX` on its way through 0. On
  // the player's pin the swell goes from 1.1 to 1.32.
  const double scale = _pinContainer->scaleY();
  GenericEaser::ease(_pinContainer, SwellSeconds, GenericEaser::WAVE, open)
      ->addProp("scaleX", scale, Swell * scale)
      ->addProp("scaleY", scale, Swell * scale)
      ->Reset = true;
}

void MapHole::openHole() {
  // The swell took 0.3 seconds, in which the map may have gone or the ways closed.
  if (!onStage() || !KestrinTarvo::Singleton->ways.isOpen()) return;
  setEnabled(shouldEnable());  // the cart may have come while the pin swelled
  MapSign::showHoleSummary(_holeData);
}
