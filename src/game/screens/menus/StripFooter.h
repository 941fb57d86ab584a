#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/screens/menus/StripIcon.h"

class ButtonBase;

// The bar under the map: the settings button, and an icon for each thing that the player could look at just
// now. Icons line up from both ends towards the middle, in the order in which they came. The notification
// strip owns the footer and passes the refreshes on.
class StripFooter : public VortElementContainer {
 public:
  // holdInput: keeps all taps out for so many seconds. It is held weakly.
  StripFooter(std::shared_ptr<VortTextureAtlas> atlas, const Callback<double>& holdInput);
  void setUp() override;

  void showAbove(VortElement& map);  // in the map's own container
  void hide();
  bool isShowing() const { return _isShowing; }
  std::vector<std::shared_ptr<const StripIcon>> shownIcons() const;  // the left ones first

  void updateLifeMessages();
  void updateAchievements();
  void updateAchievementsBadge();
  void updateBundle();
  void updateLogin();
  void updateDailyReward();
  void updateTournament();
  void updateLocate();

 private:
  using Icon = std::shared_ptr<StripIcon>;

  void buildIcons();
  void setTakesTaps(bool takes);
  void showIcon(const Icon& icon, bool shown);
  void layOutIcons();

  void onTapSettings();
  void onTapMessages();
  void onTapAchievements();
  void onTapBundle();
  void onTapLogin();
  void onTapDaily();
  void onTapTournament();
  void onTapLocate();

  std::shared_ptr<VortTextureAtlas> _atlas;
  Callback<double> _holdInput;
  std::shared_ptr<VortElementContainer> _iconContainerLeft, _iconContainerRight;
  std::shared_ptr<ButtonBase> _settingsButton;
  Icon _iconLifeMessages, _iconAchievements, _iconBundle, _iconLogin;
  Icon _iconDailyReward, _iconTournament, _iconTournamentPrize, _iconLocate;
  std::shared_ptr<VortImage> _dailyCheck;
  std::weak_ptr<GenericEaser> _slide;
  bool _isShowing = false;
};
