#include "gameserver/store/database.h"

#include <sqlite3.h>

#include <stdexcept>

namespace zr {
namespace {

void Check(int result, sqlite3* database) {
  if (result != SQLITE_OK) throw std::runtime_error(std::string("Database: ") + sqlite3_errmsg(database));
}

}  // namespace

Database::Database(const std::string& file) {
  try {
    const int result = sqlite3_open(file.c_str(), &_database);
    Check(result, _database);
    // A program that copies the file may hold it for a moment.
    sqlite3_busy_timeout(_database, 5000);  // milliseconds
    // What was answered survives the end of the process; the file stays whole even when the machine loses power.
    Execute("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON");
    // A commit empties the log itself only when writes never pause for the Checkpointer to finish.
    Execute("PRAGMA wal_autocheckpoint = 50000");  // pages of 4 kB
  } catch (const std::exception& error) {
    sqlite3_close(_database);
    throw std::runtime_error("Can't open " + file + ". " + error.what());
  }
}

Database::~Database() {
  for (const auto& [sql, statements] : _prepared)
    for (sqlite3_stmt* statement : statements) sqlite3_finalize(statement);
  sqlite3_close(_database);
}

int64_t Database::TotalChanges() const { return sqlite3_total_changes64(_database); }

void Database::Execute(const char* script) {
  Check(sqlite3_exec(_database, script, nullptr, nullptr, nullptr), _database);
}

Database::Rows::Rows(Database& database, std::string_view sql) : _idle(database._prepared[std::string(sql)]) {
  if (_idle.empty()) {
    Check(sqlite3_prepare_v2(database._database, sql.data(), int(sql.size()), &_statement, nullptr),
          database._database);
  } else {
    _statement = _idle.back();
    _idle.pop_back();
  }
}

Database::Rows::~Rows() {
  if (!_statement) return;
  sqlite3_reset(_statement);
  sqlite3_clear_bindings(_statement);
  _idle.push_back(_statement);
}

void Database::Rows::Next() {
  int result = sqlite3_step(_statement);
  _hasRow = result == SQLITE_ROW;
  if (!_hasRow && result != SQLITE_DONE) Check(result, sqlite3_db_handle(_statement));
}

int64_t Database::Rows::Integer(int column) const { return sqlite3_column_int64(_statement, column); }

std::string Database::Rows::Bytes(int column) const {
  auto data = static_cast<const char*>(sqlite3_column_blob(_statement, column));
  return data ? std::string(data, size_t(sqlite3_column_bytes(_statement, column))) : std::string();
}

void Database::Rows::Bind(int index, int64_t value) {
  Check(sqlite3_bind_int64(_statement, index, value), sqlite3_db_handle(_statement));
}

void Database::Rows::Bind(int index, std::string_view bytes) {
  // An empty blob needs an address all the same, or it becomes NULL.
  Check(sqlite3_bind_blob64(_statement, index, bytes.empty() ? "" : bytes.data(), bytes.size(),
                            SQLITE_TRANSIENT),
        sqlite3_db_handle(_statement));
}

Database::Transaction::~Transaction() {
  if (_open) sqlite3_exec(_database._database, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() {
  _database.Run("COMMIT");
  _open = false;
}

}  // namespace zr
