// The discard piles, and the draw pile as a thing that is hidden, shut or filled up.

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "framework/AppBase.h"
#include "framework/Util.h"
#include "game/core/player/PremiumItems.h"
#include "game/core/settings/DealSettings.h"
#include "game/hole/HoleTime.h"
#include "game/hole/board/Buffs.h"
#include "game/hole/board/GameBoard.h"
#include "game/hole/cards/SpinArc.h"
#include "game/hole/challenges/ChallengeUI.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/hud/CardFrame.h"
#include "game/hole/prompts/HoleFailScreen2.h"
#include "game/hole/store/ItemBuying.h"
#include "game/hole/store/StoreInHoleBase.h"
#include "game/kit/assets/SoundEffects.h"
#include "renderer/elements/VortEmitter.h"
#include "renderer/elements/VortImage.h"
#include "renderer/elements/VortTarget.h"
#include "renderer/texture/VortTexture.h"

namespace {

constexpr double HiddenDistance = 200;  // below its place

}  // namespace

int GameBoard::setDiscard(const CardPtr& card, bool leftDiscard) {
  (leftDiscard ? CurrentDiscard2 : CurrentDiscard) = card;
  PlayedPile.push_back(card);
  return ++NumDiscarded;
}

// Flights may land in another order than they began: the newest card stays.
bool GameBoard::setVisibleDiscard(const Card& landed, int indexPos, bool leftDiscard, bool doubleInit) {
  const auto card = std::static_pointer_cast<GameCard>(landed);
  if (!card->IsDiscard) return false;
  CardPtr& shown = leftDiscard ? VisibleDiscard2 : VisibleDiscard;
  int& shownIndex = leftDiscard ? VisibleDiscard2Index : VisibleDiscardIndex;
  const bool hasNoPile = (leftDiscard && !DoubleDeal) || (BetweenRounds && !VisibleDiscard);
  const bool isLate = indexPos <= shownIndex && card != shown;  // a mulligan shows cards before they land
  if (hasNoPile || isLate || card->HazardType == HazardKind::SANDWEDGE) {
    card->removeFromParent();
    return false;
  }

  if (shown) shown->removeFromParent();
  shown = card;
  shownIndex = std::max(shownIndex, indexPos);
  card->setScaleX(DECK_SCALE);
  card->setScaleY(DECK_SCALE);
  card->setX(discardX(leftDiscard));
  card->setY(doubleInit ? AppBase::ScreenHeight / 2.0 : DECK_Y);
  DrawArea->addChild(card);
  showWildCard(*card);
  return true;
}

GameBoard::CardPtr GameBoard::knockOffDiscard() {
  setLastCard(nullptr);  // the pile is no longer as that move left it
  CardPtr card;
  if (!PlayedPile.empty()) {
    card = PlayedPile.back();
    PlayedPile.pop_back();
    const bool wasLeft = card->IsLeftDiscard;
    SpinArc::stopSpinArc(*card);
    card->setDiscarded(false);
    card->visible = false;  // a draw may still be bringing it
    card->removeFromParent();
    uncoverPreviousDiscard(wasLeft);
    (wasLeft ? VisibleDiscard2Index : VisibleDiscardIndex) = NumDiscarded;  // what still flies is older
  }
  HoleTime::callAfter(bind(&GameBoard::replaceLostDiscard), 0);
  return card;
}

void GameBoard::replaceLostDiscard() {
  if (GameOver || BetweenRounds) return;
  if (!CurrentDiscard) {
    NextDiscardIsFree = true;
    drawMissingDiscard();
  }
  // The challenge hears neither of this draw nor of a critter's knock, but its panel shows what to follow.
  if (CurrentDiscard && Holechallenge && Holechallenge->ui())
    Holechallenge->ui()->showDiscard(*CurrentDiscard);
}

// The rules ask for this draw: it waits while the pile is shut.
void GameBoard::drawMissingDiscard() {
  if (GameOver || BetweenRounds || CurrentDiscard) return;
  if (drawing.isOpen()) {
    drawDiscard();
  } else {
    drawing.whenOpen(bind(&GameBoard::drawMissingDiscard));
  }
}

// A wild card sparkles while it lies open, and its item counts as in use.
void GameBoard::showWildCard(const GameCard& card) {
  constexpr double BelowTopEdge = 3;
  constexpr int Joker = PremiumItems::ITEMID_JOKER;
  const bool isSold = PremiumItems::getItemByName(Buffs::DAREZOSWILD) && Store;
  if (card.isCritter(GameCard::BONUS_DAREZOSWILD)) {
    if (_darezosWildParticles) {
      const double height = card.cardImage() ? card.cardImage()->texture()->Height() : 0;
      DrawArea->addChild(_darezosWildParticles);  // above the card
      _darezosWildParticles->setX(card.x());
      _darezosWildParticles->setY(card.y() - height / 2 + BelowTopEdge);
      if (!_darezosWildParticles->running()) _darezosWildParticles->start(VortEmitter::Endless, false);
    }
    if (isSold) Store->setStoreItemInUse(true, Joker);
    return;
  }
  if (_darezosWildParticles) _darezosWildParticles->stop();
  if (isSold && Store->isStoreItemInUse(Joker)) {
    SoundEffects::play(SoundEffects::PowerupJokerLand);
    Store->setStoreItemInUse(false, Joker);
  }
}

void GameBoard::hideDrawPile(bool hide, bool remove) {
  constexpr double SlideTime = 0.3;
  const double distance = hide ? HiddenDistance : 0;
  HoleEaser::ease(DrawArea, SlideTime, GenericEaser::LINEAR, nullptr, remove)
      ->addProp("y", DrawArea->y(), _drawPileY + distance);
  const Callback<> onDone = remove ? Callback<>(_cardFrame->bind(&CardFrame::remove)) : nullptr;
  HoleEaser::ease(_cardFrame, SlideTime, GenericEaser::LINEAR, onDone)
      ->addProp("y", _cardFrame->y(), _cardFrameY + distance);
  DrawHitArea->visible = !hide;
}

// They go under the pile. A negative count takes cards off its top.
void GameBoard::addCardsToDrawPile(int howMany, std::vector<DeckCard> cards, bool animate) {
  constexpr double Interval = 0.13, TimeToXRay = 2;
  howMany = std::max(howMany, -Draw->length());
  if (howMany == 0) return;
  if (Draw->length() + howMany > 0) {
    if (_holeFailScreen) _holeFailScreen->close(false);
    if (ItemBuying::isActive(PremiumItems::getItemByName(Buffs::XRAYVISION))) {
      HoleTime::callAfter([frame = _cardFrame] { frame->activateXRayVision(true); }, TimeToXRay);
    }
  }

  for (int i = 0; i < std::abs(howMany); ++i) {
    std::optional<DeckCard> given;
    if (static_cast<std::size_t>(i) < cards.size()) given = cards[static_cast<std::size_t>(i)];
    if (animate && i > 0) {
      HoleTime::callAfter(
          [board = self(this), isRemoval = howMany < 0, given] {
            board->changeDrawPile(isRemoval, given);
            board->showDrawPileLeft();
          },
          i * Interval);
    } else {
      changeDrawPile(howMany < 0, given);
    }
  }
  showDrawPileLeft();
}

void GameBoard::changeDrawPile(bool isRemoval, const std::optional<DeckCard>& given) {
  if (isRemoval) {
    Draw->setLength(Draw->length() - 1);
  } else {
    Draw->addCard(given ? *given : makeExtraCard());
  }
}

void GameBoard::showDrawPileLeft() {
  _cardFrame->setCardsLeft(Draw->length());
  DrawButtonContainer->visible = DrawButton->visible = Draw->length() > 0;
}

// Any card; where the deck is a real one, one that was played, but none of the last three.
DeckCard GameBoard::makeExtraCard() {
  constexpr std::uint32_t Newest = 3;
  const auto played = static_cast<std::uint32_t>(PlayedPile.size());
  const bool comesBack = shouldUse52CardDeckRules() && GameSettings::Setting52Card_PullPlusCardsFromDraw;
  if (!comesBack || played < Newest) {
    const int value = Util::randRangeInt(GameCard::ACE, GameCard::KING + 1);
    return DeckCard(value, Util::randRangeInt(GameCard::SUIT_CLUBS, GameCard::SUIT_HEARTS + 1));
  }
  const auto card = PlayedPile.begin() + Util::randUint(std::max(1U, played - Newest));
  const DeckCard record((*card)->Value, (*card)->Suit);
  PlayedPile.erase(card);
  return record;
}
