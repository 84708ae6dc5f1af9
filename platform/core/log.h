#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/core/format.h"

// The program's log. Texts take the shared formatter's placeholders: LogError("No scene {0}", name).

namespace zr {

enum class LogLevel { Info, Warning, Error };

void LogText(LogLevel level, std::string_view text);

template <class... Values>
void LogInfo(std::string_view pattern, const Values&... values) {
  LogText(LogLevel::Info, Format(pattern, values...));
}
template <class... Values>
void LogWarning(std::string_view pattern, const Values&... values) {
  LogText(LogLevel::Warning, Format(pattern, values...));
}
template <class... Values>
void LogError(std::string_view pattern, const Values&... values) {
  LogText(LogLevel::Error, Format(pattern, values...));
}

// Info lines are written only while this is on. Errors and warnings always are.
void SetInfoLog(bool on);

// A listener gets every line, even one that is not printed, on the thread that logs it, and none after its removal. One
// runs at a time, so it must not wait for another thread. For tests, and for races that the AI drives alone.
using LogListener = std::function<void(LogLevel, std::string_view)>;
int AddLogListener(LogListener listener);
void RemoveLogListener(int token);

}  // namespace zr
