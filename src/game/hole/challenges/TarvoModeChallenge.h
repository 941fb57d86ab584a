#pragma once

#include "game/hole/challenges/PolledChallenge.h"

class ChallengeUITarvo;

// Fire and Flawless mode at once. It fails when too few cards are left for a flawless run, which is also what
// its progress counts.
class TarvoModeChallenge : public PolledChallenge {
 public:
  using PolledChallenge::PolledChallenge;

  void mistake() override;
  void cardDrawn(bool error, const Card& card) override;

  Progress progress() const override;
  bool challengeCriteriaCanBeMet() const override { return hasCardsToCome(progress().missing()); }

 private:
  std::shared_ptr<ChallengeUI> buildUI(const std::string& description) override;
  void check() override;

  std::shared_ptr<ChallengeUITarvo> _panel;
};
