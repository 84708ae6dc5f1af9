#include "foundation/containers/lists.h"
#include "foundation/upward/game_server_link.h"
#include "meta/tests/economy_fixture.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/upward/tutorial_lessons.h"
#include "platform/content/resources.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/types/tutorial.h"
#include "server/profile/profile.h"
#include "server/upward/tutorial_blocks.h"
#include "testing/world_test.h"

namespace zr {
namespace {

using Lesson = DynamicTutorialBlockType;

// Lessons whose steps only write down what happens to them. A uid is "<block's number><letter>".
class BlockEngine : public WorldTest, public Living, public TutorialLessons, public GameServerLink {
 protected:
  struct NotingStep : DynamicTutorialStepAbstract {
    NotingStep(DynamicTutorialStepSpecification spec, std::string& notes)
        : DynamicTutorialStepAbstract(std::move(spec)), notes(notes) {}
    void ActivateInternal(bool isReturn) override { notes += (isReturn ? " ^" : " +") + Uid(); }
    void CompleteInternal() override { notes += " -" + Uid(); }
    std::string& notes;
  };

  BlockEngine() {
    Upward<TutorialLessons>::Offer(this);
    Upward<GameServerLink>::Offer(this);
    SceneObject::Create("Profile").Add<Profile>().SingletonDontdestroy::Init();
    Copy(Resources::LoadTemplate<TutorialManager>("singletons/tutorial_manager"))->Init();
    TutorialManager::InitActiveBlocks();
  }

  template <class Block>
  void Add(BlockInitializationList& list, Lesson type, std::initializer_list<std::string> uids) const {
    auto& desc = *list.emplace_back(std::make_shared<BlockInitializationDescription>());
    for (const std::string& uid : uids)
      desc.AddStep(std::make_shared<NotingStep>(
          DynamicTutorialStepSpecification{uid,
                                           uid == "2b",
                                           {.canRun = [this, uid] { return !Contains(blocked, uid); },
                                            .canComplete = [this, uid] { return uid != hopeless; },
                                            .canSkip = [this, uid] { return uid == skippable; }}},
          notes));
    desc.block = std::make_unique<Block>(type, desc.Steps());
    desc.block->SetOnComplete([this] { notes += " end"; });
  }
  BlockInitializationList GetInitializationLists() const override {
    BlockInitializationList list;
    Add<DynamicTutorialBlockLinearWithRestart>(list, Lesson::TestBlock1, {"1a", "1b"});
    Add<DynamicTutorialBlockLinearWithCheckPoint>(list, Lesson::TestBlock2, {"2a", "2b"});
    Add<DynamicTutorialBlockLinear>(list, thirdType, {"3a"});
    return list;
  }
  void HidePopup() override { notes += " hide"; }
  bool IsDisconnected() const override { return isDisconnected; }
  void SaveProfile() override {}
  void SaveLanguage(schema::TLanguage) override {}

  // What has happened since the last call, a few frames on.
  std::string Notes() {
    Frames(3);
    return std::exchange(notes, {});
  }
  static void Tap() { TutorialManager::Instance()->CurrentBlock()->CurrentStep()->Complete(true); }

  mutable std::string notes;
  std::vector<std::string> blocked;
  std::string skippable, hopeless;
  Lesson thirdType = Lesson::TestBlock3;
  bool isDisconnected = false;
};

TEST_F(BlockEngine, AStepWaitsUntilItCanRunOrBeSkipped) {
  blocked = {"1a", "1b", "2a", "3a"};
  EXPECT_EQ(Notes(), "");
  skippable = "1a";
  EXPECT_EQ(Notes(), " +1a -1a");
  blocked = {"2a"};
  EXPECT_EQ(Notes(), " +1b");
  Tap();
  EXPECT_EQ(Notes(), " -1b end +3a");
  EXPECT_TRUE(TutorialManager::IsTutorialBlokCompleted("TestBlock1"));
  EXPECT_FALSE(TutorialManager::IsTutorialBlokCompleted("testblock1"));
}

TEST_F(BlockEngine, EachKindOfBlockTakesALostConnectionInItsOwnWay) {
  const auto interrupt = [this] {
    Notes();
    isDisconnected = true;
    const std::string lost = Notes();
    isDisconnected = false;
    return lost + " |" + Notes();
  };
  Notes(), Tap();
  EXPECT_EQ(interrupt(), " -1b end | +1a");
  Tap(), Notes(), Tap(), Notes(), Tap();
  EXPECT_EQ(interrupt(), " -2b end | ^2b");
  Tap();
  EXPECT_EQ(interrupt(), " -3a end |");
}

TEST_F(BlockEngine, ASynchronisationLeavesALessonThatHasJustEndedComplete) {
  Notes(), Tap();
  TutorialManager::Instance()->CurrentBlock()->Complete(true);
  TutorialManager::InitActiveBlocks();
  EXPECT_EQ(Notes(), " -1a end +2a");
  EXPECT_TRUE(TutorialManager::IsBlockComplete(Lesson::TestBlock1));
}

TEST_F(BlockEngine, ABlockThatCannotCompleteFails) {
  Notes();
  RaceEndController::GetAdditionalRaceSettings().isTutorial = true;  // for a race that now isn't the lesson's
  hopeless = "1b";
  EXPECT_EQ(Notes(), " -1a end +2a");
  EXPECT_FALSE(TutorialManager::IsBlockComplete(Lesson::TestBlock1));
  EXPECT_FALSE(RaceEndController::GetAdditionalRaceSettings().isTutorial);
}

TEST_F(BlockEngine, SkippingReleasesTheRunningStepAndEndsEveryLesson) {
  Notes();
  TutorialManager::SkipAll();
  EXPECT_EQ(Notes(), " -1a end hide end end");
  TutorialManager::InitActiveBlocks();
  EXPECT_EQ(Notes(), "");
  EXPECT_TRUE(TutorialManager::IsBlockSkipped(Lesson::TestBlock3));
}

TEST_F(BlockEngine, ABlockThatIsDescribedTwiceLeavesNoLessons) {
  thirdType = Lesson::TestBlock1;
  EXPECT_TRUE(DynamicTutorialInitializer::CreateBlocks().empty());
  EXPECT_EQ(log.Take("Block duplicates found"), 1);
}

using TutorialSettings = WorldTest;

TEST_F(TutorialSettings, TheFirstRowThatHoldsTheVersionAnswers) {
  const auto row = [](const char* block, int priority, const char* min, const char* max = "") {
    return std::make_shared<schema::TTutorialSettings>(schema::TTutorialSettings{
        .blockId = block, .priority = priority, .minClientVersion = min, .maxClientVersion = max});
  };
  const DynamicTutorialRemoteSettingsService settings(
      {row("Leagues", 3, "0.3"), row("Leagues", 2, "0.2"), row("Leagues", 7, "0.1"), row("leagues", 9, ""),
       row("Challenges", 5, "", "0.1"), row("Challenges", 6, "one")});
  EXPECT_EQ(log.Take("Cannot parse tutorial block id: leagues"), 1);
  EXPECT_EQ(settings.GetRemoteSettings(Lesson::Leagues).priority, 2);
  for (int i = 0; i < 2; i++)
    EXPECT_EQ(&settings.GetRemoteSettings(Lesson::Challenges), &RemoteSettings::Default());
  EXPECT_EQ(log.Take("Cant find settings for block Challenges"), 1);
}

using PendingBlocks = EconomyTest;

TEST_F(PendingBlocks, AreSkippedAndAcknowledgedOnce) {
  ASSERT_NO_FATAL_FAILURE(StartNewPlayer());
  Profile::Client().tutorialProgress.Clear();  // tests start with every lesson complete
  Profile::Server().tutorialBlockIdsToSkip = {"Leagues", "leagues"};
  Upward<TutorialBlocks>::Get().ProcessPendingBlocks();
  EXPECT_EQ(log.Take("can't parse blockName leagues"), 1);
  EXPECT_TRUE(TutorialManager::IsBlockSkipped(Lesson::Leagues));
  EXPECT_FALSE(TutorialManager::IsBlockSkipped(Lesson::LeaguesBox));
  Settle();
  EXPECT_TRUE(Profile::Server().tutorialBlockIdsToSkip.empty());

  Upward<TutorialBlocks>::Get().ProcessPendingBlocks();
  EXPECT_FALSE(NetworkServiceManager::IsAwaitingServer());
}

}  // namespace
}  // namespace zr
