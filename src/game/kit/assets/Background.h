#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "framework/easing/IEaser.h"
#include "game/kit/assets/GameBackground.h"
#include "renderer/elements/VortElementContainer.h"

class Clouds;
class Midground;
class VortImage;
class VortRect;

// The scenery under everything else: the sky of the title, then the picture of the current course with the
// pieces before it, and the cave of the daily spin. There is one; the application makes it the first child of
// the stage's bottom layer, at AppBase::VisibleOffset.
//
//   Background::goTo(Background::SKY);
//   Background::setGameBackground(course.background);
//   Background::goTo(Background::GAME, bind(&Title::arrived));   // the view drops out of the sky
//
// Its motions follow game time and outlast the clean-up at the end of a hole.
class Background : public VortElementContainer {
 public:
  static constexpr const char* SKY = "skyBackground";
  static constexpr const char* GAME = "gameplayBackground";
  static constexpr const char* UNDERGROUND = "undergroundBackground";
  static constexpr const char* UNDERGROUND_TRANSITION =
      "undergroundTransitionBackground";  // lies between both

  static constexpr double TransitionTime = 1;
  static constexpr double UNDERGROUND_TIME_MULTIPLIER = 2;  // every move takes both, multiplied

  Background();
  ~Background() override;

  static inline Background* Singleton = nullptr;
  static inline std::string CurrBackground, LastBackground;  // scenes; empty at first
  static inline std::shared_ptr<GameBackground> Game;        // scenery of the current course
  static inline std::shared_ptr<VortImage> BackgroundImg;    // shows the scene

  // For screens that scroll along with the way into the cave and out of it.
  static inline double UndergroundPos = 0, UndergroundTranslate = 0, UndergroundOffset = 0;

  // Once, when the element is on the stage.
  static void init();

  // onDone is called when the scene is in place: at once for the first one and for the one that is shown.
  static void goTo(const std::string& scene, const Callback<>& onDone = nullptr);
  // Another course's scenery; through black when a course is shown.
  static void setGameBackground(const std::shared_ptr<GameBackground>& scenery);

  static std::shared_ptr<VortTexture> getBackgroundTexture(const std::string& scene);
  static std::shared_ptr<VortTexture> getGameBackgroundTexture();

  // The colour of the light on picture and pieces, 0xRRGGBB; white by day.
  static void setLight(std::uint32_t color);

  // A dark veil over the scenery, under map, board and panels.
  void darken();
  void undarken();

  // The piece that lies over the cards: the board takes it into its own layer for a hole.
  static void reparentForeground(VortElementContainer& container);
  static void moveForegroundToBack();

 private:
  // A change of scene that scrolls: by how much, and how.
  struct Move {
    double distance = 0;  // units downwards; 0: the scenes change without motion
    Easer easer = nullptr;
    bool leavesSky = false;
  };

  void build();
  void changeScene(const std::string& scene, const Callback<>& onDone);
  Move prepareMove(VortImage& from, VortImage& to);
  void startMove(const Move& move);
  void moveDone(const Move& move);
  void bounce(double depth, double seconds, const Callback<>& onDone = nullptr);
  void bounceAgain();
  void letCloudsGo();
  void cloudsHaveGone() { _clouds.reset(); }

  void changeCourse(const std::shared_ptr<GameBackground>& previous);
  void showCourse(const std::shared_ptr<GameBackground>& scenery,
                  const std::shared_ptr<GameBackground>& fallback, const std::shared_ptr<VortRect>& cover);
  void showPicture(const std::shared_ptr<VortTexture>& texture);
  void stretchPicture();
  void replaceMissingPicture();
  void layOutCourse();
  void applyLight();
  std::shared_ptr<VortRect> addCover();

  std::shared_ptr<VortElementContainer>
      _backgrounds;  // the scene; during a move the old one, a strip, the new one
  std::shared_ptr<Midground> _midgrounds;
  std::shared_ptr<VortElementContainer> _foregrounds;  // may be lent to the board
  std::shared_ptr<Clouds> _clouds;                     // until they have gone
  std::uint32_t _light = 0xFFFFFF;
  std::shared_ptr<VortRect> _veil;
  Callback<> _continuation;
};
