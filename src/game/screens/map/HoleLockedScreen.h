#pragma once

#include <memory>

#include "game/screens/map/CourseGateDialog.h"

// Tells how many stars a course still asks for and which friends are there already, and offers a flight over
// the gate.
class HoleLockedScreen : public CourseGateDialog {
 public:
  using CourseGateDialog::CourseGateDialog;

 protected:
  void initDialog() override;
  void moveIn(const Callback<>& onArrived) override;
  void onVisible() override;
  void moveOut(const Callback<>& onGone) override;

 private:
  int starsMissing() const;
  void addFriends(const Clip& art);
  void raise(const std::shared_ptr<VortElement>& piece, Point to, double seconds, const Easer& easer);
  void raiseFriends();
  void onBuy();
  void closeIfUnlocked();

  // They come from below, apart from the sign.
  std::shared_ptr<VortElement> _pilot;
  std::shared_ptr<VortElementContainer> _friends;  // none: nobody is there
  std::weak_ptr<GenericEaser> _rise;
};
