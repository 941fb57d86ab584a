/*
 * Loads a JSON document of holes, lets single entries be changed in place, and writes the holes
 * back one a line. hole() returns a reference into the document, so a change needs only save() to
 * reach the file.
 */
#include "autoplay/HoleRules.h"

#include <fstream>
#include <iterator>
#include <regex>
#include <stdexcept>

HoleRules::HoleRules(std::string file) : _file(std::move(file)) {
  std::ifstream input(_file);
  const auto document = parseJson(std::string(std::istreambuf_iterator<char>(input), {}));
  if (!document || !document->contains("holes")) throw std::runtime_error("no hole rules in " + _file);
  _document = *document;
}

Json& HoleRules::hole(int id) {
  for (Json& entry : _document["holes"]) {
    if (entry.value("id", 0) == id) return entry;
  }
  throw std::out_of_range("no rules for hole " + std::to_string(id));
}

void HoleRules::save() const {
  std::ofstream output(_file);
  const char* separator = "\n    ";
  output << "{\n  \"holes\": [";
  for (const Json& entry : _document["holes"]) {
    // One line, with a blank after each colon and comma; no text of the document holds either.
    output << separator << std::regex_replace(jsonText(entry), std::regex("[:,]"), "$& ");
    separator = ",\n    ";
  }
  output << "\n  ]\n}\n";
  // Output is buffered, so a full disk may show only at the flush.
  if (!output.flush()) throw std::runtime_error("can't write " + _file);
}
