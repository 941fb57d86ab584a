// Taps, and cards that leave the tableau.

#include <algorithm>
#include <cmath>

#include "framework/Console.h"
#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/core/settings/ServiceSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/FlawlessCardBurst.h"
#include "game/hole/board/FlawlessMode.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/board/HoleReport.h"
#include "game/hole/board/Scoring.h"
#include "game/hole/cards/ConvertCard.h"
#include "game/hole/cards/FlipOver.h"
#include "game/hole/cards/FloatingScore.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/courses/HoleDescriptor.h"
#include "game/hole/hazards/Crabgrass.h"
#include "game/hole/hazards/Hazard.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/hole/hud/ScoreDisplay.h"
#include "game/hole/hud/TimerDisplay.h"
#include "game/hole/modes/GameBoardEffects.h"
#include "game/hole/modes/GreatShotMeter.h"
#include "game/hole/powerups/BonusCard.h"
#include "game/hole/powerups/CardsGoneWild.h"
#include "game/hole/powerups/MegaPowerup.h"
#include "game/hole/powerups/premium/makePremiumPowerup.h"
#include "game/hole/prompts/ChallengeFailDialog.h"
#include "game/hole/prompts/HoleFailScreen2.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/hole/tutorial/TutorialCardPointer.h"
#include "game/kit/assets/SoundEffects.h"
#include "game/kit/effects/Shake.h"
#include "game/kit/effects/Sparks.h"

// True means that the tap was taken up, even if `drawDiscard` gave no card; false means that it
// was ignored or was a mistake. The order of the branches is the order of precedence: the draw
// button, wild cards, an active powerup, then the first pile before the second.
bool GameBoard::cardClicked(const CardPtr& card) {
  if (!Running || FlawlessMode::getSuperFlawlessAnimating() || card->isLocked()) return false;
  // One move per frame. The number is stored before the move is judged, so a mistake uses up its
  // frame as well.
  if (_lastMoveFrameNumber == _currentFrameNumber) {
    Console::error("Multimove!");
    return false;
  }
  if (InLeewayPeriod) return false;

  sendGameStart();
  TutorialCardPointer::clearPointers();
  _lastMoveFrameNumber = _currentFrameNumber;

  if (card == DrawButton) {
    if (drawDiscard()) {
      lastMove.setLastCard(DrawButton);
      if (!Hazard::CRABGRASS_USE_MATCH) CrabgrassCards->tick();
    }
  } else if (CardsGoneWild::isActive()) {
    // The play rule is not asked here: while cards are wild, every unlocked card that is tapped
    // gets played.
    playCard(card, false);
  } else if (Store->isPowerupActive() && Store->setPowerupHit(card)) {
    lastMove.setLastCard(nullptr);
  } else if (AllPlayable || card->isPlayableOn(CurrentDiscard)) {
    playCard(card, false);
  } else if (DoubleDeal && card->isPlayableOn(CurrentDiscard2)) {
    playCard(card, true);
  } else {
    makeMistake(card);
    return false;
  }
  return true;
}

// The first tap that counts costs the life.
void GameBoard::sendGameStart() {
  if (_hasSentGameStart) return;
  HoleReport::sendGameStart(Hole->id);
  _hasSentGameStart = true;
}

void GameBoard::makeMistake(const CardPtr& card) {
  card->shake();
  Minilog.mistake();
  SoundEffects::play(SoundEffects::Invalid);
  FlawlessMode::reset(true);
  if (DoubleDeal) endDoubleDeal();
  if (Holechallenge) Holechallenge->mistake();
}

// Erasing first keeps a card in the list at most once. A card that is made clickable again moves
// to the end, which changes what `findSuggestedMove` meets first.
void GameBoard::setCardClickable(const CardPtr& card, bool clickable) {
  card->setClickable(clickable);
  std::erase(_clickableCards, card);
  if (clickable) _clickableCards.push_back(card);
}

// Plays a card that `cardClicked` has already judged; the rule is not tested again. Critters go to
// `playBonusCard`, and other cards leave the tableau before they are scored and sent on.
void GameBoard::playCard(const CardPtr& card, bool leftDiscard) {
  magicDeal.cardPlayed();
  resetIdleness();
  lastMove.setLastCard(nullptr);
  Longdrive->cardPlayed();
  FlawlessMode::doFlawlessActions();
  if (FlawlessMode::isFlawless()) FlawlessCardBurst::start(card);
  if (GameSettings::KontagentBetaEventsEnabled) events.cardsDrawn();
  _drawCount = 0;

  if (card->isCritter()) {
    playBonusCard(card);
  } else {
    const bool isHazard = card->hasHazard();
    const CardPtr striker = isHazard && MegaPowerup::isCurrentlyActive()
                                ? GameCard::makeCritter(CritterKind::BONUS_SKYBALL)
                                : nullptr;
    // When the hazard does not let the card go, the card stays on the tableau, and the great shot
    // meter, the challenge's `cardPlayed` and the crabgrass tick are all skipped.
    if (isHazard && !Hazard::playHazard(card, striker)) {
      if (Holechallenge) Holechallenge->hazardPlayed(card);
      return;
    }
    removeCard(card);
    if (CardsGoneWild::isActive()) {
      // Scored here because this path bypasses `sendToDiscard`, which otherwise gives the points.
      applyCardHit(card);
      CardsGoneWild::sendCardToPinata(card);
    } else {
      // The last card was cleared above, so after a hazard card there is none.
      if (!isHazard) lastMove.setLastCard(card);
      sendToDiscard(card, leftDiscard);
    }
  }
  if (Holechallenge) Holechallenge->cardPlayed(card);
  GreatShot->cardPlayed(card);
  // The flag decides what moves the crabgrass on: plays, here, or draws, in `cardClicked`. It is
  // never both.
  if (Hazard::CRABGRASS_USE_MATCH) CrabgrassCards->tick();
}

// Gives a card its points once and returns their sum. With 0 for the tableau, 50 for the stack and
// 10 for the shot, the score gets 50 and then 10, two labels appear 70 above the card's y, and 60
// is returned. A repeated call returns 0.
int GameBoard::applyCardHit(const CardPtr& card) {
  constexpr double ScoreRise = 70;
  // Critters may still be at work when the hole is over, and two may hit one card.
  if (GameOver || card->IsScored) return 0;
  // Marked before anything else happens, so that later hits on this card stop at the check above.
  card->IsScored = true;
  SoundEffects::playRandomCardHit();

  const int tableauPoints = Scoring::getClearTableauPoints();
  const int stackPoints = Scoring::getClearStackPoints(*card);
  const int shotPoints = Scoring::getShotPoints(*card);
  if (tableauPoints != 0) Score->addPoints(tableauPoints);
  if (stackPoints != 0) {
    Score->addPoints(stackPoints);
    FloatingScore::add(stackPoints, FloatingScore::FLOATING_SCORE_CLEAR_STACK, *CardStage, card->x(),
                       card->y() - ScoreRise);
  }
  Score->addPoints(shotPoints);
  FloatingScore::add(shotPoints, FloatingScore::FLOATING_SCORE_CLEAR_CARD, *CardStage, card->x(),
                     card->y() - ScoreRise);
  Longdrive->addDrive();
  if (Longdrive->isFireModeActive()) HoleTime::own(Shake::shake(NewHUD, Util::randNumber(M_PI)));
  if (Holechallenge) Holechallenge->cardHit(card);
  return shotPoints + stackPoints + tableauPoints;
}

// The wedge flies there, but never lies on the pile.
void GameBoard::sendToDiscard(const CardPtr& card, bool leftDiscard) {
  constexpr int NoPlace = -1;
  applyCardHit(card);
  const double x = discards.x(leftDiscard);
  // `setDiscard` is not called for the wedge; the index of -1 tells the flight that it has no
  // place on the pile.
  const int index = card->HazardType == HazardKind::SANDWEDGE ? NoPlace : setDiscard(card, leftDiscard);
  Hazard::sendToDiscard(card, self(this), index, x, DECK_Y, leftDiscard);
}

// Both burn behind the tableau: whoever plays this fast is already reading the card that was uncovered.
std::shared_ptr<VortEmitter> GameBoard::startFlameTrail(const GameCard& card) {
  constexpr double BurstTime = 0.2, BurstScale = 1.6;  // so that it shows around that card
  if (!Longdrive->isFireModeActive()) return nullptr;
  Sparks::burst(*UnderCards, {card.x(), card.y()}, BurstTime, Particles::FlameTrailExplosionConfig,
                {.scale = BurstScale});
  const auto trail = Sparks::make(Particles::FlameTrailConfig);
  if (trail) UnderCards->addChild(trail);
  return trail;
}

// The one place where a card leaves the tableau's books. `IsPlayed` makes a second call harmless:
// without it `_cardsOnBoard` and the cover counts of the cards below would fall twice.
void GameBoard::removeCard(const CardPtr& card) {
  ConvertCard::stopConvert(*card);
  if (card->IsPlayed) return;
  FlipOver::finish(*card);
  card->IsPlayed = true;
  setCardClickable(card, false);
  if (card->HazardType == HazardKind::CRABGRASS) CrabgrassCards->remove(card);
  --_cardsOnBoard;
  CardHolder->removeChild(card);
  for (const CardPtr& below : card->Covering) uncover(below);
  Minilog.removeCard(*card);
  // After the end of the hole the books are still kept, but nothing new is set going.
  if (GameOver) return;

  if (CardsOnBoard == 0) {
    // Put off because callers such as `playCard` score the card only after this method returns;
    // run at once, it would come before the last card's points.
    HoleTime::callAfterNextFrame(bind(&GameBoard::onTableauEmpty));
    FlawlessMode::setActive(false);
    return;
  }
  clearLoneCritters();
  if (TimeKeeper->getSecondsRemaining() > 0) FlawlessMode::setActive(true);
}

void GameBoard::uncover(const CardPtr& card) {
  // The count falls in every case, but only the last cover frees the card: 2 becomes 1 and nothing
  // happens, 1 becomes 0 and it takes taps. A card that is still locked stays unclickable even at
  // 0.
  if (--card->CoverCount == 0 && !card->isLocked() && !card->IsPlayed) setCardClickable(card);
}

// Critter cards that are left alone go one after another, without their effects.
void GameBoard::clearLoneCritters() {
  constexpr double BurstTime = 0.3, Interval = 0.05;
  CardList cards = tableauCards();
  cards.insert(cards.end(), ClickableCards.begin(), ClickableCards.end());  // one may still fly back
  const auto isCritter = [](const CardPtr& card) { return card->isCritter(); };
  // A single card that is not a critter stops the whole clearing. `_loneCritter` keeps a second
  // round from starting while one critter is still waiting to go.
  if (_loneCritter || ClickableCards.empty() || !std::all_of(cards.begin(), cards.end(), isCritter)) return;
  _loneCritter = ClickableCards.front();
  // The points come now and the removal 0.05 seconds later. Should a tap play the card in between,
  // `IsScored` keeps it from scoring twice.
  applyCardHit(_loneCritter);
  Sparks::burst(*StageEffects, {_loneCritter->x(), _loneCritter->y()}, BurstTime, Particles::BombConfig,
                {.texture = Particles::BombTexture});
  SoundEffects::play(SoundEffects::Explosion);
  HoleTime::callAfter(bind(&GameBoard::removeLoneCritter), Interval);
}

void GameBoard::removeLoneCritter() {
  // Emptied before the calls below, since `clearLoneCritters` does nothing while it is set.
  // `removeCard` calls that method itself, which is how one critter leads to the next.
  const CardPtr critter = std::exchange(_loneCritter, nullptr);
  if (critter->IsPlayed) {
    clearLoneCritters();  // it was tapped meanwhile: on with the next
  } else {
    removeCard(critter);
  }
}

// Undoes `removeCard` for a card that comes back: it returns to the display, and the cards beneath
// it are covered again.
void GameBoard::replaceCard(const CardPtr& card) {
  card->IsPlayed = false;
  card->setCardImage();
  if (card->HazardType == HazardKind::CRABGRASS) CrabgrassCards->add(card);
  if (!card->isCritter(CritterKind::BONUS_DAREZOSWILD)) {
    _clickableCards.push_back(card);
    ++_cardsOnBoard;
  }
  CardHolder->addChild(card);
  for (const CardPtr& below : card->Covering) {
    // The reverse of `uncover`: even one cover takes the card out of play, whatever its count was
    // before.
    ++below->CoverCount;
    setCardClickable(below, false);
    // A flip still under way is ended first, so that the test below and the new flip do not start
    // from a half-turned card. Only cards that were dealt face down are turned back.
    FlipOver::finish(*below);
    if (below->StartedFacedown && !below->Facedown) FlipOver::flipCard(below);
  }
}

// Plays a card on behalf of an effect instead of a tap. It goes to no pile, and neither the idle
// timer nor the crabgrass is touched. Of the challenges, only the two types named below count it
// as a card played.
void GameBoard::helperPlayCard(const CardPtr& card) {
  if (card->IsPlayed) return;
  removeCard(card);
  applyCardHit(card);
  FlawlessMode::doFlawlessActions();
  const std::string challenge = Holechallenge ? Holechallenge->type : "";
  if (challenge == HoleChallenge::FLAWLESS || challenge == HoleChallenge::TARVO)
    Holechallenge->cardPlayed(card);
  GreatShot->cardPlayed(card);
}

void GameBoard::playBonusCard(const CardPtr& card) {
  Minilog.playBonusCard(*card);
  // The card leaves the tableau first, so its effect already finds the cards beneath it uncovered.
  removeCard(card);
  BonusCard::playBonusCard(card);
}

std::shared_ptr<PremiumPowerupBase> GameBoard::makePowerup(int itemId) {
  return makePremiumPowerup(itemId, *this);
}

void GameBoard::triggerChallengeFail() {
  if (_challengeFailedDialogShown || ChallengeFailDialog::isOpen() ||
      (_holeFailScreen && _holeFailScreen->isOpen())) {
    return;
  }
  // Set before the dialog opens, so that further failures of the challenge return at the top and
  // do not open it again.
  _challengeFailedDialogShown = true;
  GameEffects->clearQueue();
  ChallengeFailDialog::open(self(this));
  constexpr int Mulligan = PremiumItems::ITEMID_MULLIGAN;
  if (Store && !Store->isLocked() && !PremiumItems::isLockedFromHole(Mulligan, Hole->id))
    Store->showPowerup(Mulligan);
}

// Makes as many random tries as there are clickable cards, then scans in order, so a plain card is
// found whenever there is one. With one plain card among four, all four tries miss about 32% of
// the time (0.75 to the fourth power), and the scan finds it. The result is null if no card
// qualifies or the list is empty.
GameBoard::CardPtr GameBoard::getRandomUncoveredCard() const {
  const auto isPlain = [](const CardPtr& card) { return card->isPlain() && !card->hasHazard(); };
  for (std::size_t tries = 0; tries < ClickableCards.size(); ++tries) {
    const CardPtr& card = ClickableCards[Util::randUint(static_cast<std::uint32_t>(ClickableCards.size()))];
    if (isPlain(card)) return card;
  }
  const auto first = std::find_if(ClickableCards.begin(), ClickableCards.end(), isPlain);
  return first == ClickableCards.end() ? nullptr : *first;
}
