/*
 * Decides which lesson a tableau opens with and shows it through TutorialDialog. startTutorial()
 * asks teach(), which tries the lessons in a fixed order; each one checks its own conditions,
 * shows its message and returns true, or returns false to let the next one try. Lessons for a new
 * player go by the hole's missing stars, one-time lessons by a mark in Settings, and the hazard
 * lesson by a flag of the hole. setupTutorial() works on the cards still to be dealt, so it has to
 * come before the deal, while the lessons about cards read the tableau that is already out.
 */
#include "game/hole/tutorial/Tutorial.h"

#include <algorithm>
#include <optional>
#include <string>

#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/core/settings/Settings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/OfHole.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/store/StoreInHoleItemBase.h"
#include "game/hole/tutorial/TutorialCardPointer.h"
#include "game/hole/tutorial/TutorialDialog.h"
#include "game/hole/tutorial/TutorialIntro.h"

namespace {

constexpr int HiLoHole = 1, CritterHole = 2, DrawPileHole = 3;
constexpr int AboveCardsY = 270, AboveStoreY = 450;  // of the message

OfHole<bool> hazardTutorialShown;

// That hole is in play, and the player has no star on it yet.
bool isNewAt(const GameBoard& board, int hole) {
  return board.Hole->id == hole && PlayerItems::getHoleStars(hole) == 0;
}

bool unlocksItem(int hole, int itemId) {
  const PremiumItems::Item* const item = PremiumItems::getItem(itemId);
  return item && item->min_holeid() == hole;
}

// A message that a tap on any of the things closes, as its button does.
TutorialDialog::Message messageAbout(const Tutorial::Highlights& things, const std::string& key, int y) {
  return {.text = L[key], .highlightThings = things, .closingThings = things, .y = y};
}

// Each lesson shows itself if it is due, and says whether it was.

void openHiLoLesson(GameBoard& board) {
  if (board.ClickableCards.empty()) return;
  const auto card = board.ClickableCards.front();
  const auto startPointers = [] {
    // Asks for the board anew, because this runs when the message is done and not while the lesson
    // is being opened.
    currentBoard()->setIdleTimeout(GameSettings::TutorialIdleTimeoutMillis);
    TutorialCardPointer::switches->Enabled = true;
  };
  // Two things are highlighted, but only the card closes the message, and the empty button key
  // leaves out the button.
  TutorialDialog::show({.text = L["TUTORIAL_HILO"],
                        .highlightThings = {board.VisibleDiscard, card},
                        .closingThings = {card},
                        .buttonKey = "",
                        .y = AboveCardsY,
                        .onDone = startPointers});
}

// The help fades: the third tableau points at nothing but the draw pile.
bool teachHiLo(GameBoard& board) {
  constexpr double TimeToFirstDiscard = 0.6;
  const bool helpsFully = board.CurrentRound < 2;
  // Set before the early return, because the later tableaus get no message but still need their
  // switches: rounds 0 and 1 have the arrow, from round 2 on only the draw button is pointed at.
  TutorialCardPointer::switches->ArrowEnabled = helpsFully;
  TutorialCardPointer::switches->DrawButtonOnly = !helpsFully;
  if (board.CurrentRound > 0 || board.ClickableCards.empty()) return false;
  // The hold travels inside the callback and keeps the cards from being tapped until the message
  // opens. It is released first, so taps come back even if openHiLoLesson() finds no card to show.
  const auto open = [noTaps = board.taps.hold("lesson")]() mutable {
    noTaps.release();
    openHiLoLesson(*currentBoard());
  };
  HoleTime::callAfter(open, TimeToFirstDiscard);
  // Reports the lesson as shown although it opens only 0.6 seconds later.
  return true;
}

TutorialDialog::Message critterMessage(const GameBoard& board, CritterKind kind) {
  Tutorial::Highlights cards;
  for (const auto& card : board.ClickableCards) {
    if (card->isCritter(kind)) cards.push_back(card);
  }
  return messageAbout(cards, findCritter(valueOf(kind))->lesson, AboveCardsY);
}

bool teachFirstCritters(GameBoard& board) {
  static constexpr CritterKind Tableaus[] = {CritterKind::BONUS_WORM, CritterKind::BONUS_SKYBALL,
                                             CritterKind::BONUS_EXPLOSIVE};
  // Rounds count from 0 and pick their critter by index: round 1 teaches the second entry, and
  // round 3 has none left.
  if (board.CurrentRound >= std::ssize(Tableaus)) return false;
  auto message = critterMessage(board, Tableaus[board.CurrentRound]);
  // Without the button, a tap on one of the highlighted critters is what closes the message.
  message.buttonKey.clear();
  TutorialDialog::show(message);
  return true;
}

bool teachFlawless(GameBoard& board) {
  constexpr int Y = 300;
  if (board.CurrentRound > 0 || !isNewAt(board, GameSettings::FlawlessTutorialHole)) return false;
  const std::string cards = std::to_string(GameSettings::FlawlessTrigger);
  TutorialDialog::show({.title = L["FLAWLESS"],
                        .text = LocalizedStrings::fill(L["TUTORIAL_FLAWLESS"], {{"%cards%", cards}}),
                        .y = Y});
  return true;
}

bool teachSuperStreak(GameBoard& board) {
  constexpr int Y = 400;
  // Not bound to the first tableau, unlike most lessons here: it is due as soon as the meter runs
  // on the hole that unlocks the item.
  if (!board.GreatShot->isRunning() || !unlocksItem(board.Hole->id, PremiumItems::ITEMID_GREATSHOT) ||
      Settings::hasSeen(Settings::TUTORIAL_GREATSHOT)) {
    return false;
  }
  const std::string streak = std::to_string(GreatShotMeter::getGreatshotRequirement(0));
  // The meter stays in its tutorial state until the message is done, when onDone calls
  // stopTutorial().
  board.GreatShot->startTutorial();
  TutorialDialog::show(
      {.title = L["SUPER_STREAK"],
       .text = LocalizedStrings::fill(L["SUPER_STREAK_TUTORIAL"], {{"%cardstreak%", streak}}),
       .highlightThings = {board.GreatShot},
       .y = Y,
       .onDone = board.GreatShot->bind(&GreatShotMeter::stopTutorial)});
  Settings::setSeen(Settings::TUTORIAL_GREATSHOT);
  return true;
}

// The critter that this hole introduces to the player, if any.
std::optional<CritterKind> newCritter(const GameBoard& board) {
  const auto isTaughtHere = [&board](const CritterTraits& critter) {
    // A hole without a star is still new, so the critter is taught again on each try until the
    // player earns one.
    return critter.isTaughtAtFirstHole && isNewAt(board, firstHoleOf(critter));
  };
  const auto found = std::ranges::find_if(AllCritters, isTaughtHere);
  return found == AllCritters.end() ? std::nullopt : std::optional(found->kind);
}

// Without an open card of that kind, one that lies low enough to be seen under the message becomes it.
void makeSureOfCritter(const GameCard::List& cards, CritterKind kind) {
  constexpr int CARD_HIGHLIGHT_Y = 350;
  const auto isOpen = [](const GameCard& card) { return !card.Facedown && card.CoverCount == 0; };
  // The deal is left alone if it already has an open critter of that kind. Otherwise the first
  // open normal card at y 350 or lower on the screen is changed; one at 349 is passed over, and if
  // none fits, nothing changes.
  if (std::ranges::any_of(cards, [&](const auto& card) { return isOpen(*card) && card->isCritter(kind); }))
    return;
  const auto chosen = std::ranges::find_if(cards, [&](const auto& card) {
    return isOpen(*card) && card->isNormalCard() && card->y() >= CARD_HIGHLIGHT_Y;
  });
  if (chosen != cards.end()) (*chosen)->turnIntoCritter(kind);
}

bool teachNewCritter(GameBoard& board) {
  const auto critter = newCritter(board);
  if (board.CurrentRound > 0 || !critter) return false;
  TutorialDialog::show(critterMessage(board, *critter));
  return true;
}

bool teachStore(GameBoard& board) {
  if (board.CurrentRound > 0 || board.Hole->id != GameSettings::StoreUnlockHole ||
      Settings::hasSeen(Settings::TUTORIAL_STORE)) {
    return false;
  }
  TutorialDialog::show(messageAbout({board.Store}, "STORE_TUTORIAL", AboveStoreY));
  // Marked when the message is shown, not when it is closed, so leaving the hole early doesn't
  // bring it back.
  Settings::setSeen(Settings::TUTORIAL_STORE);
  return true;
}

bool teachMulligan(GameBoard& board) {
  constexpr int Mulligan = PremiumItems::ITEMID_MULLIGAN;
  const int hole = board.Hole->id;
  // The hole must also be the player's current one, so replaying it after moving on doesn't bring
  // the lesson up, and he must own a mulligan.
  if (board.CurrentRound > 0 || !unlocksItem(hole, Mulligan) || PlayerItems::getCurrentHoleID() != hole ||
      PlayerItems::getInventoryItemCount(Mulligan) <= 0 ||
      Settings::hasSeen(Settings::TUTORIAL_MULLIGAN_STORE)) {
    return false;
  }
  auto message = messageAbout({board.Store}, "MULLIGAN_STORE_TUTORIAL", AboveStoreY);
  if (const auto slot = board.Store->getStoreItem(Mulligan)) {
    // Forced both times, because only a forced call takes a forced glow back. If the store has no
    // such slot, the message appears without the glow.
    slot->setAttention(true, true);
    message.onDone = [slot] { slot->setAttention(false, true); };
  }
  TutorialDialog::show(message);
  Settings::setSeen(Settings::TUTORIAL_MULLIGAN_STORE);
  return true;
}

// About the kind of the first hazard card, in the first tableau that has one.
bool teachHazard(GameBoard& board) {
  const auto isThisHole = [&board](const Value& hole) { return isNewAt(board, hole.integer()); };
  if (*hazardTutorialShown || std::ranges::none_of(GameSettings::ShowHazardTutorialAtHoles, isThisHole))
    return false;
  const auto tableau = board.tableauCards();
  const auto first = std::ranges::find_if(tableau, [](const auto& card) { return card->hasHazard(); });
  // Leaves the flag unset, so the next tableau of the hole is searched again.
  if (first == tableau.end()) return false;
  const GameCard& hazard = **first;
  Tutorial::Highlights faces, backs, locked;
  for (const auto& card : tableau) {
    // Only cards of the first hazard's type are pointed out, while locked cards of any kind are
    // collected to stay in sight. With one such card face up and two face down, the message
    // highlights just the one.
    if (card->HazardType == hazard.HazardType) (card->Facedown ? backs : faces).push_back(card);
    if (card->isLocked()) locked.push_back(card);
  }
  // A back doesn't show its hazard.
  auto message = messageAbout(faces.empty() ? backs : faces, traitsOf(hazard.HazardType).lesson, AboveCardsY);
  message.keptInSight = locked;
  TutorialDialog::show(message);
  *hazardTutorialShown = true;
  return true;
}

bool teach(GameBoard& board) {
  if (board.Hole->id == HiLoHole) return teachHiLo(board);
  if (board.Hole->id == CritterHole) return teachFirstCritters(board);
  // The first lesson that is due ends the chain, so a tableau gets at most one. If super streak
  // and a new critter are both due in round 0, the streak is shown; the critter has to wait for
  // another try at the hole, as it is taught only in round 0.
  return teachFlawless(board) || teachSuperStreak(board) || teachNewCritter(board) || teachStore(board) ||
         teachMulligan(board) || teachHazard(board);
}

}  // namespace

void Tutorial::hideDrawPile(GameBoard& board) {
  if (board.Hole->id != HiLoHole && board.Hole->id != DrawPileHole) return;
  // Only this hole also shows an empty count; on the first one just the pile and its button are
  // hidden.
  if (board.Hole->id == DrawPileHole) board._cardFrame->setCardsLeft(0);
  board.DrawButtonContainer->visible = board.DrawButton->visible = false;
}

void Tutorial::startIntro(GameBoard& board, const Callback<>& onContinue) {
  // Elsewhere the game goes on at once; here the intro receives onContinue instead.
  if (board.Hole->id != DrawPileHole) return onContinue();
  TutorialIntro::showHole3Intro(onContinue);
}

void Tutorial::setupTutorial(GameBoard& board) {
  if (const auto critter = newCritter(board)) makeSureOfCritter(board.CardsToDeal, *critter);
}

bool Tutorial::startTutorial(GameBoard& board, const Callback<>& onContinue) {
  const bool isShown = teach(board);
  // Doesn't wait for the lesson to be closed: onContinue follows after the next frame whether or
  // not one was shown, and the result tells the caller which it was.
  HoleTime::callAfterNextFrame(onContinue);
  return isShown;
}

void Tutorial::stop() {
  TutorialDialog::closeCurrent();
  TutorialCardPointer::clearPointers();
}

// Returning early also skips setSeen(), which is why the lesson stays due.
void Tutorial::showFreePowerupTutorial(const Highlights& highlightedThings) {
  if (TutorialDialog::tutorialDialogShowing()) return;  // it comes with the next free power-up
  auto message = messageAbout(highlightedThings, "FREE_POWERUP_TUTORIAL", AboveStoreY);
  message.buttonKey = "BUTTON_THANKS";
  TutorialDialog::show(message);
  Settings::setSeen(Settings::TUTORIAL_FREE_POWERUP);
}

void Tutorial::showFreePowerupOverflowTutorial(const Highlights& highlightedThings) {
  // Has no test for an open lesson, unlike showFreePowerupTutorial(), so the message about a lost
  // unit is shown in any case.
  TutorialDialog::show(messageAbout(highlightedThings, "FREE_POWERUP_LOSS", AboveStoreY));
  Settings::setSeen(Settings::TUTORIAL_FREE_POWERUP_OVERFLOW);
}
