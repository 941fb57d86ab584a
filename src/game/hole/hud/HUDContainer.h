#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/core/Callback.h"
#include "platform/core/Geometry.h"
#include "renderer/elements/VortElementContainer.h"

class CardBoard;
class MultiplierLight;
class VortImage;
class VortText;

// The bar at the top of a hole: the score on a meter that fills towards the hole's three stars, the stars
// earned, and the lamps of the scoring modes. There is one for each board; it starts above the screen.
// Challenges add their panels as children.
class HUDContainer : public VortElementContainer {
 public:
  explicit HUDContainer(CardBoard& board) : _board(board) {}  // owns this
  void setUp() override;

  // At the start of a hole. Tournament holes give medals.
  void enableStars(bool enabled, bool tournament);

  void setScoreText(std::string_view text);
  // The score as it is shown now: passing a threshold of the hole in play earns its star.
  void updateStarMeter(int score);
  int getStarsEarned() const { return _starsEarned; }

  // Stars are on their way to the meter, or wait for it. What ends a tableau or the hole waits for them.
  const bool& StarsAnimating = _starsAnimating;
  void callWhenStarsLanded(const Callback<>& step);  // now, if none flies; held weakly

  void setFlawless(bool on);
  void setFiremode(bool on);
  void setTarvomode(bool on);

  void show();
  void hide(bool remove = true);  // once no star flies any more

  const std::shared_ptr<VortElementContainer>& lights() const { return _lights; }
  const std::shared_ptr<VortElementContainer>& starMeter() const { return _starMeter; }
  Point scorePlace() const;  // global; where points fly to

 private:
  static constexpr int Stars = 3;

  void buildMeter();
  void buildFills();
  void buildLights();
  void addStars();

  void updateTint();
  void moveMarker(int fill);

  void showStar(int index);
  void animateStarToMeter(int index);
  void showStarCallback(int index);
  void shakeMeter();
  void playShowStarSound() const;
  void slideOut();

  CardBoard& _board;
  std::shared_ptr<VortElementContainer> _starMeter, _lights;
  // One for each star, and one for what comes after them.
  std::array<std::shared_ptr<VortElementContainer>, Stars + 1> _fills;
  std::array<std::shared_ptr<VortImage>, Stars + 1> _gradients;
  std::array<std::shared_ptr<VortElement>, Stars> _dividers;
  std::shared_ptr<VortImage> _marker;
  std::shared_ptr<VortImage> _starFrame;  // none until a hole has stars
  std::array<std::shared_ptr<VortImage>, Stars> _stars;
  std::shared_ptr<VortText> _scoreText;
  std::shared_ptr<MultiplierLight> _tarvoLight, _fireLight, _flawlessLight;

  std::uint32_t _scoreTint = 0xFF0000;
  int _starsEarned = 0;  // landed or not
  bool _starsEnabled = false;
  bool _tournament = false;
  bool _removesOnHide = true;
  bool _starsAnimating = false;
  std::deque<int> _starsQueued;
  std::vector<Callback<>> _waitingForStars;
};
