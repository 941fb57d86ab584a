#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/Gate.h"
#include "game/kit/ui/GoodsTargets.h"
#include "messages/Messages.h"
#include "platform/data/JsonFwd.h"
#include "renderer/elements/VortElementContainer.h"

class DisplayObject;
class GenericEaser;
class StripFooter;
class StripIcon;
class VortTextRendered;
class VortTextureAtlas;

// What stands around the map: the player's corner at the top left (picture, stars, lives and the time to the
// next one), and the footer with its icons (StripFooter). There is one strip for the run, on the stage's top
// layer. It keeps itself up to date while it is visible, and `show` refreshes all of it.
//
// The count of lives is the strip's own: it follows the player's at every refresh, and in between flying
// hearts may move it.
class NotificationStrip : public VortElementContainer, public LivesStrip {
 public:
  static std::shared_ptr<NotificationStrip> instance();  // made, hidden, at the first call
  static std::shared_ptr<NotificationStrip> existing();  // none before that

  void setUp() override;

  void show(bool hideFooter = false) override;  // whether it takes taps stays as it is
  void hide() override;                         // and takes no taps until `wake`
  void wake();                                  // for a screen that it belongs to
  bool isVisible() const override { return visible; }
  void showFooter();  // only with a map on the screen
  void hideFooter();

  Gate taps;  // on corner and footer

  // Refreshes. `update` is all of them but `updateLocate`, which is the map's to call.
  void update();
  void updatePic();
  void updateLives();
  void updateStars();
  void updateLifeMessages();
  void updateNotificationsButton() { updateLifeMessages(); }
  void updateAchievements();
  void updateBundle();
  void updateLogin();
  void updateDailyReward();
  void updateTournament();
  void updateLocate();

  // The lives that it shows; the player's stay as they are.
  void pledgeLives(int count) override;  // until it leaves, or is shown anew
  void returnPledgedLives();             // no hole has begun
  void decrementLives(int count) override;
  void incrementLives() override { decrementLives(-1); }
  void enableLivesUpdate(bool follows) override;
  Point getProfilePicPos() const override;

  int shownLives() const;
  const std::string& shownCountdown() const;
  const std::string& shownStars() const;
  const StripFooter& footer() const { return *_footer; }

  // Messages of the server, and pushes that came while the game ran (ServerNotifications.cpp).
  static constexpr int PLAYER_NOTIFICATION = 2, SYSTEM_NOTIFICATION = 100, PUSH_NOTIFICATION = 101;
  static void setNotifications(const std::vector<messages::Notification>& fromServer);  // pushes stay
  static void addPush(const Json& payload);
  static const std::vector<messages::Notification>& getNotifications();
  static bool hasViewed(const messages::Notification& notification);
  static int getNumUnreadNotifications();
  static void displayNotification(const messages::Notification& notification);  // in a message box

 private:
  void buildCorner();
  void slideAway();
  void onGone();
  void slideTo(double y, bool isLeaving);
  void ignoreTapsFor(double seconds);  // of game time

  void setAvatar(const std::shared_ptr<DisplayObject>& picture, const std::string& name);
  void countDown();

  void onLivesUpdated();
  void onFooterNews(Event& event);
  void onTapAvatar();
  void onTapLives();

  std::shared_ptr<VortTextureAtlas> _atlas;
  std::shared_ptr<VortElementContainer> _pic;  // holds one image: "default", or named by the social id
  std::shared_ptr<VortTextRendered> _stars;
  std::shared_ptr<StripIcon> _iconLives;
  int _livesOnTheWay = 0, _livesPledged = 0;
  bool _followsLives = true;
  std::shared_ptr<StripFooter> _footer;
  std::weak_ptr<GenericEaser> _slide;
  Gate::Hold _sleep;
};
