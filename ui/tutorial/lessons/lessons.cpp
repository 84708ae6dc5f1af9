/*
 * Gathers the blocks of the lessons for the tutorial's engine and clears away those that events
 * have overtaken. Init offers the object as TutorialLessons and subscribes to two events: a
 * profile update skips blocks whose goal is already met, and the start of a load that isn't for a
 * race deals with a leagues lesson left behind. Both paths end by letting the leagues lesson
 * conclude itself, but only while no lesson is running.
 */
#include "ui/tutorial/lessons/lessons.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/upward.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/upward/tutorial_lessons.h"
#include "server/profile/profile.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"

namespace zr {

// Hands the lessons to the tutorial's engine.
class AllLessons : public SingletonDontdestroy<AllLessons>, public TutorialLessons {
 public:
  void Init() override {
    SingletonDontdestroy::Init();
    Upward<TutorialLessons>::Offer(this);
    Profile::onProfileUpdate.Add(this, &AllLessons::SkipOutgrownLessons);
    LoadingSceneManager::onLoadStart.Add(this, &AllLessons::EndLeaguesLessonWithItsRace);
  }

 private:
  // In the garage, whoever has given up the race would meet nothing that the lesson waits for.
  static void EndLeaguesLessonWithItsRace() {
    if (LoadingSceneManager::loadingRace) return;
    if (TutorialManager::Instance()->CurrentBlockType() == DynamicTutorialBlockType::Leagues &&
        !Tutorial().IsTutorialBoxClaimed())
      TutorialManager::InitActiveBlocks();
    // Asked after the blocks may have been initialized again, so it sees the state that this has
    // left.
    if (!TutorialManager::IsRunning()) DynamicTutorialInitializerLeagues::ConcludeOutsideRace();
  }

  // A player whose lesson was broken off may do by themselves what it teaches, and then it can never run again. Features
  // wait for its end, so it is skipped.
  void SkipOutgrownLessons() {
    const Ref<TutorialManager> manager = TutorialManager::Instance();
    // The outgrown check comes last and is asked only for a block that exists and isn't complete,
    // so a finished lesson is never skipped afterwards.
    const auto skipIf = [&](DynamicTutorialBlockType type, auto isOutgrown) {
      if (manager->TryGetBlock(type) && !TutorialManager::IsBlockComplete(type) && isOutgrown())
        TutorialManager::SkipBlock(type);
    };
    // The lambda above holds the manager but hasn't used it yet, so the null check is still in
    // time. A running lesson is left alone, even if its goal has just been met.
    if (!manager || TutorialManager::IsRunning()) return;
    skipIf(DynamicTutorialBlockType::CampaignSimple,
           std::not_fn(&DynamicTutorialInitializerCampaign::IsCampaignFresh));
    skipIf(DynamicTutorialBlockType::CarUpgradeOnCampaignRaceInfoPopup,
           &DynamicTutorialInitializerCarUpgrade::UpgradeTutorialCanBeSkipped);
    // The trophies lesson can't start before the leagues lesson is over, so an early claim of the
    // first milestone is acted on only from then on.
    if (DynamicTutorialInitializerLeagues::IsOver())
      skipIf(DynamicTutorialBlockType::LeaguesTrophies,
             &DynamicTutorialInitializerLeagues::IsFirstMilestoneClaimed);
    DynamicTutorialInitializerLeagues::ConcludeOutsideRace();
  }

  BlockInitializationList GetInitializationLists() const override {
    // Joins the lists in the order written here and keeps the order within each; the leagues, for
    // instance, add three blocks in a row: race, box and trophies.
    BlockInitializationList all;
    for (const BlockInitializationList& list : {
             DynamicTutorialInitializerCollections::GetInitializationList(),
             DynamicTutorialInitializerCampaign::GetInitializationList(),
             DynamicTutorialInitializerCarUpgrade::GetInitializationList(),
             DynamicTutorialInitializerChallenges::GetInitializationList(),
             DynamicTutorialInitializerLeagues::GetInitializationList(),
             DynamicTutorialInitializerSeasons::GetInitializationList(),
             WeeklyChallengesInitializer::GetInitializationList(),
             DynamicTutorialInitializerVehicleBox::GetInitializationList(),
             DynamicTutorialInitializerDailyVaziruru::GetInitializationList(),
         })
      all.insert(all.end(), list.begin(), list.end());
    return all;
  }

  void HidePopup() override {
    if (DynamicTutorialPopup::IsShown()) DynamicTutorialPopup::Hide();
  }
};

// An explicit instantiation, needed because nothing else in this file uses the template for this
// class, and unused static members of a template are not instantiated by themselves.
template struct Registered<AllLessons>;

}  // namespace zr
