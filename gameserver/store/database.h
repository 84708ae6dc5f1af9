#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace zr {

// An SQLite file. Errors throw std::runtime_error.
class Database {
 public:
  explicit Database(const std::string& file);
  Database(const Database&) = delete;
  ~Database();

  // One statement with its values. Rows are read by position:
  //
  //   for (auto rows = database.Run("SELECT name, age FROM players WHERE id = ?", id); rows; rows.Next())
  //     rows.Integer(1) ...
  class Rows {
   public:
    Rows(Database& database, std::string_view sql);
    Rows(Rows&& other) noexcept
        : _idle(other._idle), _statement(std::exchange(other._statement, nullptr)), _hasRow(other._hasRow) {}
    ~Rows();

    explicit operator bool() const { return _hasRow; }
    void Next();
    int64_t Integer(int column) const;
    std::string Bytes(int column) const;  // of texts, too

    void Bind(int index, int64_t value);
    void Bind(int index, std::string_view bytes);

   private:
    std::vector<sqlite3_stmt*>& _idle;  // where the statement goes back to
    sqlite3_stmt* _statement = nullptr;
    bool _hasRow = false;
  };

  // Also executes what gives no rows.
  template <class... Values>
  Rows Run(std::string_view sql, const Values&... values) {
    Rows rows(*this, sql);
    [[maybe_unused]] int index = 0;  // without values
    (rows.Bind(++index, values), ...);
    rows.Next();
    return rows;
  }
  void Execute(const char* script);
  int64_t TotalChanges() const;  // rows written since the file was opened

  // Everything until Commit, or nothing.
  class Transaction {
   public:
    explicit Transaction(Database& database) : _database(database) { _database.Run("BEGIN IMMEDIATE"); }
    ~Transaction();
    void Commit();

   private:
    Database& _database;
    bool _open = true;
  };

 private:
  sqlite3* _database = nullptr;
  std::unordered_map<std::string, std::vector<sqlite3_stmt*>> _prepared;  // idle statements by their text
};

}  // namespace zr
