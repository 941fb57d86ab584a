#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/display/Clip.h"

class BackgroundWork;

// Authored art by symbol name, read from SVG files (see art/README.md for the conventions). Every `create`
// gives a fresh instance, independent of all others.
class SymbolLibrary {
 public:
  virtual ~SymbolLibrary() = default;

  // An empty one, and one debug line, for an unknown name. Names that come from servers are looked up here
  // only.
  virtual std::shared_ptr<Clip> create(std::string_view symbol) = 0;
  virtual bool has(std::string_view symbol) const = 0;
  virtual std::vector<std::string> names() const = 0;

  // Reads and measures all symbols on another thread, so that screens open sooner. A program without one
  // reads each at its first use, as ever.
  virtual void readAhead(BackgroundWork& work) = 0;

  // Names asked for and not found, for the art checker.
  virtual std::set<std::string> missing() const = 0;
};

// The symbols in a folder of SVG files and its sub-folders, named after their files. They are parsed at first
// use and kept. A symbol that contains itself counts as broken: an empty one, and one debug line.
std::shared_ptr<SymbolLibrary> makeSymbolLibrary(std::string folder);

// One stand-alone SVG file as a clip, reading it afresh (tools).
std::shared_ptr<Clip> readSymbolFile(const std::string& path, SymbolLibrary& others);
