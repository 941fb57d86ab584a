/*
 * Pins the byte layout of requests and replies and the border between bodies that decodeReply()
 * accepts and refuses. Exact byte lists fix the format, a table tries single defects, and the last
 * test feeds in mutated copies of a sound reply. Integers in the envelope are big-endian; a reply
 * is its number, a message frame with its length in front, and a count of notifications with their
 * frames.
 */
#include <gtest/gtest.h>

#include "Mutate.h"
#include "messages/Messages.h"
#include "net/Wire.h"
#include "platform/data/ByteArray.h"
#include "standin/Server.h"

namespace {

Bytes replyWithPrefs(std::size_t length) {
  messages::SetPrefs message;
  message.set_prefs(std::string(length, 'x'));
  return *wire::encode(wire::Reply{.message = wire::copyOf(message)});
}

TEST(Wire, BodiesAreExact) {
  messages::GameStart start;
  start.set_hole_id(19);
  // Two session numbers and the request number take four bytes each. Message id 2006 (0x07D6)
  // follows without a length, then protobuf field 1 with the value 19 (0x13).
  EXPECT_EQ(wire::encode(wire::Request{{0x01020304, 0x0A0B0C0D}, 7, wire::copyOf(start)}),
            (Bytes{1, 2, 3, 4, 10, 11, 12, 13, 0, 0, 0, 7, 0x07, 0xD6, 0x08, 0x13}));
  // Number 7, a frame of 2 bytes that holds just the id 2007 (0x07D7), and no notifications.
  const Bytes answer = {0, 0, 0, 7, 0, 2, 0x07, 0xD7, 0, 0};
  EXPECT_EQ(wire::encode(wire::Reply{7, wire::copyOf(messages::GameStartReply())}), answer);
  EXPECT_EQ(wire::decodeReply(answer)->message->GetDescriptor(), messages::GameStartReply::descriptor());
}

TEST(Wire, LongFramesUseTheEscape) {
  // Two bytes of id, one of tag and three of length, since a protobuf varint needs three for
  // 65528. The frames are thus 65534 and 65535 bytes long. The first still fits the short form;
  // for the second, 0xFF 0xFF announces a length of four bytes.
  constexpr std::size_t AroundText = 6;  // id, tag and the text's length
  const Bytes longest = replyWithPrefs(65534 - AroundText), escaped = replyWithPrefs(65535 - AroundText);
  EXPECT_EQ(Bytes(longest.begin() + 4, longest.begin() + 6), (Bytes{0xFF, 0xFE}));
  EXPECT_EQ(Bytes(escaped.begin() + 4, escaped.begin() + 10), (Bytes{0xFF, 0xFF, 0, 0, 0xFF, 0xFF}));
  EXPECT_TRUE(wire::decodeReply(longest));
  EXPECT_TRUE(wire::decodeReply(escaped));
}

TEST(Wire, OnlyASoundBodyIsAReply) {
  // A defect in the reply itself makes the body unsound, but a notification that can't be read is
  // tolerated as long as its frame is complete. Id 2005 (7, 0xD5) shows both sides: accepted in a
  // notification, refused as the reply.
  const std::tuple<const char*, Bytes, bool> cases[] = {
      {"no message", {0, 0, 0, 1, 0, 2, 0, 0, 0, 0}, true},
      {"a negative count", {0, 0, 0, 1, 0, 2, 7, 0xD7, 0xFF, 0xFF}, true},
      {"anything after an error", {0, 0, 0, 1, 0, 2, 0, 3, 9, 9, 9}, true},
      {"an unknown notification", {0, 0, 0, 1, 0, 2, 7, 0xD7, 0, 1, 0, 0, 0, 9, 0, 3, 7, 0xD5, 1}, true},
      {"a damaged notification", {0, 0, 0, 1, 0, 2, 7, 0xD7, 0, 1, 0, 0, 0, 9, 0, 2, 0, 2}, true},
      {"nothing", {}, false},
      {"no count", {0, 0, 0, 1, 0, 2, 7, 0xD7}, false},
      {"too long", {0, 0, 0, 1, 0, 2, 7, 0xD7, 0, 0, 0}, false},
      {"a frame beyond the end", {0, 0, 0, 1, 0, 9, 7, 0xD7, 0, 0}, false},
      {"a frame without an id", {0, 0, 0, 1, 0, 1, 7, 0, 0}, false},
      {"a negative length", {0, 0, 0, 1, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFE, 7, 0xD7, 0, 0}, false},
      {"an unknown id", {0, 0, 0, 1, 0, 2, 7, 0xD5, 0, 0}, false},
      {"a required field missing", {0, 0, 0, 1, 0, 2, 0, 2, 0, 0}, false},
      {"a notification missing", {0, 0, 0, 1, 0, 2, 7, 0xD7, 0, 1}, false},
      {"a web page", toBytes("<html><body>Please log in</body></html>"), false},
  };
  for (const auto& [what, body, isSound] : cases) {
    EXPECT_EQ(wire::decodeReply(body).has_value(), isSound) << what;
  }
}

TEST(Wire, ADamagedReplyIsRefusedOrWhole) {
  messages::GetGameDataReply data;
  standin::fill(data,
                Json::parse(R"({"player_info": {"lives": 3, "inventory": [{"item_id": 1009, "quantity": 2}]},
      "player_progress": {"holes_played": [{"hole_id": 1, "score": 900, "stars": 2}]}, "prefs": "{}",
      "spin_wheel": {"spin_icons": [1, 2]}, "free_spin_wheel": {}})"));
  const auto pushed = wire::copyOf(messages::Keepalive());
  const Bytes sound = *wire::encode(wire::Reply{1, wire::copyOf(data), {{1, pushed}, {2, pushed}}});
  int refused = 0;
  for (int round = 0; round < 5000; ++round) {
    const auto reply = wire::decodeReply(mutated(sound));
    refused += !reply;
    // What is accepted must encode again, so a message that was only half read would show here.
    ASSERT_TRUE(!reply || wire::encode(*reply));
  }
  // More than half must be refused, or the mutations would be too mild to prove much.
  EXPECT_GT(refused, 2500);
}

}  // namespace
