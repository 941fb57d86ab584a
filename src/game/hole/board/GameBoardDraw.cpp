// Draws, discards, and what happens when no card is left.

#include <algorithm>
#include <utility>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ScoringSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/SecondPile.h"
#include "game/hole/cards/FlipToDiscard.h"
#include "game/hole/challenges/ChallengeUI.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/layouts/HoleLayouts.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/CardsGoneWild.h"
#include "game/hole/prompts/ChallengeFailDialog.h"
#include "game/hole/prompts/HoleFailScreen2.h"
#include "game/hole/prompts/HoleFailUpsell.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/services/marketing/EventUtils.h"

// Moves cards from the draw pile to the discard piles and deals with a pile that has run out. A
// draw starts in drawDiscard, which may first hand a power-up to the store or pay a streak in
// cards; the payout ends in a new click on the draw button, so the draw starts again from the top.
// When no card comes, runOutOfCards takes over. The drawing gate blocks draws while a payout holds
// it, and _nextDiscardIsFree and _waitingDrawIsMistake carry facts from one call to the next.
bool GameBoard::shouldUse52CardDeckRules() const {
  if (GameSettings::Setting52Card_Force52CardDeck) return true;
  // The forced setting holds without a hole; the tournament setting needs one, so a null Hole
  // gives false.
  return GameSettings::Setting52Card_Use52CardDeckForTournament && Hole && Hole->isTournament();
}

bool GameBoard::mayLeaveCards() const {
  return shouldUse52CardDeckRules() && GameSettings::Setting52Card_ClearAllCardsNotRequired;
}

// The order matters: the streak pays before the card is drawn, and the drive ends after it.
bool GameBoard::drawDiscard() {
  if (!drawing.isOpen()) return false;
  resetIdleness();
  // A power-up uses up the click: no card is drawn and the drive goes on. replaceLostDiscard then
  // draws only if the pile has no open card.
  if (payPowerupOnTop()) {
    replaceLostDiscard();
    return false;
  }

  // Read before shakeAvailableCards, which resets Flawless mode when it finds a playable card.
  // Read later, this would miss the very mode that the draw breaks.
  const bool wasFlawless = FlawlessMode::isFlawlessOrSuperFlawless();
  // The order of the tests counts, because shakeAvailableCards does more than count: a free draw
  // must not shake cards or reset the mode, so it stops at the first test.
  const bool overlooksCards = !_nextDiscardIsFree && FlawlessMode::getActive() && shakeAvailableCards() > 0;
  // After a card payout the draw comes back here with Flawless already reset, so nothing seems
  // overlooked any more. _waitingDrawIsMistake brings the first verdict along, and the exchange
  // clears it so that it counts for one draw.
  const bool isMistake = std::exchange(_waitingDrawIsMistake, false) || overlooksCards;
  const bool hadDiscard = VisibleDiscard != nullptr;
  int earnedCards = 0;
  // The first draw of a pile has no open card to leave, so it touches neither the streak nor the
  // drive, and the challenge does not hear of it.
  if (hadDiscard) {
    earnedCards = GreatShot->numBonusCards();
    if (earnedCards > 0 && GameSettings::GreatShotBonusType() == GameSettings::GREAT_SHOT_PLUS_CARDS) {
      _waitingDrawIsMistake = isMistake;
      payStreakCards(wasFlawless && isMistake);
      return false;
    }
    GreatShot->cardDrawn();
    Longdrive->cardDrawn();
  }

  const CardPtr card = drawNextCard();
  if (!card) {
    runOutOfCards(isMistake, earnedCards > 0);
    return false;
  }
  if (hadDiscard && Holechallenge) Holechallenge->cardDrawn(isMistake, card);
  Minilog.draw(1);
  showDrawnCard(card, setDiscard(card));
  // A free draw keeps the drive. The flag is used up only once a card has come; the returns above
  // leave it set for the next try.
  if (!std::exchange(_nextDiscardIsFree, false)) resetDrive();
  _betweenRounds = false;
  if (isMistake) Minilog.mistake();
  return true;
}

void GameBoard::showDrawnCard(const CardPtr& card, int index) {
  const bool isDouble = DoubleDeal || FlawlessMode::isSuperFlawless();
  // drawLeftDiscard does not tell whether it dealt: a power-up or an empty pile can stop it.
  // Comparing the second pile's open card before and after gives lastMove the answer.
  const CardPtr leftBefore = CurrentDiscard2;
  if (isDouble) drawLeftDiscard();
  lastMove.setDealtLeft(CurrentDiscard2 != leftBefore);
  if (CardsGoneWild::isActive()) {
    setVisibleDiscard(card, index);
  } else {
    FlipToDiscard::flipCardToDiscard(card, self(this), index, drawPile->x(),
                                     isDouble ? DOUBLEDISCARD2_X : DISCARD_X);
  }
}

// The cards that a streak has earned join the pile; the draw goes on after them.
void GameBoard::payStreakCards(bool afterFlawless) {
  constexpr double TimeForTheEndOfFlawless = 1;
  // The hold keeps drawDiscard from starting another draw while the streak pays. drawAfterStreak
  // gives it back.
  _streakPayout = drawing.hold("streak payout");
  if (afterFlawless) {
    HoleTime::callAfter(bind(&GameBoard::breakStreak), TimeForTheEndOfFlawless);
  } else {
    breakStreak();
  }
}

void GameBoard::breakStreak() {
  GreatShot->cardDrawn(bind(&GameBoard::drawAfterStreak));
}

void GameBoard::drawAfterStreak() {
  // Released before the click, since a draw under this hold would end at the first test of
  // drawDiscard.
  _streakPayout.release();
  cardClicked(DrawButton);
}

void GameBoard::drawLeftDiscard(bool doubleInit) {
  if (payPowerupOnTop()) return replaceLostDiscard();
  const CardPtr card = drawNextCard(true);
  if (!card) return;
  if (doubleInit && !BetweenRounds) card->setAlpha(0);  // it fades in
  const int index = setDiscard(card, true);
  FlipToDiscard::flipCardToDiscard(card, self(this), index, DOUBLEDRAW_X, DOUBLEDISCARD1_X, true, doubleInit);
}

GameBoard::CardPtr GameBoard::drawNextCard(bool leftDiscard) {
  // Callers must expect null: drawDiscard goes on to runOutOfCards, drawLeftDiscard leaves the
  // second pile as it is.
  if (Draw->length() == 0) return nullptr;
  const CardPtr card = magicDeal.takeCard();
  if (isLimitedDeck()) {
    // The length is read after the card has been taken, so the draw of the last card hides the
    // button and sets the frame to 0.
    if (Draw->length() == 0) DrawButtonContainer->visible = false;
    _cardFrame->setCardsLeft(Draw->length());
  }
  card->setScaleX(DECK_SCALE);
  card->setScaleY(DECK_SCALE);
  card->setDiscarded(true, leftDiscard);
  drawPile->setXRayCard();
  ++_drawCount;
  return card;
}

// The discard piles.

bool GameBoard::setVisibleDiscard(const Card& card, int indexPos, bool leftDiscard, bool doubleInit) {
  return discards.setVisibleDiscard(std::static_pointer_cast<GameCard>(card), indexPos, leftDiscard,
                                    doubleInit);
}

GameBoard::CardPtr GameBoard::knockOffDiscard() {
  lastMove.setLastCard(nullptr);  // the pile is no longer as that move left it
  const CardPtr card = discards.knockOff();
  HoleTime::callAfter(bind(&GameBoard::replaceLostDiscard), 0);
  return card;
}

// The rules ask for this draw: it waits while the pile is shut.
void GameBoard::replaceLostDiscard() {
  // The gate calls this same method again, so every condition is tested anew by then: the pile may
  // have a card again, or the hole may be over.
  if (!CurrentDiscard && !drawing.isOpen()) return drawing.whenOpen(bind(&GameBoard::replaceLostDiscard));
  if (GameOver || BetweenRounds) return;
  if (!CurrentDiscard) {
    // Marked as free so that a draw the player did not ask for neither breaks Flawless mode nor
    // resets the drive.
    _nextDiscardIsFree = true;
    drawDiscard();
  }
  // The challenge hears neither of this draw nor of a critter's knock, but its panel shows what to follow.
  if (CurrentDiscard && Holechallenge && Holechallenge->ui())
    Holechallenge->ui()->showDiscard(*CurrentDiscard);
}

void GameBoard::withdrawDiscard(const CardPtr& card) {
  discards.remove(card);
  card->setDiscarded(false);
  discards.uncoverPrevious(false);
  if (Running) replaceLostDiscard();  // before play the first draw is still to come
}

void GameBoard::enableDoubleDeal() {
  _secondPile->open();
}

void GameBoard::endDoubleDeal() {
  _secondPile->close();
}

// Power-ups that lie on the pile.

bool GameBoard::payPowerupOnTop() {
  if (GameOver || Draw->numPowerups() == 0) return false;
  DeckCard* top = Draw->getTopCard();
  // An InsertedPowerup of -1 means none, so 0 is a valid item. If the store has no free slot,
  // drawPowerup gives false and the draw goes on with the card itself.
  return top && top->InsertedPowerup >= 0 && drawPowerup(*top);
}

bool GameBoard::drawPowerup(DeckCard& powerupCard) {
  const int itemId = powerupCard.InsertedPowerup;
  const Point place = CardStage->globalToLocal(DrawButton->localToGlobal({0, 0}));
  // Leaves before anything has changed, so the pile's count of power-ups and the mark on the card
  // stay in step.
  if (!Store->movePowerupCardToFreeSlot(itemId, place.x, place.y)) return false;
  SoundEffects::playCardDrawSound();
  events.powerupDrawn(itemId);
  Draw->setNumPowerups(Draw->numPowerups() - 1);
  powerupCard.InsertedPowerup = -1;
  return true;
}

// Plays that a draw overlooks.

int GameBoard::shakeAvailableCards() {
  int count = 0;
  // Walks a copy, so the loop does not depend on ClickableCards staying as it is while cards are
  // handled.
  for (const CardPtr& card : CardList(ClickableCards)) {
    const bool isPlayable =
        card->isPlayableOn(CurrentDiscard) || (DoubleDeal && card->isPlayableOn(CurrentDiscard2));
    if (!isPlayable || card->isCritter()) continue;
    if (DoubleDeal) endDoubleDeal();
    shakeCard(card);
    ++count;
  }
  if (count == 0) return 0;
  if (FlawlessMode::isFlawlessOrSuperFlawless()) SoundEffects::play(SoundEffects::FlawlessOff);
  FlawlessMode::reset(true);
  return count;
}

void GameBoard::shakeCard(const CardPtr& card) {
  constexpr double ShortestTime = 0.2, LongestTime = 0.4;
  const int way = Util::randUint(2) == 0 ? -1 : 1;
  const double time = Util::randRange(ShortestTime, LongestTime), rest = card->getOriginalRotation();
  // Three swings that die down, then back to rest. With a rest of 0, way 1 and a time of 0.4, the
  // card turns to 10, -5 and 2.5 degrees in 0.24, 0.1 and 0.06 seconds; the callback removes the
  // last 2.5.
  const auto shake =
      HoleEaser::stepProp(card, "rotation", {rest + 10 * way, rest - 5 * way, rest + 2.5 * way},
                          {0.6 * time, 0.25 * time, 0.15 * time}, GenericEaser::WAVE,
                          [card] { card->setRotation(card->getOriginalRotation()); });
  shake->Reset = true;
}

// The empty pile.

void GameBoard::runOutOfCards(bool isMistake, bool hasEarnedCards) {
  // A streak that pays in cards returns from drawDiscard before this point. Of the other kinds,
  // points alone cannot keep the hole going, so with them the hole ends here as it does without a
  // streak. The challenge hears of the failed draw either way, with null for the card.
  const bool streakStillPays =
      hasEarnedCards && GameSettings::GreatShotBonusType() != GameSettings::GREAT_SHOT_POINTS;
  if (!streakStillPays) {
    endWithoutCards();
    ChallengeFailDialog::closeOpenDialog();
  }
  if (Holechallenge) Holechallenge->cardDrawn(isMistake, nullptr);
  if (!streakStillPays) Store->showAttention();
}

void GameBoard::showHoleFailMini() {
  if (HoleFailUpsell::showing()) return;
  if (!_holeFailScreen) _holeFailScreen = make<HoleFailScreen2>(self(this));
  CardStage->addChild(_holeFailScreen);
  _holeFailScreen->show();
}

void GameBoard::hideHoleFailMini() {
  if (_holeFailScreen) _holeFailScreen->close(false);
}

void GameBoard::dropHoleFailMini() {
  // The field is emptied before the screen closes, so code that runs during the close finds no
  // screen on the board.
  if (const auto screen = std::exchange(_holeFailScreen, nullptr)) screen->close();
}

void GameBoard::showHoleFailUpsell() {
  hideHoleFailMini();
  HoleFailUpsell::open(self(this));
}

void GameBoard::itemDialogDismissed() {
  if (HoleFailUpsellShown && !_holeFailScreen && isLimitedDeck() && Draw->length() == 0) showHoleFailMini();
}

void GameBoard::storeHintHidden() {
  if (_holeFailScreen && isLimitedDeck() && Draw->length() == 0 && findSuggestedMove() == DrawButton) {
    _holeFailScreen->showQuitButton();
  }
}

int GameBoard::getNumberRemainingCardsInHole() const {
  const std::vector<int> counts = HoleLayouts::getCourseCardCounts();
  // The current tableau counts with what still lies on it, later ones with their full layouts. In
  // round 0 with 5 cards left and layouts of 28, 30 and 32, the result is 5 + 30 + 32 = 67.
  int cards = CardsOnBoard;
  for (std::size_t i = static_cast<std::size_t>(CurrentRound) + 1; i < counts.size(); ++i) cards += counts[i];
  return cards;
}
