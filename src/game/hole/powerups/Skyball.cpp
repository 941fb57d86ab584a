/*
 * Drops the played card below the screen, then sends a ball up the same column to hit the open
 * cards there. The existence of _ball tells update() which of the two phases is running, and
 * launch() leads from one to the other. In the second, rise() moves the ball and sweepUpTo()
 * handles the stretch it has covered since the last frame. The PowerupPauser count taken in go()
 * is given back in stop().
 */
#include "game/hole/powerups/Skyball.h"

#include <algorithm>
#include <cmath>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/powerups/Powerups.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/Textures.h"
#include "renderer/elements/VortMovie.h"
#include "renderer/elements/VortMovieLayered.h"

void Skyball::go() {
  _board->PowerupPauser->increment();
  _board->StageEffects->addChild(_card);
  _fallFromY = _card->y();
  startUpdates();
}

void Skyball::update(double seconds) {
  if (_ball) {
    rise(seconds);
  } else {
    fall(seconds);
  }
}

void Skyball::fall(double seconds) {
  constexpr double Gravity = 5400, BelowScreen = AppBase::ScreenHeight + 150;
  _fallSeconds += seconds;
  // Placed by the whole time of the fall, so the frame rate doesn't bend it: after half a second
  // the card is 2700 * 0.25 = 675 units down.
  _card->setY(_fallFromY + Gravity / 2 * _fallSeconds * _fallSeconds);
  if (_card->y() >= BelowScreen) launch();
}

void Skyball::launch() {
  constexpr double AboveCard = 100, TimeToCry = 0.5;
  // The sweep begins at the card's place below the screen, so the lowest cards fall into its first
  // stretches.
  _sweptY = _card->y();
  _ball = _board->StageEffects->addChild(make<VortElementContainer>());
  _ball->name = "skyball";
  _ball->setX(_card->x());
  _ball->setY(_card->y() - AboveCard);
  _card->removeFromParent();
  addRider();
  // Moves nothing, but gives the ball its proper scale before its first frame.
  rise(0);

  const double voice = Util::randNumber(1);
  SoundEffects::play(voice < 0.3    ? SoundEffects::SkyballBramwickA
                     : voice < 0.66 ? SoundEffects::SkyballBramwickB
                                    : SoundEffects::SkyballBramwickC);
  SoundEffects::play(SoundEffects::Rocket);
  playAfter(SoundEffects::DarezoCry, TimeToCry);
}

void Skyball::addRider() {
  struct Rider {
    const char* movie;
    Point place;
  };
  constexpr Rider Riders[] = {{"Skyball01", {-26, -6}}, {"Skyball02", {0, 67}}, {"Skyball03", {0, 60}}};
  const Rider& rider = Riders[Util::randUint(std::size(Riders))];
  const auto movie = VortMovieLayered::buildMovie(rider.movie);
  if (!movie || !Textures::FlameBall) return;  // without its art it still sweeps
  movie->setDisplay("ball", 0, make<VortMovie>(Textures::FlameBall));
  movie->setX(rider.place.x);
  movie->setY(rider.place.y);
  _ball->addChild(movie);
}

// The ball flies an arc towards the player: largest and slowest at half height.
void Skyball::rise(double seconds) {
  constexpr double Velocity = 600, FasterWhenFar = 240, FarScale = 0.7, ArcTop = -50, Gone = -500;
  // Half a screen below ArcTop this is 1, which gives a scale of 1.7 and 600 units a second. At
  // ArcTop it is 0: scale 0.7 and 840 units a second.
  const double nearness = std::sin((_ball->y() - ArcTop) / AppBase::ScreenHeight * M_PI);
  _ball->setScaleX(FarScale + nearness);
  _ball->setScaleY(FarScale + nearness);
  _ball->setY(_ball->y() - (Velocity + FasterWhenFar * (1 - nearness)) * seconds);
  if (_ball->y() < Gone) return stop();
  sweepUpTo(_ball->y());
}

// From the bottom up, as the ball meets them: a long frame passes a card and the one that it uncovers.
void Skyball::sweepUpTo(double y) {
  std::vector<Card> passed = tableau();
  // Keeps the cards of the column between the old and the new height. If the ball went from 700 to
  // 684, a card at 690 stays in the list and one at 650 waits for a later frame.
  std::erase_if(passed, [&](const Card& card) {
    return std::abs(card->x() - _ball->x()) >= GameSettings::SkyballRadius || card->y() < y ||
           card->y() > _sweptY;
  });
  std::ranges::stable_sort(passed, std::greater(), [](const Card& card) { return card->y(); });
  _sweptY = y;
  for (const Card& card : passed) {
    if (!isOpen(*card)) continue;
    const Hit result = hit(card);
    if (result == Hit::Cleared) SpinArc::spinArcRandom(card, _board);
    // A critter card that was set off counts as well, though only a cleared card is spun away.
    if (result != Hit::Refused) ++_board->Minilog.NumCardsClearedBySkyball;
  }
}

void Skyball::stop() {
  stopUpdates();
  _ball->removeFromParent();
  // Last, as callbacks waiting for the critters may run inside this call.
  _board->PowerupPauser->decrement();
}
