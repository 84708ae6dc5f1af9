#pragma once

#include <future>
#include <string>
#include <thread>

namespace zr {

// Moves what was committed from a database's log into its file while it lives. That waits for the disk, so it has a
// thread and a connection of its own, and calls go on meanwhile.
class Checkpointer {
 public:
  explicit Checkpointer(const std::string& file);
  ~Checkpointer();

 private:
  std::promise<void> _stop;
  std::thread _thread;
};

}  // namespace zr
