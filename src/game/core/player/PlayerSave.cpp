#include <algorithm>

#include "framework/Console.h"
#include "game/core/player/PlayerItems.h"
#include "game/core/player/PlayerState.h"
#include "game/core/settings/LocalStorage.h"
#include "game/core/shell/AmazonFirePhoneInterface.h"
#include "platform/core/DebugOutput.h"
#include "platform/data/ByteArray.h"

// The player's state as bytes, little-endian:
//   version, tees, coins, lives (int32), next life (float64, ms since 1970, 0: none), unlock bits, life
//   requests left (int32); number of items, then item id and bought units of each (int32); number of hole
//   results, then length (varint) and message of each.

namespace {

using messages::HoleStats;

constexpr int Version = 3;
constexpr int OldestReadableVersion = 3;
constexpr std::size_t ItemBytes = 8;

Bytes serialize() {
  const PlayerState& state = PlayerState::the();
  Bytes bytes;
  ByteWriter writer(bytes, ByteOrder::LittleEndian);
  writer.int32(Version);
  writer.int32(state.tees);
  writer.int32(state.bucks);
  writer.int32(state.lives);
  writer.float64(state.nextLifeMs.value_or(0));
  writer.uint32(state.unlockBits);
  writer.int32(PlayerItems::NumGiftRequestsLeft);

  writer.uint32(static_cast<std::uint32_t>(state.inventory.size()));
  for (const auto& [id, stock] : state.inventory) {
    writer.int32(id);
    writer.int32(stock.purchased + stock.boughtInHole);
  }
  writer.uint32(static_cast<std::uint32_t>(PlayerItems::HolesPlayed.size()));
  for (const auto& [id, result] : PlayerItems::HolesPlayed) {
    HoleStats plain;  // all three fields and no other
    plain.set_hole_id(id);
    plain.set_score(result.score());
    plain.set_stars(result.stars());
    const std::string message = plain.SerializeAsString();
    writer.uint8(static_cast<std::uint8_t>(message.size()));  // below 128: one byte
    writer.text(message);
  }
  return bytes;
}

std::size_t readVarint(ByteReader& reader) {
  std::size_t value = 0;
  for (int shift = 0; shift < 35; shift += 7) {
    const std::uint8_t byte = reader.uint8();
    value |= static_cast<std::size_t>(byte & 0x7F) << shift;
    if (byte < 0x80) return value;
  }
  reader.fail();
  return 0;
}

// False for bytes that are no hole result, or one in which a field occurs twice.
bool readHoleResult(ByteReader& reader, HoleStats& result) {
  const auto message = reader.bytes(readVarint(reader));
  return !reader.failed() && result.ParseFromArray(message.data(), static_cast<int>(message.size())) &&
         result.ByteSizeLong() == message.size();
}

// What was read before the damage stays. Empty when all is well.
std::string deserialize(const Bytes& record) {
  ByteReader reader(record, ByteOrder::LittleEndian);
  const int version = reader.int32();
  if (reader.failed()) return "it ends early";
  if (version < OldestReadableVersion) {
    debugOutput("throwing away player data because wrong version " + std::to_string(version));
    return {};
  }

  PlayerState& state = PlayerState::the();
  const auto readInto = [&](auto& target, auto value) {
    if (!reader.failed()) target = value;
  };
  readInto(state.tees, reader.int32());
  readInto(state.bucks, reader.int32());
  readInto(state.lives, std::max(0, reader.int32()));
  const double nextLifeMs = reader.float64();
  readInto(state.nextLifeMs, nextLifeMs == 0 ? std::nullopt : std::optional(nextLifeMs));
  readInto(state.unlockBits, reader.uint32());
  readInto(PlayerItems::NumGiftRequestsLeft, reader.int32());

  for (std::uint32_t left = reader.uint32(); left > 0; --left) {
    if (reader.left() < ItemBytes) return "it ends early";
    const int id = reader.int32();
    state.inventory[id].purchased = reader.int32();
    state.inventory[id].boughtInHole = 0;
  }
  for (std::uint32_t left = reader.uint32(); left > 0; --left) {
    HoleStats result;
    if (!readHoleResult(reader, result)) return "a hole result is damaged";
    PlayerItems::HolesPlayed[result.hole_id()] = result;
  }
  return reader.failed() ? "it ends early" : "";
}

}  // namespace

void PlayerItems::save() {
  LocalStorage::setPlayerInfo(serialize());
  LocalStorage::update();
  AmazonFirePhoneInterface::updateWidgetPlayerInfo();
}

void PlayerItems::load() {
  load(LocalStorage::Data()["playerInfo"].bytes());
}

void PlayerItems::load(const Bytes& record) {
  if (record.empty()) {
    Console::info("NO local player info to load?");
  } else if (const std::string error = deserialize(record); !error.empty()) {
    Console::error("error reading cached player info " + error);
  }
  updateLives();
  updateCurrentHoleID();
}
