#pragma once

#include "game/hole/challenges/ChallengeUI.h"

// Nothing but the words "CLEAR ALL CARDS".
class ChallengeUIClearTab : public ChallengeUI {
 public:
  using ChallengeUI::ChallengeUI;
  void setUp() override;
};
