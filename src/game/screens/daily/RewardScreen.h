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
  RewardScreen(std::string title, messages::Prize prize, const Callback<>& onClaimPrize = nullptr,
               std::string rewardText = "");

  static std::shared_ptr<RewardScreen> instance();  // the open one, of whatever class; or none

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
  std::shared_ptr<VortImage> _dialogContent;
  std::shared_ptr<RewardAnimation> _animation;
};
