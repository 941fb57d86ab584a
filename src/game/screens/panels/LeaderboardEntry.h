#pragma once

#include <memory>
#include <string>

#include "game/kit/ui/TapOrDrag.h"
#include "renderer/elements/VortElementContainer.h"

class Clip;
class DisplayObject;
class FriendData;

// One card of a HoleLeaderboard: place, picture, name and score. A tap on a friend's opens his profile.
class LeaderboardEntry : public VortElementContainer {
 public:
  static constexpr int WIDTH = 280;  // from one card to the next

  // The rank counts from 0; its part of the total colours the pennant.
  LeaderboardEntry(std::shared_ptr<FriendData> player, int holeId, int rank, int total);
  void setUp() override;
  void cleanup();

  const FriendData& player() const { return *_player; }
  int rank() const { return _rank; }

  static std::string shortName(const std::string& name);  // "Ann M. S."

 private:
  void writeTexts(const Clip& art) const;
  void onPicture(const std::shared_ptr<DisplayObject>& picture);
  void onPress(PointerEvent& press);
  void onRelease(PointerEvent& release);

  std::shared_ptr<FriendData> _player;
  int _holeId, _rank, _total;
  std::shared_ptr<VortImage> _card, _picture;
  Point _pictureMiddle;
  TapOrDrag _tap;
};
