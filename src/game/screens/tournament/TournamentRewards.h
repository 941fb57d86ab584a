#pragma once

#include <memory>

#include "game/kit/ui/DialogBase.h"
#include "platform/data/Value.h"

class TournamentEvent;

// What an event awards for each place. It opens over the scorecard or the leaderboard.
class TournamentRewards : public DialogBase {
 public:
  static void show(const TournamentEvent& event);
  using DialogBase::show;
  static void closeOpenDialog();

  explicit TournamentRewards(ValueList places) : DialogBase(true, false), _places(std::move(places)) {}

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void moveOut(const Callback<>& onGone) override;
  void cleanup() override;

 private:
  ValueList _places;
  std::shared_ptr<VortImage> _picture;
};
