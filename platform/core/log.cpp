/*
 * Prints log lines to the error output and passes them on to listeners. The three switches affect
 * printing only: listeners get each line with its level and choose for themselves. Listeners run
 * on the thread that logs, one line at a time under a shared lock, so a slow one holds up other
 * threads that log.
 */
#include "platform/core/log.h"

#include <atomic>
#include <cstdio>
#include <map>
#include <mutex>

#include "platform/core/terminal_log.h"

namespace zr {
namespace {

std::atomic<bool> infoLog = true, onlyErrors = false, isPrinting = true;

struct Listeners {
  std::recursive_mutex lock;  // held while they run, so that none runs after its removal
  std::map<int, LogListener> byToken;
  int lastToken = 0;
};

Listeners& AllListeners() {
  static auto& listeners = *new Listeners;  // lines still come while statics are destroyed
  return listeners;
}

}  // namespace

void LogText(LogLevel level, std::string_view text) {
  // Errors can't be filtered out here, and onlyErrors outranks infoLog.
  const bool isWanted = level == LogLevel::Error || (!onlyErrors && (level == LogLevel::Warning || infoLog));
  if (isPrinting && isWanted) {
    const char* mark = level == LogLevel::Error ? "ERROR " : level == LogLevel::Warning ? "WARNING " : "";
    std::fprintf(stderr, "%s%.*s\n", mark, static_cast<int>(text.size()), text.data());
  }
  Listeners& listeners = AllListeners();
  std::lock_guard guard(listeners.lock);
  auto& byToken = listeners.byToken;
  int token = 0;
  // The next listener is looked up by token each time, as the one that just ran may have added or
  // removed some and an iterator could be dangling. Tokens only grow, so a listener added
  // meanwhile still gets this line.
  for (auto next = byToken.begin(); next != byToken.end(); next = byToken.upper_bound(token)) {
    token = next->first;
    LogListener(next->second)(level, text);  // a copy, since it may remove itself
  }
}

void SetInfoLog(bool on) { infoLog = on; }
void PrintOnlyErrors() { onlyErrors = true; }
void SetLogPrinting(bool on) { isPrinting = on; }

int AddLogListener(LogListener listener) {
  Listeners& listeners = AllListeners();
  std::lock_guard guard(listeners.lock);
  listeners.byToken.emplace(++listeners.lastToken, std::move(listener));
  return listeners.lastToken;
}

void RemoveLogListener(int token) {
  Listeners& listeners = AllListeners();
  std::lock_guard guard(listeners.lock);
  listeners.byToken.erase(token);
}

}  // namespace zr
