/*
 * Runs the plate from its fall to the reminder. setUp builds it hidden above its place, drop lets
 * it fall, and the end of that move calls fanfare, which sets off sparks, stamps the check and
 * tells the board. showReminder later reuses the ribbon and takes the check away for good.
 */
#include "game/hole/challenges/ChallengeSuccess.h"

#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeUI.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/effects/Sparks.h"
#include "renderer/elements/VortTextRendered.h"

void ChallengeSuccess::setUp() {
  constexpr double HiddenY = -100;
  setY(HiddenY);
  visible = interactive = false;
  addImage(hudPicture("challenge_base"));
  _ribbon = addImage(hudPicture("challenge_complete"), 8, 7);
  write(L["CHALLENGE_COMPLETE"], 200, 120);
  _check = addImage(hudPicture("greenCheck_paint"), 244, 26);
  _check->center();
  _check->visible = false;
}

// Each text needs its own width, so a new label is made. The old one must go first, or both would
// show.
void ChallengeSuccess::write(const std::string& text, int width, double middleX) {
  constexpr int Height = 40;
  constexpr double Size = 30, MiddleY = 31;
  if (_text) _text->removeFromParent();
  _text = addChild(ChallengeUI::makeLabel(text, width, Height, TextStyles::IVORY_OUTLINE, Size));
  _text->center();
  _text->setX(middleX);
  _text->setY(MiddleY);
}

void ChallengeSuccess::drop() {
  constexpr double Seconds = 0.3;
  visible = true;
  HoleEaser::translateTo(self(this), 0, 0, Seconds, GenericEaser::BOUNCE, bind(&ChallengeSuccess::fanfare));
}

void ChallengeSuccess::fanfare() {
  constexpr int Bursts = 5;
  // The bursts come at x 20, 60, 100, 140 and 180, from 0.3 to 0.5 seconds after the landing. The
  // board is told at once, before the first of them.
  constexpr double FirstX = 20, StepX = 40, FirstSeconds = 0.3, StepSeconds = 0.05;
  for (int i = 0; i < Bursts; ++i) {
    HoleTime::callAfter([plate = self(this), i] { plate->sparkle(FirstX + i * StepX); },
                        FirstSeconds + i * StepSeconds);
  }
  SoundEffects::play(SoundEffects::ChallengeMet);
  stamp(_check, 1);
  _board.triggerChallengeComplete();
}

void ChallengeSuccess::sparkle(double x) {
  constexpr double Y = 40, Seconds = 0.2;
  Sparks::burst(*this, {x, Y}, Seconds, Particles::SmallBurstConfig, {.below = _text.get()});
}

void ChallengeSuccess::stamp(const std::shared_ptr<VortImage>& check, double alpha) {
  constexpr double Enlarged = 5, FallSeconds = 0.3, FadeSeconds = 0.2;
  // The scale the check already has is where it ends: one at scale 2 shrinks from 10 to 2. Its
  // alpha rises from 0 to the given value meanwhile.
  const double scale = check->scaleX();
  check->visible = true;
  HoleEaser::ease(check, FallSeconds, GenericEaser::BOUNCE)
      ->addProp("scaleX", Enlarged * scale, scale)
      ->addProp("scaleY", Enlarged * scale, scale);
  HoleEaser::ease(check, FadeSeconds, GenericEaser::LINEAR)->addProp("alpha", 0, alpha);
}

void ChallengeSuccess::showReminder() {
  _check->removeFromParent();
  _ribbon->setTexture(hudPicture("clear_remaining"));
  _ribbon->setX(12);
  _ribbon->setY(6);
  write(L["CLEAR_ALL_CARDS"], 230, 154);
}
