/*
 * Follows values and errors through chains of promises, and checks which errors end up in the log.
 * Handlers append to a text, which shows when they ran and in what order.
 */
#include <gtest/gtest.h>

#include "platform/core/log.h"
#include "platform/core/promise.h"
#include "testing/log_watcher.h"

namespace zr {
namespace {

TEST(Promise, PassesItsValueOnInsideTheSettlingCall) {
  std::string log;
  Promise<int> promise;
  Promise<std::string> inner;
  promise.Then([&](int value) { log += "a" + std::to_string(value); });
  // The second handler waits for inner, not for the promise that returned it, so "b" is missing
  // until inner is resolved.
  promise.Then([&](int) { return inner; }).Then([&](const std::string& text) { log += text; });
  auto owner = std::make_unique<Living>();
  promise.Then(owner.get(), [&](int) { log += "never"; });
  owner.reset();
  promise.Resolve(1);
  // The promise is settled with 1 by now, so this value and the error after it change nothing.
  promise.Resolve(2);
  promise.Reject(std::runtime_error("late"));
  EXPECT_EQ(log, "a1");
  inner.Resolve("b");
  promise.Then([&](int value) { log += "c" + std::to_string(value); });
  EXPECT_EQ(log, "a1bc1");
}

TEST(Promise, PassesErrorsToTheNextCatch) {
  std::string log;
  auto hear = [&](const std::exception& error) { log += error.what() + std::string(" "); };
  Promise<> promise;
  // The error passes by the first handler. Catch takes it and resolves its own promise, so the
  // chain goes on.
  promise.Then([&] { log += "never"; }).Catch(hear).Then([&] { log += "on "; });
  promise.Reject(std::runtime_error("refused"));
  // The handler throws before Catch is attached. Attaching it clears the thrown mark, so nothing
  // is logged.
  Promise<int>::Resolved(3).Then([](int) { throw std::runtime_error("thrown"); }).Catch(hear);
  EXPECT_EQ(log, "refused on thrown ");

  LogWatcher watcher;
  // This error was handed in, not thrown by a handler, so it is dropped without a line.
  Promise<int>::Rejected(std::runtime_error("ignored")).Then([](int) {});
  Promise<>::Resolved().Then([] { throw std::runtime_error("lost"); });
  EXPECT_EQ(watcher.TakeAll(), std::vector<std::string>{"handler of a promise: lost"});
}

}  // namespace
}  // namespace zr
