#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;

namespace standin {

// One value of a row, or for a "?" of a statement. Read as another kind, it is 0 or empty.
class Cell {
 public:
  Cell() = default;
  Cell(std::int64_t value) : _value(value) {}
  Cell(int value) : _value(std::int64_t{value}) {}
  Cell(std::uint32_t value) : _value(std::int64_t{value}) {}
  Cell(double value) : _value(value) {}
  Cell(std::string value) : _value(std::move(value)) {}  // any bytes
  Cell(const char* value) : _value(std::string(value)) {}

  int integer() const { return static_cast<int>(number()); }
  double number() const;
  std::string text() const;

 private:
  friend class Database;
  std::variant<std::monostate, std::int64_t, double, std::string> _value;
};

// The stand-in's state, in one SQLite file. Whatever fails throws std::runtime_error.
//
//   for (const Row& row : db.run("SELECT hole, stars FROM results WHERE player = ?", {id})) ...
class Database {
 public:
  using Row = std::vector<Cell>;

  // Empty: in memory. A damaged file is put aside, and a new one begun.
  explicit Database(const std::string& file);
  ~Database();
  Database(const Database&) = delete;
  Database& operator=(const Database&) = delete;

  std::vector<Row> run(const std::string& statement, const std::vector<Cell>& values = {});
  std::optional<Row> first(const std::string& statement, const std::vector<Cell>& values = {});
  int lastRowId() const;    // of the last INSERT
  int changedRows() const;  // by the last INSERT, UPDATE or DELETE

 private:
  void open();
  bool isSound();
  void require(bool isDone) const;

  std::string _name;
  sqlite3* _file = nullptr;
};

using Row = Database::Row;

}  // namespace standin
