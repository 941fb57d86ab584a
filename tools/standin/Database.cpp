/*
 * Wraps one SQLite connection: statements are prepared, bound, run to their end and released
 * within a single call, and rows come back as copies. Opening checks the file and replaces it if
 * it is damaged. Every SQLite result that matters passes through require(), which turns a failure
 * into an exception.
 */
#include "standin/Database.h"

#include <sqlite3.h>

#include <memory>
#include <stdexcept>
#include <utility>

#include "platform/core/DebugOutput.h"
#include "platform/data/ReplaceFile.h"

namespace standin {
namespace {

constexpr int BusyWaitMs = 5000;  // two games may share one file

Cell columnOf(sqlite3_stmt* statement, int column) {
  switch (sqlite3_column_type(statement, column)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER:
      return static_cast<std::int64_t>(sqlite3_column_int64(statement, column));
    case SQLITE_FLOAT:
      return sqlite3_column_double(statement, column);
    default:
      // Text and blobs are both read as bytes, so zeros inside them survive. An empty blob gives a
      // null pointer with length 0, which makes an empty string.
      const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
      return std::string(bytes, bytes + sqlite3_column_bytes(statement, column));
  }
}

}  // namespace

double Cell::number() const {
  // Only numeric cells count; the text "12" isn't parsed and gives 0.
  if (const auto* whole = std::get_if<std::int64_t>(&_value)) return static_cast<double>(*whole);
  const auto* real = std::get_if<double>(&_value);
  return real ? *real : 0;
}

std::string Cell::text() const {
  const auto* text = std::get_if<std::string>(&_value);
  return text ? *text : std::string();
}

Database::Database(const std::string& file) : _name(file.empty() ? ":memory:" : file) {
  try {
    open();
    if (!isSound()) {
      debugOutput(_name + " is damaged: a new one takes its place");
      // The file is closed before it is moved. Clearing the handle keeps the catch below from
      // closing it twice if something throws in between.
      sqlite3_close(std::exchange(_file, nullptr));
      // What waits in its log belongs to it.
      for (const char* part : {"", "-wal", "-shm"}) putAside(_name + part);
      open();
    }
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = NORMAL");
  } catch (...) {
    // The destructor doesn't run when a constructor throws, so the connection is closed here.
    sqlite3_close(_file);
    throw;
  }
}

Database::~Database() {
  sqlite3_close(_file);
}

void Database::open() {
  require(sqlite3_open(_name.c_str(), &_file) == SQLITE_OK);
  sqlite3_busy_timeout(_file, BusyWaitMs);
}

// Damage shows either as a report other than "ok" or as a failure of the check itself. Other
// failures, such as a locked file, are thrown on, so that a good file isn't put aside for them.
bool Database::isSound() {
  try {
    return run("PRAGMA quick_check(1)").at(0).at(0).text() == "ok";
  } catch (const std::runtime_error&) {
    const int reason = sqlite3_errcode(_file);
    if (reason == SQLITE_CORRUPT || reason == SQLITE_NOTADB) return false;
    throw;
  }
}

std::vector<Row> Database::run(const std::string& sql, const std::vector<Cell>& values) {
  sqlite3_stmt* statement = nullptr;
  require(sqlite3_prepare_v2(_file, sql.c_str(), -1, &statement, nullptr) == SQLITE_OK);
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> owner(statement, &sqlite3_finalize);

  int place = 0;
  // SQLite counts places from 1. An empty cell is left unbound, which SQLite treats as NULL, but
  // it still uses up its place.
  for (const Cell& cell : values) {
    ++place;
    if (const auto* whole = std::get_if<std::int64_t>(&cell._value)) {
      require(sqlite3_bind_int64(statement, place, *whole) == SQLITE_OK);
    } else if (const auto* real = std::get_if<double>(&cell._value)) {
      require(sqlite3_bind_double(statement, place, *real) == SQLITE_OK);
    } else if (const auto* text = std::get_if<std::string>(&cell._value)) {
      const int length = static_cast<int>(text->size());
      // SQLITE_STATIC makes no copy: the strings in values must stay until the statement is
      // finalized, which happens before this method returns.
      require(sqlite3_bind_text(statement, place, text->data(), length, SQLITE_STATIC) == SQLITE_OK);
    }
  }

  std::vector<Row> rows;
  int status = 0;
  while ((status = sqlite3_step(statement)) == SQLITE_ROW) {
    Row& row = rows.emplace_back();
    for (int i = 0; i < sqlite3_column_count(statement); ++i) row.push_back(columnOf(statement, i));
  }
  // The loop ends on errors as well as at the end of the rows; anything but SQLITE_DONE throws,
  // and the rows read so far are dropped.
  require(status == SQLITE_DONE);
  return rows;
}

std::optional<Row> Database::first(const std::string& statement, const std::vector<Cell>& values) {
  // All rows are read even though one is kept, so a statement that matches many is better off with
  // a LIMIT.
  const std::vector<Row> rows = run(statement, values);
  return rows.empty() ? std::nullopt : std::optional(rows.front());
}

int Database::lastRowId() const {
  return static_cast<int>(sqlite3_last_insert_rowid(_file));
}

int Database::changedRows() const {
  return sqlite3_changes(_file);
}

void Database::require(bool isDone) const {
  // SQLite keeps only the latest message, so this has to follow the failed call directly.
  if (!isDone) throw std::runtime_error(_name + ": " + sqlite3_errmsg(_file));
}

}  // namespace standin
