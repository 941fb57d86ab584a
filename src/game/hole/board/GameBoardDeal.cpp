// From the layout of a tableau to the first tap.

#include <algorithm>

#include "framework/Util.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/settings/PowerupSettings.h"
#include "game/core/settings/ProgressSettings.h"
#include "game/core/settings/StoreSettings.h"
#include "game/core/shell/KestrinTarvo.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/challenges/ChallengeUI.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hazards/Crabgrass.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/HoleProgress_v2.h"
#include "game/hole/hud/PauseButton.h"
#include "game/hole/hud/PlacardImages.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/layouts/HoleLayout.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/BonusCard.h"
#include "game/hole/prompts/HoleFailScreen2.h"
#include "game/hole/prompts/RatingDialog.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/tutorial/Tutorial.h"
#include "game/kit/assets/SoundEffects.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortRect.h"

namespace {

// A tableau is brought into play by a chain of callbacks in game time: its cards are taken from a
// deck, the draw pile is filled up, the cards fly in, a lesson may follow, and then come the
// count, the first draw and `gameBegin`. The list `_cardsToDeal` links the two halves: the dealing
// methods fill it, and a repeated timer empties it onto the board. Round 0 takes extra steps, such
// as the slide of the piles, the intro and the start of the challenge. Later rounds go straight to
// the deal.
constexpr double DarkeningTime = 0.3;

// What is left of a tableau's deck gives the draw pile new faces, from the top down.
void overwriteFromTop(DrawDeck& pile, DrawDeck& deck) {
  // The shorter deck sets the limit, so neither index falls below zero. With 12 cards in the pile
  // and 5 in the deck, places 11 down to 7 get new faces and the lower 7 cards stay.
  const int count = std::min(pile.length(), deck.length());
  for (int i = 1; i <= count; ++i) pile.replaceCard(*deck.getCardAt(deck.length() - i), pile.length() - i);
}

// Decks are added whole, so the length may overshoot and is then cut to exactly `count`. A deck
// that was longer to begin with is cut as well.
void growTo(DrawDeck& deck, int count) {
  while (deck.length() < count) deck.addDeck();
  deck.setLength(count);
}

}  // namespace

void GameBoard::gameBeginSequence() {
  // What the last tableau left behind goes before the new cards are added.
  _clickableCards.clear();
  CrabgrassCards->clear();
  _cardsOnBoard = 0;
  if (CurrentRound == 0) {
    slideInPiles();
  } else {
    continueSequence();
  }
  events.tableauBegun();
  setStrokeText();
}

void GameBoard::setStrokeText() {
  // Rounds count from 0 and strokes from 1: round 2 reads as stroke 3.
  PauseButton::instance()->setText(LocalizedStrings::fill(
      L["STROKE"], {{"%x%", std::to_string(CurrentRound + 1)}, {"%y%", std::to_string(Hole->par())}}));
}

void GameBoard::slideInPiles() {
  Tutorial::hideDrawPile(*this);
  drawPile->slideIn(bind(&GameBoard::continueSequencePreDeal));
}

void GameBoard::continueSequencePreDeal() {
  Tutorial::startIntro(*this, bind(&GameBoard::continueSequence));
}

void GameBoard::continueSequence() {
  const bool isUnscripted = Hole->shouldDisableTableauScripting();
  if (CurrentRound == 0) {
    dealFirstTableau(isUnscripted);
  } else {
    dealNextTableau(isUnscripted);
  }
  // The deal may have refilled an empty pile, so the offers for more cards are withdrawn only now
  // that its length is known.
  if (Draw->length() > 0) {
    hideHoleFailMini();
    Store->hideAttention();
  }
  // This has to follow the deal, which may cut the pile to length or empty it and would take the
  // powerups along.
  if (CurrentRound == 0 || shouldUse52CardDeckRules()) insertDrawPilePowerups();
  if (!isUnscripted) _currentLayout->insertFoundationCards(*Draw);
  if (CurrentRound == 0) Tutorial::setupTutorial(*this);
  showDrawPile();

  // With the banner, its end leads on; without it, the flight time that `deal` returns does.
  if (Hole->gameMode.endAfterLastTableau) {
    showBannerAndDeal();
  } else {
    postIntroContinue(deal());
  }
}

void GameBoard::dealFirstTableau(bool isUnscripted) {
  _cardsToDeal = _currentLayout->dealLayout(*Draw, isUnscripted);
  addCritterCardsToTableau(*Draw);
  // A real deck keeps what the tableau left, neither grown nor reordered.
  if (shouldUse52CardDeckRules()) return;
  if (isLimitedDeck()) growTo(*Draw, Hole->getNumCardsToAddToDrawPile(0));
  Draw->ensureNoAdjacentValues();
}

// It comes from a deck of its own; the rest of that deck renews the draw pile.
void GameBoard::dealNextTableau(bool isUnscripted) {
  DrawDeck deck(_rand);
  _cardsToDeal = _currentLayout->dealLayout(deck, isUnscripted);
  addCritterCardsToTableau(deck);
  if (!isLimitedDeck()) return;
  if (shouldUse52CardDeckRules()) {
    // Unless the setting carries the old pile over, it is emptied first, and only the rest of the
    // new deck remains to draw from.
    if (!GameSettings::Setting52Card_CarryOverDrawPile) Draw->setLength(0);
    Draw->appendDeck(deck, false);
  } else if (const int newCards = Hole->getNumCardsToAddToDrawPile(CurrentRound); newCards > 0) {
    growTo(deck, newCards);
    Draw->appendDeck(deck);
  } else {
    // No new cards are due here, so the pile keeps its length and only its faces change.
    deck.ensureNoAdjacentValues();
    overwriteFromTop(*Draw, deck);
  }
}

void GameBoard::addCritterCardsToTableau(DrawDeck& deck) {
  if (shouldUse52CardDeckRules() && GameSettings::Setting52Card_NoCritterCard) return;
  const auto kinds = Hole->getBonusCards();
  const auto replaced =
      BonusCard::addBonusCards(CardsToDeal, false, CurrentRound, *_masterRand, kinds ? &*kinds : nullptr);
  // Cards that gave way to critters go back to the deck the tableau came from, and so can still be
  // drawn.
  for (const DeckCard& card : replaced) deck.addCard(card);
}

void GameBoard::insertDrawPilePowerups() {
  std::vector<ValueList> ranges = {GameSettings::PowerupInsertRange1, GameSettings::PowerupInsertRange2,
                                   GameSettings::PowerupInsertRange3};
  // A range needs both its ends, which are read by index below; others are dropped.
  std::erase_if(ranges, [](const ValueList& range) { return range.size() != 2; });
  const auto powerups = Hole->getDrawPilePowerups(CurrentRound);
  // Shuffling leaves to chance which powerup gets which range, and no range is used twice. With
  // three ranges, a fourth powerup may go anywhere from 2 to the pile's length less one.
  Util::arrayShuffle(ranges);
  for (std::size_t i = 0; i < powerups.size(); ++i) {
    if (i < ranges.size()) {
      Draw->insertPowerup(powerups[i], ranges[i][0].integer(), ranges[i][1].integer());
    } else {
      Draw->insertPowerup(powerups[i], 2, Draw->length() - 1);
    }
  }
}

void GameBoard::showDrawPile() {
  DrawButtonContainer->visible = DrawButton->visible = Draw->length() > 0;
  if (isLimitedDeck()) _cardFrame->setCardsLeft(Draw->length());
}

// The cards fly in behind the banner that says which stroke it is.
void GameBoard::showBannerAndDeal() {
  constexpr double BannerDarkness = 0.5;
  _endGameDarken->visible = true;
  HoleEaser::fadeIn(_endGameDarken, DarkeningTime, BannerDarkness);
  // The returned time is not needed, since the banner decides when to go on.
  deal();
  HoleProgress_v2::show(bind(&GameBoard::bannerDone));
}

void GameBoard::bannerDone() {
  constexpr double TimeToLesson = 0.4;
  // The darkening takes 0.3 seconds to fade, so it is gone 0.1 seconds before the lesson may open.
  postIntroContinue(TimeToLesson);
  HoleEaser::fadeOut(_endGameDarken, DarkeningTime);
}

double GameBoard::deal() {
  constexpr double Interval = 0.01, FlightTime = 0.5;
  const int count = static_cast<int>(CardsToDeal.size());
  SoundEffects::play(SoundEffects::Deal);
  if (count > 0) HoleTime::callAfter(bind(&GameBoard::dealCard), Interval, count);
  // For 30 cards this gives 0.01 + 0.3 + 0.5 = 0.81 seconds. With no cards no timer is set, and
  // 0.51 is returned.
  return Interval + Interval * count + FlightTime;
}

void GameBoard::dealCard() {
  if (CardsToDeal.empty()) return;
  // A copy of the pointer, as the list's own entry is erased before the card is added.
  const CardPtr card = CardsToDeal.front();
  _cardsToDeal.erase(CardsToDeal.begin());
  addCard(card);
}

void GameBoard::postIntroContinue(double delaySeconds) {
  // Both count from the same moment, so the shade stays for 2.5 seconds.
  constexpr double TimeToShade = 1, TimeToNoShade = 3.5;
  if (CurrentRound == 0) {
    if (!Hole->isTutorial()) GreatShot->start();
    NewHUD->show();
    HoleTime::callAfter(bind(&GameBoard::showChallengeShade), TimeToShade);
    HoleTime::callAfter(bind(&GameBoard::hideChallengeShade), TimeToNoShade);
  }
  HoleTime::callAfter(bind(&GameBoard::showNewFeatureDialog), delaySeconds);
}

// It tells what the challenge asks for.
void GameBoard::showChallengeShade() {
  if (Holechallenge && Holechallenge->ui()) Holechallenge->ui()->showShade();
}

void GameBoard::hideChallengeShade() {
  if (Holechallenge && Holechallenge->ui()) Holechallenge->ui()->hideShade();
}

void GameBoard::showNewFeatureDialog() {
  // The callback leads on to the count. The result is kept because a lesson rules out the rating
  // prompt in this tableau.
  _tutorialHole = Tutorial::startTutorial(*this, bind(&GameBoard::readyPlayBegin));
}

void GameBoard::readyPlayBegin() {
  constexpr double TimeToFirstDraw = 0.1, DrawTime = 0.3 + 1.0 / 30;
  if (GameOver) return;  // next-frame calls outlast the clean-up
  // Steps are booked ahead on a running sum. A timed hole without a discard counts at 0.1, shows
  // the placard at 1.5, draws at 2.9 and begins at about 3.23 seconds; an untimed one draws at 0.1
  // and begins at about 0.43.
  double time = TimeToFirstDraw;
  PlacardImages::bind(*KestrinTarvo::GameStage);
  if (!TimeKeeper->Untimed) {
    HoleTime::callAfter(bind(&GameBoard::showReady), time);
    time += ReadyTime;
    HoleTime::callAfter(bind(&GameBoard::showPlay), time);
    time += PlayTime;
  }
  // A discard that still lies open from the last tableau is played on, and no card is drawn.
  if (!VisibleDiscard) {
    HoleTime::callAfter(bind(&GameBoard::drawFirstCard), time);
    time += DrawTime;
  }
  HoleTime::callAfter(bind(&GameBoard::gameBegin), time);
}

void GameBoard::drawFirstCard() {
  drawDiscard();
}

void GameBoard::showReady() {
  SoundEffects::play(SoundEffects::Count);
}

void GameBoard::showPlay() {
  PlacardImages::fadeInFlyOut(PlacardImages::buildDynamicPlacard(L["PLAY"]));
  SoundEffects::play(SoundEffects::Count);
}

void GameBoard::gameBegin() {
  _running = true;
  _betweenRounds = false;
  HoleTime::callAfter(bind(&GameBoard::startClock), ReadyTime + PlayTime);
  HoleTime::frameListen(bind(&GameBoard::onFrameUpdate));
  resetIdleness();
  FlawlessMode::setActive(true);
  Store->show();
  Store->setStoreItemInUse(false, PremiumItems::ITEMID_ANTIHAZARD);
  // The rest happens once a hole.
  if (CurrentRound > 0) return;

  if (Holechallenge) Holechallenge->start();
  setStrokeText();
  PauseButton::instance()->show();
  // Taking the darkening's own index puts the button just beneath it, so that it darkens with the
  // board.
  CardStage->addChildAt(PauseButton::instance(), CardStage->getChildIndex(PowerupDarken.get()));
  if (*KestrinTarvo::TriggerRatingDialog) showRatingPrompt();
}

void GameBoard::startClock() {
  TimeKeeper->start();
}

bool GameBoard::shouldShowRatePrompt() const {
  const int currentHole = PlayerItems::getCurrentHoleID();
  // The hole must lie past the unlock: an item of hole 10 counts from hole 11 on. A missing item
  // holds nothing back.
  const auto isIntroducedBefore = [](const PremiumItems::Item* item, int hole) {
    return !item || hole > item->min_holeid();
  };
  return isIntroducedBefore(PremiumItems::getItem(GameSettings::RatingIncentiveBonusItem), currentHole) &&
         *KestrinTarvo::TriggerRatingDialog && currentHole > GameSettings::StoreUnlockHole &&
         LocalStorage::Data()["SessionCount"].integer() > 1 && !KestrinTarvo::RatingDialogShownThisSession &&
         !_tutorialHole && isIntroducedBefore(PremiumItems::getPowerupUnlockAtHole(Hole->id), currentHole) &&
         PlayerItems::hasUnclaimedRatePrize();
}

// The trigger is cleared even if no dialog opens, so a refused prompt waits for the next trigger.
// That comes last because the check reads the trigger too.
void GameBoard::showRatingPrompt() {
  if (shouldShowRatePrompt()) {
    RatingDialog::open();
    KestrinTarvo::RatingDialogShownThisSession = true;
  }
  *KestrinTarvo::TriggerRatingDialog = false;
}
