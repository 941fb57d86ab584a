#pragma once

#include <string>

#include "platform/data/Json.h"

// The document with the rules of the holes, data/hole_layouts.json, for reading and for changing single
// entries. Its form stays: a hole a line.
class HoleRules {
 public:
  explicit HoleRules(std::string file);  // throws std::runtime_error
  void save() const;

  const Json& document() const { return _document; }
  Json& hole(int id);  // throws std::out_of_range

 private:
  std::string _file;
  Json _document;
};
