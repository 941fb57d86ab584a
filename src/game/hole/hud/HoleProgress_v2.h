#pragma once

#include <memory>
#include <string>

#include "framework/easing/GenericEaser.h"
#include "renderer/elements/VortElementContainer.h"

class RewardAnimation;
class VortImage;
class VortRect;

// The banner between the strokes of a hole: "STROKE 2 OF 3" or "HOLE COMPLETE", with a cheer below. Taps
// reach nothing else while it shows, and it leaves by itself. A new banner sends the one before away.
//
//   HoleProgress_v2::show(bind(&GameBoard::bannerDone));
class HoleProgress_v2 : public VortElementContainer {
 public:
  using Ptr = std::shared_ptr<HoleProgress_v2>;

  static constexpr double ENTER_TIME = 0.3, EXIT_TIME = 0.3;  // seconds
  static inline Ptr CurrentProgress;                          // none while the last one leaves

  static Ptr show(const Callback<>& onComplete);

  explicit HoleProgress_v2(Callback<> onComplete = nullptr) : _onComplete(std::move(onComplete)) {}
  void setUp() override;

  void show();
  void hide();     // it leaves, then the callback runs
  void cleanup();  // away at once, and nobody is told

 private:
  void buildRays();
  void buildTexts();
  std::string pickCheer() const;
  void addCheer(const std::string& text);
  std::shared_ptr<VortImage> addSheen(double width, double alpha);
  double hiddenY() const;  // below the screen

  void move(double toY, double seconds, const Easer& easer, const Callback<>& onDone);
  void dip();
  void arrived();
  void endRays();
  void surge();
  GenericEaser::Ptr sweep(const std::shared_ptr<VortImage>& sheen, double seconds,
                          const Callback<>& onDone = nullptr);
  void endSheens();
  void drop();
  void done();

  Callback<> _onComplete;
  int _currentRound = 0, _par = 0;
  bool _isSuccess = false;  // the hole is won
  bool _closing = false;
  std::shared_ptr<VortRect> _clickShield;
  std::shared_ptr<VortImage> _strokeText, _sheenMask, _sheen, _sheen2;
  std::shared_ptr<RewardAnimation> _rays;
  GenericEaser::Ptr _inOutAnim, _sheenAnim, _sheenAnim2;
};
