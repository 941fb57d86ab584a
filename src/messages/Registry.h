#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "messages/Messages.h"

// Which id stands for which message. Session messages have the ids 1 to 5; the id of a game message is its
// field number in messages::Protocol.
class MessageRegistry {
 public:
  using Message = google::protobuf::Message;

  MessageRegistry() = delete;

  static int idOf(const Message& message);  // 0: has no id
  // An empty message of that id; none when unknown.
  static std::unique_ptr<Message> create(int id);

  // For logs: one line, with tokens, keys, e-mails and receipts masked.
  static std::string describe(const Message& message);
  // For tests and `drive`: the whole record as JSON, with the field names of the schema.
  static std::string toJson(const Message& message);
};
