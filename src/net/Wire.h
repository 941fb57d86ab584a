#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/data/Files.h"

namespace google::protobuf {
class Message;
}

// The bodies that travel between the game and its server, in both directions. Integers are big-endian.
//
//   request   session id (4), session key (4), message number (4), message id (2), the message
//   reply     message number (4), a frame; unless it holds an ErrorReply: a count (2), and for each
//             notification its id (4) and a frame
//   frame     length (2; 65535: the length follows in 4), message id (2; 0: no message), the message
namespace wire {

using Message = google::protobuf::Message;
using MessagePtr = std::shared_ptr<const Message>;

MessagePtr copyOf(const Message& message);

struct Session {
  std::uint32_t id = 0, key = 0;  // 0: none
  bool operator==(const Session&) const = default;
};

struct Request {
  Session session;
  std::uint32_t number = 0;
  MessagePtr message;
};

struct Notification {
  std::int32_t id = 0;
  MessagePtr message;
};

struct Reply {
  std::uint32_t number = 0;
  MessagePtr message;  // may be none
  std::vector<Notification> notifications;
  int unreadNotifications = 0;  // which a decoded body also had
};

// None for a message that has no id, or lacks a required field.
std::optional<Bytes> encode(const Request& request);
std::optional<Bytes> encode(const Reply& reply);

// None unless the whole body is sound; only notifications may be unknown or damaged, and are then left out.
std::optional<Request> decodeRequest(std::span<const std::uint8_t> body);
std::optional<Reply> decodeReply(std::span<const std::uint8_t> body);

}  // namespace wire
