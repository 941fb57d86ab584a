/*
 * Teaches the stores to turn saved bytes back into records, by registering a decoder under each
 * type's name.
 */
#include "game/core/settings/StoredMessage.h"

#include "game/core/settings/DownloadedAsset.h"
#include "platform/data/ValueCodec.h"

namespace {

template <class Message>
void registerMessage() {
  // The same name that StoredMessage::recordType() returns, so a saved record finds its decoder
  // again.
  registerRecordType(Message::descriptor()->full_name(),
                     [](const Bytes& bytes) -> std::shared_ptr<StoredRecord> {
                       Message message;
                       // Bytes that do not parse give null instead of a half-filled message.
                       if (!message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
                         return nullptr;
                       return std::make_shared<StoredMessage<Message>>(std::move(message));
                     });
}

}  // namespace

void registerStoredRecords() {
  registerMessage<messages::GameEnd>();
  registerMessage<messages::GameStart>();
  registerMessage<messages::SyncOfflinePlay::GameSession>();
  registerMessage<messages::PremiumItem>();
  registerMessage<messages::HoleStats>();
  // Not a protocol message, so it brings its own decoder.
  registerRecordType(DownloadedAsset().recordType(), &DownloadedAsset::decode);
}
