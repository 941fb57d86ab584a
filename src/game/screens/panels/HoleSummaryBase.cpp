/*
 * Builds and moves the board that the panels around a hole share, together with its heart, its
 * character and the friends' scores. The order of building matters: makeArt creates the clip and
 * the back button, the texts are written into the clip, convertArt turns it into stage elements,
 * and buttons can follow only then, because they hang on _content. Slides are remembered through
 * weak handles, so a new one can stop the one before. The character's height depends on whether a
 * leaderboard exists, so its arrival raises him again.
 */
#include "game/screens/panels/HoleSummaryBase.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "game/kit/ui/ConsumeHeartAnimation.h"
#include "game/screens/panels/HoleLeaderboard.h"
#include "game/services/friends/FriendsList.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "platform/display/TextField.h"
#include "renderer/VortUtils.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortStage.h"

namespace {

constexpr double CharacterHiddenY = AppBase::ScreenHeight + 250;
constexpr Point BoardAt{93, -90};

// One line or two: the text stands in the middle of its box.
void writeObjective(const std::shared_ptr<TextField>& field, std::string_view text) {
  Util::setText(field, LocalizedStrings::toUpperCase(text));
  // A text 40 high in a box of 60 moves down by 10. The shift is added to the present y, so
  // writing the same field twice would move it twice.
  field->setY(field->y() + (field->boxHeight() - field->textHeight()) / 2);
}

}  // namespace

HoleSummaryBase::HoleSummaryBase(Hole hole) : _hole(std::move(hole)) {}

// Building.

std::shared_ptr<Clip> HoleSummaryBase::makeArt(int frame, const Listener& onBackToMap) {
  const auto art = Platform::the().symbols->create("link_HoleLaunch");
  art->findAs<Clip>("inst_upper")->gotoAndStop(frame);
  // The button is made here, while the clip still has its placeholder, but it joins _content only
  // in convertArt.
  _backToMapButton = ButtonUtils::swapMCForButton(art->find("inst_backBtn"), ButtonStyle::BackToMap,
                                                  std::nullopt, onBackToMap);
  _backToMapButton->name = "back";
  return art;
}

std::vector<std::shared_ptr<TextField>> HoleSummaryBase::writeObjectives(const Clip& art) const {
  constexpr double AloneLower = 22;
  const auto first = art.findAs<TextField>("inst_Objective"),
             second = art.findAs<TextField>("inst_Objective2");
  writeObjective(first, _hole->getChallengeDescription());
  const std::string challenge = _hole->getChallengeType();
  // With a single goal the second field is hidden and the first moves 22 lower. The size of the
  // answer tells the caller which case it is.
  if (challenge.empty() || challenge == "clearTab") {
    second->visible = false;
    first->setY(first->y() + AloneLower);
    return {first};
  }
  writeObjective(second, L["CLEAR_ALL_CARDS"]);
  return {first, second};
}

void HoleSummaryBase::convertArt(const std::shared_ptr<Clip>& art, std::vector<std::string> movingPieces) {
  // The heart and its paper are named for every panel, whatever pieces the caller adds, because
  // the lookups below need them as children of their own.
  movingPieces.insert(movingPieces.begin(), {art->name, "inst_heart", "inst_heartPaper"});
  _content = addChild(VortUtils::spriteToVortElement(art, movingPieces));
  _content->setX(BoardAt.x);
  _content->setY(BoardAt.y);
  _upper = _content->getChildByName<VortElementContainer>("inst_upper");
  _heartPaper = _upper->getChildByName<VortImage>("inst_heartPaper");
  _heart = _upper->getChildByName<VortImage>("inst_heart");
  _heart->visible = false;
  _content->addChild(_backToMapButton);
}

std::shared_ptr<Button> HoleSummaryBase::addButton(const char* name, const ButtonStyle& style,
                                                   std::optional<std::string> label, const Listener& onTap,
                                                   Point place, double turn, double textMargin) {
  const auto button = _content->addChild(make<Button>(style, std::move(label), onTap, textMargin));
  button->name = name;
  button->setX(place.x);
  button->setY(place.y);
  button->setRotation(turn);
  return button;
}

// The character.

void HoleSummaryBase::makeCharacter() {
  constexpr double Scale = 0.5;
  const auto art = Platform::the().symbols->create("link_character_lookLeft");
  // Frames count from 1: with ten frames, a draw of 3.7 is cut to 3 and shows frame 4.
  art->gotoAndStop(1 + static_cast<int>(Util::randNumber(art->totalFrames())));
  art->setScaleX(Scale);
  art->setScaleY(Scale);
  _character = make<VortImage>(VortUtils::displayObjectToTexture(art));
  _character->name = "character";
  _character->interactive = false;
}

void HoleSummaryBase::slideInCharacter() {
  constexpr double X = 880;
  // A panel may have made no character, and as this call is timed, the panel may have lost its
  // parent by now.
  if (!_character || !parent()) return;
  // Right above the panel, and so under any dialog that has opened meanwhile.
  parent()->addChildAt(_character, parent()->getChildIndex(this) + 1);
  _character->setX(X);
  _character->setY(CharacterHiddenY);
  raiseCharacter();
}

// He is a bust, whose lower end the screen's edge or the scoreboard must hide.
void HoleSummaryBase::raiseCharacter() {
  constexpr double AboveLeaderboardY = 470, RestingY = 520, Seconds = 0.3;
  if (!_character || !_character->onStage()) return;
  // A slide that is still running is stopped, or two easers would write y at the same time. The
  // new one starts from the present y, so he does not jump.
  if (const auto slide = _characterSlide.lock()) slide->terminate();
  _characterSlide = GenericEaser::ease(_character, Seconds, GenericEaser::BOUNCE)
                        ->addProp("y", _character->y(), _leaderboard ? AboveLeaderboardY : RestingY);
}

void HoleSummaryBase::slideOutCharacter() {
  constexpr double Seconds = 0.2;
  // He may not have come in yet. Without this a pending call could still bring him up while the
  // panel leaves.
  TimeMan::cancelCall(bind(&HoleSummaryBase::slideInCharacter));
  if (const auto slide = _characterSlide.lock()) slide->terminate();
  if (!_character) return;
  GenericEaser::ease(_character, Seconds, GenericEaser::BACKIN)
      ->addProp("y", _character->y(), CharacterHiddenY);
}

// The board.

void HoleSummaryBase::makeRoomFor(EventDispatcher& dialog) {
  // The lifted board rests at -90 - 650 = -740. Each lifted panel listens for the dialog's removal
  // and then slides back to -90.
  constexpr double LiftedY = BoardAt.y - 650;
  const auto layer = KestrinTarvo::GameStage->getLayerBase();
  for (int i = 0; i < layer->numChildren(); ++i) {
    const auto panel = std::dynamic_pointer_cast<HoleSummaryBase>(layer->getChildAt(i));
    // The layer holds other elements too, and a panel on its way out must not be pulled back by a
    // new slide.
    if (!panel || panel->isClosing()) continue;
    panel->slideBoard(LiftedY);
    dialog.addEventListener("removedFromStage", panel->bind(&HoleSummaryBase::lowerBoard));
  }
}

void HoleSummaryBase::lowerBoard() {
  slideBoard(BoardAt.y);
}

void HoleSummaryBase::slideBoard(double y) {
  constexpr double Seconds = 0.3;
  // Lifting and lowering can overlap when a dialog closes quickly. The old slide is stopped and
  // the new one begins where the board is at that moment.
  if (const auto slide = _boardSlide.lock()) slide->terminate();
  _boardSlide = GenericEaser::ease(_content, Seconds, GenericEaser::DEACCEL)->addProp("y", _content->y(), y);
}

// The rest.

void HoleSummaryBase::showLeaderboard() {
  // The call usually comes from a timer, so the panel may be gone or closing by now. A leaderboard
  // that is already there is kept, which makes repeated calls harmless.
  if (!onStage() || _closing || _hole->isTutorial() || _leaderboard) return;
  _leaderboard = make<HoleLeaderboard>(_hole, FriendsList::getFriendsByScore(_hole->id));
  // The character stands right above the panel in the layer, so the leaderboard has to go above
  // him to cover his lower end. Without him it goes above the panel itself.
  _leaderboard->showAbove(_character && _character->onStage() ? static_cast<VortElement&>(*_character)
                                                              : *this);
  // This has to follow the assignment: with _leaderboard set he rises to 470, without it he would
  // stay at 520.
  raiseCharacter();
}

void HoleSummaryBase::consumeHeart(const Callback<>& onDone) {
  // The heart is placed anew for each use, because a panel may have moved the paper after the
  // conversion.
  _heart->setX(_heartPaper->x());
  _heart->setY(_heartPaper->y());
  ConsumeHeartAnimation::consumeHeart(_heart, _heartPaper, HeartScale, 1, onDone);
}

void HoleSummaryBase::onLeaving() {
  slideOutCharacter();
  TimeMan::cancelCall(bind(&HoleSummaryBase::showLeaderboard));
  // The member is emptied before the close, so cleanup finds nothing left to clean a second time.
  if (const auto leaderboard = std::exchange(_leaderboard, nullptr)) leaderboard->close();
}

void HoleSummaryBase::cleanup() {
  // He is a child of the panel's parent, not of the panel, so he would stay behind if he were not
  // removed here.
  if (const auto character = std::exchange(_character, nullptr)) character->removeFromParent();
  if (const auto leaderboard = std::exchange(_leaderboard, nullptr)) leaderboard->cleanup();
  DialogBase::cleanup();
}
