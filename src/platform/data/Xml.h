#pragma once

#include <optional>
#include <pugixml.hpp>
#include <string_view>

// Elements and attributes by name: document->child("a").attribute("b").as_double(). What is missing reads as
// empty, or as the value given to `as_...`.
using XmlDocument = pugi::xml_document;
using XmlNode = pugi::xml_node;

// None for malformed text. Nothing outside the text is ever loaded.
inline std::optional<XmlDocument> parseXml(std::string_view text) {
  XmlDocument document;
  if (!document.load_buffer(text.data(), text.size())) return std::nullopt;
  return document;
}
