/*
 * Checks that values come back from their bytes as they were, that copies are independent, that
 * values pass through JSON, and that bad bytes are refused without a crash. One sample map serves
 * both the round trip and, cut or changed, the damage. Records are rebuilt by a function
 * registered under their type's name, so a test that reads them registers it first.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>

#include "platform/data/Json.h"
#include "platform/data/ValueCodec.h"

namespace {

struct Score : StoredRecord {
  explicit Score(int points) : points(points) {}
  std::string recordType() const override { return "test.Score"; }
  Bytes encode() const override { return {static_cast<std::uint8_t>(points)}; }
  int points;
};

void registerScore() {
  registerRecordType("test.Score", [](const Bytes& bytes) {
    // A null result refuses the bytes; only a single byte makes a Score.
    return bytes.size() == 1 ? std::make_shared<Score>(bytes[0]) : nullptr;
  });
}

// Can be written like a Score, but its name is never registered, so reading finds nothing to
// rebuild it with.
struct Unknown : Score {
  using Score::Score;
  std::string recordType() const override { return "test.Unknown"; }
};

ValueMap sample() {
  ValueMap map;
  map["zebra"] = 1.5;  // the order of keys stays
  map["alpha"] = true;
  map["text"] = "grün\n";
  map["date"] = Date{1700000000000};
  map["bytes"] = Bytes{0, 255};
  map["none"] = Value();
  map["list"] = ValueList{1, "two", ValueList{}, ValueMap{}};
  map["nested"].makeMap()["deep"].makeMap()["x"] = -0.0;
  return map;
}

Bytes encoded(const Value& value) {
  Bytes bytes;
  appendValue(bytes, value);
  return bytes;
}

TEST(Value, ComesBackAsItWas) {
  registerScore();
  ValueMap map = sample();
  Bytes bytes = encoded(map);
  // A second value right behind the first: the reader must stop exactly where the map ends, or the
  // next read goes wrong.
  appendValue(bytes, ValueList{std::make_shared<Score>(7), std::make_shared<Unknown>(9)});

  ByteReader reader(bytes);
  EXPECT_EQ(readValue(reader), Value(map));
  const auto records = readValue(reader);
  ASSERT_TRUE(records);
  EXPECT_EQ(reader.left(), 0u);
  EXPECT_EQ(records->list()[0].record<Score>()->points, 7);
  // An unknown record isn't lost. It reads as a map of its type's name and its bytes.
  EXPECT_EQ(records->list()[1].map()["type"].text(), "test.Unknown");
  EXPECT_EQ(records->list()[1].map()["bytes"].bytes(), Bytes{9});
}

TEST(Value, DeepCopySharesNothing) {
  registerScore();
  const auto score = std::make_shared<Score>(1);
  const Value copy = deepCopy(ValueList{score});
  score->points = 2;
  // A copy that shared the record would show 2 here.
  EXPECT_EQ(copy.list()[0].record<Score>()->points, 1);
}

TEST(Value, OtherKindsReadAsFallbacks) {
  const Value text = "7";
  // Text isn't turned into a number, even if it looks like one: the fallback 3 comes back and not
  // 7.
  EXPECT_EQ(text.number(3), 3);
  EXPECT_TRUE(text.list().empty());
  EXPECT_TRUE(text.map()["x"].isNone());
  // Too large a number stops at the 32-bit limit, NaN gives the fallback, and a fraction is cut
  // towards zero.
  EXPECT_EQ(Value(1e300).integer(), std::numeric_limits<std::int32_t>::max());
  EXPECT_EQ(Value(std::nan("")).integer(5), 5);
  EXPECT_EQ(Value(-1.9).integer(), -1);
}

// Hostile bytes: cut off anywhere, changed anywhere, or made up to ask for much.
TEST(Value, SurvivesEveryByteSequence) {
  const Bytes good = encoded(sample());
  for (std::size_t length = 0; length < good.size(); ++length) {
    ByteReader reader({good.data(), length});
    EXPECT_FALSE(readValue(reader));
  }
  // The fixed seed repeats the same changes in each run. The result isn't looked at, since changed
  // bytes can still form a value; reading only has to return.
  std::mt19937 random(1);
  for (int round = 0; round < 20000; ++round) {
    Bytes bad = good;
    for (int changes = 1 + round % 3; changes > 0; --changes) bad[random() % bad.size()] = random() % 256;
    ByteReader reader(bad);
    readValue(reader);
  }

  enum : std::uint8_t { Text = 4, List = 7, Map = 8 };  // tags
  // Each asks for 4294967295 bytes or items and brings none, so the count must not be believed
  // before memory is taken for it.
  const Bytes hugeCounts[] = {{'V', 1, Text, 255, 255, 255, 255},
                              {'V', 1, List, 255, 255, 255, 255},
                              {'V', 1, Map, 255, 255, 255, 255}};
  for (const Bytes& bytes : hugeCounts) {
    ByteReader reader(bytes);
    EXPECT_FALSE(readValue(reader));
  }
  // This count is honest: 255, 255, 255, 0 is 0xFFFFFF, lowest byte first, and as many bytes
  // follow. It must fail all the same, as 16 MB would grow into 16777215 values.
  Bytes manyNones = {'V', 1, List, 255, 255, 255, 0};
  manyNones.resize(manyNones.size() + 0xFFFFFF);
  ByteReader many(manyNones);
  EXPECT_FALSE(readValue(many));

  Bytes deep = {'V', 1};
  // Each five bytes open a list of one item, so only a limit on depth keeps the reader from using
  // up the stack.
  for (int i = 0; i < 1'000'000; ++i) deep.insert(deep.end(), {List, 1, 0, 0, 0});
  ByteReader reader(deep);
  EXPECT_FALSE(readValue(reader));
}

TEST(Value, WritesNothingThatItCouldNotRead) {
  Value deep = 1;
  // The deepest value that is allowed. Writer and reader must agree on this limit, or something
  // could be saved that never loads again.
  for (int i = 0; i < MaxDataDepth; ++i) deep = ValueList{deep};
  Bytes bytes = encoded(deep);
  ByteReader reader(bytes);
  EXPECT_TRUE(readValue(reader));
  const std::size_t before = bytes.size();
  EXPECT_THROW(appendValue(bytes, ValueList{deep}), std::length_error);
  // The refused value leaves no half-written bytes behind what was there.
  EXPECT_EQ(bytes.size(), before);
}

TEST(Value, TurnsIntoJsonAndBack) {
  const std::string text = R"({"z":1,"a":[1.5,true,null,"x"],"big":9007199254740993,"m":{}})";
  const Json json = *parseJson(text);
  const std::string again = jsonText(jsonFromValue(valueFromJson(json)));
  // The large number is 2^53 + 1, which a double can't hold, so it comes back as 2^53. The order
  // of the keys stays.
  EXPECT_EQ(again, R"({"z":1,"a":[1.5,true,null,"x"],"big":9007199254740992,"m":{}})");
}

}  // namespace
