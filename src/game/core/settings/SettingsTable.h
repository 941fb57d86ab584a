#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "platform/data/Value.h"

// Named values of fixed kinds. Each declaration of a setting adds a row here, with which the value can be
// found by name, and gives a reference to the row's value:
//
//   inline std::int32_t& CardPoints = SettingsTable::integer("CardPoints", 100);
//
// Texts without a default are hosts, addresses and ids that the local configuration gives; empty ones switch
// their service off. Colours are 0xRRGGBB.
class SettingsTable {
 public:
  using Held = std::variant<std::int32_t, std::uint32_t, double, bool, std::string, ValueList,
                            std::optional<ValueList>>;
  // Who changes settings by name.
  enum class Source { Campaign, Server, Installation };
  enum class Kind {
    Tunable,   // by anybody
    Address,   // that the game itself calls: not by the campaign, and only to a host that may be reached
    Constant,  // by the local configuration alone
  };
  struct Entry {
    Held value;
    Held defaultValue;
    Kind kind;
    bool isOpenTo(Source source) const;
  };
  using Table = std::map<std::string, Entry, std::less<>>;

  static Table& entries();
  static Entry* find(std::string_view name);  // names are case-sensitive

  // Each adds a row. Lists are given as JSON.
  static std::int32_t& integer(std::string_view name, std::int32_t value);
  static std::uint32_t& count(std::string_view name, std::uint32_t value);
  static double& real(std::string_view name, double value);
  static bool& flag(std::string_view name, bool value);
  static std::string& text(std::string_view name, std::string_view value = "");
  static ValueList& list(std::string_view name, std::string_view json);
  static std::optional<ValueList>& optionalList(std::string_view name);
  static std::string& address(std::string_view name);
  static const std::string& constant(std::string_view name, std::string_view value = "");

 private:
  template <class T>
  static T& add(std::string_view name, const T& value, Kind kind = Kind::Tunable);
};
