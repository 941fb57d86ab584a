/*
 * Turns the JSON text of a language file into one flat table. The groups only divide the file:
 * their names do not reach the table. One bad value makes parseLocaleTable throw, so its caller
 * gets a whole table or none.
 */
#include "game/core/locale/LocaleTable.h"

#include <stdexcept>

#include "platform/data/Json.h"

namespace {

std::optional<CreditsPage> toCreditsPage(const Json& columns) {
  CreditsPage page;
  // A page has a fixed size of two columns, so a list of any other length is refused.
  if (columns.size() != page.size()) return std::nullopt;
  for (std::size_t i = 0; i < page.size(); ++i) {
    if (!columns[i].is_array()) return std::nullopt;
    for (const Json& line : columns[i]) {
      if (!line.is_string()) return std::nullopt;
      page[i].push_back(line.get<std::string>());
    }
  }
  return page;
}

}  // namespace

std::optional<LocaleValue> toLocaleValue(const Json& json) {
  // This null is a value of its own, while nullopt refuses the entry.
  if (json.is_null()) return nullptr;
  if (json.is_string()) return json.get<std::string>();
  if (json.is_number() || json.is_boolean()) return jsonText(json);
  if (!json.is_array()) return std::nullopt;
  const auto page = toCreditsPage(json);
  return page ? std::optional<LocaleValue>(*page) : std::nullopt;
}

std::string localeTableFile(std::string_view language) {
  return "data/strings/" + std::string(language) + ".json";
}

LocaleTable parseLocaleTable(std::string_view text) {
  const auto groups = parseJson(text);
  if (!groups || !groups->is_object()) throw std::runtime_error("not a JSON object");
  LocaleTable table;
  for (const auto& [name, group] : groups->items()) {
    if (!group.is_object())
      throw std::runtime_error("group \"" + name + "\" is not a list of keys and texts");
    for (const auto& [key, json] : group.items()) {
      auto value = toLocaleValue(json);
      if (!value) throw std::runtime_error(key + " is neither a text nor a credits page");
      // With the group names gone, keys have to be unique across the whole file: "ok" in two
      // groups is refused, since emplace does not overwrite.
      if (!table.emplace(key, std::move(*value)).second)
        throw std::runtime_error(key + " stands there twice");
    }
  }
  return table;
}
