#pragma once

// Names records for headers; Messages.h has them whole, and is slow to compile.
namespace tav::studios::kestrinvellix::messages {
class Achievement;
class PremiumItem;
class SyncOfflinePlay_GameSession;
class UserID;
}  // namespace tav::studios::kestrinvellix::messages
namespace messages = tav::studios::kestrinvellix::messages;
