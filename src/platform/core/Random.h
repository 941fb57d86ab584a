#pragma once

#include <cstdint>
#include <random>
#include <vector>

// The device's random source: one value a draw, 0 included, 1 excluded.
class Random {
 public:
  virtual ~Random() = default;
  virtual double next() = 0;
};

// 53 random bits a draw. Seeded by the system, or with a fixed seed for runs that must repeat.
class SeededRandom : public Random {
 public:
  SeededRandom() : _engine(std::random_device()()) {}
  explicit SeededRandom(std::uint64_t seed) : _engine(seed) {}
  double next() override { return static_cast<double>(_engine() >> 11) * 0x1.0p-53; }

 private:
  std::mt19937_64 _engine;
};

// Answers the given values in turn, for ever; counts the draws.
class ScriptedRandom : public Random {
 public:
  explicit ScriptedRandom(std::vector<double> values) : _values(std::move(values)) {}
  double next() override { return _values[static_cast<std::size_t>(_draws++) % _values.size()]; }
  int draws() const { return _draws; }

 private:
  std::vector<double> _values;
  int _draws = 0;
};
