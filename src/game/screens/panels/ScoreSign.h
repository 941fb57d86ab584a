#pragma once

#include <array>
#include <memory>
#include <string>

#include "game/kit/ui/GenericDialog.h"
#include "renderer/elements/VortElementContainer.h"

class Clip;
class HoleDescriptor;

// The wooden sign of HoleScorePanel. It drops in, and the earned stars land on it one after the other.
class ScoreSign : public VortElementContainer, public MessageBox {
 public:
  using Hole = std::shared_ptr<HoleDescriptor>;
  struct Result {
    Hole hole, next;         // next: none when there is no way forward
    bool isCleared = false;  // the hole is won; else it is to be tried again
    bool hasClearedAll = false;
    int stars = 0;
    std::string headline, remark;
  };

  explicit ScoreSign(Result result);
  void setUp() override;

  void show();
  void close() override;  // flies out

 private:
  static constexpr int Stars = 3;

  std::shared_ptr<Clip> drawnSign() const;
  void addButtons();
  void dropped();
  void bounce(double distance, double seconds);
  void landNextStar();
  void starLanded();
  void onNext();
  void onReplay();

  Result _result;
  std::shared_ptr<VortElementContainer> _sign;
  std::array<std::shared_ptr<VortElement>, Stars> _stars;  // from left to right
  int _landed = 0;
};
