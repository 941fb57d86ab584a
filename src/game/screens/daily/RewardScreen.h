#pragma once

#include <memory>
#include <string>

#include "game/kit/ui/DialogBase.h"
#include "messages/Messages.h"

class RewardAnimation;
class VortImage;

// Presents one prize, lives or a power-up, that its opener has obtained already: of the daily hole, a
// tournament or an achievement. However the dialog closes, the prize counts as claimed.
//
//   make<RewardScreen>(L["ACHIEVEMENT_COMPLETE"], prize)->show();
class RewardScreen : public DialogBase {
 public:
  // onClaimPrize: when the dialog begins to leave. rewardText: in place of the line that names the prize.
  // day: that earned it, from 1; 0: it is no day's.
  RewardScreen(std::string title, messages::Prize prize, const Callback<>& onClaimPrize = nullptr,
               std::string rewardText = "", int day = 0);

  static std::shared_ptr<RewardScreen> instance();  // the open one, of whatever class; or none
  int day() const { return _day; }

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void onVisible() override;
  void moveOut(const Callback<>& onGone) override;
  void cleanup() override;

 private:
  void addBoard();
  void addClaimButton();

  std::string _title;
  messages::Prize _prize;
  std::string _rewardText;
  int _day;
  std::shared_ptr<VortImage> _dialogContent;
  std::shared_ptr<RewardAnimation> _animation;
};
