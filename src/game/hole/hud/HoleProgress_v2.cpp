/*
 * Slides a banner up over the current hole, sweeps light across its letters, drops it again and
 * then runs the caller's callback. The steps are a chain of callbacks: show, dip, arrived, hide,
 * drop, done, where the end of the first sheen leads from arrived to hide. A call to hide can end
 * the stay early, and the "clear" event of HoleTime breaks the chain off through cleanup, without
 * the callback. Left alone, a banner takes 0.3 s to come, 2 s to rest and 0.3 s to leave.
 */
#include "game/hole/hud/HoleProgress_v2.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/HoleOutcome.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/kit/assets/TextStyles.h"
#include "game/kit/assets/Textures.h"
#include "game/kit/ui/RewardAnimation.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr double Middle = AppBase::ScreenHeight / 2.0, AboveMiddle = 40;  // where it rests

// An empty list has no index to draw, so it gives an empty key, and buildTexts then leaves the
// cheer out.
std::string randomKey(const ValueList& keys) {
  if (keys.empty()) return "";
  return keys[Util::randUint(static_cast<std::uint32_t>(keys.size()))].text();
}

}  // namespace

HoleProgress_v2::Ptr HoleProgress_v2::show(const Callback<>& onComplete) {
  const auto banner = make<HoleProgress_v2>(onComplete);
  banner->show();
  return banner;
}

void HoleProgress_v2::setUp() {
  // The copy is needed because hide empties CurrentProgress while it still names that banner.
  if (const auto previous = CurrentProgress) previous->hide();
  CurrentProgress = self(this);
  interactive = false;

  const PlayBoard& board = *PlayBoard::current();
  _currentRound = board.CurrentRound;
  _par = board.Hole->par();
  _isSuccess = board.outcome().isWon();
  buildRays();
  buildTexts();
  setX(AppBase::ScreenWidth / 2.0);
  setY(hiddenY());

  const Rect screen = AppBase::fullScreen();
  // Kept beside the banner and not inside it, so that it stays still while the banner moves.
  // cleanup must therefore take it away separately.
  _clickShield = make<VortRect>(static_cast<int>(screen.width), static_cast<int>(screen.height), 0x000000);
  _clickShield->setX(screen.x);
  _clickShield->setY(screen.y);
  _clickShield->setAlpha(0);
}

double HoleProgress_v2::hiddenY() const {
  // The letters are centred near the banner's origin, so a whole picture height below the edge
  // hides them. This needs _strokeText, which is why setUp calls buildTexts first.
  return AppBase::ScreenHeight + _strokeText->texture()->Height();
}

void HoleProgress_v2::buildRays() {
  constexpr int Rays = 15, DegreesPerSecond = 60;
  constexpr double HalfWidth = 100, HalfHeight = 40, ScaleX = 2, ScaleY = 1.2;
  _rays = addChild(make<RewardAnimation>(nullptr, Rays, DegreesPerSecond, HalfWidth, HalfHeight, _isSuccess));
  _rays->setScaleX(ScaleX);
  _rays->setScaleY(ScaleY);
}

// Rounds count from 0: round 1 of par 3 reads as stroke 2 of 3, and round 3 as complete.
// buildDynamicPlacard has put the letters at the middle of the screen in another layer, so they
// are moved into the banner and placed anew.
void HoleProgress_v2::buildTexts() {
  constexpr double FontScale = 0.8, Y = -2, YAboveCheer = -22;
  constexpr double SheenWidth = 50, SheenAlpha = 0.2, Sheen2Width = 25, Sheen2Alpha = 0.4;
  const std::string text =
      _currentRound < _par
          ? LocalizedStrings::fill(L["STROKE_PROGRESS"], {{"%x%", std::to_string(_currentRound + 1)},
                                                          {"%y%", std::to_string(_par)}})
          : L["HOLE_COMPLETE"];
  const std::string cheer = pickCheer();
  _strokeText = addChild(PlacardImages::buildDynamicPlacard(text, FontScale));
  _strokeText->setX(0);
  _strokeText->setY(cheer.empty() ? Y : YAboveCheer);
  if (!cheer.empty()) addCheer(L[cheer]);

  // An unseen second image of the letters is the mask for both stripes. addSheen reads its place
  // and texture, so it has to exist first.
  _sheenMask = addImage(_strokeText->texture(), 0, _strokeText->y());
  _sheenMask->visible = false;
  _sheen = addSheen(SheenWidth, SheenAlpha);
  _sheen2 = addSheen(Sheen2Width, Sheen2Alpha);
}

// A key, or none.
std::string HoleProgress_v2::pickCheer() const {
  // Asked first, so the opening banner has a fixed greeting. A hole that ends without a win gets
  // no cheer.
  if (_currentRound == 0) return "GOOD_LUCK";
  if (_currentRound < _par) return randomKey(GameSettings::HoleStrokeProgressStrings);
  return _isSuccess ? randomKey(GameSettings::HoleCompleteSuccessStrings) : "";
}

void HoleProgress_v2::addCheer(const std::string& text) {
  constexpr int Width = 300, Height = 150, FontSize = 45;
  constexpr double Y = 45;
  const auto cheer = make<VortTextRendered>(
      Width, Height, text, TextStyles::getTextFormat(TextStyles::YELLOW_GAME, FontSize, TextAlign::Center));
  cheer->setFilters(TextStyles::getTextFilters(TextStyles::YELLOW_GAME, FontSize));
  cheer->center();
  cheer->setX(0);
  cheer->setY(Y);
  addChild(cheer);
}

// A slanted stripe of light, seen only on the letters. It waits at their left end.
std::shared_ptr<VortImage> HoleProgress_v2::addSheen(double width, double alpha) {
  constexpr double Slant = 40, Height = 2;  // of the letters' picture
  const auto& square = *Textures::SquareMask;
  const auto& letters = *_sheenMask->texture();
  // The texture is centred on its position, so half its width to the left is its edge. For a
  // picture 400 wide the stripe starts at -200, and sweep carries it to 200.
  const auto sheen = addImage(Textures::SquareMask, _sheenMask->x() - letters.Width() / 2, _sheenMask->y());
  sheen->center();
  sheen->setScaleX(width / square.Width());
  // Turned by 40 degrees, the stripe keeps about 0.77 of its length upright, so twice the letters'
  // height still spans them from top to bottom.
  sheen->setScaleY(Height * letters.Height() / square.Height());
  sheen->setRotation(Slant);
  sheen->setColorTransform({1, 1, 1, alpha, 255, 255, 0, 0});
  sheen->SourceBlend = sheen->DestinationBlend = BlendFactor::One;
  sheen->setMask(_sheenMask);
  return sheen;
}

void HoleProgress_v2::show() {
  constexpr double RisingPart = 0.75;
  const auto layer = KestrinTarvo::GameStage->getLayerBase();
  layer->addChild(_clickShield);
  layer->addChild(self(this));
  HoleTime::addEventListener("clear", bind(&HoleProgress_v2::cleanup));  // the hole may end at any time
  move(Middle - AboveMiddle, ENTER_TIME * RisingPart, GenericEaser::ACCEL, bind(&HoleProgress_v2::dip));
}

// Starts from the present y, so a motion that cuts off another goes on without a jump. The running
// one is ended first, or two would write y at once.
void HoleProgress_v2::move(double toY, double seconds, const Easer& easer, const Callback<>& onDone) {
  if (_inOutAnim) _inOutAnim->terminate();
  _inOutAnim = HoleEaser::ease(self(this), seconds, easer, onDone)->addProp("y", y(), toY);
}

void HoleProgress_v2::dip() {
  constexpr double DippingPart = 0.25;
  move(Middle, ENTER_TIME * DippingPart, GenericEaser::WAVE, bind(&HoleProgress_v2::arrived));
  _inOutAnim->Reset = true;
}

// The second stripe starts at 0.6 s and crosses in 0.6 s. It overtakes the slow first one at about
// 0.86 s and is through at 1.2 s, when the rays end.
void HoleProgress_v2::arrived() {
  constexpr double TimeToEndRays = 1.2, TimeToSurge = 0.6, SweepSeconds = 2;
  _rays->start(true);
  HoleTime::callAfter(bind(&HoleProgress_v2::endRays), TimeToEndRays);
  HoleTime::callAfter(bind(&HoleProgress_v2::surge), TimeToSurge);
  _sheenAnim = sweep(_sheen, SweepSeconds, bind(&HoleProgress_v2::hide));
}

void HoleProgress_v2::endRays() {
  if (const auto rays = std::exchange(_rays, nullptr)) rays->stop(true);
}

void HoleProgress_v2::surge() {
  constexpr double SweepSeconds = 0.6;
  if (_rays) _rays->raySurge();
  // hide may have come during the wait. It has ended the stripes by then, and no new one may start
  // on a leaving banner.
  if (!_closing) _sheenAnim2 = sweep(_sheen2, SweepSeconds);
}

GenericEaser::Ptr HoleProgress_v2::sweep(const std::shared_ptr<VortImage>& sheen, double seconds,
                                         const Callback<>& onDone) {
  return HoleEaser::ease(sheen, seconds, GenericEaser::LINEAR, onDone)
      ->addProp("x", sheen->x(), sheen->x() + _sheenMask->texture()->Width());
}

void HoleProgress_v2::hide() {
  constexpr double RisingPart = 0.1;
  if (std::exchange(_closing, true)) return;
  if (CurrentProgress.get() == this) CurrentProgress.reset();
  endSheens();
  move(y() - AboveMiddle, EXIT_TIME * RisingPart, GenericEaser::POWERINOUT, bind(&HoleProgress_v2::drop));
}

void HoleProgress_v2::endSheens() {
  for (const auto& sheen : {std::exchange(_sheenAnim, nullptr), std::exchange(_sheenAnim2, nullptr)}) {
    if (sheen) sheen->terminate();
  }
}

void HoleProgress_v2::drop() {
  constexpr double DroppingPart = 0.9;
  move(hiddenY(), EXIT_TIME * DroppingPart, GenericEaser::POWERIN, bind(&HoleProgress_v2::done));
}

void HoleProgress_v2::done() {
  // cleanup empties _onComplete, so a copy is taken first. It runs last, when this banner is
  // already gone.
  const Callback<> onComplete = _onComplete;
  cleanup();
  onComplete();
}

void HoleProgress_v2::cleanup() {
  // The lines below give up references to this banner, and the last of them could free it while
  // its members are still in use.
  const auto keepAlive = shared_from_this();
  // A newer banner may have taken this place while the present one was leaving, and it must stay
  // there.
  if (CurrentProgress.get() == this) CurrentProgress.reset();
  HoleTime::removeEventListener("clear", bind(&HoleProgress_v2::cleanup));
  HoleTime::cancelCall(bind(&HoleProgress_v2::endRays));
  HoleTime::cancelCall(bind(&HoleProgress_v2::surge));
  endSheens();
  if (const auto motion = std::exchange(_inOutAnim, nullptr)) motion->terminate();
  if (const auto rays = std::exchange(_rays, nullptr)) rays->stop();
  _clickShield->removeFromParent();
  removeChildren();
  removeFromParent();
  _onComplete = nullptr;
  _strokeText = _sheenMask = _sheen = _sheen2 = nullptr;
}
