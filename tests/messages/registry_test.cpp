/*
 * Checks the lookup between messages and their numeric ids in both directions, the text that
 * describe() gives for the log, and how parsing treats enum numbers it doesn't know. The cases
 * share no state.
 */
#include "messages/Registry.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::HasSubstr;
using testing::Not;

TEST(MessageRegistry, KnowsSessionAndGameMessages) {
  EXPECT_EQ(MessageRegistry::idOf(messages::SignIn()), 1);
  EXPECT_EQ(MessageRegistry::idOf(messages::GameEnd()), 2008);
  // A message without an id of its own gives 0, while create() answers an unknown id with null.
  EXPECT_EQ(MessageRegistry::idOf(messages::HoleStats()), 0);
  EXPECT_EQ(MessageRegistry::create(2053)->GetTypeName(), "tav.studios.kestrinvellix.messages.Achievement");
  EXPECT_EQ(MessageRegistry::create(2005), nullptr);
}

TEST(MessageRegistry, LogsNoSecrets) {
  messages::SignIn signIn;
  signIn.set_fbuid("1234567");
  signIn.set_access_token("topsecret");
  signIn.set_version(1);
  EXPECT_THAT(MessageRegistry::describe(signIn),
              AllOf(HasSubstr("version: 1"), Not(HasSubstr("topsecret")), Not(HasSubstr("1234567"))));

  messages::GameEnd result;
  result.set_score(900);
  result.set_checksum3(31337);
  EXPECT_THAT(MessageRegistry::describe(result), AllOf(HasSubstr("score: 900"), Not(HasSubstr("31337"))));
}

// A newer server may send codes and prizes that this client has never heard of.
TEST(Messages, UnknownEnumValuesStayReadable) {
  messages::ErrorReply error;
  // Field 1 holds 99 (0x63), field 2 the two bytes of "hi". Protobuf puts an undefined enum number
  // among the unknown fields, so parsing succeeds and the field counts as unset.
  ASSERT_TRUE(error.ParseFromString(std::string("\x08\x63\x12\x02hi", 6)));
  EXPECT_FALSE(error.has_error_code());
  EXPECT_EQ(error.message(), "hi");
  messages::Prize prize;
  ASSERT_TRUE(prize.ParseFromString(std::string("\x08\x63\x10\x05", 4)));
  EXPECT_FALSE(prize.has_type());
  EXPECT_EQ(prize.quantity(), 5);
}
