/*
 * Flies a bird across the board in a container of its own, which also holds the clod in its feet
 * and the clods that fall. go() sets the scene and raises PowerupPauser; a quarter of a second
 * later the frame updates begin. Each update moves the bird, gives the next column its chance of a
 * clod and moves the falling clods, which hit their target or drop out of sight. Once the bird is
 * past the far margin and no clod is left, the updates end, and stop() clears the container and
 * lowers PowerupPauser again.
 */
#include "game/hole/powerups/BirdDrop.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/powerups/Powerups.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/effects/ObjectSpinArc.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr double GlideVelocity = 300;
constexpr double ClodRadius = 80;

// How the clod swings in the bird's feet, for each of its drawings "pelican0001" to "pelican0011".
struct ClodSwing {
  double x, y, rotation;
};
constexpr ClodSwing ClodSwings[] = {
    {26.8, 22.2, 38.7},   {-3.85, 24, 15.1},    {-21.5, 15, 0},     {-36.5, 0, -3.5},
    {-50, -25.85, -25.2}, {-38.3, -23, -10.9},  {-19.65, -22, 9.2}, {-4.3, -17.8, 46.7},
    {16.65, -18.7, 52},   {28.45, -15.4, 69.2}, {38.4, -3.2, 78},
};

ClodSwing swingOf(const VortMovie& bird) {
  constexpr std::size_t NumberAt = std::string_view("pelican").size();
  const auto& drawing = bird.movieDef()->Frames[static_cast<std::size_t>(bird.getCurrentFrame())];
  // "pelican0004" gives 4 and so the entry at index 3, {-36.5, 0, -3.5}. The number is used as it
  // is, so names must stay within the table's 1 to 11. A frame without a drawing gets no offset
  // and no turn.
  return drawing ? ClodSwings[std::stoul(drawing->Name.substr(NumberAt)) - 1] : ClodSwing{};
}

// Beside the screen, where the bird is out of sight, on the widest display too.
double birdMargin() {
  constexpr double ScreenMargin = 300, HalfBird = 150;
  // An offset of -200 gives 350; from -150 upwards the margin stays at 300.
  return std::max(ScreenMargin, HalfBird - AppBase::VisibleOffset);
}

}  // namespace

void BirdDrop::go() {
  constexpr double Height = 150, TimeToFly = 0.25, TimeToScream = 0.5;
  _sky = _board->StageEffects->addChild(make<VortElementContainer>());
  _sky->name = "birdDrop";
  _sky->setY(Height);
  if (Util::randNumber(1) < 0.5) {
    // With the origin at the right edge and x mirrored, the rest of the flight needs no case for
    // the direction. Only skyX() and the throw in hitCard() convert between the two.
    _sky->setScaleX(-1);
    _sky->setX(AppBase::ScreenWidth);
  }
  _x = -birdMargin();
  _velocity = GlideVelocity;
  buildBird();
  tossCard();
  // Paired with the decrement in stop(), so every way to end the flight has to go through there.
  _board->PowerupPauser->increment();
  HoleTime::callAfter(bind(&BirdDrop::startUpdates), TimeToFly);
  playAfter(SoundEffects::WormScream, TimeToScream);
}

void BirdDrop::buildBird() {
  constexpr Point Pivot{150, 115};
  constexpr double Scale = 1.5;
  _heldClod = addClod();
  if (Textures::BirdDrop) {  // without its art it still drops
    _bird = _sky->addChild(make<VortMovie>(Textures::BirdDrop));
    _bird->setOffsetX(Pivot.x);
    _bird->setOffsetY(Pivot.y);
    _bird->setScaleX(-Scale);  // it is drawn facing left
    _bird->setScaleY(Scale);
  }
  placeBird();
}

// Behind the bird.
std::shared_ptr<VortElementContainer> BirdDrop::addClod() {
  const auto clod = _sky->addChildAt(make<VortElementContainer>(), 0);
  if (Particles::SoilTexture) clod->addChild(make<VortImage>(Particles::SoilTexture))->center();
  return clod;
}

void BirdDrop::update(double seconds) {
  const bool isFlying = _x <= AppBase::ScreenWidth + birdMargin();
  if (isFlying) {
    flap(seconds);
    _x += _velocity * seconds;
    placeBird();
    passColumns();
  }
  // fall() moves the clod as well as judging it, so it must run just once per clod and frame. It
  // goes on after the bird has left.
  std::erase_if(_falling, [&](const Clod& clod) { return !fall(clod, seconds); });
  if (isFlying || !_falling.empty()) return;
  stopUpdates();
  HoleTime::callAfter(bind(&BirdDrop::stop), HoleTime::FrameTime);
}

// The downstroke speeds the bird up; it beats again when that speed is spent.
void BirdDrop::flap(double seconds) {
  constexpr double Thrust = 500, Drag = 500;
  if (!_bird) return;
  // With 11 frames, 0 to 5 are the downstroke, since 2 * 5 < 11, and the later ones slow the bird
  // down. Without the movie the speed stays at GlideVelocity.
  const bool isDownstroke = 2 * _bird->getCurrentFrame() < std::ssize(_bird->movieDef()->Frames);
  _velocity += (isDownstroke ? Thrust : -Drag) * seconds;
  if (!isDownstroke && _velocity <= GlideVelocity) _bird->gotoAndPlay(0);
}

void BirdDrop::placeBird() {
  const ClodSwing swing = _bird ? swingOf(*_bird) : ClodSwing{};
  if (_bird) _bird->setX(_x);
  _heldClod->setX(_x + swing.x);
  _heldClod->setY(swing.y);
  _heldClod->setRotation(swing.rotation);
}

// At the middle of the screen the first clod falls at the latest.
void BirdDrop::passColumns() {
  constexpr int Columns = 7, MostClods = 5;
  constexpr double ColumnWidth = static_cast<double>(AppBase::ScreenWidth) / Columns, DropChance = 0.7;
  // The chance comes as the bird passes a column's middle. Column 3 has its middle at 3.5 / 7 of
  // the width, half the screen, which is where isOverdue forces a first clod.
  if (_nextColumn == Columns || _dropped == MostClods || _x < (_nextColumn + 0.5) * ColumnWidth) return;
  const bool isOverdue = _dropped == 0 && _nextColumn >= Columns / 2;
  // Counted before the draw, so that a column that gets no clod isn't tried again in the next
  // frame.
  ++_nextColumn;
  if (Util::randNumber(1) <= DropChance || isOverdue) drop();
}

void BirdDrop::drop() {
  const auto clod = addClod();
  clod->setX(_heldClod->x());
  clod->setY(_heldClod->y());
  clod->setRotation(_heldClod->rotation());
  std::vector<Card> below = tableau();
  // Keeps the open, unlocked cards less than 80 to either side of the clod; one of them is picked
  // at random. With none left the target is null.
  std::erase_if(below, [&](const Card& card) {
    return !isOpen(*card) || card->isLocked() || std::abs(skyX(*card) - clod->x()) >= ClodRadius;
  });
  const auto count = static_cast<std::uint32_t>(below.size());
  _falling.push_back({clod, count > 0 ? below[Util::randUint(count)] : nullptr});
  ++_dropped;
}

bool BirdDrop::fall(const Clod& clod, double seconds) {
  constexpr double Velocity = 1000, BelowScreen = AppBase::ScreenHeight + 100;
  const Point place{clod.picture->x(), clod.picture->y() + Velocity * seconds};
  clod.picture->setY(place.y);
  // The target was chosen at the drop and may have been played since. The clod then falls on until
  // it is below the screen.
  if (clod.target && clod.target->Clickable && isOpen(*clod.target)) {
    const Point target{skyX(*clod.target), clod.target->y() - _sky->y()};
    // Being lower than the card also counts, as a long frame can carry the clod past the circle:
    // 0.1 seconds is 100 units, more than the radius.
    if (place.y > target.y || Util::getDistance(place, target) <= ClodRadius) {
      hitCard(clod);
      return false;
    }
  }
  return place.y <= BelowScreen;
}

// Card and clod bounce apart.
void BirdDrop::hitCard(const Clod& clod) {
  const double ahead = skyX(*clod.target) > clod.picture->x() ? 1 : -1;
  // ahead is a direction in the sky. In a mirrored one, 1 * -1 is negative, so a card ahead of the
  // clod flies to the left of the screen. A card that was refused or set off isn't thrown.
  if (hit(clod.target) == Hit::Cleared) throwAside(clod.target, ahead * _sky->scaleX() > 0);
  HoleTime::own(ObjectSpinArc::arcTo(clod.picture, clod.picture->x() - ahead * THROW_DISTANCE,
                                     AppBase::ScreenHeight, 1, 1, 1));
  ++_board->Minilog.NumCardsClearedByPelican;
}

void BirdDrop::stop() {
  _sky->removeFromParent();
  _board->PowerupPauser->decrement();
}

// From the board's x to the sky's: in a mirrored sky, a card 200 left of the right edge is at
// (-200) * -1 = 200.
double BirdDrop::skyX(const GameCard& card) const {
  return (card.x() - _sky->x()) * _sky->scaleX();
}
