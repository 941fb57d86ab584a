#pragma once

#include <memory>
#include <string>

#include "messages/Messages.h"
#include "platform/data/Value.h"

// Protocol messages within the local stores:
//
//   games.push_back(storedMessage(session));
//   if (const auto* session = messageIn<messages::SyncOfflinePlay::GameSession>(games[0])) ...

template <class Message>
class StoredMessage : public StoredRecord {
 public:
  explicit StoredMessage(Message message) : message(std::move(message)) {}

  std::string recordType() const override { return Message::descriptor()->full_name(); }
  Bytes encode() const override {
    Bytes bytes(message.ByteSizeLong());
    message.SerializePartialToArray(bytes.data(), static_cast<int>(bytes.size()));
    return bytes;
  }

  Message message;
};

template <class Message>
Value storedMessage(Message message) {
  return std::make_shared<StoredMessage<Message>>(std::move(message));
}

// None when the value holds something else. Lives as long as the value's record.
template <class Message>
const Message* messageIn(const Value& value) {
  const auto record = value.record<StoredMessage<Message>>();
  return record ? &record->message : nullptr;
}

// Registers every record type that the game keeps in its stores. Once, before a store is opened.
void registerStoredRecords();
