/*
 * Counts cards in a row. A played card is tested against the qualifier and, for the ordered kinds,
 * against the card below it on the played pile; it then lengthens the row or sets it to zero. A
 * move that can change the count saves the old one first, which is what a mulligan puts back. The
 * panel is redrawn after the count has changed.
 */
#include "game/hole/challenges/StreakChallenge.h"

#include <algorithm>

#include "game/core/settings/CritterKind.h"
#include "game/core/settings/HazardKind.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/challenges/ChallengeUIAlt.h"
#include "game/hole/challenges/ChallengeUIAsc.h"

namespace {

bool isRedCard(const GameCard& card) {
  return card.Suit == GameCard::SUIT_DIAMONDS || card.Suit == GameCard::SUIT_HEARTS;
}

bool isOneAbove(const GameCard& card, const GameCard& other) {
  // The values go round in a circle: KING % KING + 1 is 1, so an ace is one above a king, as a 6
  // is above a 5.
  return card.Value == other.Value % GameCard::KING + 1;
}

}  // namespace

StreakChallenge::StreakChallenge(PlayBoard& board, int target, Qualifier qualifier)
    : HoleChallenge(board), _target(target > 0 ? target : DEFAULT_TARGET), _qualifier(qualifier) {}

std::shared_ptr<ChallengeUI> StreakChallenge::buildUI(const std::string& description) {
  if (_qualifier == QUALIFIER_RED_BLACK_ALTERNATING) return make<ChallengeUIAlt>(_board, type, description);
  if (_qualifier == QUALIFIER_ASCENDING || _qualifier == QUALIFIER_DESCENDING)
    return make<ChallengeUIAsc>(_board, type, description);
  return HoleChallenge::buildUI(description);
}

bool StreakChallenge::counts(const GameCard& card, const GameCard* before) const {
  constexpr int Jack = 11;
  switch (_qualifier) {
    case QUALIFIER_NONE:
      return true;
    case QUALIFIER_RED:
    case QUALIFIER_BLACK:
      // One comparison serves both qualifiers of a pair: a club gives false == false for
      // QUALIFIER_BLACK, and so it counts.
      return isRedCard(card) == (_qualifier == QUALIFIER_RED);
    case QUALIFIER_DIAMONDS:
    case QUALIFIER_NOT_DIAMONDS:
      return (card.Suit == GameCard::SUIT_DIAMONDS) == (_qualifier == QUALIFIER_DIAMONDS);
    case QUALIFIER_HEARTS:
    case QUALIFIER_NOT_HEARTS:
      return (card.Suit == GameCard::SUIT_HEARTS) == (_qualifier == QUALIFIER_HEARTS);
    case QUALIFIER_CLUBS:
    case QUALIFIER_NOT_CLUBS:
      return (card.Suit == GameCard::SUIT_CLUBS) == (_qualifier == QUALIFIER_CLUBS);
    case QUALIFIER_SPADES:
    case QUALIFIER_NOT_SPADES:
      return (card.Suit == GameCard::SUIT_SPADES) == (_qualifier == QUALIFIER_SPADES);
    case QUALIFIER_FACECARDS:
    case QUALIFIER_NOT_FACECARDS:
      return (card.Value >= Jack) == (_qualifier == QUALIFIER_FACECARDS);
    default:
      // What is left are the ordered qualifiers. With no card below to compare with, the card
      // doesn't count.
      return before && follows(card, *before);
  }
}

bool StreakChallenge::follows(const GameCard& card, const GameCard& before) const {
  if (before.isCritter(CritterKind::BONUS_DAREZOSWILD)) return true;
  if (_qualifier == QUALIFIER_ASCENDING) return isOneAbove(card, before);
  if (_qualifier == QUALIFIER_DESCENDING) return isOneAbove(before, card);
  return isRedCard(card) != isRedCard(before);
}

void StreakChallenge::cardPlayed(const Card& card) {
  if (isMet() || card->isCritter() || card->HazardType == HazardKind::SANDWEDGE) return;
  remember();
  const auto& pile = _board.PlayedPile;  // the card is its last by now
  if (counts(*card, pile.size() < 2 ? nullptr : pile[pile.size() - 2].get())) {
    _bestCount = std::max(_bestCount, ++_count);
  } else {
    breakRow();
  }
  updateUI();
  // Comes after updateUI, which does nothing for a challenge that is met; the last card of the row
  // would not show.
  if (_count >= _target) succeed();
}

void StreakChallenge::cardDrawn(bool /*error*/, const Card& card) {
  if (isMet()) return;
  remember();
  breakRow();
  updateUI(card);
}

void StreakChallenge::cardMulligan(const Card& card) {
  showDiscard(nullptr);
  if (isMet() || card->isCritter()) return;
  // A draw that cut a row of 4 to 0 gives the 4 back. One move is remembered, no more, and
  // _bestCount keeps its peak.
  _count = _countBeforeMove;
  showProgress();
}

void StreakChallenge::breakRow() {
  _count = 0;
  // Asked after the count is zero, since the criteria need _target - _count cards: at a target of
  // 10, losing a row of 4 raises that from 6 to 10.
  checkChallengeFailed();
}

void StreakChallenge::updateUI(const Card& drawn) {
  if (isMet()) return;
  showProgress();
  showDiscard(drawn);
}

// A drawn card is reported before it becomes the discard.
void StreakChallenge::showDiscard(const Card& drawn) {
  if (const Card& card = drawn ? drawn : _board.CurrentDiscard) ui()->showDiscard(*card);
}
