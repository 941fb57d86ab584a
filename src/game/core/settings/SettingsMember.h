#pragma once

#include <string_view>
#include <variant>

#include "game/core/settings/GameSettings.h"

// What a name within the settings leads to: a value of some kind that can be written, something that holds
// more names, or both.
class SettingsMember {
 public:
  using Source = GameSettings::Source;
  static SettingsMember registry(Source source);  // all settings and "Holes", as that source may change them

  // The member of that name; `exists` is false when there is none.
  SettingsMember member(std::string_view name) const;
  bool exists() const { return !std::holds_alternative<std::monostate>(_target); }

  // Takes the value, converted to the kind that is there now. False when the member cannot hold it.
  [[nodiscard]] bool assign(const Value& value) const;
  // Writes the values of a map to the members of these names. What fails is logged; the others are written.
  void apply(const ValueMap& values) const;

 private:
  struct Registry {
    Source source;
  };
  struct Address {
    std::string* text;
  };
  struct ReadOnly {};
  using Target = std::variant<std::monostate, Registry, Address, ReadOnly, std::int32_t*, std::uint32_t*,
                              double*, bool*, std::string*, ValueList*, std::optional<ValueList>*, Value*,
                              GameSettings::HoleTable*, HoleSettings*>;

  explicit SettingsMember(Target target) : _target(target) {}
  static SettingsMember setting(std::string_view name, Source source);
  static SettingsMember holeField(HoleSettings& hole, std::string_view name);
  SettingsMember descend(const std::string& name, const std::string& path) const;
  bool applyOne(const std::string& path, const Value& value) const;

  Target _target;
};
