#pragma once

#include <sys/types.h>

#include <chrono>
#include <set>
#include <string>
#include <vector>

#include "server/rules/race_assignment.h"

namespace zr {

// A race server that this machine runs. Nothing here waits for it; it is killed when this goes.
class RaceServerProcess {
 public:
  // A program that can't be started counts as one that has ended.
  RaceServerProcess(std::vector<std::string> commandLine, const RaceAssignment& assignment);
  RaceServerProcess(const RaceServerProcess&) = delete;
  ~RaceServerProcess();

  void TellOfLostGame(const std::string& playerId) const { Tell(playerId); }
  void Listen();  // takes in what it has reported since; reports without the race's secret are ignored

  int Port() const { return _port; }  // 0 until it is ready
  bool HasArrived(const std::string& playerId) const { return _arrived.contains(playerId); }
  const std::vector<RaceServerReport::Result>& Results() const { return _results; }
  void ForgetResult(std::string playerId) {
    std::erase_if(_results, [&](const auto& result) { return result.playerId == playerId; });
  }
  bool HasEnded() const { return _socket < 0; }
  bool IsOfOtherVersion() const { return _isOfOtherVersion; }  // and therefore counts as ended
  std::chrono::steady_clock::duration Age() const { return std::chrono::steady_clock::now() - _start; }

 private:
  void Tell(std::string line) const;
  void TakeLine(std::string_view line);

  std::string _secret;
  std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
  pid_t _process = 0;
  int _socket = -1;     // its standard input and output
  std::string _unread;  // the beginning of a line
  bool _isOfOtherVersion = false;
  int _port = 0;
  std::set<std::string> _arrived;  // player ids
  std::vector<RaceServerReport::Result> _results;
};

}  // namespace zr
