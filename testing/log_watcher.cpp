/*
 * Collects log lines through two kinds of listener. HeldLog keeps the log of each test in brief
 * mode and prints it if the test fails. LogWatcher sorts out warnings and errors, which a test
 * claims by removing them from the lists; its destructor turns the errors that are left into
 * failures and prints the warnings. Lines can arrive from any thread, so both guard their lists
 * with a mutex.
 */
#include "testing/log_watcher.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <utility>

#include "platform/core/log.h"
#include "platform/core/terminal_log.h"

namespace zr {
namespace {

auto LineWith(std::string_view part) {
  return [part](const std::string& line) { return line.find(part) != std::string::npos; };
}

// With --gtest_brief=1, as ctest runs the tests, the log is held back: only a test that fails prints it.
class HeldLog : public testing::EmptyTestEventListener {
 public:
  void OnTestStart(const testing::TestInfo&) override {
    if (!testing::GTEST_FLAG(brief)) return;
    SetLogPrinting(false);
    _listener = AddLogListener([this](LogLevel level, std::string_view text) {
      const char* mark = level == LogLevel::Error ? "ERROR " : level == LogLevel::Warning ? "WARNING " : "";
      std::lock_guard lock(_mutex);
      _lines.append(mark).append(text).append("\n");
    });
  }

  void OnTestEnd(const testing::TestInfo& test) override {
    if (!testing::GTEST_FLAG(brief)) return;
    RemoveLogListener(_listener);
    SetLogPrinting(true);
    std::lock_guard lock(_mutex);
    // The fixture is already destroyed here, so failures added by the destructor of a LogWatcher
    // in it count too.
    if (test.result()->Failed()) std::fputs(_lines.c_str(), stderr);
    _lines.clear();
  }

 private:
  std::mutex _mutex;
  std::string _lines;
  int _listener = 0;
};

// Registers the listener during static initialisation, before any test runs. Append takes
// ownership of it, and the comma expression only supplies a value for the constant.
const bool isHeld = (testing::UnitTest::GetInstance()->listeners().Append(new HeldLog), true);

}  // namespace

LogWatcher::LogWatcher() {
  // What most races say, and every picture.
  for (const char* usual :
       {"new instance of", "Using default populate list", "Map locator not found", "Compiled "})
    Allow(usual);
  _listener = AddLogListener([this](LogLevel level, std::string_view text) {
    std::lock_guard lock(_mutex);
    _lines.emplace_back(text);
    if (level == LogLevel::Warning) _warnings.emplace_back(text);
    if (level == LogLevel::Error) _errors.emplace_back(text);
  });
}

LogWatcher::~LogWatcher() {
  RemoveLogListener(_listener);
  // Allowed texts are applied only here, so until then TakeAll and Complaints still return the
  // lines that contain them.
  for (const std::string& part : _allowed) Take(part);
  // Only neighbours are merged: the errors A, A, B, A give three failures.
  _errors.erase(std::unique(_errors.begin(), _errors.end()), _errors.end());
  for (const std::string& error : _errors) ADD_FAILURE() << "Unexpected error in the log: " << error;
  const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
  for (const std::string& warning : _warnings)
    std::fprintf(stderr, "%s.%s warns unexpectedly: %s\n", test.test_suite_name(), test.name(),
                 warning.c_str());
}

int LogWatcher::Take(std::string_view part) {
  std::lock_guard lock(_mutex);
  const auto warnings = std::erase_if(_warnings, LineWith(part)),
             errors = std::erase_if(_errors, LineWith(part));
  // Both kinds are removed, but errors hide warnings in the result: two errors and three warnings
  // give 2, three warnings alone give 3.
  return static_cast<int>(errors ? errors : warnings);
}

std::vector<std::string> LogWatcher::TakeAll() {
  std::lock_guard lock(_mutex);
  return std::exchange(_errors, {});
}

std::vector<std::string> LogWatcher::Complaints() {
  // TakeAll locks the mutex itself, and a std::mutex can't be locked twice by one thread, so this
  // comes before the lock.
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
