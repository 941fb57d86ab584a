/*
 * Plays the landing of stars and marks on the result panel and starts whatever follows it.
 * initDialog sorts and hides the pieces, and moveIn sets off a chain of timed calls: star after
 * star, mark after mark, then the heart and the scores. endAnimation cuts the chain short and
 * shows all pieces at once. Until _hasAnimationEnded is set, a tap on next or replay just ends the
 * landing. _holdsLife tracks a life taken off the strip's display, and _hasSetOut lets the first
 * chosen way on win over later ones.
 */
#include "game/screens/panels/HoleScoreScreen.h"

#include <algorithm>
#include <array>
#include <numbers>
#include <utility>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/achievements/AchievementNotification.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/kit/assets/Music.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Shake.h"
#include "game/kit/ui/Button.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/panels/ReturnHeartAnimation.h"
#include "game/screens/title/TitleScreen.h"
#include "platform/display/Clip.h"
#include "platform/display/TextField.h"
#include "renderer/elements/VortStage.h"
#include "renderer/elements/VortTextRendered.h"

namespace {

constexpr double BetweenStarsSeconds = 0.2, BetweenChecksSeconds = 0.3;

// A goal and its mark, which stands before the text and has its colour.
void markObjective(TextField& text, Clip& check, bool isMet) {
  constexpr double BeforeText = 38;  // to the mark's middle
  constexpr int MissedFrame = 1, MetFrame = 2;
  constexpr std::uint32_t Red = 0xD3142F, Green = 0x1E8443;
  text.setTextFormat({.color = isMet ? Green : Red});
  check.gotoAndStop(isMet ? MetFrame : MissedFrame);
  // The text is centred in its box, so half the spare width leads to its left edge. With a box at
  // x 100 that is 300 wide and a text 200 wide, the mark goes to 100 + 50 - 38 = 112.
  check.setX(text.x() + (text.boxWidth() - text.textWidth()) / 2 - BeforeText);
  check.setY(text.y() + text.textHeight() / 2);
}

// It falls onto the panel from the player's side.
void landOnPanel(const std::shared_ptr<VortElement>& piece, const Callback<>& onImpact = nullptr) {
  constexpr double FromScale = 6, Seconds = 0.3, FadeSeconds = 0.2;
  piece->visible = true;
  // The piece's present scale is the target, so a star that was enlarged beforehand lands at its
  // enlarged size.
  GenericEaser::ease(piece, Seconds, GenericEaser::BOUNCE)
      ->addProp("scaleX", FromScale, piece->scaleX())
      ->addProp("scaleY", FromScale, piece->scaleY());
  GenericEaser::fadeIn(piece, FadeSeconds, 1, onImpact);
}

}  // namespace

HoleScoreScreen::HoleScoreScreen(const PlayBoard& finished)
    : HoleSummaryBase(finished.Hole), _outcome(finished.outcome()) {}

std::shared_ptr<HoleScoreScreen> HoleScoreScreen::instance() {
  return findOpen<HoleScoreScreen>();
}

// Building.

void HoleScoreScreen::initDialog() {
  constexpr int AfterPlay = 2;
  callOnClose(&WayOn::goOn);
  // Both holds last until showLeaderboard or onLeaving clears them, so they are released whether
  // the landing runs out or the panel leaves first.
  _quiet = {AchievementNotification::takePlace("stars"), KestrinTarvo::Singleton->words.hold("stars")};
  const auto art = makeArt(AfterPlay, bind(&HoleScoreScreen::onBackToMap));
  // Score and marks are written while the art is still a clip. collectPieces comes after the
  // conversion, because it looks for the pieces among the children of _upper.
  Util::setText(art->findAs<TextField>("inst_score"), Util::numberFormat(_outcome.score));
  markObjectives(*art);
  convertArt(art, {"inst_Star", "inst_check", "inst_check2"});
  collectPieces();
  addButtons();
  makeCharacter();
}

void HoleScoreScreen::markObjectives(const Clip& art) const {
  const auto texts = writeObjectives(art);
  const auto secondCheck = art.findAs<Clip>("inst_check2");
  // writeObjectives answers one field or two. With one, front and back are the same field, so the
  // second mark is hidden and must not be set from it.
  secondCheck->visible = texts.size() > 1;
  markObjective(*texts.front(), *art.findAs<Clip>("inst_check"), _outcome.hasMetChallenge);
  if (secondCheck->visible) markObjective(*texts.back(), *secondCheck, _outcome.hasClearedAll);
}

void HoleScoreScreen::collectPieces() {
  constexpr double MiddleStarScale = 1.24;  // all three show the picture of the first
  for (int i = 0; i < _upper->numChildren(); ++i) {
    const auto piece = _upper->getChildAt(i);
    const bool isStar = piece->name == "inst_Star";
    if (!isStar && !piece->name.starts_with("inst_check")) continue;
    piece->visible = false;
    (isStar ? _stars : _checks).push_back(piece);
  }
  while (_stars.size() < 3) _stars.push_back(_upper->getChildByName("inst_Star"));  // reports it
  // landNextCheck takes an entry before it compares the count, so the list needs at least one.
  if (_checks.empty()) _checks.push_back(_upper->getChildByName("inst_check"));
  std::swap(_stars[1], _stars[2]);  // the art has the middle one last, on top
  // The scaling comes before the cut below, as index 1 is certain to exist only while the list is
  // still full.
  _stars[1]->setScaleX(MiddleStarScale * _stars[1]->scaleX());
  _stars[1]->setScaleY(MiddleStarScale * _stars[1]->scaleY());
  // Pieces cut from the list stay hidden, since both the landing and endAnimation go through the
  // list alone. Two stars earned keep the left and the middle one; a hole that was not won keeps
  // none.
  _stars.resize(_outcome.isWon() ? std::min(_stars.size(), static_cast<std::size_t>(_outcome.stars())) : 0);
}

void HoleScoreScreen::addButtons() {
  constexpr double Turn = -1.5, IconScale = 0.8, PaperBeforeRetry = 184;
  constexpr double RoomForIcon = 22, TextMargin = 38;  // in the button
  constexpr Point RetryAt{430, 570}, IconAt{14, 24};
  const Listener replay = bind(&HoleScoreScreen::onReplay);
  if (_outcome.isWon()) {
    addButton("next", ButtonStyle::OrangeLarge, L["NEXT"], bind(&HoleScoreScreen::onNext), {530, 570}, Turn);
    addButton("replay", ButtonStyle::Replay, std::nullopt, replay, {277, 568});
    *KestrinTarvo::TriggerRatingDialog = true;
    return;
  }
  const auto retry =
      addButton("retry", ButtonStyle::OrangeXLarge, L["RETRY"], replay, RetryAt, Turn, TextMargin);
  retry->label()->setX(retry->label()->x() + RoomForIcon);
  const auto icon = retry->addChild(make<Button>(ButtonStyle::Replay));
  icon->setHit(nullptr);  // its presses are those of the button under it
  icon->setX(IconAt.x);
  icon->setY(IconAt.y);
  icon->setScaleX(IconScale);
  icon->setScaleY(IconScale);
  // The heart's paper moves to the left of the wide button, to 430 - 184 = 246. consumeHeart later
  // reads the heart's starting place from it.
  _heartPaper->setX(RetryAt.x - PaperBeforeRetry);
}

// The landing.

void HoleScoreScreen::moveIn(const Callback<>& onArrived) {
  // The strip is due at 0.5 seconds and the first star at 0.7, so the life is already off the
  // display when the landing begins.
  constexpr double CharacterSeconds = 0.1, StripSeconds = 0.5, FirstStarSeconds = 0.7;
  dropIn(onArrived);
  SoundEffects::play(SoundEffects::HoleScoreDialogDrop);
  TimeMan::callAfter(bind(&HoleScoreScreen::slideInCharacter), CharacterSeconds);
  TimeMan::callAfter(bind(&HoleScoreScreen::showStrip), StripSeconds);
  // The back key may have ended it while the panel was still being drawn.
  if (!_hasAnimationEnded) TimeMan::callAfter(bind(&HoleScoreScreen::landNextStar), FirstStarSeconds);
}

void HoleScoreScreen::showStrip() {
  if (!onStage()) return;
  TitleScreen::showNotificationStrip(true);
  // After an early end no life is taken off any more: endAnimation has already run showLifeAgain,
  // and the cancelled chain will not reach giveHeart.
  if (!_outcome.givesLifeBack() || _hasAnimationEnded) return;
  _holdsLife = true;
  TitleScreen::getNotificationStrip()->decrementLives(1);
}

void HoleScoreScreen::landNextStar() {
  constexpr std::array Sounds = {SoundEffects::HoleScoreStar1, SoundEffects::HoleScoreStar2,
                                 SoundEffects::HoleScoreStar3};
  // Each call lands one star and books the next call, 0.2 seconds later. Once the stars are
  // through, or at once if there are none, the marks take over.
  if (_starsLanded == _stars.size())
    return TimeMan::callAfter(bind(&HoleScoreScreen::landNextCheck), BetweenChecksSeconds);
  SoundEffects::play(Sounds[_starsLanded]);
  landOnPanel(_stars[_starsLanded++], bind(&HoleScoreScreen::shake));
  TimeMan::callAfter(bind(&HoleScoreScreen::landNextStar), BetweenStarsSeconds);
}

void HoleScoreScreen::shake() {
  constexpr int Distance = 4;
  constexpr double Seconds = 0.2;
  Shake::shake(_content, Util::randNumber(std::numbers::pi), Distance, Seconds);
}

void HoleScoreScreen::landNextCheck() {
  landOnPanel(_checks[_checksLanded++]);
  if (_checksLanded < _checks.size())
    return TimeMan::callAfter(bind(&HoleScoreScreen::landNextCheck), BetweenChecksSeconds);
  // The heart and the scores start together, 0.3 seconds after the last mark. endAnimation does
  // not cancel these two, but a late call does no harm: giveHeart returns when no life is held,
  // and the base shows no second leaderboard.
  TimeMan::callAfter(bind(&HoleScoreScreen::giveHeart), BetweenChecksSeconds);
  TimeMan::callAfter(bind(&HoleScoreScreen::showLeaderboard), BetweenChecksSeconds);
}

void HoleScoreScreen::showLeaderboard() {
  // This ends the landing even for a hole where the base shows no scores, such as a tutorial: from
  // here on the buttons act and the held messages may come.
  _hasAnimationEnded = true;
  _quiet.clear();
  HoleSummaryBase::showLeaderboard();
}

void HoleScoreScreen::endAnimation() {
  constexpr double LeaderboardSeconds = 0.1;
  // The flag is raised first, so that moveIn and showStrip, if they are still under way, do not
  // start the stars or take off a life after this.
  _hasAnimationEnded = true;
  TimeMan::cancelCall(bind(&HoleScoreScreen::landNextStar));
  TimeMan::cancelCall(bind(&HoleScoreScreen::landNextCheck));
  for (const auto& star : _stars) star->visible = true;
  for (const auto& check : _checks) check->visible = true;
  showLifeAgain();
  TimeMan::callAfter(bind(&HoleScoreScreen::showLeaderboard), LeaderboardSeconds);
}

// The life that comes back.

void HoleScoreScreen::giveHeart() {
  if (!_holdsLife || !onStage()) return;
  const Point start = stage()->globalToLocal(_checks.back()->localToGlobal({0, 0}));
  ReturnHeartAnimation::giveHeart(_heart->texture(), start, HeartScale,
                                  bind(&HoleScoreScreen::showLifeAgain));
}

void HoleScoreScreen::showLifeAgain() {
  // The heart's arrival, an early end, a replay and the leaving all come here. The exchange gives
  // the life back on the first call and makes the others do nothing.
  if (std::exchange(_holdsLife, false)) TitleScreen::getNotificationStrip()->incrementLives();
}

// The ways on.

void HoleScoreScreen::onBackToMap() {
  // Unlike next and replay, a single tap both ends the landing and leaves. Without the raised flag
  // agreesToClose would refuse.
  if (!_hasAnimationEnded) endAnimation();
  SoundEffects::play(SoundEffects::BackButton);
  leave();
}

void HoleScoreScreen::onNext() {
  if (!_hasAnimationEnded) return endAnimation();
  setOut(WayOn::Goal::NextHole);
  SoundEffects::play(SoundEffects::BackButton);
  leave();
}

void HoleScoreScreen::onReplay() {
  if (!_hasAnimationEnded) return endAnimation();
  // The goal is fixed before the heart animation, whose end closes the panel. Input is off
  // meanwhile, so a second tap cannot start another heart.
  setOut(WayOn::Goal::Replay);
  interactive = false;
  showLifeAgain();
  SoundEffects::play(SoundEffects::PlayNowBramwick);
  consumeHeart(bind(&HoleScoreScreen::leave));
}

bool HoleScoreScreen::agreesToClose() {
  if (!_hasAnimationEnded) {
    endAnimation();
    return false;
  }
  return true;
}

void HoleScoreScreen::onLeaving() {
  _quiet.clear();
  showLifeAgain();
  HoleSummaryBase::onLeaving();
  Music::stop();
}

// However it closes, the player goes on.
void HoleScoreScreen::beforeClose(const Callback<>& goOn) {
  // The map is the fallback. After next or replay has set out this changes nothing, while the map
  // button and any other way of closing get their goal here.
  setOut(WayOn::Goal::Map);
  goOn();
}

void HoleScoreScreen::setOut(WayOn::Goal goal) {
  if (!std::exchange(_hasSetOut, true)) WayOn::begin(_outcome, goal);
}
