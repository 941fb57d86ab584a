#pragma once

#include <memory>
#include <string_view>

#include "renderer/elements/VortImage.h"

class VortElementContainer;
class VortStage;
class VortTexture;

// The big letters over a hole, and how they come and go. Fixed placards are drawn once, free texts when they
// are wanted; only one of these is on the screen at a time. All of them play on StageEffects of the current
// board.
//
//   PlacardImages::fadeInFlyOut(PlacardImages::buildDynamicPlacard(L["PLAY"]));
class PlacardImages {
 public:
  using Image = std::shared_ptr<VortImage>;
  using Texture = std::shared_ptr<VortTexture>;

  PlacardImages() = delete;

  static constexpr int DynamicPlacardWidth = 1024, DynamicPlacardHeight = 128;  // units

  static inline Texture HoleCleared, ChallengeComplete, Flawless, FireMode, TarvoMode, FlawlessSubtext,
      FireSubtext, TarvoSubtext, SuperStreak, StarMessage, Star1, Star2, Star3;
  static inline int CardsWorthWidth = 0;  // units; of the subtexts' letters

  // Once, in the player's language, after texts, styles and fonts.
  static void init();
  static void bind(const VortStage& stage);  // at the start of a hole

  // Centred on the upper part of the screen.
  static Image buildPlacard(const Texture& texture);
  // A free text in the middle of the screen.
  static Image buildDynamicPlacard(std::string_view text, double scaleFont = 1);
  // Seconds won, flying in from a point; without one from the middle of the screen.
  static void showTimePlacard(std::string_view text, double sourceX = -1, double sourceY = -1);
  // "STAR" and its number.
  static std::shared_ptr<VortElementContainer> getStarPlacard(int numStars);

  using Element = std::shared_ptr<VortElement>;
  // These take the placard away at the end, but for `fadeInFlyOut`.
  static void flyInFloatUpFadeOut(const Element& placard, double offsetX);
  static void fadeInFlyOut(const Element& placard, double delaySeconds = 0.8);
  static void slideInOut(const Image& placard, double slideInSeconds = 1, double delaySeconds = 1.5);
  static void showFlyUpFade(const Element& placard);

  // The award of a star: it grows in the middle of the screen and flies to its target. The placard may be
  // none.
  static void runStarPlacardAnimation(const Element& placard, const Image& star, double starTargetX,
                                      double starTargetY, const Callback<>& callback);
};
