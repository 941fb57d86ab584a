#include "drive/Sight.h"
#include "drive/TextFaults.h"
#include "framework/TimeMan.h"
#include "game/OnlineTest.h"
#include "game/core/locale/LocalizedStrings.h"
#include "game/screens/friends/FriendEntry.h"
#include "game/screens/friends/GiftDialog.h"
#include "game/screens/friends/InboxEntry.h"
#include "game/screens/friends/MessageFriendDialog.h"
#include "game/screens/friends/PlayerProfileDialog.h"
#include "game/screens/menus/NotificationStrip.h"
#include "game/services/friends/FriendsList.h"
#include "renderer/GpuResident.h"

namespace {

class LivesDialog : public OnlineTest {
 protected:
  void SetUp() override {
    start();
    goOnline();
  }

  // The progress flag is set after the list has taken the user in, because the entry that carries
  // it comes from the list.
  static FriendsList::Friend befriend(const std::string& id, const std::string& name,
                                      const std::string& picture) {
    RaveUser user;
    user.raveId = id;
    user.displayName = name;
    user.pictureURL = standin::ScriptedFront::Origin + picture;
    FriendsList::initFriends({user});
    FriendsList::getFriendByRaveID(id)->HasProgress = true;
    return FriendsList::getFriendByRaveID(id);
  }
  void tap(const std::string& name) {
    const Sight sight;
    session->tap(sight.aimAt(sight.named(name)));
    seconds(1);
  }
  void expectCleanAndClose() {
    seconds(1.5);
    EXPECT_THAT(findTextFaults(Sight()), testing::IsEmpty());
    DialogBase::closeAll();
    seconds(1);
  }
};

TEST_F(LivesDialog, SaysWhenAFriendPlayedAndHowAMessageBegins) {
  // Times are cut down, not rounded: 23.9 hours gives 23, and 50 hours, a little over two days,
  // gives 2 days. From 24 hours the count is in days, and at 336 hours, which is 14 days, the text
  // is empty.
  const std::pair<double, const char*> hoursAgo[] = {{0.66, "Playing now"},         {1, "Played 1 hour ago"},
                                                     {23.9, "Played 23 hours ago"}, {24, "Played yesterday"},
                                                     {50, "Played 2 days ago"},     {336, ""}};
  for (const auto& [hours, text] : hoursAgo) EXPECT_EQ(FriendEntry::playedAgoText(hours * 3600000), text);

  // The limit is 50 characters: 45 + 5 just fits. At 56 the cut would split the second word, so
  // the preview goes back to the space and keeps 45. A word of 60 has no space to go back to and
  // is cut at 50.
  const std::string word(45, 'a'), longWord(60, 'b');
  EXPECT_EQ(InboxEntry::preview(word + " 0123"), word + " 0123");
  EXPECT_EQ(InboxEntry::preview(word + " 0123456789"), word + "...");
  EXPECT_EQ(InboxEntry::preview(longWord), longWord.substr(0, 50) + "...");
}

TEST_F(LivesDialog, NamesOfAnyLengthStayReadableWithPicturesThatNeverCome) {
  for (const std::string letters : {"W", "漢", "<b>&", "ж\n", "\xFF"}) {
    std::string name;
    for (int i = 0; i < 500; ++i) name += letters;
    // The stall is set again in each round, and before the friend exists, so that it is ready when
    // a dialog asks for the picture.
    standIn().failNext("never", {Fault::Stall});
    const auto player = befriend("odd", name, "/never");
    GiftDialog::show(true);
    expectCleanAndClose();
    make<PlayerProfileDialog>(std::vector{player}, 1)->show();
    expectCleanAndClose();
    MessageFriendDialog::showDialog(1, {player}, 0);
    expectCleanAndClose();
  }
}

TEST_F(LivesDialog, ABragOnlyClosesItsDialog) {
  const auto player = befriend("bob", "Bob", "/portraits/ball.png");
  for (const int type :
       {MessageFriendDialog::FRIEND_MESSAGE_BRAG_AHEAD, MessageFriendDialog::FRIEND_MESSAGE_SELF_BRAG}) {
    // The callback holds its own share of the counter, so a call that came after this round would
    // still find it alive.
    const auto closures = std::make_shared<int>(0);
    MessageFriendDialog::showDialog(type, {player}, 7, [closures] { ++*closures; });
    seconds(1);
    tap("line1");
    EXPECT_EQ(Sight().withText(L["FB_SHARE"]).size(), 1u);
    EXPECT_THAT(findTextFaults(Sight()), testing::IsEmpty());
    tap("send");
    EXPECT_FALSE(DialogBase::isActive());
    EXPECT_EQ(*closures, 1);
  }
  EXPECT_EQ(received("SendPushMessage"), 0);
}

TEST_F(LivesDialog, ALifeThatHasExpiredGetsNoCheckMark) {
  befriend("rave-zephrine", "Zephrine", "/portraits/Zephrine.png");
  GiftDialog::show(false);
  seconds(1.5);
  // The gift expires on the server after the dialog has listed it, so the tap falls on a row that
  // still offers the life.
  standIn().server.db.run("UPDATE gifts SET expires = 0");
  tap("accept");
  EXPECT_EQ(Sight().withText(L["LIFE_EXPIRED"]).size(), 1u);
  EXPECT_THAT(Sight().named("done"), testing::IsEmpty());
  EXPECT_THAT(PlayerItems::getGiftsSentToMe(), testing::IsEmpty());
}

TEST_F(LivesDialog, ANotificationThatIsNoJsonCostsOnlyItsRow) {
  std::vector<messages::Notification> notifications(2);
  notifications[0].set_message_data("{{");
  notifications[1].set_message_data(R"({"header": "Hello", "body": 7})");
  NotificationStrip::setNotifications(notifications);
  GiftDialog::show(false);
  seconds(1);
  EXPECT_EQ(Sight().named("letter").size(), 1u);
  EXPECT_EQ(Sight().withText("Hello").size(), 1u);
}

TEST_F(LivesDialog, LeavesNoTextureCallOrListenerBehindWheneverItCloses) {
  for (int i = 0; i < 30; ++i) befriend("id" + std::to_string(i), "Golfer", "/portraits/ball.png");
  const auto player = befriend("rave-zephrine", "Zephrine", "/portraits/Zephrine.png");
  // This is 1e6 ms, nearly 17 minutes, ahead of the clock. The four visits take about 17 seconds
  // together, so the gift cannot run out between two counts.
  PlayerItems::getGiftsSentToMe().at(0)->set_expires_in(Platform::the().clock->wallClockMs() + 1e6);
  const auto visit = [&](double stay) {
    for (const bool asking : {true, false}) {
      GiftDialog::show(asking);
      seconds(stay);
      make<PlayerProfileDialog>(std::vector{player, player}, 1)->show();
      seconds(stay);
      DialogBase::closeAll();
      seconds(1);
    }
    return std::tuple(GpuResident::allResidents().size(), TimeMan::pendingCallCount(),
                      TimeMan::frameListenerCount());
  };
  // The first visit sets the measure, so what a first showing loads and keeps is not counted as
  // left behind. The shorter stays close the dialogs at earlier points of their opening.
  const auto after = visit(1);
  for (const double stay : {0.02, 0.1, 1.0}) EXPECT_EQ(visit(stay), after) << stay;
  EXPECT_FALSE(GiftDialog::instance());
}

}  // namespace
