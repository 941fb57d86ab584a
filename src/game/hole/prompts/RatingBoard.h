#pragma once

#include <memory>
#include <string>

#include "game/kit/ui/PopUpDialog.h"

class Clip;
class RewardAnimation;

// What the rating prompt and its thanks have in common: a board before turning rays that pops up in the
// middle of the screen, with big buttons and the card of the gift.
class RatingBoard : public PopUpDialog {
 protected:
  void moveIn(const Callback<>& onArrived) override;
  void moveOut(const Callback<>& onGone) override;

  static std::shared_ptr<Clip> makeArt(int frame);
  // With its texts written. The rays begin on an ellipse of these half axes.
  void addBoard(const std::shared_ptr<Clip>& art, const std::string& piece, Point rayEllipse);
  std::shared_ptr<Button> addButton(const ButtonStyle& style, const char* labelKey, Point place, double turn,
                                    const Listener& onTap);
  std::shared_ptr<VortElementContainer> addGift(Point place);

 private:
  std::shared_ptr<RewardAnimation> _rays;
};
