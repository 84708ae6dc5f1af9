#pragma once

namespace zr {

class Database;

// Brings a new or older database to the layout of this server, in one transaction. Throws std::runtime_error for one
// that a newer server has written.
void Migrate(Database& database);

}  // namespace zr
