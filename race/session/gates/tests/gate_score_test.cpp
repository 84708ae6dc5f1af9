/*
 * Checks what gates pay, how they grow, how combos run and when a gate is switched off, on a track
 * whose segments are found by name. Each race test starts with Prepare, which sets small known
 * reward tables, and then alternates crossings with passing time. Crossings call the trigger
 * directly, so no car has to be driven through a gate.
 */
#include "race/session/gates/gate_score.h"

#include "foundation/containers/lists.h"
#include "platform/canvas/text/label.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/gates/gate_score_trigger.h"
#include "race/tests/race_rules_fixture.h"
#include "race/track/road.h"

namespace zr {
namespace {

class GateScoreTest : public RaceRulesTest {
 protected:
  void Prepare(Goal goal) {
    StandOnGrid(goal);
    ScoreTuning().pointsForGates = {{GateType::Default, {40, 30, 20, 10}}};
    ScoreTuning().timeForGates = {{GateType::Default, {2.5f}}};
    EventTuning().gateCombosData = {{.number = 3, .scoreBonus = 1000, .timeBonus = 4}};
    // A racer new to a trigger counts as having entered at time 0, so the clock must be more than
    // two seconds on before a first crossing can pay.
    Pass(2.1);
  }
  static std::vector<GateScore*> GatesOn(std::string_view segment) {
    // A copy, because the filter below erases from it and the list of active gates has to stay
    // whole.
    std::vector<GateScore*> gates = GateScore::ActiveGates();
    std::erase_if(gates, [&](GateScore* gate) {
      return gate->GetRoadPosition().segmentId != Road::FindSegment(segment)->Id();
    });
    return gates;
  }
  static GateScore& FirstGate() { return *GatesOn("2 sweep").at(0); }
  static void Cross(GateScore& gate, const Participant& racer) {
    gate.gateTrigger->OnTriggerEnter(*racer.currentCarController->Get<Collider>());
  }
};

// The bot takes 40 and the player 30. The player's entry after 1.5 seconds is refused, and so is
// the one at 3 seconds, only 1.5 after the refused one. The next reward is therefore still 20.
TEST_F(GateScoreTest, PaysItsTableInTurnAndGrows) {
  Prepare(Goal::ScoreGate);
  GateScore& gate = FirstGate();
  const float startScale = gate.gateScale;
  Cross(gate, Bot(0));
  Cross(gate, Player());
  Pass(1.5);
  Cross(gate, Player());  // too soon, which also starts the two seconds again
  Pass(1.5);
  Cross(gate, Player());
  EXPECT_EQ(Value(Bot(0), Stat::GateScore), 40);
  EXPECT_EQ(Value(Player(), Stat::GateScore), 30);
  EXPECT_EQ(gate.label->text, "+20");
  // Two of the table's four entries are used up, so the gate is halfway from its first scale to 1.
  EXPECT_FLOAT_EQ(gate.gateScale, (startScale + 1) / 2);
  EXPECT_NEAR(Distance(gate.pointsStaff[0]->Position(), gate.pointsStaff[1]->Position()),
              Distance(gate.GetPoint(0), gate.GetPoint(1)) * gate.gateScale, 0.01f);

  // A count of 4 uses up the whole table. The wait then rules out the repeat delay as the reason
  // why the player gets nothing.
  GateScore::CollectGate(gate.GetId(), 4);
  Pass(2.1);
  Cross(gate, Player());
  EXPECT_EQ(Value(Player(), Stat::GateScore), 30);
}

TEST_F(GateScoreTest, ContinuesAComboOverEitherBranchAndBreaksItAtASkippedGate) {
  Prepare(Goal::ScoreGate);
  for (const auto& [racer, branch] : {std::pair{&Player(), "4 terrace"}, {&Bot(0), "5 gap"}}) {
    Cross(*GatesOn("3 esses").back(), *racer);
    for (GateScore* gate : GatesOn(branch)) Cross(*gate, *racer);
    Cross(*GatesOn("6 bend").at(0), *racer);
    // One gate before the branch and one after it add two to those on the branch.
    EXPECT_EQ(racer->GateComboCount(), std::ssize(GatesOn(branch)) + 2) << branch;
    // The division drops the small sums of the gates themselves; a second bonus would make it 2.
    EXPECT_EQ(Value(*racer, Stat::GateScore) / 1000, 1) << branch;  // the bonus, once
  }
  // This gate isn't linked to the last one taken, so the count starts again at 1 instead of
  // falling to 0.
  Cross(*GatesOn("8 hook").at(0), Player());
  EXPECT_EQ(Player().GateComboCount(), 1);
}

TEST_F(GateScoreTest, GivesTimeToTheTeamInAGateTimeCup) {
  Prepare(Goal::GateTimeCup_MP);
  Cross(FirstGate(), Bot(6));
  EXPECT_EQ(Scores().Team2Time() - Scores().Team1Time(), 2.5f);
  // The statistic counts hundredths of a second: 2.5 seconds give 250, and the 11.5 seconds below
  // give 1150.
  EXPECT_EQ(Value(Bot(6), Stat::GateTime), 250);
  Cross(*GatesOn("2 sweep").at(1), Bot(6));
  Cross(*GatesOn("3 esses").at(0), Bot(6));  // the third in a row, which earns a bonus
  EXPECT_EQ(Scores().Team2Time() - Scores().Team1Time(), 3 * 2.5f + 4);
  EXPECT_EQ(Value(Bot(6), Stat::GateTime), 1150);
}

TEST_F(GateScoreTest, CountsForTheVerdictWhenTheLineFollowsAtOnce) {
  Prepare(Goal::GateTimeCup_MP);
  Cross(FirstGate(), Player());
  // No time passes after the crossing, so the gate's seconds must already be in the team's total
  // when the verdict is reached.
  Flow().CarEndRace(Player(), true);
  EXPECT_EQ(RaceEndUtils::IsWinningTeamKnown().value().team, 1);
}

TEST_F(GateScoreTest, ExtendsOnlyThePlayersTimeInASoloGateTimeCup) {
  Prepare(Goal::GateTimeCup_Single);
  const float limit = RaceEndController::Instance()->Timer().TimeLimit();
  // The bot goes first to show that its crossing neither extends the limit nor costs the player
  // the 2.5 seconds.
  Cross(FirstGate(), Bot(0));
  Cross(FirstGate(), Player());
  EXPECT_EQ(RaceEndController::Instance()->Timer().TimeLimit(), limit + 2.5f);
  EXPECT_EQ(Value(Bot(0), Stat::GateTime), 0);
}

TEST_F(GateScoreTest, SwitchesOffAGateFarFromTheRoad) {
  Prepare(Goal::ScoreGate);
  const SceneObject& first = FirstGate().Object();
  // The copies hang above a gate that is on the road, so height alone decides: 15 metres is near
  // enough and 25 is too far.
  for (const auto& [height, stays] : {std::pair{15.0f, true}, {25.0f, false}}) {
    SceneObject& holder = SceneObject::Create("holder");
    holder.SetPosition(first.Position() + Vec3::Up() * height);
    const Ref<GateScore> gate = Copy(Resources::LoadTemplate<GateScore>("track/gates/gate"), holder);
    EXPECT_EQ(gate->Object().IsActive(), stays);
    EXPECT_EQ(Contains(GateScore::ActiveGates(), gate.Get()), stays);
  }
}

}  // namespace
}  // namespace zr
