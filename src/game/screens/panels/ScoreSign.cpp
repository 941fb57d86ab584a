/*
 * Shows a hole's result on a sign that drops in, takes its stars one by one and offers the ways
 * onward. setUp draws the art, converts it and hides the stars; show starts the drop and plans the
 * first star. From then on landNextStar and starLanded call each other in turn, with _landed as
 * their shared count, until the earned stars are up. close stops that chain and flies the sign
 * out.
 */
#include "game/screens/panels/ScoreSign.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/TimeMan.h"
#include "framework/Util.h"
#include "framework/easing/GenericEaser.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/assets/Particles.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Sparks.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/Character.h"
#include "game/screens/title/TitleScreen.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortStage.h"

namespace {

constexpr double SignX = 93, SignY = -90, AboveScreen = -720;
constexpr double MiddleStarScale = 1.24;  // all three show the picture of the first
constexpr double DropSeconds = 0.35, LeaveSeconds = 0.3;
// The first star waits until the sign is at rest: the drop takes 0.35 seconds and the bounce 0.25,
// which is 0.6 of these 0.65.
constexpr double FirstStarSeconds = DropSeconds + 0.3, StarSeconds = 0.4;

void play(const ScoreSign::Hole& hole) {
  GenericDialog::closeOpenDialog();
  TitleScreen::play(hole);
}

void write(const Clip& art, std::string_view field, std::string_view text) {
  Util::setText(art.findAs<TextField>(field), text);
}

}  // namespace

ScoreSign::ScoreSign(Result result) : _result(std::move(result)) {}

void ScoreSign::setUp() {
  _sign = addChild(VortUtils::spriteToVortElement(drawnSign(), {"", "inst_Star"}));
  _sign->setX(SignX);
  _sign->setY(AboveScreen);
  const auto upper = _sign->findChildByName<VortElementContainer>("inst_upper");
  // The middle star is thus child 2 and the right one child 1, which makes _stars run from left to
  // right.
  constexpr std::array<int, Stars> Places = {0, 2, 1};  // the art has the first, third and second star
  for (std::size_t star = 0; star < Stars; ++star) {
    _stars[star] = upper->getChildAt(Places[star]);
    _stars[star]->visible = false;
  }
  // Multiplied into the scale from the art. landNextStar later reads the result as the size to
  // land at.
  _stars[1]->setScaleX(MiddleStarScale * _stars[1]->scaleX());
  _stars[1]->setScaleY(MiddleStarScale * _stars[1]->scaleY());
  addButtons();
  if (_result.isCleared) {
    constexpr int Faces = 3;  // all but Bramwick, who never cheers
    raiseCharacter(*this, {.symbol = "link_character_lookLeft",
                           .frame = 2 + _result.hole->id % Faces,
                           .place = {862, 528},
                           .delaySeconds = DropSeconds});
  } else {
    raiseCharacter(
        *this,
        {.symbol = "link_bramwick_happy", .scale = 0.8, .place = {845, 410}, .delaySeconds = DropSeconds});
  }
}

std::shared_ptr<Clip> ScoreSign::drawnSign() const {
  constexpr std::uint32_t Red = 0xD3142F;
  constexpr int NotMet = 1, Met = 2;
  const auto art = Platform::the().symbols->create("link_HoleLaunch");
  const auto upper = art->findAs<Clip>("inst_upper");
  // Set before the fields are looked up, since a clip's children can differ from frame to frame.
  upper->gotoAndStop(2);
  for (const char* unused : {"inst_backBtn", "inst_heart", "inst_heartPaper", "OKButton", "inst_check2"}) {
    if (const auto piece = art->find(unused)) piece->visible = false;
  }
  if (!_result.isCleared) {
    const auto headline = upper->findAs<TextField>("inst_score");
    // Both formats take the colour, the default for text that is set later and the other for what
    // stands there already.
    headline->setDefaultTextFormat(headline->defaultTextFormat().with({.color = Red}));
    headline->setTextFormat({.color = Red});
  }
  write(*upper, "inst_score", _result.headline);
  write(*upper, "inst_Objective", L["CLEAR_ALL_CARDS"]);
  write(*upper, "inst_Objective2", _result.remark);
  upper->findAs<Clip>("inst_check")->gotoAndStop(_result.hasClearedAll ? Met : NotMet);
  return art;
}

// The buttons hang on _sign and so move with it. A hole not cleared offers a retry, a cleared one
// without a next hole only a replay, and otherwise there are both replay and next.
void ScoreSign::addButtons() {
  const auto add = [this](const char* name, const ButtonStyle& style, std::optional<std::string> label,
                          const Listener& onTap, double x, double y) {
    const auto button = _sign->addChild(make<Button>(style, std::move(label), onTap));
    button->name = name;
    // The x passed in is the button's middle: 200 wide at 420, it begins at 320, plus its own
    // offset.
    button->setX(x - button->width() / 2 + button->offsetX());
    button->setY(y);
  };
  if (!_result.isCleared)
    return add("retry", ButtonStyle::OrangeXLarge, L["RETRY"], bind(&ScoreSign::onReplay), 420, 558);
  if (!_result.next)
    return add("retry", ButtonStyle::OrangeXLarge, L["PLAY_AGAIN"], bind(&ScoreSign::onReplay), 420, 558);
  add("replay", ButtonStyle::Replay, std::nullopt, bind(&ScoreSign::onReplay), 216, 562);
  add("next", ButtonStyle::OrangeXLarge, L["NEXT"], bind(&ScoreSign::onNext), 428, 558);
}

void ScoreSign::landNextStar() {
  constexpr double Seconds = 0.22, FromScale = 4;
  // Ends the chain when the sign has left the stage or the earned stars are up. _result.stars must
  // not exceed 3, the size of _stars.
  if (!onStage() || _landed >= _result.stars) return;
  const auto& star = _stars[static_cast<std::size_t>(_landed)];
  // Read before the motion changes them, as they are the size to end at: a star of scale 1.24
  // starts at 4.96.
  const double scaleX = star->scaleX(), scaleY = star->scaleY();
  star->visible = true;
  GenericEaser::ease(star, Seconds, GenericEaser::ACCEL, bind(&ScoreSign::starLanded))
      ->addProp("scaleX", FromScale * scaleX, scaleX)
      ->addProp("scaleY", FromScale * scaleY, scaleY)
      ->addProp("alpha", 0, 1)
      ->outliveHole();
}

void ScoreSign::starLanded() {
  constexpr std::array<const char*, Stars> Sounds = {
      SoundEffects::HoleScoreStar1, SoundEffects::HoleScoreStar2, SoundEffects::HoleScoreStar3};
  constexpr double SparkSeconds = 0.2, Knock = 6, KnockSeconds = 0.12;
  if (!onStage()) return;
  const auto& star = _stars[static_cast<std::size_t>(_landed)];
  SoundEffects::play(Sounds[static_cast<std::size_t>(_landed)]);
  Sparks::burst(*star->parent(), {star->x(), star->y()}, SparkSeconds, Particles::LargeBurstConfig);
  bounce(Knock, KnockSeconds);
  // Raised only now, because the star and its sound are looked up with the old value. With two
  // stars earned it reaches 2, and the next call of landNextStar returns at once.
  ++_landed;
  TimeMan::callAfter(bind(&ScoreSign::landNextStar), StarSeconds, 1, false, TimeMan::Lifetime::Program);
}

void ScoreSign::onNext() {
  play(_result.next);
}

void ScoreSign::onReplay() {
  play(_result.hole);
}

void ScoreSign::show() {
  KestrinTarvo::GameStage->getLayerBase()->addChild(self(this));
  SoundEffects::play(SoundEffects::HoleScoreDialogDrop);
  // _sign is made in setUp, which must have run by this point.
  GenericEaser::ease(_sign, DropSeconds, GenericEaser::ACCEL, bind(&ScoreSign::dropped))
      ->addProp("y", AboveScreen, SignY)
      ->outliveHole();
  TimeMan::callAfter(bind(&ScoreSign::landNextStar), FirstStarSeconds, 1, false, TimeMan::Lifetime::Program);
}

// The ropes stop it.
void ScoreSign::dropped() {
  constexpr double Up = -26, Seconds = 0.25;
  bounce(Up, Seconds);
}

void ScoreSign::bounce(double distance, double seconds) {
  // close clears interactive, which keeps a late bounce from pulling the sign back while it flies
  // out.
  if (!interactive) return;  // on its way out
  const auto motion = GenericEaser::ease(_sign, seconds, GenericEaser::WAVE);
  motion->Reset = true;
  // Measured from SignY and not from the present y, so repeated knocks cannot add up: the drop
  // swings to -116, a star to -84.
  motion->addProp("y", SignY, SignY + distance)->outliveHole();
}

void ScoreSign::close() {
  // Only its own entry is cleared; another dialog registered there stays.
  if (GenericDialog::OpenDialog.get() == this) GenericDialog::OpenDialog.reset();
  interactive = false;
  // Takes back the star still waiting for its turn.
  TimeMan::cancelCall(bind(&ScoreSign::landNextStar));
  GenericEaser::ease(_sign, LeaveSeconds, GenericEaser::ACCEL)
      ->addProp("y", SignY, AboveScreen)
      ->outliveHole();
  GenericEaser::fadeOut(self(this), LeaveSeconds, nullptr, true)->outliveHole();
}
