#include "platform/core/log.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <vector>

#include "platform/core/terminal_log.h"

namespace zr {
namespace {

std::atomic<bool> infoLog = true, onlyErrors = false, isPrinting = true;

struct Listeners {
  std::mutex lock;
  std::vector<std::pair<int, LogListener>> list;
  int lastToken = 0;
};

Listeners& AllListeners() {
  static auto& listeners = *new Listeners;  // lines still come while statics are destroyed
  return listeners;
}

}  // namespace

void LogText(LogLevel level, std::string_view text) {
  const bool isWanted = level == LogLevel::Error || (!onlyErrors && (level == LogLevel::Warning || infoLog));
  if (isPrinting && isWanted) {
    const char* mark = level == LogLevel::Error ? "ERROR " : level == LogLevel::Warning ? "WARNING " : "";
    std::fprintf(stderr, "%s%.*s\n", mark, static_cast<int>(text.size()), text.data());
  }
  // Called outside the lock: a listener may log, add or remove.
  std::vector<std::pair<int, LogListener>> listeners;
  {
    std::lock_guard guard(AllListeners().lock);
    listeners = AllListeners().list;
  }
  for (const auto& [token, listener] : listeners) listener(level, text);
}

void SetInfoLog(bool on) { infoLog = on; }
void PrintOnlyErrors() { onlyErrors = true; }
void SetLogPrinting(bool on) { isPrinting = on; }

int AddLogListener(LogListener listener) {
  Listeners& listeners = AllListeners();
  std::lock_guard guard(listeners.lock);
  listeners.list.emplace_back(++listeners.lastToken, std::move(listener));
  return listeners.lastToken;
}

void RemoveLogListener(int token) {
  Listeners& listeners = AllListeners();
  std::lock_guard guard(listeners.lock);
  std::erase_if(listeners.list, [token](const auto& entry) { return entry.first == token; });
}

}  // namespace zr
