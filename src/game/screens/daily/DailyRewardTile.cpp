/*
 * Draws one calendar day as a single texture, with a live clock over it while today's hole is
 * still to be won. setUp reads the Daily state once, sets the symbol's parts to match it and then
 * bakes them, so a later change of that state does not show until the tile is built anew. The
 * pulse, the bounce and the clock work on the elements that setUp has made, and cleanup stops the
 * bounce and frees the texture.
 */
#include "game/screens/daily/DailyRewardTile.h"

#include <cmath>

#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/courses/Daily.h"
#include "game/screens/daily/PrizeArt.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTextureAtlas.h"

namespace {

constexpr double TileScale = 0.56;

}  // namespace

DailyRewardTile::DailyRewardTile(int day, const messages::Prize* reward)
    : _day(day), _reward(reward ? std::optional(*reward) : std::nullopt) {}

void DailyRewardTile::setUp() {
  constexpr double PivotX = 50;
  constexpr std::uint32_t Dimmed = 0x999999;
  const int tally = Daily::dailyTally();
  // After today's win the tally already counts it. With a tally of 3, today is day 3 while the
  // hole is open, but day 2 once it is completed. The check for a tally above 0 keeps today from
  // becoming -1.
  const int today = Daily::hasCompleted() && tally > 0 ? tally - 1 : tally;
  _isToday = _day == today;
  // A prize that is about to be presented brings its tick with it.
  _isTicked = _day < today || (_isToday && Daily::hasCompleted() && !Daily::showRewardOnComplete());
  name = _isToday ? "today" : "day";

  const auto art = Platform::the().symbols->create("link_dailyMode_reward");
  art->setScaleX(TileScale);
  art->setScaleY(TileScale);
  PrizeArt::writeDay(*art, _day);
  art->find("inst_check")->visible = _isTicked;
  art->find("inst_active")->visible = _isToday;
  art->find("inst_time")->visible = false;
  showPrize(*art);
  _image = addChild(make<VortImage>(VortUtils::displayObjectToTexture(art)));
  if (_day < today) _image->setTintMult(Dimmed);
  // The symbol's own time field was hidden before baking, so that no fixed text lies under the
  // clock that is made from it here.
  if (_isToday && !Daily::hasCompleted()) addClock(*art);
  setOffsetX(PivotX);
  setOffsetY(std::round(_image->texture()->Height() / 2));
}

void DailyRewardTile::showPrize(const Clip& art) const {
  const auto prizes = art.findAs<Clip>("inst_prizeArray");
  // Today's prize stands on no plinth. On other days lives and items have one each, and a day
  // without a known prize shows inst_future instead.
  const bool isOnPlinth = _reward && !_isToday,
             isLives = _reward && _reward->type() == messages::Prize::LIVES;
  art.find("inst_base")->visible = isOnPlinth && isLives;
  art.find("inst_base_special")->visible = isOnPlinth && !isLives;
  art.find("inst_future")->visible = !_reward;
  prizes->visible = _reward.has_value();
  if (_reward) PrizeArt::show(*prizes, *_reward, "x");
}

void DailyRewardTile::addClock(const Clip& art) {
  constexpr Point At{80, 140};
  const auto field = art.findAs<TextField>("inst_time");
  field->setScaleX(TileScale);
  field->setScaleY(TileScale);
  field->setFilters({GlowFilter{.color = 0x330000, .blurX = 2.5, .blurY = 2.5, .strength = 10}});
  _time = addChild(VortTextRendered::fromTextField(*field));
  _time->name = "timeLeft";
  _time->setText("");
  _time->setX(At.x);
  _time->setY(At.y);
  _time->center();
}

void DailyRewardTile::setTimeRemaining(double millis) {
  // Part seconds are dropped: 1999 ms count as 1 second, and anything below 1000 ms, also a
  // negative rest, empties the text.
  const double seconds = std::floor(millis / 1000);
  if (_time) _time->setText(seconds > 0 ? Util::formatTimeRemaining(seconds, L["DAYS"]) : "");
}

void DailyRewardTile::animate() {
  constexpr double Brightest = 34, PulseSeconds = 2, BetweenBouncesSeconds = 5;
  GenericEaser::ease(self(this), PulseSeconds, GenericEaser::WAVE)->addProp("tint", 0, Brightest)->Repeat =
      true;
  TimeMan::callAfter(bind(&DailyRewardTile::bounce), BetweenBouncesSeconds, 0);
}

void DailyRewardTile::scaleBounce(const Callback<>& onComplete) {
  // Four steps of 0.1 seconds each end at the normal size. Both axes run alike, so onComplete
  // hangs on one of them and is called once.
  const std::vector<double> scales = {1.1, 1.02, 1.05, 1}, seconds(scales.size(), 0.1);
  GenericEaser::stepProp(self(this), "scaleX", scales, seconds);
  GenericEaser::stepProp(self(this), "scaleY", scales, seconds, nullptr, onComplete);
}

std::optional<double> DailyRewardTile::property(std::string_view name) const {
  // setProperty gives the three colours the same offset, so red can answer for all of them.
  return name == "tint" ? _image->colorTransform().redOffset : VortElementContainer::property(name);
}

bool DailyRewardTile::setProperty(std::string_view name, double value) {
  if (name != "tint") return VortElementContainer::setProperty(name, value);
  _image->setColorTransform({.redOffset = value, .greenOffset = value, .blueOffset = value});
  return true;
}

void DailyRewardTile::cleanup() {
  TimeMan::cancelCall(bind(&DailyRewardTile::bounce));
  removeChildren();
  _image->texture()->Atlas.dispose();
}
