/*
 * Plays the challenge controllers of a loaded track by raising the game's notifications and
 * trigger entries by hand, then compares what the controllers report. Watch writes their reports
 * into the shared list `heard`, so both the number and the order of the reports are checked. Deeds
 * of a bot are mixed in to show that they leave no report. The last test needs no controller and
 * checks the description texts of the settings.
 */
#include "foundation/localization/localization.h"
#include "race/session/challenges/counting_chalenges.h"
#include "race/session/challenges/route_chalenges.h"
#include "race/session/modes/track_path_detector.h"
#include "race/tests/race_rules_fixture.h"

namespace zr {
namespace {

// The challenges of the shipped track.
class ChalengesTest : public RaceRulesTest {
 protected:
  ChalengesTest() { StandOnGrid(Goal::ScoreTrial); }

  // The scene has to hold a controller of this type, as the result of the search is dereferenced
  // unchecked. The returned reference lets a test change the settings after subscribing.
  template <class Controller>
  Controller& Watch() {
    Controller& challenge = *world.FindAny<Controller>();
    challenge.onChalengeProgress.Add(&challenge, [this](ChalengeAbstract&) { heard.push_back("progress"); });
    challenge.onChalengeFinished.Add(
        &challenge, [this](ChalengeAbstract&, bool won) { heard.push_back(won ? "won" : "lost"); });
    return challenge;
  }
  // Enters the section's colliders 0 and 1 in turn, which is a complete drive through it. This
  // overload would hide the fixture's Pass for elapsed time, hence the using-declaration below.
  static void Pass(TrackCertainPathDetector& section, const Participant& racer) {
    for (int index : {0, 1}) section.NotifyOnTrackPathColliderEnter(*racer.currentCarController, index);
  }
  using RaceRulesTest::Pass;

  Texts heard;
};

TEST_F(ChalengesTest, CountsOnlyThePlayersDeedsAndFinishesOnce) {
  Watch<DestroyNumberOfOpponentsController>().chalengeSettings->activationAmmount = 3;
  Bus().onTakedownByCar.SafetyInvoke(Bot(0).currentCarController, Bot(1).currentCarController);
  // One takedown more than the target of three: the third reports "won" instead of "progress", and
  // the fourth reports nothing.
  for (int i = 0; i < 4; ++i)
    Bus().onTakedownByCar.SafetyInvoke(PlayerContext::Car(), Bot(1).currentCarController);
  // The exchange also empties the list, so the second half starts without old reports.
  EXPECT_EQ(std::exchange(heard, {}), (Texts{"progress", "progress", "won"}));

  Watch<PerformNumberOfJumpsController>();
  Watch<ActivateTrapsOnTrackController>();
  // The bot goes first. The check at the top of the loop runs again before the player's turn and
  // so proves that the bot's jump and trap went unreported.
  for (Participant* racer : {&Bot(0), &Player()}) {
    EXPECT_EQ(heard, Texts{});
    RaceStats::AddStatsForCar(*racer, Stat::SmallRampJump);
    TaxiEvents::onActivateTrap.SafetyInvoke(*racer);
  }
  EXPECT_EQ(heard, (Texts{"won", "won"}));
}

TEST_F(ChalengesTest, ATakedownIsDamageToo) {
  // The damage notification alone gives just "progress"; the player's takedown after it completes
  // the challenge.
  Watch<CauseCertainDamageController>();
  Bus().onDamageInflictedByPlayer.SafetyInvoke({}, 0);
  Bus().onTakedownByCar.SafetyInvoke(PlayerContext::Car(), Bot(0).currentCarController);
  EXPECT_EQ(heard, (Texts{"progress", "won"}));
}

TEST_F(ChalengesTest, CannotBeWonAfterItsTimeIsUp) {
  auto& challenge = Watch<CoverCertainRouteChalengeController>();
  challenge.chalengeSettings->timeLimit = 0.2f;
  challenge.OnStarted();
  Pass(*challenge.certainPathDetector, Bot(0));
  // 0.3 is past the limit of 0.2, so "lost" is reported here. It stays the sole report, although
  // the player drives through the whole section afterwards.
  Pass(0.3);
  Pass(*challenge.certainPathDetector, Player());
  EXPECT_EQ(heard, Texts{"lost"});
}

TEST_F(ChalengesTest, WantsTheSpeedWithinTheSection) {
  auto& challenge = Watch<ReachSpeedMarkerInSectionChalengeController>();
  TrackCertainPathDetector& section = *challenge.Get<TrackCertainPathDetector>();
  // With -1 as the wanted speed even a standing car is fast enough, so the section alone decides:
  // a frame before it is entered reports nothing.
  challenge.chalengeSettings->speedInKmh = -1;
  Frames(1);
  EXPECT_EQ(heard, Texts{});
  section.NotifyOnTrackPathColliderEnter(*PlayerContext::Car(), 0);
  Frames(1);
  // Completing the section after the win must not add a "lost".
  Pass(section, Player());
  EXPECT_EQ(heard, Texts{"won"});
}

TEST_F(ChalengesTest, SwellsTheRingThatACarDrivesThrough) {
  CertainPointController& point = *world.FindAny<CertainPointController>();
  point.OnTriggerEnter(*Bot(0).currentCarController->Get<Collider>());
  Pass(0.1);
  EXPECT_GT(point.Object().Find("ring")->LocalScale().x, 1.1f);
  // 0.7 after the hit in total, the animation has to have put the ring back to its original size.
  Pass(0.6);
  EXPECT_FLOAT_EQ(point.Object().Find("ring")->LocalScale().x, 1);
}

TEST_F(ChalengesTest, WantsEveryPointVisitedByThePlayer) {
  const auto points =
      Watch<VisitCertainPointsChallengeController>().Object().GetAllInChildren<CertainPointController>();
  // The player's second visit to point 0 and the bot's visit to point 1 must not count. The check
  // before each visit finds no report, so the win comes from the player's own visit to point 1,
  // the last one.
  for (const auto& [point, racer] : {std::pair{0, &Player()}, {0, &Player()}, {1, &Bot(0)}, {1, &Player()}}) {
    EXPECT_EQ(heard, Texts{});
    points.at(static_cast<size_t>(point))->OnTriggerEnter(*racer->currentCarController->Get<Collider>());
  }
  EXPECT_EQ(heard, Texts{"won"});
}

TEST_F(ChalengesTest, FillsItsFiguresIntoTheDescription) {
  ChalengeSettings settings;
  settings.chalengeType = ChalengeType::ReachSpeedMarkerInSection;
  settings.speedInKmh = 100;
  // This wording is for challenges with a time limit. Without one the standard text appears, in
  // mph; with the limit of 7.5 this one does, and its own placeholder gives the plain 100.
  settings.overridedTimeLimitedDescription = "#speed_kph# in #time_limit#";
  EXPECT_EQ(settings.GetDescription(ChalengeInfo::Instance()), "Reach 63 mph in the marked section");
  settings.timeLimit = 7.5f;
  EXPECT_EQ(settings.GetDescription(ChalengeInfo::Instance()), "100 in 7.5");

  settings.timeLimit = 0;
  ASSERT_TRUE(LocaleContainer::SelectLang(Lang::GER));
  EXPECT_EQ(settings.GetDescription(ChalengeInfo::Instance()), "Erreiche im markierten Abschnitt 63 mph");
}

}  // namespace
}  // namespace zr
