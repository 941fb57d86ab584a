/*
 * Counts the cards played since the last draw and turns full multiples of the streak size into
 * streaks. Both figures are saved together before a move, so a mulligan restores them together.
 * setUp makes the text lines that showProgress writes to, and so has to run before the first move.
 */
#include "game/hole/challenges/SweeperChallenge.h"

#include <algorithm>

#include "game/hole/board/GameCard.h"
#include "game/hole/cards/PlayBoard.h"
#include "game/hole/hud/HUDContainer.h"
#include "game/kit/assets/TextStyles.h"
#include "renderer/elements/VortTextRendered.h"

SweeperChallenge::SweeperChallenge(PlayBoard& board, int numStreaks, int streakSize)
    : HoleChallenge(board), _numStreaks(numStreaks), _streakSize(std::max(1, streakSize)) {}

void SweeperChallenge::setUp() {
  constexpr int Width = 420, Height = 32, Style = TextStyles::YELLOW_GAME;
  constexpr double Size = 20, LineHeight = 28, Margin = 12;
  const auto lines = _board.NewHUD->addChild(make<VortElementContainer>());
  lines->setX(Margin);
  lines->setY(Margin);
  const auto addLine = [&](const std::string& text) {
    const auto line = make<VortTextRendered>(Width, Height, text, TextStyles::getTextFormat(Style, Size));
    line->setFilters(TextStyles::getTextFilters(Style, Size));
    // The line is not yet a child here, so the three lines land at 0, 28 and 56.
    line->setY(lines->numChildren() * LineHeight);
    return lines->addChild(line);
  };
  addLine("CHALLENGE: " + std::to_string(_numStreaks) + " STREAKS OF " + std::to_string(_streakSize) +
          " CARDS");
  _streaksText = addLine("");
  _cardsText = addLine("");
}

void SweeperChallenge::cardPlayed(const Card& card) {
  if (isMet() || card->isCritter()) return;
  _beforeMove = _now;
  // At a size of 10, cards 10 and 20 of the same row both complete a streak, and a draw after card
  // 19 loses the 9 left over. The constructor keeps the size at 1 or more, as the remainder needs.
  if (++_now.cards % _streakSize == 0) ++_now.streaks;
  showProgress();
  if (_now.streaks < _numStreaks) return;
  setMet();
  onChallengeObjectiveComplete();
}

void SweeperChallenge::cardDrawn(bool /*error*/, const Card& /*card*/) {
  if (isMet()) return;
  _beforeMove = _now;
  _now.cards = 0;
  showProgress();
}

void SweeperChallenge::cardMulligan(const Card& card) {
  if (isMet() || card->isCritter()) return;
  _now = _beforeMove;
  showProgress();
}

void SweeperChallenge::showProgress() {
  _streaksText->setText("STREAKS COMPLETED: " + progress().text());
  _cardsText->setText("CURRENT STREAK: " + std::to_string(_now.cards));
}
