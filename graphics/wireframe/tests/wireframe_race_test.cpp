/*
 * Runs two races and checks that the wireframe effect stays off in a cup race, and that in a
 * gate-time race it turns on and closes in when the seconds are nearly gone.
 */
#include "race/session/scoring/race_score_manager.h"
#include "race/tests/session_test.h"
#include "rendering/wireframe/wireframe_post_effect.h"

namespace zr {
namespace {

using WireframeRace = SessionTest;

TEST_F(WireframeRace, ClosesInWhenTheGateTimeRunsOutAndNotInOtherRaces) {
  Start("race_cup");
  RunUntil(1);
  EXPECT_FALSE(world.FindAny<WireframePostEffect>()->IsEnabled());

  Start("gate_time_cup_MP");
  RunUntil(1);
  const WireframePostEffect& effect = *world.FindAny<WireframePostEffect>();
  EXPECT_GT(effect.transition, effect.turnOffThreshold);
  EXPECT_TRUE(FramesUntil(
      [&] {
        RaceScoreManager& scores = *RaceScoreManager::Instance();
        // Brings the first team back to 2 seconds at each check: from 5 it adds -3.
        scores.AddTeam1Time(2 - scores.Team1Time());
        scores.AddTeam2Time(1);
        return effect.IsEnabled() && effect.transition < 30;
      },
      25));
  // After a wreck the post-processor comes back.
  effect.Object().Parent()->SetActive(false);
  effect.Object().Parent()->SetActive(true);
  EXPECT_GT(effect.transition, 0);
}

}  // namespace
}  // namespace zr
