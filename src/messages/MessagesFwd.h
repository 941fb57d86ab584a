#pragma once

// Names records for headers; Messages.h has them whole, and is slow to compile.
namespace tav::studios::kestrinvellix::messages {
class SyncOfflinePlay_GameSession;
}
namespace messages = tav::studios::kestrinvellix::messages;
