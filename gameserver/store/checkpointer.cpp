/*
 * Repeats a passive checkpoint, with pauses of 50 ms, on a thread that owns its connection, until
 * the destructor fulfils the promise and joins.
 */
#include "gameserver/store/checkpointer.h"

#include "gameserver/store/database.h"
#include "platform/core/log.h"

namespace zr {

// The file is opened on the caller's thread, before the new one starts, so a failure to open
// throws here.
Checkpointer::Checkpointer(const std::string& file)
    : _thread([database = std::make_unique<Database>(file), stop = _stop.get_future()] {
        constexpr std::chrono::milliseconds pause(50);
        for (bool hasFailed = false; stop.wait_for(pause) == std::future_status::timeout;) {
          try {
            database->Run("PRAGMA wal_checkpoint(PASSIVE)");
            hasFailed = false;
          } catch (const std::exception& error) {  // of a full disk, as a rule, on which room will be made
            if (!std::exchange(hasFailed, true)) LogError("Checkpoints fail: {0}", error.what());
          }
        }
      }) {}

Checkpointer::~Checkpointer() {
  _stop.set_value();
  _thread.join();
}

}  // namespace zr
