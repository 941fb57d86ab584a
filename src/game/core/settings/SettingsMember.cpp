/*
 * Writes settings by name. A SettingsMember is a small handle holding one pointer or tag that says
 * what a name led to; member() turns a handle and a name into the next handle, and assign()
 * converts a value to the kind found there and writes it through the pointer. apply() feeds a
 * whole map through applyOne(), which splits a dotted key, walks from holder to holder and assigns
 * to the last name. Because assign() calls apply() for map values, nested maps and dotted keys can
 * be mixed. The source given to registry() decides which table rows may be written.
 */
#include "game/core/settings/SettingsMember.h"

#include <charconv>

#include "framework/Console.h"
#include "game/core/settings/GameSettings.h"
#include "game/core/settings/ValueConversion.h"
#include "platform/services/Locale.h"

namespace {

// Merges several lambdas into one overload set for std::visit. A lambda naming the exact type wins
// over one taking const auto&, so the generic ones act as the default case.
template <class... Cases>
struct Match : Cases... {
  using Cases::operator()...;
};
template <class... Cases>
Match(Cases...) -> Match<Cases...>;

// Takes the text only if all of it is a number: "12" gives 12, while "12a", "+1" and an empty text
// give nothing. For an unsigned Number "-1" fails too.
template <class Number>
std::optional<Number> parseIndex(std::string_view text) {
  Number number{};
  const char* const end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || stop != end) return std::nullopt;
  return number;
}

Value* elementOf(ValueList& list, std::string_view name) {
  const auto index = parseIndex<std::size_t>(name);
  return index && *index < list.size() ? &list[*index] : nullptr;
}

// A list is searched by position, any other kind by key. The key is checked first, so an unknown
// name gives null and never reaches the [] below.
Value* elementOf(Value& value, std::string_view name) {
  if (value.kind() == Value::Kind::List) return elementOf(value.makeList(), name);
  if (!value.map().contains(name)) return nullptr;
  return &value.makeMap()[name];
}

// "Holes.12.layouts" gives three names. Because start may equal the size, an empty path still
// gives one empty name, so applyOne() can take the last one without a check.
std::vector<std::string> splitPath(std::string_view path) {
  std::vector<std::string> names;
  for (std::size_t start = 0; start <= path.size();) {
    const std::size_t end = std::min(path.find('.', start), path.size());
    names.emplace_back(path.substr(start, end - start));
    start = end + 1;
  }
  return names;
}

// The kinds that may be written into a text. Maps and empty values are refused, as textOf() would
// turn them into an empty text and wipe the setting.
bool isTextual(const Value& value) {
  const auto kind = value.kind();
  return kind == Value::Kind::Text || kind == Value::Kind::Number || kind == Value::Kind::Boolean ||
         kind == Value::Kind::List;
}

}  // namespace

SettingsMember SettingsMember::registry(Source source) {
  return SettingsMember(Registry{source});
}

// Order matters: "Holes" and the read-only names are settled before the table is asked, and the
// right of the source is checked before any pointer is handed out. A refused name yields ReadOnly,
// which exists but fails in assign(), so the attempt is logged.
SettingsMember SettingsMember::setting(std::string_view name, Source source) {
  if (name == "Holes") return SettingsMember(&GameSettings::Holes);
  if (name == "GreatShotBonusType" || name == "TAVIDLoginURL" || name == "OnlineCheckURL") {
    return SettingsMember(ReadOnly());
  }
  SettingsTable::Entry* const entry = SettingsTable::find(name);
  if (!entry) return SettingsMember(std::monostate());
  if (!entry->isOpenTo(source)) return SettingsMember(ReadOnly());
  // Wrapped instead of passed as a plain text pointer, so that assign() picks the branch that
  // checks the host.
  if (entry->kind == SettingsTable::Kind::Address)
    return SettingsMember(Address{&std::get<std::string>(entry->value)});
  // Points at the alternative that the row holds now. assign() writes through this pointer and so
  // never changes the kind of the row.
  return std::visit([](auto& held) { return SettingsMember(&held); }, entry->value);
}

// Names must match exactly, including case. A new field of a hole can be set by name only after it
// gets a line here.
SettingsMember SettingsMember::holeField(HoleSettings& hole, std::string_view name) {
  if (name == "holeid") return SettingsMember(&hole.holeid);
  if (name == "layouts") return SettingsMember(&hole.layouts);
  if (name == "challenge") return SettingsMember(&hole.challenge);
  if (name == "challengeParam") return SettingsMember(&hole.challengeParam);
  if (name == "unlockStars") return SettingsMember(&hole.unlockStars);
  if (name == "starCriteria") return SettingsMember(&hole.starCriteria);
  if (name == "drawPileCount") return SettingsMember(&hole.drawPileCount);
  if (name == "powerupProbs") return SettingsMember(&hole.powerupProbs);
  if (name == "powerupDrop") return SettingsMember(&hole.powerupDrop);
  if (name == "tutorial") return SettingsMember(&hole.tutorial);
  if (name == "bonusCards") return SettingsMember(ReadOnly());
  return SettingsMember(std::monostate());
}

SettingsMember SettingsMember::member(std::string_view name) const {
  const auto element = [](Value* value) {
    return value ? SettingsMember(value) : SettingsMember(std::monostate());
  };
  return std::visit(Match{[&](Registry registry) { return setting(name, registry.source); },
                          [&](HoleSettings* hole) { return holeField(*hole, name); },
                          [&](GameSettings::HoleTable* holes) {
                            const auto id = parseIndex<int>(name);
                            // A number without an entry and an entry with a null record both count
                            // as missing, so that nothing below dereferences null.
                            const auto found = id ? holes->find(*id) : holes->end();
                            if (found == holes->end() || !found->second)
                              return SettingsMember(std::monostate());
                            return SettingsMember(found->second.get());
                          },
                          [&](ValueList* list) { return element(elementOf(*list, name)); },
                          [&](std::optional<ValueList>* list) {
                            return element(list->has_value() ? elementOf(**list, name) : nullptr);
                          },
                          [&](Value* value) { return element(elementOf(*value, name)); },
                          [](const auto&) { return SettingsMember(std::monostate()); }},
                    _target);
}

// One step of a path. A hole that nothing has described yet gets its record here.
SettingsMember SettingsMember::descend(const std::string& name, const std::string& path) const {
  // Records are created only on the way to a deeper name and only if the path itself starts at
  // "Holes.". With "Holes.12.layouts" the step "12" creates hole 12; with a nested map under
  // "Holes" the inner path is just "12", and an unknown hole stays unknown.
  const SettingsMember next = member(name);
  const auto* const holes = std::get_if<GameSettings::HoleTable*>(&_target);
  if (next.exists() || !holes || !path.starts_with("Holes.")) return next;
  const auto id = parseIndex<int>(name);
  if (!id) return next;
  return SettingsMember(((**holes)[*id] = std::make_shared<HoleSettings>(*id)).get());
}

bool SettingsMember::assign(const Value& value) const {
  // A text or list replaces the whole content: "1,2,3" becomes three numbers. A map changes single
  // elements by position, so {"0": 5} writes the first and keeps the rest.
  const auto assignList = [&](ValueList& list) {
    if (value.kind() == Value::Kind::Text) {
      list = splitToList(value.text());
    } else if (value.kind() == Value::Kind::List) {
      list = ValueList(value.list());
    } else if (value.kind() == Value::Kind::Map) {
      SettingsMember(&list).apply(value.map());
    }
    return true;
  };
  const auto assignText = [&](std::string& text) {
    if (!isTextual(value)) return false;
    text = textOf(value);
    return true;
  };
  return std::visit(
      Match{[&](std::int32_t* number) {
              *number = toWholeNumber(numberOf(value));
              return true;
            },
            [&](std::uint32_t* number) {
              *number = static_cast<std::uint32_t>(toWholeNumber(numberOf(value)));
              return true;
            },
            [&](double* number) {
              *number = numberOf(value);
              return true;
            },
            [&](bool* flag) {
              *flag = truthOf(value);
              return true;
            },
            [&](std::string* text) { return assignText(*text); },
            [&](Address address) {
              // The host is checked before the write, so a refused address leaves the old one in
              // place.
              return isTextual(value) && GameSettings::isAllowedHost(textOf(value)) &&
                     assignText(*address.text);
            },
            [&](ValueList* list) { return assignList(*list); },
            [&](std::optional<ValueList>* list) {
              if (list->has_value()) return assignList(**list);
              // With no list there yet, nothing but a real list is taken; once there is one, texts
              // and maps work as well.
              if (value.kind() != Value::Kind::List) return false;
              *list = value.list();
              return true;
            },
            [&](Value* element) {
              // An element keeps its kind, so that readers find what they expect: a 5 that is
              // given "7" becomes the number 7. An element of a kind not named below is replaced
              // as a whole.
              switch (element->kind()) {
                case Value::Kind::Number:
                  *element = numberOf(value);
                  return true;
                case Value::Kind::Boolean:
                  *element = truthOf(value);
                  return true;
                case Value::Kind::Text:
                  if (!isTextual(value)) return false;
                  *element = textOf(value);
                  return true;
                case Value::Kind::List:
                  return assignList(element->makeList());
                case Value::Kind::Map:
                  if (value.kind() == Value::Kind::Map) apply(value.map());
                  return true;
                default:
                  *element = Value(value);
                  return true;
              }
            },
            [&](const std::monostate&) { return false; }, [&](const ReadOnly&) { return false; },
            [&](const auto&) {  // something that holds more names
              if (value.kind() == Value::Kind::Map) apply(value.map());
              return true;
            }},
      _target);
}

void SettingsMember::apply(const ValueMap& values) const {
  for (const auto& [key, value] : values) {
    std::string path = trimmed(key);
    // Drops backslashes before the path is split, so "Holes\.12" is read as "Holes.12".
    std::erase(path, '\\');
    if (!applyOne(path, value)) Console::info("exception setting " + key);
  }
}

// False is what apply() logs. A name missing on the way gives false, but a missing last name
// passes quietly: for unknown names, "Foo.bar" is logged and "Foo" is not.
bool SettingsMember::applyOne(const std::string& path, const Value& value) const {
  std::vector<std::string> names = splitPath(path);
  const std::string last = std::move(names.back());
  names.pop_back();

  SettingsMember holder = *this;
  for (const std::string& name : names) {
    if (!holder.exists()) return false;
    holder = holder.descend(name, path);
  }
  if (!holder.exists()) return false;

  const SettingsMember target = holder.member(last);
  // Empty values are skipped before assign(), which would otherwise read them as 0 or false.
  const bool isEmpty = value.isNone() || (value.kind() == Value::Kind::Text && value.text().empty());
  return !target.exists() || isEmpty || target.assign(value);
}
