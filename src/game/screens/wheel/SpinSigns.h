#pragma once

#include <memory>
#include <string>

#include "framework/easing/Motion.h"
#include "renderer/elements/VortElementContainer.h"

class UpdateEvent;
class VortFont;
class VortText;

// The signs that hang beside the prize wheel: the coins of this spin, its multiplier, and all coins won since
// the screen opened.
class SpinSigns : public VortElementContainer {
 public:
  void setUp() override;
  void animateIn();
  void destroy();

  void setCurrentSpinScore(int score);  // rolls up to it
  void setTotalSpinScore(int score);
  void setMultiplier(int value);

  // The cascade: adds the score to the total as often as the multiplier says, which counts down meanwhile.
  // Each time takes twice the delay.
  void addCurrentScoreToTotal(int score, const Callback<>& onDone);
  void stopCascade();
  double updateTotalDelay = 0.3;  // seconds

  const std::string& currentText() const;
  const std::string& multiplierText() const;
  const std::string& totalText() const;

 private:
  struct Number {
    std::shared_ptr<VortText> text;
    int value = 0;
    Motion popping = {};

    void pop(double scale);
  };

  void buildLowerSign(const std::shared_ptr<VortFont>& font);
  void buildUpperSign(const std::shared_ptr<VortFont>& font);
  void rollUp(UpdateEvent& event);
  void showMultiplier(bool hasGrown);
  void rockMultiplierPlate();
  void startCascadeStep();
  void repeatMultiplier() { showMultiplier(false); }
  void endCascadeStep();

  std::shared_ptr<VortElementContainer> _upperSign, _lowerSign, _currentPlate, _multiplierPlate, _totalPlate;
  Number _current, _multiplier, _total;
  double _rolledUp = 0;
  int _cascadeScore = 0;
  Callback<> _onCascadeDone;
};
