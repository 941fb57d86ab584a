/*
 * Checks how preferences are kept on the device, merged with the server's and handed on when the
 * player changes. Volumes, mute and reminders are looked at through the local storage, while card
 * back and seen tutorials also travel as a small JSON text. The tests play the server: they pass
 * its text to initServerSettings and answer the messages collected in line->sent, where a null
 * answer means that the reply was lost.
 */
#include <limits>

#include "game/StateTest.h"

namespace {

class SettingsTest : public StateTest {
 protected:
  void SetUp() override {
    StateTest::SetUp();
    Settings::init();
  }
  std::string lastPrefsSent() const {
    // The cast to a reference throws if the last message is of another type, which fails the test.
    return line->sent.empty() ? "" : dynamic_cast<const messages::SetPrefs&>(*line->sent.back()).prefs();
  }
};

}  // namespace

TEST_F(SettingsTest, DevicePreferencesStayInTheirRange) {
  Settings::setMusicVolume(1.5);
  Settings::setEffectsVolume(-0.2);
  Settings::setMute(true);
  Settings::setLocalNotificationEnabled(false);
  restart();
  EXPECT_EQ(Settings::MusicVolume, 1);
  EXPECT_EQ(Settings::EffectsVolume, 0);
  EXPECT_TRUE(Settings::Mute);
  EXPECT_FALSE(Settings::LocalNotificationEnabled);

  // A NaN is neither below 0 nor above 1, so comparing it with the limits does not catch it.
  LocalStorage::Data()["mvolume"] = std::numeric_limits<double>::quiet_NaN();
  Settings::init();
  EXPECT_EQ(Settings::MusicVolume, 1);
}

TEST_F(SettingsTest, SeenTutorialsAreOnlyEverAdded) {
  Settings::TutorialBits = 8;
  // The bits are joined: 8 and 5 make 13, so what either side has seen stays seen.
  Settings::initServerSettings(R"({"cb": 2, "tu": 5})");
  EXPECT_EQ(Settings::TutorialBits, 13u);
  // A text, a fraction, a number too large for the bits, a cut document and an empty one: none of
  // them may change anything.
  for (const char* prefs : {R"({"tu": "2"})", R"({"tu": 2.5})", R"({"tu": 1e12})", R"({"tu")", ""}) {
    Settings::initServerSettings(prefs);
  }
  EXPECT_EQ(Settings::TutorialBits, 13u);
  EXPECT_EQ(Settings::CardBack, 2);

  Settings::setSeen(31);  // the sign bit of what is sent
  restart();
  EXPECT_TRUE(Settings::hasSeen(31));
  EXPECT_TRUE(Settings::hasSeen(3));
  EXPECT_FALSE(Settings::hasSeen(30));
}

TEST_F(SettingsTest, ChangedPreferencesAreSentOnceTheServerIsThere) {
  Settings::setSeen(Settings::TUTORIAL_GREATSHOT);
  EXPECT_TRUE(line->sent.empty());
  line->connected = true;
  Gateway::missing->data = true;
  Settings::updateServerSettings();
  EXPECT_TRUE(line->sent.empty()) << "a guest who has just logged in would replace his account's";
  Gateway::missing->data = false;
  Settings::updateServerSettings();
  // The second call must add nothing while the first message is still unanswered.
  Settings::updateServerSettings();
  ASSERT_EQ(line->sent.size(), 1u);
  // 16777216 is bit 24, the tutorial set above; 4 is the card back of a player who has chosen
  // none.
  EXPECT_EQ(lastPrefsSent(), R"({"cb":4,"tu":16777216})");

  line->answer(0, nullptr);  // they have not arrived
  Settings::updateServerSettings();
  ASSERT_EQ(line->sent.size(), 2u);
  const messages::SetPrefsReply reply;
  line->answer(1, &reply);
  Settings::updateServerSettings();
  EXPECT_EQ(line->sent.size(), 2u);
}

TEST_F(SettingsTest, ACardBackStaysUntilTheServerHasItUnlessAGuestHasChosenIt) {
  // It cannot be sent yet, so the choice must outlast the restart as one that the server still
  // lacks.
  Settings::CardBack = 7;  // without a network
  Settings::updateServerSettings();
  restart();
  line->connected = true;
  Settings::initServerSettings(R"({"cb":2,"tu":0})");
  EXPECT_EQ(Settings::CardBack, 7);
  EXPECT_EQ(lastPrefsSent(), R"({"cb":7,"tu":0})");
  line->answer(0, nullptr);  // the answer is lost
  // The server naming 7 itself stands in for the lost answer. From here on its own value counts
  // again, so the 3 that follows is taken.
  Settings::initServerSettings(R"({"cb":7,"tu":0})");
  Settings::initServerSettings(R"({"cb":3,"tu":0})");  // chosen on another device since
  EXPECT_EQ(Settings::CardBack, 3);
  EXPECT_EQ(line->sent.size(), 1u);

  // 3 was the last value heard from the server, but the 8 may have reached it unanswered. Going
  // back to 3 therefore has to be sent too.
  for (const int cardBack : {8, 3}) {
    Settings::CardBack = cardBack;
    Settings::updateServerSettings();
    line->answer(line->sent.size() - 1, nullptr);
  }
  EXPECT_EQ(lastPrefsSent(), R"({"cb":3,"tu":0})") << "the server may have the other";

  const messages::SetPrefsReply reply;
  for (const int cardBack : {9, 10}) {
    Settings::CardBack = cardBack;
    Settings::updateServerSettings();
  }
  // Answers the message with 9, the last but one. The 10 is still open and must not yield to the
  // server's 9.
  line->answer(line->sent.size() - 2, &reply);
  Settings::initServerSettings(R"({"cb":9,"tu":0})");
  EXPECT_EQ(Settings::CardBack, 10) << "the answer was to an older choice";

  Settings::CardBack = 5;
  Settings::updateServerSettings();
  login = {"a", "a"};
  LocalStorage::updateUser();
  Settings::updateSettings();
  EXPECT_EQ(Settings::CardBack, 5);
  // The guest's 5 came along into the account, but there the server's value wins.
  Settings::initServerSettings(R"({"cb":6,"tu":0})");
  EXPECT_EQ(Settings::CardBack, 6);
}

TEST_F(SettingsTest, AnotherPlayerStartsWithTheirOwnPreferences) {
  login = {"a", "a"};
  LocalStorage::updateUser();
  Settings::updateSettings();
  Settings::CardBack = 7;
  Settings::setSeen(5);

  login = {"b", "b"};
  LocalStorage::updateUser();
  Settings::updateSettings();
  // Account b gets the defaults, 4 and no bits, and nothing of a's.
  EXPECT_EQ(Settings::CardBack, 4);
  EXPECT_EQ(Settings::TutorialBits, 0u);

  login = {"a", "a"};
  LocalStorage::updateUser();
  Settings::updateSettings();
  EXPECT_EQ(Settings::CardBack, 7);
  EXPECT_TRUE(Settings::hasSeen(5));
}

TEST_F(SettingsTest, SoundAndRemindersAreTheSameAfterALoginAndAfterTheNextStart) {
  double heard = 1;
  GameNews::muting.listen([&](bool isMuted) { heard = isMuted ? 0 : Settings::MusicVolume; });
  // The order matters: updateUser changes whose data is in the storage, and updateSettings then
  // reads from it.
  const auto become = [this](const char* account) {
    login = {account, account};
    LocalStorage::updateUser();
    Settings::updateSettings();
  };
  Settings::setMusicVolume(0.3);
  Settings::setLocalNotificationEnabled(false);
  become("new");
  EXPECT_EQ(heard, 0.3) << "as for the guest before";
  restart();
  EXPECT_EQ(Settings::MusicVolume, 0.3);
  EXPECT_FALSE(Settings::LocalNotificationEnabled);

  Settings::setMusicVolume(0.8);
  become("");
  EXPECT_EQ(heard, 0.3) << "his own";
  become("new");
  EXPECT_EQ(heard, 0.8);
  Settings::setMute(true);
  // An account that is new to the device takes over what was in force before it, here the mute.
  become("another");
  EXPECT_EQ(heard, 0);
  // The listener writes to a local variable, so it must be gone before the test returns.
  GameNews::muting.forgetListeners();
}
