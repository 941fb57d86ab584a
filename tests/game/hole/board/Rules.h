/*
 * Keeps a second, plain account of a hole that can be compared with the board's after each move.
 * deal() sets up a tableau, then play(), miss(), beginDraw() with drawn(), and takeBack() carry
 * the moves, and standing() sums up the result in a form that compares and prints. One remembered
 * move and the run before the latest change are all that taking back has to work from, so the
 * order of steps inside the moves matters.
 */
#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <ostream>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "BoardTest.h"

// What a player can tell of a hole. Cards go by their names, "5C".
struct Standing {
  int score = 0, drive = 0, flawlessRun = 0, mistakes = 0;
  // streak counts plays since the last draw; towardsFill counts the same plays but returns to 0 at
  // every sixth.
  int streak = 0, towardsFill = 0;  // plays
  // Cards earned by filling are not in it until the next draw begins.
  int pile = 0;
  std::string discard, leftDiscard;  // none: empty
  std::set<std::string> freeCards;
  bool mayTakeBack = false;

  // A new field is compared without further work, but has to be added to the output below by hand.
  bool operator==(const Standing&) const = default;
  friend std::ostream& operator<<(std::ostream& out, const Standing& now) {
    out << "score " << now.score << ", drive " << now.drive << ", run " << now.flawlessRun << ", mistakes "
        << now.mistakes << ", streak " << now.streak << " (" << now.towardsFill << "), pile " << now.pile
        << ", discards " << now.discard << " " << now.leftDiscard << (now.mayTakeBack ? ", last move" : "")
        << ", free";
    for (const std::string& card : now.freeCards) out << " " << card;
    return out;
  }
};

// The rules of a hole in short, to be played beside the board. What chance or the clock decide they are told:
// the cards that are drawn, what crabgrass has struck, and whether Fire mode is on.
class Rules {
 public:
  static constexpr int FlawlessFrom = 5, DoubleDealFrom = 8, PlaysPerFill = 6;

  Rules() = default;
  Rules(int pile, const std::string& firstDiscard) : _pile(pile), _discards{{firstDiscard, false}} {}

  // Score, piles and run stay, so a further tableau can be dealt in the same hole. Cards are keyed
  // by name, so two of the same name would become one.
  void deal(const std::vector<BoardTest::Placed>& cards) {
    _dealt.clear();
    _tableau.clear();
    _lastMove.reset();
    for (const auto& card : cards) {
      _tableau.insert(card.card);
      _dealt[card.card].type = card.type;
      if (!card.lock.empty()) _dealt[card.card].key = card.lock == "waterLocked" ? "W" : "D";
      for (const std::string& place : Util::split(card.under, " ")) {
        // stoul() throws on empty text.
        if (place.empty()) continue;
        const std::string& above = cards[std::stoul(place)].card;
        _dealt[card.card].above.push_back(above);
        // This may make the entry of a card that comes later in the list; its type is filled in
        // when its turn comes, and the mark stays.
        _dealt[above].isLowest = false;
      }
    }
  }

  bool isCleared() const { return _tableau.empty(); }
  bool isDoubleDeal() const { return _run >= DoubleDealFrom; }
  bool mayTakeBack() const { return _lastMove.has_value(); }
  int earnedCards() const { return _earnedCards; }

  std::set<std::string> freeCards() const {
    std::set<std::string> free = _tableau;
    std::erase_if(free, [&](const std::string& name) {
      const Card& card = _dealt.at(name);
      // Looks through the tableau and not the copy that is being thinned out. A card is held by
      // one that lies on it or by any remaining card of the type that locks it.
      return std::ranges::any_of(_tableau, [&](const std::string& other) {
        return std::ranges::count(card.above, other) > 0 || _dealt.at(other).type == card.key;
      });
    });
    return free;
  }
  std::set<std::string> playableCards() const {
    std::set<std::string> cards = freeCards();
    std::erase_if(cards, [&](const std::string& card) { return !isPlayable(card); });
    return cards;
  }
  bool isPlayable(const std::string& card) const {
    return fits(card, false) || (isDoubleDeal() && fits(card, true));
  }

  void play(const std::string& card, HazardKind hazard, bool isFire) {
    // Settled before the run grows. The right pile wins when both would take the card.
    const bool isLeft = !fits(card, false);
    _lastMove.reset();
    // The run grows before the points are counted, so the fifth play in a row is already doubled.
    setRun(_run + 1);
    if (hazard == HazardKind::ROUGH) return _discards.pop_back();  // it stays, and costs the newest discard

    _tableau.erase(card);
    _score += points(card, isFire);
    if (isCleared()) _score += 500 * multiplier(isFire);
    ++_drive;
    // Such a card scores and lengthens the drive, but joins no pile, adds nothing to the streak
    // and cannot be taken back.
    if (hazard == HazardKind::SANDWEDGE) return;
    Move move{.card = card, .isLeft = isLeft, .streak = _streak, .towardsFill = _towardsFill};
    _discards.push_back({card, isLeft});
    ++_streak;
    if (++_towardsFill == PlaysPerFill) {
      _towardsFill = 0;
      ++_earnedCards;
      // The sixth play of a streak brings 500 and the twelfth 1000. The sum is kept in the move so
      // that takeBack() can subtract it.
      _score += move.fillPoints = 500 * (_streak / PlaysPerFill);
    }
    if (hazard == HazardKind::NONE) _lastMove = move;
  }

  void miss() {
    setRun(0);
    ++_mistakes;
  }

  // Before the cards are drawn. One that could have been played is a mistake.
  void beginDraw() {
    // A miss ends the run, and with it the second pile, before any card is drawn.
    if (!playableCards().empty()) miss();
    _pile += std::exchange(_earnedCards, 0);
    // A move without a card stands for a draw. It keeps both counters but not the drive, which
    // stays 0 when the draw is taken back.
    _lastMove = Move{.streak = std::exchange(_streak, 0), .towardsFill = std::exchange(_towardsFill, 0)};
    _drive = 0;
  }
  void drawn(const std::string& card, bool isLeft) {
    --_pile;
    _discards.push_back({card, isLeft});
    // The last call decides, so when two cards are drawn the left one must be told last.
    if (_lastMove) _lastMove->hasDrawnLeft = isLeft;
  }

  void takeBack(bool isFire) {
    // There must be a move to take back; ask mayTakeBack() first.
    const Move move = *std::exchange(_lastMove, std::nullopt);
    if (move.card.empty()) {
      takeOff(false);
      ++_pile;
      if (isDoubleDeal() && move.hasDrawnLeft) {  // else it has gone with its pile
        takeOff(true);
        ++_pile;
      }
    } else {
      takeOff(move.isLeft);
      _tableau.insert(move.card);
      // The drive steps back before points() is asked and the run only at the end, so the sum
      // matches what the play gave. A second play that brought 325 raised the drive to 2; back at
      // 1, it costs 325 again.
      _drive = std::max(0, _drive - 1);
      _score -= points(move.card, isFire) + move.fillPoints;
      _earnedCards -= move.fillPoints > 0;
    }
    _streak = move.streak;
    _towardsFill = move.towardsFill;
    setRun(_runBefore);
  }

  Standing standing() const {
    return {.score = _score,
            .drive = _drive,
            .flawlessRun = _run,
            .mistakes = _mistakes,
            .streak = _streak,
            .towardsFill = _towardsFill,
            .pile = _pile,
            .discard = top(false),
            .leftDiscard = isDoubleDeal() ? top(true) : "",
            .freeCards = freeCards(),
            .mayTakeBack = mayTakeBack()};
  }

 private:
  struct Card {
    std::string type, key = "none";  // the type of the cards that lock it
    std::vector<std::string> above;
    bool isLowest = true;
  };
  struct Discard {
    std::string card;
    bool isLeft;
  };
  struct Move {
    std::string card;  // none: a draw
    bool isLeft = false, hasDrawnLeft = false;
    int streak = 0, towardsFill = 0;  // before it
    int fillPoints = 0;
  };

  // An empty pile gives distance 0, which never fits. The second distance joins king and ace.
  bool fits(const std::string& card, bool isLeft) const {
    if (_dealt.at(card).type == HoleLayout::TYPE_SAND_WEDGE) return true;
    const std::string discard = top(isLeft);
    const int distance = discard.empty() ? 0 : std::abs(std::stoi(card) - std::stoi(discard));
    return distance == 1 || distance == GameCard::KING - GameCard::ACE;
  }
  int multiplier(bool isFire) const {
    const bool isFlawless = _run >= FlawlessFrom;
    return isFire && isFlawless ? 5 : isFire || isFlawless ? 2 : 1;
  }
  int points(const std::string& card, bool isFire) const {
    // With a drive of 2, a card that lay on another brings 150, or 300 in a flawless run.
    return (100 + 25 * _drive + (_dealt.at(card).isLowest ? 200 : 0)) * multiplier(isFire);
  }
  void setRun(int run) {
    // An unchanged run leaves the older value alone: after a run of 6, two misses in a row still
    // remember the 6.
    if (run != _run) _runBefore = std::exchange(_run, run);
  }

  std::vector<Discard>::const_reverse_iterator newest(bool isLeft) const {
    return std::find_if(_discards.rbegin(), _discards.rend(),
                        [&](const Discard& discard) { return discard.isLeft == isLeft; });
  }
  std::string top(bool isLeft) const {
    const auto found = newest(isLeft);
    return found == _discards.rend() ? "" : found->card;
  }
  // A reverse iterator's base() lies one element further on, hence the step before it. The pile
  // must hold a card.
  void takeOff(bool isLeft) { _discards.erase(std::next(newest(isLeft)).base()); }

  int _pile = 0;
  // In order of arrival, so the last element is the newest of either pile.
  std::vector<Discard> _discards;  // of both piles
  std::map<std::string, Card> _dealt;
  std::set<std::string> _tableau;
  std::optional<Move> _lastMove;  // that a mulligan takes back
  int _score = 0, _drive = 0, _run = 0, _runBefore = 0, _mistakes = 0;
  int _streak = 0, _towardsFill = 0, _earnedCards = 0;
};
