/*
 * Turns requests and replies into bytes and back. Each decoder reads the fields in the order in
 * which its encoder writes them, so the two must change together. A request's message simply runs
 * to the end of the body, while a reply packs its messages into frames with a length, so that a
 * reader can step over one it can't parse. Failures come back as an empty optional, and a partly
 * written body is dropped.
 */
#include "net/Wire.h"

#include "messages/Registry.h"
#include "platform/data/ByteArray.h"

namespace wire {
namespace {

// Doubles as the largest value of the short length field, so a frame of exactly this length must
// use the long form too.
constexpr std::uint16_t LongFrame = 0xFFFF;
constexpr std::size_t IdBytes = 2;

bool isErrorReply(const MessagePtr& message) {
  return dynamic_cast<const messages::ErrorReply*>(message.get()) != nullptr;
}

bool writeMessage(ByteWriter& writer, const Message& message) {
  const int id = MessageRegistry::idOf(message);
  // Checked before anything is written: id 0 means an unregistered type, and protobuf calls a
  // message without its required fields uninitialized.
  if (id == 0 || !message.IsInitialized()) return false;
  writer.uint16(static_cast<std::uint16_t>(id));
  writer.text(message.SerializeAsString());
  return true;
}

bool writeFrame(ByteWriter& writer, const MessagePtr& message) {
  // The length counts the id as well. A message of 10 bytes gives 12; one of 70000 gives 70002,
  // written as 65535 followed by 70002 in four bytes.
  const std::size_t length = IdBytes + (message ? message->ByteSizeLong() : 0);
  writer.uint16(length < LongFrame ? static_cast<std::uint16_t>(length) : LongFrame);
  if (length >= LongFrame) writer.int32(static_cast<std::int32_t>(length));
  if (message) return writeMessage(writer, *message);
  writer.uint16(0);
  return true;
}

MessagePtr parseMessage(int id, std::span<const std::uint8_t> bytes) {
  auto message = MessageRegistry::create(id);
  // The partial parse lets missing required fields pass, and `IsInitialized` then rejects them. An
  // unknown id has no message to parse into.
  const bool isWhole = message &&
                       message->ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size())) &&
                       message->IsInitialized();
  return isWhole ? std::move(message) : nullptr;
}

struct Frame {
  int id = 0;
  MessagePtr message;  // none when the id is 0, or the message unknown or damaged
};

// A frame that doesn't fit into the body fails the reader.
Frame readFrame(ByteReader& reader) {
  std::int32_t length = reader.uint16();
  if (length == LongFrame) length = reader.int32();
  // The frame gets a reader of its own, so a damaged message can't run into the next frame. A
  // negative length becomes 0, and below 2 the id can't be read, which fails the outer reader as
  // well.
  ByteReader bytes(reader.bytes(length > 0 ? static_cast<std::size_t>(length) : 0));
  const int id = bytes.uint16();
  if (bytes.failed()) reader.fail();
  return {id, id == 0 ? nullptr : parseMessage(id, bytes.rest())};
}

}  // namespace

MessagePtr copyOf(const Message& message) {
  // `New` makes an empty message of the same concrete type, so the copy keeps its type although
  // only the base is known here.
  const std::shared_ptr<Message> copy(message.New());
  copy->CopyFrom(message);
  return copy;
}

std::optional<Bytes> encode(const Request& request) {
  Bytes body;
  ByteWriter writer(body);
  writer.uint32(request.session.id);
  writer.uint32(request.session.key);
  writer.uint32(request.number);
  if (!writeMessage(writer, *request.message)) return std::nullopt;
  return body;
}

std::optional<Bytes> encode(const Reply& reply) {
  Bytes body;
  ByteWriter writer(body);
  writer.uint32(reply.number);
  if (!writeFrame(writer, reply.message)) return std::nullopt;
  // An ErrorReply ends the body: no count follows, and `decodeReply` stops at the same place.
  if (isErrorReply(reply.message)) return body;
  writer.uint16(static_cast<std::uint16_t>(reply.notifications.size()));
  for (const Notification& notification : reply.notifications) {
    writer.int32(notification.id);
    if (!writeFrame(writer, notification.message)) return std::nullopt;
  }
  return body;
}

std::optional<Request> decodeRequest(std::span<const std::uint8_t> body) {
  ByteReader reader(body);
  // Braced initializers are evaluated from left to right, which makes these reads follow the wire
  // order.
  Request request{.session = {.id = reader.uint32(), .key = reader.uint32()}, .number = reader.uint32()};
  const int id = reader.uint16();
  request.message = parseMessage(id, reader.rest());
  if (reader.failed() || !request.message) return std::nullopt;
  return request;
}

std::optional<Reply> decodeReply(std::span<const std::uint8_t> body) {
  ByteReader reader(body);
  Reply reply{.number = reader.uint32()};
  const Frame frame = readFrame(reader);
  // Unlike a damaged notification, a damaged main message rejects the whole reply.
  if (frame.id != 0 && !frame.message) return std::nullopt;
  reply.message = frame.message;
  if (isErrorReply(reply.message)) return reply;

  // Read as signed: 65535 becomes -1 and the loop doesn't run.
  const int count = static_cast<std::int16_t>(reader.uint16());  // below 0: none
  for (int i = 0; i < count && !reader.failed(); ++i) {
    const std::int32_t id = reader.int32();
    const Frame pushed = readFrame(reader);
    if (pushed.message) reply.notifications.push_back({id, pushed.message});
    // An empty frame, with id 0, is left out without being counted as unread.
    if (pushed.id != 0 && !pushed.message) ++reply.unreadNotifications;
  }
  // Bytes left over mean that the count or a length was wrong, so nothing read so far is kept.
  if (reader.failed() || reader.left() > 0) return std::nullopt;
  return reply;
}

}  // namespace wire
