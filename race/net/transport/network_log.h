#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "platform/core/log.h"

namespace zr {

// The log of the race network. Each line gets the UTC time, goes to the program's log as information, and is kept for
// a while. Lines are rich text, in which the values can't form tags.
class NetworkLog {
 public:
  static constexpr size_t maxLogs = 100;

  template <class... Values>
  static void Add(std::string_view pattern, const Values&... values) {
    AddText(Format(pattern, values...));
  }
  static bool Verbose();  // callers ask before they write detailed lines
  static void SetVerbose(bool isOn);
  static void SetCopyToServerLog(bool isOn);
  static void SetDebug(bool isOn);  // whether lines also go to the program's log

  static const std::deque<std::string>& Lines();  // oldest first
  static size_t Size();                           // characters in those

  static std::string Masked(std::string_view secret);  // enough of it to tell two apart

 private:
  static void AddText(std::string_view text);
};

// The race server's log file, whose name has the start time and the process id. A line that can't be written is lost
// with one warning.
class LogManager {
 public:
  static void SetFolder(const std::string& folder);  // "/local/game" until then
  static const std::string& LogFile();

  static void AddServerLog(std::string_view text) { HandleLog(text, {}, LogLevel::Info); }
  static void HandleLog(std::string_view text, std::string_view stackTrace, LogLevel type);
};

}  // namespace zr
