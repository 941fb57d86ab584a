#pragma once

#include <memory>

#include "framework/Gate.h"
#include "game/core/player/OfPlayer.h"
#include "renderer/elements/VortElementContainer.h"

class CartDriver;
class GenericEaser;
class HoleDescriptor;
class MapStrip;
class PostcardCamera;

// The world map: a signboard that slides up from the bottom of the title screen and shows the strip of all
// courses. There is one for the whole run. It hears no events: whoever changes the player's progress, the
// friends or the list of courses calls `update`.
//
//   MapSign::show();
//   MapSign::showHoleSummary(MapCourses::getHoleByID(12));
class MapSign : public VortElementContainer {
 public:
  using Hole = std::shared_ptr<HoleDescriptor>;

  static inline bool ShouldShowBundleDialog = true;  // once the sign has come in

  // Builds the sign, out of sight, unless it is there.
  static std::shared_ptr<MapSign> build();
  static const std::shared_ptr<MapSign>& instance();  // none before that
  void setUp() override;

  static std::shared_ptr<MapSign> show();
  static void hide();  // keeps its pictures, to be back soon
  // Frees its pictures, and closes the topmost dialog. onReallyClosed is called when the sign has gone.
  static void close(const Callback<>& onReallyClosed = nullptr);
  static bool mapShowing();
  // resetPlayer: the cart goes to the first hole without stars.
  static void update(bool resetPlayer = false);

  // The way from the map to a hole (MapSignRoutes.cpp). Opens the screen that stands before the hole and
  // answers it; none for a hole that is closed or missing.
  static std::shared_ptr<VortElementContainer> showHoleSummary(const Hole& hole);
  static void closeHoleSummary(bool showTitleScreen = true);
  static bool holeSummaryOpen();

  // The player's cart.
  int holeidPlayer() const;
  void setPlayerAtHole(int holeId, bool updateMapPosition = true);
  void portPlayerToHole(int holeId);
  void movePlayerToHole(int holeId);
  // After a hole: its postcard, the drive to the next hole, and that one's panel.
  void movePlayerToNextHole();
  bool isPlayerVisible() const;
  void centerMapToPlayer(bool animate = true);

  // The postcard camera.
  void addCameraToHole(int holeId, bool onTop);
  bool shouldShowGag(int holeId) const;

  MapStrip& strip() { return *_strip; }
  CartDriver& driver() { return *_driver; }

  void setY(double y) override;  // the clip of the maps goes along

 private:
  void buildBoard();
  void updateMap();
  void placePlayerByProgress();
  void onScroll();
  void updateLocate();

  void slideIn();
  void rise();
  void onSlidIn();
  void slideOut(const Callback<>& onHidden = nullptr);
  void leave(const Callback<>& onGone);
  void stopSliding();
  void remove();

  void driveToNextHole();
  void autoShowHoleSummary();
  void cancelAutoShow();

  std::shared_ptr<MapStrip> _strip;
  std::shared_ptr<CartDriver> _driver;
  std::shared_ptr<PostcardCamera> _camera;
  std::weak_ptr<GenericEaser> _slide;
  Callback<> _onGone;
  OfPlayer<Hole> _nextHole;  // the cart goes there, and its panel opens by itself
  Gate::Hold _noWays;        // until it has
  bool _isShowing = false, _isLeaving = false;
  bool _hasShownCourseLoadError = false, _hasShownEventInterstitial = false;
};
