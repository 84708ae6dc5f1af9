#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace zr {

// Sees the log while it lives, and fails the running test at its end for every error that the test has not claimed.
class LogWatcher {
 public:
  LogWatcher();
  ~LogWatcher();

  // Claims the errors and warnings so far with the text in them. Tells how many errors, or else warnings:
  //   EXPECT_EQ(log.Take("Can't load"), 1);
  int Take(std::string_view part);
  // Claims all errors so far.
  std::vector<std::string> TakeAll();
  // The same, with the warnings so far before them.
  std::vector<std::string> Complaints();
  // From now on, errors and warnings that contain the text are claimed. For those that depend on timing.
  void Allow(std::string part);

  // How many lines of any level so far contain the text. Claims nothing.
  int Count(std::string_view part) const;

 private:
  mutable std::mutex _mutex;  // lines come from any thread
  std::vector<std::string> _lines, _warnings, _errors, _allowed;
  int _listener = 0;
};

}  // namespace zr
