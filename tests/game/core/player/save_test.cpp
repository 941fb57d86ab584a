/*
 * Checks the byte record in which a player's state is stored. A known state is set, saved and read
 * back out of the stored data as bytes, which the tests then compare, cut short or alter before
 * loading them again. PlayerItems keeps its state in statics, so a clear comes before such a load;
 * otherwise the old values would hide what the record brought.
 */
#include <gmock/gmock.h>

#include "game/StateTest.h"
#include "platform/data/ByteArray.h"

namespace {

class PlayerSaveTest : public StateTest {
 protected:
  static Bytes saved() {
    PlayerItems::save();
    return LocalStorage::Data()["playerInfo"].bytes();
  }
  static void setPlayer() {
    PlayerItems::clear();
    PlayerItems::setBucks(1500);
    // This leaves no trace in the record: Form finds dc050000, which is 1500, and a load gives
    // 1500 back.
    PlayerItems::removeBucks(400);
    PlayerItems::setLives(3);
    PlayerItems::setTimeNextLife(1700000000000);
    PlayerItems::unlock(PlayerItems::UNLOCK_EXTRA_LIFE);
    PlayerItems::unlockCourse(3);
    PlayerItems::addPermanentMulligan();
    PlayerItems::addPermanentMulligan();
    PlayerItems::NumGiftRequestsLeft = 5;
    PlayerItems::addItemToInventory(1009);
    // Item 1004 was not added here, yet the record lists it (ec030000) with a count of 0.
    PlayerItems::getInventoryItemCount(1004);
    PlayerItems::updateHole(1, 20100, 3);
    PlayerItems::HolesPlayed[300].set_hole_id(300);
    PlayerItems::HolesPlayed[300].set_score(-1);
  }
};

std::string hex(const Bytes& bytes) {
  std::string text;
  for (const std::uint8_t byte : bytes) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

}  // namespace

// The form is read by every build, past and future.
TEST_F(PlayerSaveTest, Form) {
  setPlayer();
  // Low bytes come first. Both holes at the end follow their length, 08 and 10 (16 bytes), and the
  // score -1 alone takes ten bytes, ff nine times and then 01.
  EXPECT_EQ(hex(saved()),
            "0300000000000000dc0500000300000000008056febc78420100032005000000"
            "02000000ec03000000000000f103000001000000"
            "02000000080801108"
            "49d0118031008ac0210ffffffffffffffffff011800");
}

TEST_F(PlayerSaveTest, DamageLosesWhatItHits) {
  setPlayer();
  const Bytes whole = saved();

  PlayerItems::clear();
  // The cut falls into the 16 bytes of hole 300, the last entry, so what stands before it must
  // survive.
  PlayerItems::load(Bytes(whole.begin(), whole.end() - 5));
  EXPECT_EQ(PlayerItems::getBucks(), 1500);
  EXPECT_EQ(PlayerItems::getInventoryItemCount(1009), 1);
  EXPECT_EQ(PlayerItems::getHoleStars(1), 3);
  EXPECT_EQ(PlayerItems::HolesPlayed.count(300), 0u);
  EXPECT_EQ(log.size(), 1u);

  // Any length and any changed byte: never a crash, never a long wait.
  for (std::size_t i = 0; i < whole.size(); ++i) {
    PlayerItems::load(Bytes(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(i)));
    for (const int change : {0x01, 0x80, 0xFF}) {
      Bytes damaged = whole;
      damaged[i] ^= static_cast<std::uint8_t>(change);
      PlayerItems::load(damaged);
    }
  }
}

TEST_F(PlayerSaveTest, ANewPlayerBeginsWithNothingOfTheFormerOne) {
  PlayerItems::clear();
  const Bytes fresh = saved();
  setPlayer();
  PlayerItems::DailyReward.resize(3);
  PlayerItems::DailyRewardConsecutiveTally = PlayerItems::DailyRewardIndex = 2;
  PlayerItems::clear();
  EXPECT_EQ(saved(), fresh);
  EXPECT_FALSE(PlayerItems::getDailyReward());
  EXPECT_EQ(PlayerItems::DailyRewardConsecutiveTally + PlayerItems::DailyRewardIndex, 0);
}

TEST_F(PlayerSaveTest, OlderFormsAreIgnoredAndNewerOnesRead) {
  setPlayer();
  Bytes record = saved();
  PlayerItems::clear();
  // The low byte of the form's number, which is 3 in a record saved now.
  record[0] = 2;
  PlayerItems::load(record);
  EXPECT_EQ(PlayerItems::getBucks(), 0);
  record[0] = 4;
  PlayerItems::load(record);
  EXPECT_EQ(PlayerItems::getBucks(), 1500);
}

TEST_F(PlayerSaveTest, RefusesLivesBelowZeroAndFieldsGivenTwice) {
  Bytes record;
  ByteWriter writer(record, ByteOrder::LittleEndian);
  for (const int value : {3, 0, 0, -2000000000}) writer.int32(value);
  writer.float64(1);
  for (const int value : {0, 0, 0, 1}) writer.int32(value);
  // An entry of 8 bytes: field 1 is 5, field 2 is 1, and field 3 comes twice, as 1 and as 3.
  for (const int byte : {8, 8, 5, 16, 1, 24, 1, 24, 3}) writer.uint8(static_cast<std::uint8_t>(byte));
  PlayerItems::clear();
  PlayerItems::load(record);
  EXPECT_EQ(PlayerItems::getLives(), 5);
  EXPECT_TRUE(PlayerItems::HolesPlayed.empty());
}

TEST_F(PlayerSaveTest, LivesComeBackWhileTheGameIsClosed) {
  PlayerItems::removeLives(2);
  // 45 minutes in milliseconds, passed between the last run and the next.
  clock->advance(45 * 60000);
  restart();
  EXPECT_EQ(PlayerItems::getLives(), 4);
}
