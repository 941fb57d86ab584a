#pragma once

#include <memory>

#include "game/services/friends/FriendData.h"
#include "net/NetError.h"
#include "renderer/elements/VortElementContainer.h"

class Clip;
class VortTextureAtlas;

// One player's card in the PlayerProfileDialog: picture, name, hole, stars and achievements. That of a friend
// has a heart that sends him a life, and may have a bubble for a message.
class ProfileCard : public VortElementContainer {
 public:
  // What all cards of a dialog are made of: the authored card for its places, and the sheet of its pieces.
  struct Art {
    static Art make();
    std::shared_ptr<Clip> layout;
    std::shared_ptr<VortTextureAtlas> atlas;
  };

  ProfileCard(Art art, std::shared_ptr<FriendData> player);
  void setUp() override;

  bool isOfFriend() const;  // whom the player can reach
  std::shared_ptr<VortElement> addBubble();

 private:
  Point placeOf(const char* piece) const;
  std::shared_ptr<VortImage> addPiece(const char* piece);
  void addTexts();
  void showFigures();  // again whenever the player's results are others
  void addHeart();
  void turnSpinner();
  void updatedAchievements();

  void onTapHeart();
  void sendLife();
  void onLifeAnswered(const NetError* error);
  void showSent();
  void offerHeart();
  void dimHeart();

  Art _art;
  std::shared_ptr<FriendData> _player;
  std::shared_ptr<VortElementContainer> _figures;
  std::shared_ptr<VortImage> _heart, _plus, _check, _spinner;
  bool _isSentMotionRunning = false, _isRefused = false;
};
