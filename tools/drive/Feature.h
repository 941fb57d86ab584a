#pragma once

#include <memory>
#include <string>
#include <vector>

#include "drive/Line.h"
#include "platform/data/JsonFwd.h"

class SceneNode;
class Script;
class Session;

// What one feature of the game adds to `drive`: commands, things to tap, keys of the state. Each has a file
// in features/, which ends in its registration:
//
//   const bool hasStore = Feature::add({.commands = {{"shop", "OUTCOME", "how the next purchase ends",
//   &shop}},
//                                       .targets = {{"item", "1005", &findItem}},
//                                       .describe = &describeStore});
//
// Whatever fails throws std::runtime_error, which ends the script.
struct Feature {
  struct Command {
    std::string name;  // one word, or two: "server fail"
    std::string arguments, help;
    void (*run)(Script& script, const Line& arguments);
  };
  // For `tap KIND ...` and `scroll to KIND ...`.
  struct Target {
    std::string kind, example;
    using Nodes = std::vector<std::shared_ptr<SceneNode>>;
    Nodes (*find)(const Line& arguments);  // the first of them that can be reached is meant
    // For what a drag across the middle of its window does not move.
    void (*scrollTo)(Session& session, const Line& arguments) = nullptr;
  };

  std::vector<Command> commands;
  std::vector<Target> targets;
  void (*describe)(Json& state) = nullptr;

  static bool add(Feature feature);
  static const std::vector<Feature>& all();
};

// What `state` prints: the keys of all features.
Json describeGame();
