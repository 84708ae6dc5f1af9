/*
 * Picks campaign races and chapters by a test and opens the campaign map on the one that suits the
 * player best. The searches all end in FindUnlockedRace, which walks tiers, chapters and races
 * from either end; the small predicates at the top are the tests handed to it. Open tries several
 * searches in turn and selects a car for the race it found before the screen comes up. Nothing is
 * cached, so an answer holds only for the moment of the call.
 */
#include <algorithm>

#include "meta/campaign/campaign_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "server/cars/car_limitations.h"
#include "server/profile/profile.h"
#include "ui/features/feature_handlers.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"

namespace zr {
namespace {

// Takes the list by value, so that reversing it leaves the caller's list in its order.
template <class T>
std::vector<T> InWalkingOrder(std::vector<T> list, bool backwards) {
  if (backwards) std::ranges::reverse(list);
  return list;
}

// The test keeps a reference to the car and may be used only while that car lives; the callers
// below finish their search within the call.
CampaignFeatureHandler::ChapterTest AllowsCar(const OwnedCar& car) {
  return [&car](const ActiveCampaignChapter& chapter) { return IsCarAllowed(chapter.CarLimitation(), car); };
}

bool HasCarFor(const ActiveCampaignChapter& chapter) {
  return FindAllowedCar(chapter.CarLimitation()) != nullptr;
}

bool IsNotWon(const ActiveCampaignRace& race) { return !race.AlreadyWon(); }
bool CanBeWonAgain(const ActiveCampaignRace& race) {
  return race.IsMainRace() && race.AlreadyWon() && race.CanBeReplayed();
}
// CanBeWonAgain comes first, so the three-star goal is read only for a won main race that can be
// replayed.
bool HasStarsLeft(const ActiveCampaignRace& race) {
  return CanBeWonAgain(race) && !race.ThreeStarGoal()->isCompleted;
}
// A race that is not a main race drops out once it is won; a main race stays while it can be
// replayed.
bool CanBeStarted(const ActiveCampaignRace& race) { return IsNotWon(race) || CanBeWonAgain(race); }

// A race that gives the resource and passes the test.
CampaignRacePtr FindRaceForResource(std::string_view resourceId, bool last,
                                    bool (*test)(const ActiveCampaignRace&)) {
  const auto fits = [&](const ActiveCampaignRace& race) {
    return test(race) && DropItemsInfo::ContainsItem(race.GetCurrentRewards(), resourceId);
  };
  return CampaignFeatureHandler::FindUnlockedRace({}, fits, last);
}

CampaignChapterPtr FindChapterThatOwesCar() {
  return CampaignFeatureHandler::FindUnlockedChapter(&ActiveCampaignChapter::CanClaimChapterCompletedReward,
                                                     true);
}

}  // namespace

CampaignRacePtr CampaignFeatureHandler::GetNextRace() {
  const RacePtr race = FindUnlockedRace(&HasCarFor, IsNotWon, true);
  return race ? race : FindUnlockedRace(&HasCarFor, HasStarsLeft, false);
}

bool CampaignFeatureHandler::CanRace() const {
  return std::ranges::any_of(Profile::Instance()->CarList(),
                             [](const Profile::CarPtr& car) { return IsAnyRaceCanBeStartForCar(*car); });
}

bool CampaignFeatureHandler::IsAvailable() const { return GetNextRace() || FindChapterThatOwesCar(); }

void CampaignFeatureHandler::Open() const {
  const Profile::CarPtr car = Profile::Instance()->GetPlayerSelectedCar();
  RacePtr race = GetNextRace();
  // The map of a completed chapter hands out its car, without which the next chapter can't be raced. That goes before
  // old races, such as a bonus race that the player has left out.
  if (!race || race->AlreadyWon() || !race->IsMainRace())
    if (const ChapterPtr chapter = FindChapterThatOwesCar()) return CampaignMainScreen::Open(chapter);
  // The race is null here only if GetNextRace found none and no chapter owes a car. A replay for
  // the selected car then goes before GetLastRace, which doesn't ask whether the player has a car
  // for it.
  if (!race && car) race = GetLastWonMainRaceForCar(*car);
  if (!race) race = GetLastRace();
  if (race) SelectAllowedCar(race->Chapter()->CarLimitation());
  race ? CampaignMainScreen::Open(race) : CampaignMainScreen::Open();
}

// With `last` all three levels are walked backwards: of 2 tiers with 3 chapters of 5 races each,
// race 5 of chapter 3 of tier 2 is looked at first. A locked tier or chapter hides all its races,
// and the chapter test runs before any race of that chapter is looked at.
CampaignRacePtr CampaignFeatureHandler::FindUnlockedRace(const ChapterTest& chapterTest,
                                                         const RaceTest& raceTest, bool last) {
  for (const CampaignTierPtr& tier : InWalkingOrder(CampaignManager::Instance()->Tiers(), last)) {
    if (!tier->IsUnlocked()) continue;
    for (const ChapterPtr& chapter : InWalkingOrder(tier->Chapters(), last)) {
      if (!chapter->IsUnlocked() || (chapterTest && !chapterTest(*chapter))) continue;
      for (const RacePtr& race : InWalkingOrder(chapter->Races(), last))
        if (race->Progress().isUnlocked && (!raceTest || raceTest(*race))) return race;
    }
  }
  return nullptr;
}

// A chapter is found through its races, so one without an unlocked race is passed over even if it
// fits the test.
CampaignChapterPtr CampaignFeatureHandler::FindUnlockedChapter(const ChapterTest& chapterTest, bool last) {
  const RacePtr race = FindUnlockedRace(chapterTest, {}, last);
  return race ? race->Chapter() : nullptr;
}

bool CampaignFeatureHandler::IsAnyRaceCanBeStartForCar(const OwnedCar& car) {
  return FindUnlockedRace(AllowsCar(car), CanBeStarted, false) != nullptr;
}

// Goes by wins, so a race that was tried and lost still counts; GetFirstNonPlayedRaceForResource
// goes by wasPlayedBefore instead.
CampaignRacePtr CampaignFeatureHandler::GetLastNonPlayedRaceForCar(const OwnedCar& car) {
  return FindUnlockedRace(AllowsCar(car), IsNotWon, true);
}

CampaignRacePtr CampaignFeatureHandler::GetLastWonMainRaceForCar(const OwnedCar& car) {
  return FindUnlockedRace(AllowsCar(car), CanBeWonAgain, true);
}

CampaignRacePtr CampaignFeatureHandler::GetLastRace() { return FindUnlockedRace({}, CanBeStarted, true); }

CampaignRacePtr CampaignFeatureHandler::GetFirstAvailableRaceInChapter(std::string_view chapterId) {
  return FindUnlockedRace([&](const ActiveCampaignChapter& chapter) { return chapter.Id() == chapterId; }, {},
                          false);
}

bool CampaignFeatureHandler::IsAnyOpeningMainRaceWonForResource(std::string_view resourceId) {
  const auto isWonOpening = [](const ActiveCampaignRace& race) {
    return race.IsOpeningMainRace() && race.AlreadyWon();
  };
  return FindRaceForResource(resourceId, false, isWonOpening) != nullptr;
}

CampaignRacePtr CampaignFeatureHandler::GetLastWonMainRaceForResource(std::string_view resourceId) {
  return FindRaceForResource(resourceId, true, CanBeWonAgain);
}

CampaignRacePtr CampaignFeatureHandler::GetFirstNonPlayedRaceForResource(std::string_view resourceId) {
  return FindRaceForResource(resourceId, false,
                             [](const ActiveCampaignRace& race) { return !race.Progress().wasPlayedBefore; });
}

CampaignRacePtr CampaignFeatureHandler::GetFirstRaceForResource(std::string_view resourceId) {
  return FindRaceForResource(resourceId, false, [](const ActiveCampaignRace&) { return true; });
}

CampaignFeatureHandler::ChapterAndStars CampaignFeatureHandler::GetFirstChapterAndStarsForResource(
    std::string_view resourceId) {
  int stars = -1;
  // The test also notes the stars of the first matching reward not yet received: with rewards at
  // 5, 10 and 15 stars, the first received and the others giving the resource, it notes 10. The
  // search stops at the chapter it returns, so the number belongs to that one.
  const auto stillAwardsIt = [&](const ActiveCampaignChapter& chapter) {
    for (const ActiveCampaignChapter::StarReward& reward : chapter.StarRewards()) {
      if (reward.isReceived || !DropItemsInfo::IsRewardEqualItem(reward.reward, resourceId)) continue;
      stars = reward.stars;
      return true;
    }
    return false;
  };
  const ChapterPtr chapter = FindUnlockedChapter(stillAwardsIt, false);
  return {chapter, stars};
}

}  // namespace zr
