#include "gameserver/store/checkpointer.h"

#include "gameserver/store/database.h"
#include "platform/core/log.h"

namespace zr {

Checkpointer::Checkpointer(const std::string& file)
    : _thread([database = std::make_unique<Database>(file), stop = _stop.get_future()] {
        constexpr std::chrono::milliseconds pause(50);
        try {
          while (stop.wait_for(pause) == std::future_status::timeout)
            database->Run("PRAGMA wal_checkpoint(PASSIVE)");
        } catch (const std::exception& error) {
          LogError("Checkpoints are left to the calls from now on: {0}", error.what());
        }
      }) {}

Checkpointer::~Checkpointer() {
  _stop.set_value();
  _thread.join();
}

}  // namespace zr
