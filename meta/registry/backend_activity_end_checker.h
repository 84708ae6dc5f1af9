#pragma once

#include <functional>
#include <string>

#include "platform/scene/object.h"

namespace zr {

// Waits for the end of something that the game server runs, like a season or a day of tasks, and then lets its user ask
// for a fresh status. Timestamps are Unix seconds on the server's clock.
class BackendActivityEndChecker : public Component {
 public:
  std::string label;  // names it in the log

  // Replaces a running wait. An end that has passed already calls back after two minutes, so that a server which is
  // late isn't asked without a pause.
  void StartWaitingForActivityEnd(int startTimestamp, int endTimestamp,
                                  std::function<void()> requestStatusUpdate);
  // For a request that has failed: waits for the same end, of which mostly those two minutes are left.
  void WaitAgain(std::function<void()> requestStatusUpdate);
  void Clear();  // stops without calling back

  int StartTimestamp() const { return _startTimestamp; }
  int EndTimestamp() const { return _endTimestamp; }
  int GetSecondsToActivityEnd() const;

  static void Describe(FieldTable& table);

 private:
  Routine WaitForEnd(std::function<void()> requestStatusUpdate);

  int _startTimestamp = 0, _endTimestamp = 0;
};

}  // namespace zr
