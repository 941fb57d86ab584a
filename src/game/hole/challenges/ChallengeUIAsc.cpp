/*
 * Shows the place in a run by turning a ring of card values behind a masked window. showDiscard
 * works out a target and tweens "containerX"; a value set for that property goes through
 * setProperty to turnTo, which lays out the whole ring from this one number.
 */
#include "game/hole/challenges/ChallengeUIAsc.h"

#include <algorithm>
#include <cmath>

#include "framework/easing/GenericEaser.h"
#include "game/hole/board/GameCard.h"
#include "game/hole/challenges/HoleChallenge.h"
#include "game/hole/hud/HudPicture.h"
#include "game/kit/assets/Textures.h"
#include "renderer/elements/VortText.h"

ChallengeUIAsc::ChallengeUIAsc(PlayBoard& board, std::string_view type, std::string description)
    : ChallengeUI(board, type, std::move(description)), _isAscending(type == HoleChallenge::ASCENDING) {}

void ChallengeUIAsc::buildProgressBar() {
  constexpr const char* Names[] = {"A", "2", "3", "4", "5", "6", "7", "8", "9", "10", "J", "Q", "K"};
  constexpr double SocketY = 5, ValueY = 10, StartX = 150;
  const auto socket = addSocket(SocketY);
  socket->addImage(hudPicture("socket_centerPoints"));
  const auto mask = addMask(*socket, {5, 0, 126, 50});
  for (const char* const name : Names) {
    const auto value = _values.emplace_back(socket->addChild(make<VortText>(Textures::CardValueFont)));
    value->setCentered(true);
    value->setText(name);
    value->setMask(mask);
    value->setY(ValueY);
  }
  // The index in _values has to agree with indexOf: in a falling run the King is 0 and the Ace 13
  // - 1 = 12.
  if (!_isAscending) std::ranges::reverse(_values);
  turnTo(StartX);
  addNumberBesideSocket();
}

void ChallengeUIAsc::showDiscard(const GameCard& card) {
  constexpr std::uint32_t CurrentTint = 0xFFE27A, NoTint = 0xFFFFFF;
  constexpr double CenterX = 30, Seconds = 0.3;
  if (!card.isPlain()) return;
  const int index = indexOf(card.Value);
  for (int i = 0; const auto& value : _values) value->setTintMult(i++ == index ? CurrentTint : NoTint);
  const double place = CenterX - index * Spacing;
  // From -130 (a 5 in a rising run) to an Ace, place is 30 and floor(-160 / 520) is -1, so the
  // target is 30 - 520 = -490, further left. Without the rounding, a position a hair below its
  // target would cost a whole extra turn.
  const double turns =
      std::floor((std::round(_containerX) - place) / Circumference);  // to the next one leftwards
  retarget(_ringTween, self(this), "containerX", place + turns * Circumference, Seconds,
           GenericEaser::LINEAR);
}

// A value that has left the window comes round again from the right.
void ChallengeUIAsc::turnTo(double x) {
  _containerX = x;
  for (const auto& value : _values) {
    // Wraps each x into the range from -40 up to, but not including, 480. For example, -130 gives
    // floor(-90 / 520) = -1 and so lands at 390.
    value->setX(x - Circumference * std::floor((x + Spacing) / Circumference));
    x += Spacing;
  }
}

std::optional<double> ChallengeUIAsc::property(std::string_view name) const {
  return name == "containerX" ? _containerX : ChallengeUI::property(name);
}

bool ChallengeUIAsc::setProperty(std::string_view name, double value) {
  if (name != "containerX") return ChallengeUI::setProperty(name, value);
  turnTo(value);
  return true;
}
