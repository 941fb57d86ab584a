/*
 * Builds a board from the shared failure art, puts live buttons in its marked places and runs a
 * chain of timers that makes a peeking head blink. initDialog lays everything out, moveIn drops
 * the board in, and onVisible sends the head out, whose arrival starts the blinking. From then on
 * startBlinking, blink and openEyes schedule one another through TimeMan until onLeaving cancels
 * them. Each button closes the dialog, and two of them then act on the board, which is held weakly
 * and checked first.
 */
#include "game/hole/prompts/ChallengeFailDialog.h"

#include <utility>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/courses/Daily.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/prompts/FailureBoard.h"
#include "game/hole/store/StoreLook.h"
#include "game/kit/ui/ArtText.h"
#include "game/kit/ui/Button.h"
#include "game/kit/ui/ButtonUtils.h"
#include "platform/core/Platform.h"
#include "platform/display/Clip.h"
#include "platform/display/SymbolLibrary.h"
#include "renderer/VortUtils.h"

void ChallengeFailDialog::open(const std::shared_ptr<PlayBoard>& board) {
  make<ChallengeFailDialog>(board)->show();
}

void ChallengeFailDialog::closeOpenDialog() {
  if (const auto dialog = findOpen<ChallengeFailDialog>()) dialog->close();
}

void ChallengeFailDialog::initDialog() {
  constexpr double ShownY = 350;
  const auto art = FailureBoard::art(FailureBoard::ChallengeFailed, "OH_NO");
  writeArtText(*art, "inst_youveRunOutOfCardsTxt", L["CHALLENGE_NOT_ENOUGH_MOVES"]);
  writeArtText(*art, "inst_finishAndWinTxt", L["CHALLENGE_FAILED_TIP"]);
  if (Daily::isDaily(_board.lock()->Hole->id)) {  // it has cost no life to win back
    // These go before the art is turned into an element below, so they are not part of the
    // finished board.
    for (const char* name : {"inst_tip", "inst_shadow", "inst_finishAndWinTxt"})
      art->find(name)->removeFromParent();
  }

  const auto addButton = [&](const char* place, const ButtonStyle& style, std::optional<std::string> label,
                             const Listener& onTap) {
    addChild(ButtonUtils::swapMCForButton(art->find(place), style, std::move(label), onTap))->name = place;
  };
  addButton("inst_replay", ButtonStyle::Replay, {}, bind(&ChallengeFailDialog::onReplay));
  addButton("inst_keepGoing_btn", ButtonStyle::OrangeBig,
            LocalizedStrings::toUpperCase(L["KEEP_GOING_BASIC"]), bind(&ChallengeFailDialog::onKeepGoing));
  addButton("inst_backToMap", ButtonStyle::BackToMap, {}, bind(&ChallengeFailDialog::onBackToMap));
  // Index 0 puts the board behind the buttons added above, and addBramwick then puts the head at 0
  // too, behind the board.
  addChildAt(VortUtils::spriteToVortElement(art, {"inst_BG"}), 0);
  addBramwick();
  StoreLook::place(*this, {AppBase::ScreenWidth / 2.0, ShownY});
}

void ChallengeFailDialog::moveIn(const Callback<>& onArrived) {
  constexpr double Seconds = 0.3;
  dropIn(onArrived, Seconds);
}

void ChallengeFailDialog::onLeaving() {
  constexpr double RetreatSeconds = 0.2;
  _bramwickAnim.moveTo(_bramwick, "x", 0, RetreatSeconds);
  // One of these calls is pending at a time, and which one depends on the moment, so all three are
  // cancelled. Otherwise the chain would go on for a dialog that is leaving.
  TimeMan::cancelCall(bind(&ChallengeFailDialog::startBlinking));
  TimeMan::cancelCall(bind(&ChallengeFailDialog::blink));
  TimeMan::cancelCall(bind(&ChallengeFailDialog::openEyes));
}

// Bramwick.

void ChallengeFailDialog::addBramwick() {
  constexpr int Width = 300, Height = 190;
  constexpr double PivotShare = 0.85, Down = 50;
  const auto art = Platform::the().symbols->create("link_challengeFailedBramwick");
  const auto head =
      addChildAt(VortUtils::spriteToVortElement(art, {"inst_bramwick", "inst_eyelids"}, Width, Height), 0);
  head->setOffsetX(Width * PivotShare);
  head->setOffsetY(Height / 2.0);
  head->setY(Down);
  _eyelids = head->getChildByName("inst_eyelids");
  _eyelids->visible = false;
  _bramwick = head;
}

void ChallengeFailDialog::onVisible() {
  constexpr double PeekX = -275, Seconds = 1;
  _bramwickAnim.moveTo(_bramwick, "x", PeekX, Seconds, GenericEaser::POWEROUT,
                       bind(&ChallengeFailDialog::startBlinking));
}

// A burst of one to three blinks.
void ChallengeFailDialog::startBlinking() {
  constexpr double SingleBlinkChance = 0.6;
  _lastBlinkChance = SingleBlinkChance;
  blink();
}

void ChallengeFailDialog::blink() {
  constexpr double Seconds = 0.1;
  _eyelids->visible = true;
  TimeMan::callAfter(bind(&ChallengeFailDialog::openEyes), Seconds);
}

void ChallengeFailDialog::openEyes() {
  constexpr double ChanceStep = 0.35, SecondsWithinBurst = 0.05, LeastRestSeconds = 4, MostRestSeconds = 6;
  _eyelids->visible = false;
  // The burst is over. startBlinking comes after a rest of 4 to 6 seconds and resets the chance.
  if (Util::randNumber(1) < _lastBlinkChance) {
    return TimeMan::callAfter(bind(&ChallengeFailDialog::startBlinking),
                              Util::randRange(LeastRestSeconds, MostRestSeconds));
  }
  // The chance to stop is 0.6 after the first blink, 0.95 after the second and 1.3 after the
  // third, which a number up to 1 can't miss. So about 60% of bursts have one blink, 38% two and
  // 2% three.
  _lastBlinkChance += ChanceStep;
  TimeMan::callAfter(bind(&ChallengeFailDialog::blink), SecondsWithinBurst);
}

// The choices.

void ChallengeFailDialog::onReplay() {
  constexpr double Seconds = 0.3;
  // Taps end at once, so that no other choice can be made in the 0.3 seconds before replay runs.
  interactive = false;
  TimeMan::callAfter(bind(&ChallengeFailDialog::replay), Seconds);
}

void ChallengeFailDialog::replay() {
  close();
  // The board may have gone or finished its game during the wait, and then closing is all that
  // happens.
  if (const auto board = _board.lock(); board && !board->GameOver) board->restartGame();
}

void ChallengeFailDialog::onKeepGoing() {
  close();
}

void ChallengeFailDialog::onBackToMap() {
  close();
  if (const auto board = _board.lock(); board && !board->GameOver) board->abandonGame();
}
