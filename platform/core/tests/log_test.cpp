/*
 * Races a logging thread against the adding and removing of listeners, then lets a listener remove
 * itself while it runs.
 */
#include "platform/core/log.h"

#include <gtest/gtest.h>

#include <atomic>
#include <memory>
#include <thread>

namespace zr {
namespace {

TEST(Log, NoListenerRunsAfterItsRemoval) {
  SetInfoLog(false);
  std::atomic<bool> isOver = false;
  std::atomic<int> late = 0;
  std::thread other([&] {
    for (; !isOver; std::this_thread::yield()) LogInfo("A line");
  });
  for (int i = 0; i < 1000; i++) {
    // Set only after RemoveLogListener has returned, so a call that is still running then counts
    // as late.
    const auto isRemoved = std::make_shared<std::atomic<bool>>(false);
    const int token = AddLogListener([=, &late](LogLevel, std::string_view) {
      std::this_thread::yield();
      late += *isRemoved;
    });
    std::this_thread::yield();
    RemoveLogListener(token);
    *isRemoved = true;
  }
  isOver = true;
  other.join();
  EXPECT_EQ(late, 0);

  int token = 0, heard = 0;
  // The other thread has ended, so no line can arrive before token is assigned. The inner LogInfo
  // must neither block nor come back here.
  token = AddLogListener([&](LogLevel, std::string_view) {
    heard++;
    RemoveLogListener(token);
    LogInfo("Heard by nobody");
  });
  LogInfo("A line");
  EXPECT_EQ(heard, 1);
  SetInfoLog(true);
}

}  // namespace
}  // namespace zr
