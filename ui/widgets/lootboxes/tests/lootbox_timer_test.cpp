/*
 * Drives a LootboxTimer through simulated frames of a quarter second, checking the label's text
 * and how often onFinish is raised. It covers a box that isn't opening, a countdown to its end and
 * a jump of the server clock.
 */
#include "ui/widgets/lootboxes/lootbox_timer.h"

#include "platform/canvas/text/label.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using LootboxTimerTest = WorldTest;

TEST_F(LootboxTimerTest, CountsDownOnlyAnOpeningBoxAndFinishesOnceASecondEarly) {
  SceneObject& object = SceneObject::Create("Timer");
  object.Add<AnchoredRect>();
  LootboxTimer& timer = object.Add<LootboxTimer>();
  timer.timerUILabel = object.Add<Label>();
  timer.timerTemplate = "Opens in {0}";
  int finishes = 0;
  LootboxTimer::onFinish.Add(&timer, [&] { finishes++; });
  const std::chrono::seconds timeLeft(3);

  timer.Init({.state = LootboxStatus::State::NewBox, .timeLeft = timeLeft});
  Frames(1, 0.25);
  EXPECT_EQ(timer.timerUILabel->text, "");
  timer.Init({.state = LootboxStatus::State::InProgress, .timeLeft = timeLeft});
  // Seven frames take 1.75 of the 3 seconds, so 1.25 are left and the label reads 1s. Three more
  // leave 0.5, which already counts as finished.
  Frames(7, 0.25);
  EXPECT_EQ(timer.timerUILabel->text, "Opens in <color=#6FE6FF>1s</color>");
  EXPECT_EQ(finishes, 0);
  Frames(3, 0.25);
  EXPECT_EQ(timer.timerUILabel->text, "");
  EXPECT_EQ(finishes, 1);

  // Five hours are left, so this second finish can come from the clock's jump alone and not from a
  // countdown that ran out.
  timer.Init({.state = LootboxStatus::State::InProgress, .timeLeft = std::chrono::hours(5)});
  Frames(1, 0.25);
  UnbiasedTime::SetServerTime(UnbiasedTime::Now() + std::chrono::hours(1));  // the machine has slept
  Frames(2, 0.25);
  EXPECT_EQ(finishes, 2) << "no fresh status was asked for";
}

}  // namespace
}  // namespace zr
