/*
 * Builds two hanging boards with three numbers in picture fonts, and moves score between them.
 * Each number keeps its value beside its text, so a setter can tell a change from a repeat and
 * animate only the change. A new spin score rolls up frame by frame. The cascade runs on timed
 * calls instead: each step adds to the total, takes from the spin's number and lowers the
 * multiplier, until the step at 1x reports back. setUp has to come first, since the setters write
 * to the texts it makes.
 */
#include "game/screens/wheel/SpinSigns.h"

#include <utility>

#include "framework/Util.h"
#include "framework/easing/GenericEaserStepProp.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/kit/assets/TextStyles.h"
#include "game/screens/wheel/SpinPrize.h"
#include "game/screens/wheel/WheelArt.h"
#include "renderer/VortFont.h"
#include "renderer/elements/VortText.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

constexpr Point SignsPlace{886, -10};
constexpr double ScoreWidth = 190;
constexpr int PlateTextWidth = 140;

std::shared_ptr<VortFont> digitFont(const std::string& prefix, double spacing) {
  const auto font = make<VortFont>(spacing);
  // The digit is handed over with a length of 1, because a lone char has no terminating zero.
  for (char digit = '0'; digit <= '9'; ++digit)
    font->addCharacter({&digit, 1}, WheelArt::picture(prefix + digit));
  return font;
}

// A board that sways about its middle, with all that is put on it.
std::shared_ptr<VortElementContainer> addBoard(VortElementContainer& parent, const char* picture,
                                               Point place) {
  const auto board = parent.addChild(make<VortElementContainer>());
  board->setX(place.x);
  board->setY(place.y);
  WheelArt::addCentered(*board, picture);
  return board;
}

std::shared_ptr<VortText> addNumber(VortElementContainer& board, const std::shared_ptr<VortFont>& font,
                                    const char* text, Point place, double width) {
  const auto number = board.addChild(make<VortText>(font));
  number->setText(text);
  number->center();
  number->setMaxWidth(width);
  number->setX(place.x);
  number->setY(place.y);
  return number;
}

TextFormat plateFormat(double size, std::uint32_t color) {
  return {.font = TextStyles::EMBEDDED_FONT_STANDARD, .size = size, .color = color};
}

}  // namespace

void SpinSigns::setUp() {
  name = "spinSigns";
  interactive = false;
  setX(SignsPlace.x);
  setY(SignsPlace.y);
  const auto scoreFont = digitFont("spinScore_", -4);
  scoreFont->addCharacter(".", WheelArt::picture("spinScore_period"));
  scoreFont->addCharacter(",", WheelArt::picture("spinScore_comma"));
  WheelArt::addCentered(*this, "post_sign", {4, 120})->setRotation(5);
  buildLowerSign(scoreFont);
  buildUpperSign(scoreFont);
}

void SpinSigns::buildLowerSign(const std::shared_ptr<VortFont>& font) {
  _lowerSign = addBoard(*this, "lower_sign", {4, 286});
  _total.text = addNumber(*_lowerSign, font, "0", {0, 3}, ScoreWidth);
  _totalPlate = addBoard(*_lowerSign, "sessionTotal_sign", {-24, -46});
  WheelArt::addLabel(*_totalPlate, L["TOTAL_SPIN"], plateFormat(24, 0x000000), PlateTextWidth, {0, 0}, 5);
}

void SpinSigns::buildUpperSign(const std::shared_ptr<VortFont>& font) {
  _upperSign = addBoard(*this, "upper_sign", {4, 100});
  _current.text = addNumber(*_upperSign, font, "0", {0, -4}, ScoreWidth);
  _currentPlate = addBoard(*_upperSign, "currentSpin_sign", {-18, -56});
  WheelArt::addLabel(*_currentPlate, L["THIS_SPIN"], plateFormat(20, 0xFFFFFF), PlateTextWidth, {0, -1}, -6)
      ->setFilters({DropShadowFilter{.distance = 2, .angle = 90, .color = 0x123D22, .blurX = 2, .blurY = 2}});

  const auto multiplierFont = digitFont("spinMultiplier_", -2);
  multiplierFont->addCharacter("x", WheelArt::picture("spinMultiplier_x"));
  _multiplierPlate = addBoard(*_upperSign, "multiplier_sign", {0, 76});
  WheelArt::addLabel(*_multiplierPlate, L["MULTIPLIER"], plateFormat(20, 0x000000), PlateTextWidth, {-40, 2});
  // The value starts at 1 to match the text, so setMultiplier(1) on fresh signs animates nothing.
  _multiplier = {addNumber(*_multiplierPlate, multiplierFont, "1x", {74, 1}, 72), 1};
}

void SpinSigns::animateIn() {
  constexpr double Drop = 300, DropSeconds = 0.8;
  GenericEaser::ease(self(this), DropSeconds, GenericEaser::ELASTIC)
      ->addProp("y", SignsPlace.y - Drop, SignsPlace.y);
  // Every swing ends at 0, so the boards come to rest straight, and none outlasts the drop: this
  // one takes 0.73 seconds, the longest, that of the current plate, 0.8.
  GenericEaser::stepProp(_upperSign, "rotation", {4, -6, 2, -1, 0}, {0.2, 0.15, 0.15, 0.12, 0.11});
  GenericEaser::stepProp(_lowerSign, "rotation", {8, -4, 5, -2, 0}, {0.2, 0.15, 0.12, 0.15, 0.1});
  GenericEaser::stepProp(_totalPlate, "rotation", {-20, 3, -5, 0}, {0.3, 0.15, 0.1, 0.1});
  GenericEaser::stepProp(_currentPlate, "rotation", {15, -3, 8, -1, 0}, {0.3, 0.2, 0.1, 0.1, 0.1});
}

void SpinSigns::destroy() {
  stopCascade();
  removeFromParent();
}

// The three numbers.

const std::string& SpinSigns::currentText() const {
  return _current.text->getText();
}
const std::string& SpinSigns::multiplierText() const {
  return _multiplier.text->getText();
}
const std::string& SpinSigns::totalText() const {
  return _total.text->getText();
}

void SpinSigns::Number::pop(double scale) {
  constexpr double Seconds = 0.2;
  // A pop still under way is halted first, or two tweens would write the same scale.
  popping.halt();
  const auto tween = GenericEaser::ease(text, Seconds, GenericEaser::WAVE);
  tween->Reset = true;
  popping = tween->addProp("scaleX", 1, scale)->addProp("scaleY", 1, scale);
}

void SpinSigns::setCurrentSpinScore(int score) {
  // A repeated score neither rolls nor pops. A different one starts again from 0, even when it is
  // lower or the last roll is unfinished.
  if (std::exchange(_current.value, score) == score) return;
  _rolledUp = 0;
  _current.text->setText("0");
  TimeMan::frameListen(bind(&SpinSigns::rollUp));
}

void SpinSigns::rollUp(UpdateEvent& event) {
  constexpr double Seconds = 0.3;
  // The speed grows with the score, so a roll lasts about 0.3 seconds whatever the amount: 600
  // rises by 100 in a frame of 0.05 seconds and arrives after six. The minimum makes it end on the
  // exact score, which the test below relies on to stop listening.
  _rolledUp =
      std::min<double>(_current.value, _rolledUp + _current.value / Seconds * event.UpdateActualDelta);
  _current.text->setText(Util::numberFormat(static_cast<int>(_rolledUp)));
  if (_rolledUp < _current.value) return;
  TimeMan::stopFrameListen(bind(&SpinSigns::rollUp));
  _current.pop(1.6);
}

void SpinSigns::setTotalSpinScore(int score) {
  _total.text->setText(Util::numberFormat(score));
  if (std::exchange(_total.value, score) != score) _total.pop(1.5);
}

void SpinSigns::setMultiplier(int value) {
  const int before = std::exchange(_multiplier.value, value);
  if (value != before) showMultiplier(value > before);
}

void SpinSigns::showMultiplier(bool hasGrown) {
  constexpr double Beat = 0.084;
  // Growth swells twice, a fall or a repeat once. Both lists need the same length, as each scale
  // has its own duration.
  const std::vector<double> scales = hasGrown ? std::vector{1.8, 1.0, 1.5, 1.0} : std::vector{1.5, 1.0};
  const std::vector<double> seconds =
      hasGrown ? std::vector{Beat, Beat, Beat, 0.067} : std::vector{Beat, Beat};
  _multiplier.text->setText(std::to_string(_multiplier.value) + "x");
  _multiplier.popping.halt();
  _multiplier.popping =
      GenericEaser::stepProp(_multiplier.text, "scaleX", scales, seconds)->addStepProp("scaleY", scales);
  // Two beats are 0.168 seconds, when the first swell is over and the second begins.
  if (hasGrown) TimeMan::callAfter(bind(&SpinSigns::rockMultiplierPlate), 2 * Beat);
}

void SpinSigns::rockMultiplierPlate() {
  GenericEaser::stepProp(_multiplierPlate, "rotation", {-3, 3, 0}, {0.1, 0.1, 0.1});
}

// The cascade.

void SpinSigns::addCurrentScoreToTotal(int score, const Callback<>& onDone) {
  _cascadeScore = score;
  _onCascadeDone = onDone.weak();
  startCascadeStep();
}

void SpinSigns::startCascadeStep() {
  TimeMan::callAfter(bind(&SpinSigns::repeatMultiplier), updateTotalDelay);
  TimeMan::callAfter(bind(&SpinSigns::endCascadeStep), 2 * updateTotalDelay);
}

// Ends one step and starts the next. With a score of 100, a multiplier of 3 and a total of 50, the
// total goes to 150, 250 and 350, while a spin score of 300 falls to 200, 100 and 0.
void SpinSigns::endCascadeStep() {
  setTotalSpinScore(addCapped(_total.value, _cascadeScore));
  if (_current.value > 0) {
    // Written directly, since setCurrentSpinScore would roll the number up from 0 again.
    _current.value -= _cascadeScore;
    _current.text->setText(Util::numberFormat(_current.value));
  }
  // Tested before the multiplier is lowered, so 1x still adds the score once. The member is
  // emptied before the call, so a callback that starts another cascade does not lose its own
  // onDone.
  if (_multiplier.value <= 1) return std::exchange(_onCascadeDone, nullptr)();
  --_multiplier.value;
  startCascadeStep();
}

// Between steps either call may be pending, so both are cancelled. The numbers stay as they stand,
// and onDone is not called.
void SpinSigns::stopCascade() {
  TimeMan::cancelCall(bind(&SpinSigns::repeatMultiplier));
  TimeMan::cancelCall(bind(&SpinSigns::endCascadeStep));
}
