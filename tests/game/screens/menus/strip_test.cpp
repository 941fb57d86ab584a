/*
 * Drives the notification strip through a stepped game and reads back what it shows: the
 * countdown, the number of lives, the icons and the badge of unread messages. The fixture holds
 * the one shared strip, while the state behind it is set through the static calls of PlayerItems
 * and NotificationStrip. A test first sets that state, then shows or updates the strip, lets game
 * time pass and compares, because animations and timed calls move only with passSeconds().
 */
#include "game/core/player/PlayerItems.h"
#include "game/core/settings/LocalStorage.h"
#include "game/hole/board/GameBoard.h"
#include "game/kit/ui/GenericDialog.h"
#include "game/screens/menus/MenuTest.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/screens/menus/StripFooter.h"
#include "platform/data/Json.h"

namespace {

class Strip : public MenuTest {
 protected:
  // The moment is absolute, in wall-clock milliseconds, so it is counted from the game's own clock
  // and not from real time.
  void nextLifeIn(double seconds) {
    PlayerItems::setLives(2);
    PlayerItems::setTimeNextLife(game.host().clock().wallClockMs() + seconds * 1000);
  }
  // Gives null for an icon that is not shown, so a test can use the result as a condition but must
  // know the icon is there before it follows the pointer.
  std::shared_ptr<const StripIcon> icon(const std::string& name) const {
    const auto icons = strip->footer().shownIcons();
    const auto found = std::ranges::find(icons, name, &StripIcon::name);
    return found == icons.end() ? nullptr : *found;
  }
  static messages::Notification notification(int id, const std::string& data) {
    messages::Notification made;
    made.set_id(id);
    made.set_type(NotificationStrip::SYSTEM_NOTIFICATION);
    made.set_message_data(data);
    return made;
  }
  // The dialog is closed at once, so that the next reading starts without one open.
  static void read(std::size_t index) {
    NotificationStrip::displayNotification(NotificationStrip::getNotifications().at(index));
    GenericDialog::closeOpenDialog();
  }

  std::shared_ptr<NotificationStrip> strip = NotificationStrip::instance();
};

TEST_F(Strip, ALifeArrivesWhenTheCountdownEndsAlsoAfterAHole) {
  strip->show();
  game.startHole(30);
  game.passSeconds(1);
  GameBoard::clearBoard();  // and with it every timed call
  nextLifeIn(2.5);
  strip->show();
  EXPECT_EQ(strip->shownCountdown(), "00:02");
  // The life is due after 2.5 s, so this goes 0.7 s past it.
  game.passSeconds(3.2);
  EXPECT_EQ(strip->shownLives(), 3);
  EXPECT_EQ(strip->shownCountdown(), "FULL");
  EXPECT_EQ(timesPlayed("get_heart"), 1);
  game.passSeconds(1);
  // Now 4.2 s have gone by, 1.7 s past the arrival. A new wait of whole minutes that counts from
  // the arrival therefore reads :58.
  EXPECT_THAT(strip->shownCountdown(), testing::EndsWith(":58"));
}

TEST_F(Strip, ItsCountOfLivesIsItsOwn) {
  nextLifeIn(100);
  strip->show();
  strip->enableLivesUpdate(false);
  PlayerItems::addLives(1);
  EXPECT_EQ(strip->shownLives(), 2);
  strip->enableLivesUpdate(true);
  EXPECT_EQ(strip->shownLives(), 3);

  strip->decrementLives(2);  // they are among the player's, and fly
  strip->show();
  EXPECT_EQ(strip->shownLives(), 1);
  // The two lives taken off stay off until they are given back one at a time: the player's 4 less
  // 1 show as 3, and the second increment shows all 4.
  strip->incrementLives();
  PlayerItems::addLives(1);
  EXPECT_EQ(strip->shownLives(), 3);
  strip->incrementLives();
  EXPECT_EQ(strip->shownLives(), 4);

  PlayerItems::addLives(5);
  EXPECT_EQ(strip->shownCountdown(), "FULL");
  // The player has 9 by now, so taking 5 off leaves 4 on the strip and no countdown, although the
  // player himself lacks nothing.
  strip->decrementLives(5);
  EXPECT_EQ(strip->shownLives(), 4);
  EXPECT_EQ(strip->shownCountdown(), "");
  strip->incrementLives();
  EXPECT_EQ(strip->shownCountdown(), "FULL");
}

TEST_F(Strip, ShownAgainOnItsWayOutItStays) {
  for (const double after : {0.1, 0.4}) {
    strip->show();
    strip->hide();
    game.passSeconds(after);
    strip->show();
    // Gives the interrupted exit time to end, which must not take the strip away after all.
    game.passSeconds(1);
    EXPECT_TRUE(strip->isVisible());
    EXPECT_EQ(strip->y(), 14);
  }
  strip->hide();
  game.passSeconds(0.6);
  EXPECT_FALSE(strip->isVisible());
}

TEST_F(Strip, IconsComeAndGoWithWhatTheyStandFor) {
  messages::ClaimPrize prize;
  prize.set_reason(static_cast<messages::ClaimPrize::PrizeReason>(2));
  PlayerItems::setUnclaimedPrizes({prize});
  PlayerItems::setBundleOffers(1);
  strip->show();
  ASSERT_TRUE(icon("prize") && icon("bundle"));
  EXPECT_TRUE(icon("prize")->isFlashing());
  EXPECT_EQ(icon("login")->x(), 200);

  PlayerItems::setUnclaimedPrizes({});
  PlayerItems::setBundleOffers(-1);
  // The two icons get 0.3 s to leave, and the login icon closes the gap by moving from 200 to 100.
  strip->update();
  game.passSeconds(0.3);
  EXPECT_FALSE(icon("prize") || icon("bundle"));
  EXPECT_EQ(icon("login")->x(), 100);
}

TEST_F(Strip, ReadingCountsForSystemNotificationsOnlyAndPushesOutliveAReload) {
  NotificationStrip::setNotifications(
      {notification(7, R"({"body": "Hello", "image": "../none", "width": 1e9})"),
       notification(8, "no JSON")});
  NotificationStrip::addPush({{"from", "somebody"}, {"message", "Your turn"}});
  strip->show();
  EXPECT_EQ(icon("message")->text(), "3");
  // Entry 0 is opened twice, which makes 2 the stored count of views for id 7, yet the badge goes
  // down only once.
  for (const std::size_t index : {0, 0, 1, 2}) read(index);
  EXPECT_EQ(icon("message")->text(), "2");
  EXPECT_EQ(LocalStorage::Data()["NotificationsViewed"].map()["7"].integer(), 2);

  NotificationStrip::setNotifications({});
  ASSERT_EQ(NotificationStrip::getNotifications().size(), 1u);
  EXPECT_EQ(NotificationStrip::getNotifications()[0].id(), 0);
  NotificationStrip::displayNotification(NotificationStrip::getNotifications()[0]);
  EXPECT_TRUE(shows("Your turn"));
}

}  // namespace
