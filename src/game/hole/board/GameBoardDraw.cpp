// Draws, and the magic deal that makes them kind: now and then a draw brings a card that helps.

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
#include "game/hole/cards/FlipToDiscard.h"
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

namespace {

// The last entry stands for all higher counts.
double chanceAt(const ValueList& table, int count) {
  if (table.empty()) return 0;
  return table[std::min(static_cast<std::size_t>(count), table.size() - 1)].number();
}

bool isPlainTarget(const GameBoard::CardPtr& card) {
  return !card->isLocked() && !card->isCritter() && card->HazardType != HazardKind::SANDWEDGE;
}

}  // namespace

bool GameBoard::shouldUse52CardDeckRules() const {
  if (GameSettings::Setting52Card_Force52CardDeck) return true;
  return GameSettings::Setting52Card_Use52CardDeckForTournament && Hole && Hole->isTournament();
}

// The order matters: the streak pays before the card is drawn, and the drive ends after it.
bool GameBoard::drawDiscard() {
  if (!drawing.isOpen()) return false;
  resetIdleness();
  if (payPowerupOnTop()) {
    drawMissingDiscard();
    return false;
  }

  const bool wasFlawless = FlawlessMode::isFlawlessOrSuperFlawless();
  const bool isMistake = !NextDiscardIsFree && FlawlessMode::getActive() && shakeAvailableCards() > 0;
  const bool hadDiscard = VisibleDiscard != nullptr;
  int earnedCards = 0;
  if (hadDiscard) {
    earnedCards = GreatShot->numBonusCards();
    if (earnedCards > 0 && GameSettings::GreatShotBonusType() == GameSettings::GREAT_SHOT_PLUS_CARDS) {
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
  if (!std::exchange(NextDiscardIsFree, false)) resetDrive();
  BetweenRounds = false;
  if (isMistake) Minilog.mistake();
  return true;
}

void GameBoard::showDrawnCard(const CardPtr& card, int index) {
  const bool isDouble = DoubleDeal || FlawlessMode::isSuperFlawless();
  const CardPtr leftBefore = CurrentDiscard2;
  if (isDouble) drawLeftDiscard();
  _lastDrawDealtLeft = CurrentDiscard2 != leftBefore;
  if (CardsGoneWild::isActive()) {
    setVisibleDiscard(card, index);
  } else {
    FlipToDiscard::flipCardToDiscard(card, self(this), index, drawX(),
                                     isDouble ? DOUBLEDISCARD2_X : DISCARD_X);
  }
}

// The cards that a streak has earned join the pile; the draw goes on after them.
void GameBoard::payStreakCards(bool afterFlawless) {
  constexpr double TimeForTheEndOfFlawless = 1;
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
  _streakPayout.release();
  cardClicked(DrawButton);
}

void GameBoard::drawLeftDiscard(bool doubleInit) {
  if (payPowerupOnTop()) return drawMissingDiscard();
  const CardPtr card = drawNextCard(true);
  if (!card) return;
  if (doubleInit && !BetweenRounds) card->setAlpha(0);  // it fades in
  const int index = setDiscard(card, true);
  FlipToDiscard::flipCardToDiscard(card, self(this), index, DOUBLEDRAW_X, DOUBLEDISCARD1_X, true, doubleInit);
}

// The magic deal.

GameBoard::CardPtr GameBoard::drawNextCard(bool leftDiscard) {
  const DeckCard* top = Draw->getTopCard();
  if (!top) return nullptr;
  const bool is52 = shouldUse52CardDeckRules();
  const bool mayChange = !is52 && !top->Scripted && !top->Shown;
  const bool isForced = !is52 && isDrawForced();

  CardPtr card;
  if (isForced && mayChange && !ClickableCards.empty()) {
    card = drawUsefulCard();
    _numConsecutiveUnplayableCardsDrawn = 0;
  } else {
    card = mayChange ? drawWithoutRepeat() : Draw->drawCard();
    ++_numConsecutiveUnplayableCardsDrawn;
  }

  if (isLimitedDeck()) {
    if (Draw->length() == 0) DrawButtonContainer->visible = false;
    _cardFrame->setCardsLeft(Draw->length());
  }
  card->setScaleX(DECK_SCALE);
  card->setScaleY(DECK_SCALE);
  card->setDiscarded(true, leftDiscard);
  setXRayCard();
  ++DrawCount;
  return card;
}

// The first draw of the hole always helps. After that the chance grows with each draw that didn't.
bool GameBoard::isDrawForced() {
  constexpr int LongDryRun = 3;
  if (!std::exchange(_hasDrawnFirstCard, true)) return true;
  if (GuaranteedPlayableLeft > 0) {
    --GuaranteedPlayableLeft;
    _magicDealProbs = GameSettings::MagicDealGuaranteedPlayableProbs;
  }
  const int count = _numConsecutiveUnplayableCardsDrawn;
  double chance = chanceAt(_magicDealProbs, count);
  const ValueList& endChances = GameSettings::MagicDealEndProbs;
  if (const auto left = static_cast<std::size_t>(CardsOnBoard); left < endChances.size()) {
    chance = std::max(chance, endChances[left].number());
  }
  if (Util::randNumber(1) >= chance) return false;
  _magicDealProbs = count > LongDryRun ? GameSettings::MagicDealGuaranteedPlayableProbs
                                       : GameSettings::MagicDealUnplayableProbs;
  return true;
}

GameBoard::CardPtr GameBoard::drawUsefulCard() {
  const DeckCard top = *Draw->getTopCard();
  const CardPtr useful = pickUsefulCard();
  if (!Buffs::isActive(Buffs::XRAYVISION)) {
    Console::info("MagicDraw: New card value is " + std::to_string(useful->Value));
    return useful;
  }
  // The player has seen the top card: it comes as it is, and the useful one next.
  if (const DeckCard* next = Draw->getTopCard()) {
    const int powerup = next->InsertedPowerup;
    Draw->removeCardAt(Draw->length() - 1);
    Draw->addTopCard(DeckCard(useful->Value, useful->Suit, false, powerup));
  }
  Console::info("MagicDraw: Setting Top Draw Card to " + std::to_string(top.Value));
  return top.toCard();
}

GameBoard::CardPtr GameBoard::pickUsefulCard() {
  if (GameSettings::MagicDealPickCardFromDrawDeck) {
    for (int i = Draw->length() - 1; i >= 0; --i) {
      const DeckCard record = *Draw->getCardAt(i);
      const GameCard discard(record.Value, record.Suit);
      const bool isUseful = std::any_of(
          ClickableCards.begin(), ClickableCards.end(),
          [&](const CardPtr& card) { return isPlainTarget(card) && card->isPlayableOn(&discard); });
      if (!isUseful) continue;
      Draw->removeCardAt(i);
      return record.toCard();
    }
  }
  return makeUsefulCard();
}

// The top card takes a value beside that of some card on the tableau.
GameBoard::CardPtr GameBoard::makeUsefulCard() {
  const std::size_t count = ClickableCards.size();
  const std::size_t start = Util::randUint(static_cast<std::uint32_t>(count));
  std::size_t steps = 0;
  while (steps + 1 < count && !isPlainTarget(ClickableCards[(start + steps) % count])) ++steps;
  const int value = ClickableCards[(start + steps) % count]->Value;

  const bool isHigher = Util::randUint(2) == 1;
  const int useful = isHigher                 ? value % GameCard::KING + 1
                     : value == GameCard::ACE ? GameCard::KING
                                              : value - 1;
  const CardPtr card = Draw->drawCard();
  card->setValue(useful);
  return card;
}

// A card of the discard's value is passed over; it stays on top.
GameBoard::CardPtr GameBoard::drawWithoutRepeat() {
  if (CurrentDiscard && Draw->getTopCard()->Value == CurrentDiscard->Value) {
    for (int i = Draw->length() - 2; i >= 0; --i) {
      const DeckCard record = *Draw->getCardAt(i);
      if (record.Value == CurrentDiscard->Value) continue;
      Draw->removeCardAt(i);
      return record.toCard();
    }
  }
  return Draw->drawCard();
}

void GameBoard::setXRayCard() {
  if (Buffs::isActive(Buffs::XRAYVISION)) _cardFrame->setXRayCard(Draw->peekTopCard());
}

// Power-ups that lie on the pile.

bool GameBoard::payPowerupOnTop() {
  if (GameOver || Draw->numPowerups() == 0) return false;
  DeckCard* top = Draw->getTopCard();
  return top && top->InsertedPowerup >= 0 && drawPowerup(*top);
}

bool GameBoard::drawPowerup(DeckCard& powerupCard) {
  const int itemId = powerupCard.InsertedPowerup;
  const Point place = CardStage->globalToLocal(DrawButton->localToGlobal({0, 0}));
  if (!Store->movePowerupCardToFreeSlot(itemId, place.x, place.y)) return false;
  SoundEffects::playCardDrawSound();
  if (const auto* item = PremiumItems::getItem(itemId)) {
    reportEvent(EventUtils::powerupNameToEventName(item->name()), "items", "item_added", "power_up_award",
                EventUtils::buildGamePlayRollUp(*this));
  }
  Draw->setNumPowerups(Draw->numPowerups() - 1);
  powerupCard.InsertedPowerup = -1;
  return true;
}

// Plays that a draw overlooks.

int GameBoard::shakeAvailableCards() {
  int count = 0;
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
  if (!card->getRotationSaved()) card->setOriginalRotation(card->rotation());
  const int way = Util::randUint(2) == 0 ? -1 : 1;
  const double time = Util::randRange(ShortestTime, LongestTime), rest = card->rotation();
  const auto shake =
      HoleEaser::stepProp(card, "rotation", {rest + 10 * way, rest - 5 * way, rest + 2.5 * way},
                          {0.6 * time, 0.25 * time, 0.15 * time}, GenericEaser::WAVE,
                          [card] { card->setRotation(card->getOriginalRotation()); });
  shake->Reset = true;
}

// The empty pile.

void GameBoard::runOutOfCards(bool isMistake, bool hasEarnedCards) {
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

void GameBoard::showHoleFailUpsell() {
  if (_holeFailScreen) _holeFailScreen->close(false);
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
  int cards = CardsOnBoard;
  for (std::size_t i = static_cast<std::size_t>(CurrentRound) + 1; i < counts.size(); ++i) cards += counts[i];
  return cards;
}
