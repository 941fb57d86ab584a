#pragma once

#include <memory>

#include "framework/Gate.h"
#include "game/kit/ui/DialogBase.h"

class AchievementList;

// The cabinet with the player's achievements. It asks the server for them at every opening; the rows scroll
// in when both the answer and the cabinet have arrived.
class AchievementsDialog : public DialogBase {
 public:
  void setY(double y) override;  // the list's window moves along

 protected:
  void initDialog() override;
  void onVisible() override;
  void onLeaving() override { _spinner.release(); }
  void cleanup() override;

 private:
  void addCabinet();
  void onAchievements();
  void scrollInWhenReady();
  void startScrolling();

  std::shared_ptr<VortImage> _trophy;  // on the back wall until the rows come
  std::shared_ptr<VortTexture> _cabinet;
  std::shared_ptr<AchievementList> _list;
  bool _hasLanded = false, _isAwaited = true;
  Gate::Hold _spinner;
};
