/*
 * Streams coins from a source to a fixed destination and reports each arrival. The images live in
 * a pool that setUp() fills and streamCoins() enlarges when needed; streamCoins() also gives the
 * coins their speed, spin and delay. frameUpdate() must then be called with the elapsed seconds:
 * it counts down the delays, moves the coins through fly() and calls coinHit for those that have
 * landed. _underWay counts the coins still to arrive.
 */
#include "game/screens/wheel/CoinStream.h"

#include <cmath>

#include "framework/Util.h"
#include "game/kit/assets/Textures.h"
#include "renderer/elements/VortImage.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double CoinAcceleration = 2600;  // units a second squared, towards the destination's height

// Coins rise from rest; to a lower place they are tossed up first.
double coinFlightSeconds(double fall) {
  constexpr double TossSpeed = 800;
  // From rest the distance is half the acceleration times the time squared, so a rise of 325 units
  // takes 0.5 seconds.
  if (fall <= 0) return std::sqrt(2 * -fall / CoinAcceleration);
  // This is the positive root of fall = -800 t + 1300 t². A fall of 500 gives (800 + 1800) / 2600,
  // which is 1 second.
  return (TossSpeed + std::sqrt(TossSpeed * TossSpeed + 2 * CoinAcceleration * fall)) / CoinAcceleration;
}

}  // namespace

CoinStream::CoinStream(double destX, double destY, int coinCapacity)
    : _dest{destX, destY}, _capacity(coinCapacity) {}

void CoinStream::setUp() {
  name = "coinStream";
  interactive = false;
  growPool(_capacity);
}

void CoinStream::growPool(int size) {
  while (std::ssize(_coins) < size) {
    const auto image = addImage(Textures::MiscGame->getTexture("Coin"));
    image->center();
    image->visible = false;
    _coins.push_back({image});
  }
}

void CoinStream::streamCoins(int numCoins, double sourceX, double sourceY) {
  constexpr double TimeSpread = 0.25, MostSpin = 720, SecondsApart = 0.01;
  growPool(numCoins);
  const double fall = _dest.y - sourceY;
  _maxDist = std::abs(fall);
  // A new stream takes over the whole pool, and coins still in flight from an earlier one are
  // reset without a hit.
  _underWay = 0;
  for (Coin& coin : _coins) {
    coin.image->visible = false;
    coin.active = _underWay < numCoins;
    if (!coin.active) continue;
    const double seconds = coinFlightSeconds(fall) * (1 + Util::randSpread(TimeSpread));
    // The starting speed is worked back from the flight time: a fall of 500 in 1 second needs 500
    // - 1300 = -800, an upward toss. At equal heights the time is 0, hence the guard against
    // dividing by it.
    coin.speed = {seconds > 0 ? (_dest.x - sourceX) / seconds : 0,
                  fall > 0 ? fall / seconds - CoinAcceleration * seconds / 2 : 0};
    coin.spin = Util::randSpread(MostSpin);
    coin.delaySeconds = SecondsApart * _underWay++;
    coin.image->setX(sourceX);
    coin.image->setY(sourceY);
    coin.image->setRotation(Util::randSpread(180));
  }
}

void CoinStream::frameUpdate(double seconds, const Callback<>& coinHit) {
  if (_underWay == 0) return;
  int arrived = 0;
  for (Coin& coin : _coins) {
    if (!coin.active) continue;
    if (coin.delaySeconds > 0) {
      coin.delaySeconds -= seconds;
      continue;
    }
    // A coin first appears in the frame that first moves it, so waiting coins stay hidden.
    coin.active = coin.image->visible = !fly(coin, seconds);
    if (!coin.active) ++arrived;
  }
  _underWay -= arrived;
  // Hits are reported after the loop, with the count already lowered, so a callback does not run
  // in the middle of the pool.
  for (; arrived > 0; --arrived) coinHit();
}

bool CoinStream::fly(Coin& coin, double seconds) const {
  if (_maxDist == 0) return true;
  VortImage& image = *coin.image;
  // The side is noted before the move, so a coin that jumps past the height within one frame still
  // counts as arrived.
  const bool falls = image.y() < _dest.y;
  coin.speed.y += (falls ? CoinAcceleration : -CoinAcceleration) * seconds;
  image.setX(image.x() + coin.speed.x * seconds);
  image.setY(image.y() + coin.speed.y * seconds);
  image.setRotation(image.rotation() + coin.spin * seconds);
  const double scale = EndScale + (StartScale - EndScale) * std::abs(image.y() - _dest.y) / _maxDist;
  image.setScaleX(scale);
  image.setScaleY(scale);
  return falls ? image.y() >= _dest.y : image.y() <= _dest.y;
}
