/*
 * Shows a score as a number that waits, fades in, rises and fades out, each step setting off the
 * next. The number sits centred in a container of its own, and the steps move and fade that
 * container. The kind of score chooses font and timing.
 */
#include "game/hole/cards/FloatingScore.h"

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/hole/HoleTime.h"
#include "game/kit/assets/Textures.h"
#include "renderer/elements/VortText.h"

namespace {

constexpr FloatingScore::Timing ClearCardTiming{0, 0.1, 80, 0.3};
constexpr FloatingScore::Timing ClearStackTiming{0.2, 0.5, 60, 0.4};

// Here x is the middle of the text, so half its width counts on either side: a text 100 wide keeps
// its middle at least 50 inside both margins. Fractions are cut off.
int keepOnScreen(int x, int textWidth) {
  constexpr int Right = AppBase::ScreenWidth - FloatingScore::X_MARGIN;
  if (x + textWidth / 2.0 > Right) return static_cast<int>(Right - textWidth / 2.0);
  if (x < textWidth / 2.0 + FloatingScore::X_MARGIN)
    return static_cast<int>(textWidth / 2.0 + FloatingScore::X_MARGIN);
  return x;
}

}  // namespace

void FloatingScore::add(int score, int scoreType, VortElementContainer& parent, double x, double y) {
  const bool isStack = scoreType == FLOATING_SCORE_CLEAR_STACK;
  const auto number =
      make<VortText>(isStack ? Textures::FloatingClearStackFont : Textures::FloatingScoreFont);
  number->setText(Util::numberFormat(score));
  // Centring comes after the text is set, since it depends on the text's size.
  number->center();
  number->interactive = false;

  const auto floatie = make<VortElementContainer>();
  floatie->addChild(number);
  floatie->setX(keepOnScreen(static_cast<int>(x), static_cast<int>(number->getWidth())));
  floatie->setY(y);
  // Hidden through the wait; otherwise the number would stand there at full strength before it
  // fades in.
  floatie->visible = false;
  parent.addChild(floatie);
  make<FloatingScore>(floatie, isStack ? ClearStackTiming : ClearCardTiming);
}

void FloatingScore::setUp() {
  HoleTime::callAfter(bind(&FloatingScore::fadeIn), _timing.wait);
}

void FloatingScore::fadeIn() {
  _floatie->visible = true;
  HoleEaser::ease(_floatie, _timing.fadeIn, GenericEaser::ACCEL, bind(&FloatingScore::rise))
      ->addProp("alpha", 0, 1);
}

void FloatingScore::rise() {
  constexpr double RiseTime = 0.75, TimeToFadeOut = 0.45;
  HoleEaser::translateTo(_floatie, _floatie->x(), _floatie->y() - _timing.rise, RiseTime,
                         GenericEaser::ACCEL);
  // The fade begins 0.45 s into a rise of 0.75 s, so the number is still moving for 0.3 s while it
  // goes.
  HoleTime::callAfter(bind(&FloatingScore::fadeOut), TimeToFadeOut);
}

void FloatingScore::fadeOut() {
  // It starts from the alpha the container has now, so there is no jump.
  HoleEaser::ease(_floatie, _timing.fadeOut, GenericEaser::ACCEL, nullptr, true)
      ->addProp("alpha", _floatie->alpha(), 0);
}
