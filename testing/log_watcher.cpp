#include "testing/log_watcher.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

#include "platform/core/log.h"

namespace zr {
namespace {

auto LineWith(std::string_view part) {
  return [part](const std::string& line) { return line.find(part) != std::string::npos; };
}

}  // namespace

LogWatcher::LogWatcher() {
  _listener = AddLogListener([this](LogLevel level, std::string_view text) {
    std::lock_guard lock(_mutex);
    _lines.emplace_back(text);
    if (level == LogLevel::Warning) _warnings.emplace_back(text);
    if (level == LogLevel::Error) _errors.emplace_back(text);
  });
}

LogWatcher::~LogWatcher() {
  RemoveLogListener(_listener);
  for (const std::string& part : _allowed) Take(part);
  _errors.erase(std::unique(_errors.begin(), _errors.end()), _errors.end());
  for (const std::string& error : _errors) ADD_FAILURE() << "Unexpected error in the log: " << error;
}

int LogWatcher::Take(std::string_view part) {
  std::lock_guard lock(_mutex);
  return static_cast<int>(std::erase_if(_errors, LineWith(part)));
}

std::vector<std::string> LogWatcher::TakeAll() {
  std::lock_guard lock(_mutex);
  return std::exchange(_errors, {});
}

std::vector<std::string> LogWatcher::Complaints() {
  const std::vector<std::string> errors = TakeAll();
  std::lock_guard lock(_mutex);
  _warnings.insert(_warnings.end(), errors.begin(), errors.end());
  return std::exchange(_warnings, {});
}

void LogWatcher::Allow(std::string part) { _allowed.push_back(std::move(part)); }

int LogWatcher::Count(std::string_view part) const {
  std::lock_guard lock(_mutex);
  return static_cast<int>(std::ranges::count_if(_lines, LineWith(part)));
}

}  // namespace zr
