#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "Outline.h"

// One line of a figure's description, taken apart: `line 4 3,0 3,5 turn 5`.
struct Statement {
  std::string verb;
  std::vector<double> numbers;
  std::vector<table::Spot> points;
  std::vector<std::string> words;              // cards and texts, as written
  std::map<std::string, std::string> options;  // with their argument, or an empty one

  bool has(const std::string& option) const { return options.count(option) > 0; }
  double number(std::size_t i, double otherwise) const { return i < numbers.size() ? numbers[i] : otherwise; }
  int whole(std::size_t i, int otherwise) const { return static_cast<int>(number(i, otherwise)); }
  int option(const std::string& name, int otherwise) const {
    return has(name) ? std::stoi(options.at(name)) : otherwise;
  }
  table::Spot point(std::size_t i) const {
    if (i >= points.size()) throw std::runtime_error(verb + " needs more points");
    return points[i];
  }
};
