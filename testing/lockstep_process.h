#pragma once

#include <sys/types.h>

#include <functional>
#include <optional>
#include <string>

namespace zr {

// A forked copy of the test that takes one turn each time it is told to. A process has only one World, so this is how a
// test runs several programs against each other: in a common time, as fast as the machine allows and whatever its load.
// Fork before the test makes a World of its own.
class LockstepProcess {
 public:
  // The child's end. It tells the test something, and waits for what the test says when its next turn has come.
  using EndTurn = std::function<std::string(const std::string& news)>;

  explicit LockstepProcess(const std::function<void(const EndTurn&)>& run);  // its first turn starts at once
  LockstepProcess(const LockstepProcess&) = delete;
  ~LockstepProcess() { Kill(); }

  std::optional<std::string> AwaitTurnEnd();  // the child's news; none once it has ended or crashed
  void StartTurn(const std::string& order = {});
  void Kill();

 private:
  pid_t _process = -1;
  int _socket = -1;
};

}  // namespace zr
