/*
 * Decides whether a race starts at once or the player first gets a piece of advice. Each kind of
 * race joins its checks with &&, in order of importance, and CheckRace runs that chain if
 * IsCheckAllowed agrees. A check that finds something opens the popup, hands it onRace and returns
 * false, which ends the chain, so one state at most opens. When nothing is found or no check is
 * allowed, onRace runs immediately. The time of the last advice is kept in WorldState and shared
 * by all kinds of race, so advice before one kind also silences the others for a while.
 */
#include <algorithm>
#include <utility>

#include "foundation/dev/automatic_popups.h"
#include "foundation/settings/gameplay_settings.h"
#include "meta/campaign/active_campaign_chapter.h"
#include "meta/campaign/active_campaign_race.h"
#include "meta/challenges/daily_challenge_table.h"
#include "meta/events/active_game_event.h"
#include "meta/features/features_locker.h"
#include "meta/tutorial/tutorial_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/core/world_state.h"
#include "race/car/rating/rating_influence.h"
#include "schema/enumerations/achievements.h"
#include "schema/types/campaign.h"
#include "schema/types/events.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/race_entry/before_race_popup.h"

namespace zr {

// What BeforeRacePopup looks for before each kind of race.

namespace {

constexpr std::string_view adviceTurn = "BeforeRace";  // among the AutomaticPopups

// The default time lies far enough back to count as no advice yet. toldOfNoBoxes is never reset
// here, so it holds for as long as the WorldState does.
struct LastFailedCheck {
  DateTime dateTime;
  bool toldOfNoBoxes = false;
};

// The result is dereferenced at once, so the screen must be obtainable whenever a check finds
// something.
BeforeRacePopup& EntryPopup() { return *ScreenController::Instance().GetScreen<BeforeRacePopup>(); }
Profile::CarPtr CarToRace() { return Profile::Instance()->Fleets().CurrentFleet().CurrentCar(); }

}  // namespace

// With all slots taken, the race's box would cost Coin or be lost.
void BeforeRacePopup::CheckLeagueRace(Action onRace) {
  // The lambda may capture by reference because CheckRace calls it before returning. The popup
  // gets its own copy of onRace, since its Open methods take the action by value.
  CheckRace(
      [&] {
        return CheckReadyLootbox(onRace) && CheckAnyLootboxSlotEmpty(onRace) && CheckNewLootbox(onRace) &&
               CheckUpgradeCar(onRace);
      },
      onRace, !LootboxStatus::HasFreeSlots());
}

void BeforeRacePopup::CheckEventRace(Action onRace) {
  // Full slots are no reason for a warning here, and no prize is declared at stake, so this advice
  // has to wait for its turn. A new box is mentioned before empty slots are.
  CheckRace(
      [&] {
        return CheckReadyLootbox(onRace) && CheckNewLootbox(onRace) && CheckAllLootboxSlotEmpty(onRace) &&
               CheckUpgradeCar(onRace);
      },
      onRace);
}

void BeforeRacePopup::CheckCampaignRace(const ActiveCampaignRace& campaignRace, Action onRace) {
  const CampaignChapterPtr chapter = campaignRace.Chapter();
  // Without a chapter there is no class to filter by, and None is passed instead.
  CheckRankedRace(RankDeltaSettings::RaceType::Campaign, campaignRace.Prefab().recommendedRank,
                  chapter ? chapter->Class() : schema::CarClass::None, onRace);
}

void BeforeRacePopup::CheckDailyChallengeRace(const ActiveDailyChallengeRace& dailyChallengeRace,
                                              Action onRace) {
  CheckRankedRace(RankDeltaSettings::RaceType::DailyChallenge, dailyChallengeRace.RecommendedRank(),
                  dailyChallengeRace.Class(), onRace);
}

void BeforeRacePopup::CheckWeeklyChallengeRace(const ActiveGameEvent& weeklyChallengeRace, Action onRace) {
  const schema::TGameEventPrefab& record = *weeklyChallengeRace.EventPrefab();
  CheckRankedRace(RankDeltaSettings::RaceType::WeeklyChallenge, record.recommendedRank,
                  record.allowedCarClass.IsSet() ? *record.allowedCarClass : schema::CarClass::None, onRace);
}

// A car that has the recommended rank needs no advice.
void BeforeRacePopup::CheckRankedRace(RankDeltaSettings::RaceType raceType, int recommendedRank,
                                      schema::CarClass classFilter, const Action& onRace) {
  // A delta of 0 or more ends the search before either check runs. Below that, a car whose rank
  // does not count as Low passes the first check and may still be offered an upgrade.
  CheckRace(
      [&] {
        return RatingInfluence::CalculateDeltaRating(recommendedRank) >= 0 ||
               (CheckLowRankCar(raceType, recommendedRank, classFilter, onRace) && CheckUpgradeCar(onRace));
      },
      onRace);
}

void BeforeRacePopup::CheckRace(const std::function<bool()>& checkFunc, const Action& onRace,
                                bool isPrizeAtStake) {
  const DateTime now = UnbiasedTime::Now();
  // Permission is asked first because checkFunc may open the popup. The time is stored only after
  // advice was given, so a search that finds nothing does not start the five minutes.
  if (!IsCheckAllowed(now, isPrizeAtStake) || checkFunc()) return onRace();
  WorldState<LastFailedCheck>().dateTime = now;
}

// Nor does anything stand between a lesson and the race to which it leads. While something else is new, advice waits, but
// not a warning that saves a prize.
bool BeforeRacePopup::IsCheckAllowed(DateTime now, bool isPrizeAtStake) {
  // A prize at stake skips only the wait for a turn. The lesson, the pause and the car upgrade
  // block of the tutorial still hold advice back. The comparison is strict: after advice at
  // 12:00:00, a check at 12:05:00 is refused and one just after it is allowed.
  return !TutorialManager::IsRunning() && (isPrizeAtStake || AutomaticPopups::MayTakeTurn(adviceTurn)) &&
         WorldState<LastFailedCheck>().dateTime + failedCheckTimeoutTimeSpan < now &&
         (!Tutorial().EnableTutorial() || TutorialManager::IsCarUpgradeBlockCompleted());
}

bool BeforeRacePopup::CheckReadyLootbox(const Action& onRace) {
  const LootboxStatus::FoundSlot ready =
      LootboxStatus::GetLootboxWithState(LootboxStatus::State::ReadyToLoot);
  // A negative index means that no slot holds such a box.
  if (ready.index < 0) return true;
  EntryPopup().OpenBoxReady(ready.status, onRace);
  return false;
}

// Without a box that can be opened for a price, the popup would have nothing to offer.
bool BeforeRacePopup::CheckAnyLootboxSlotEmpty(const Action& onRace) {
  if (LootboxStatus::HasFreeSlots() || LootboxStatus::GetCheapLootbox().index < 0) return true;
  // OpenNoEmptySlots looks up the cheapest box again by itself, and relies on the test above
  // having found one.
  EntryPopup().OpenNoEmptySlots(onRace);
  return false;
}

bool BeforeRacePopup::CheckNewLootbox(const Action& onRace) {
  // While one box unlocks, the server would not start another, so a waiting box is not worth
  // mentioning.
  if (LootboxStatus::HasLootboxWithState(LootboxStatus::State::InProgress)) return true;
  const LootboxStatus::FoundSlot waiting = LootboxStatus::GetLootboxWithState(LootboxStatus::State::NewBox);
  if (waiting.index < 0) return true;
  EntryPopup().OpenNewBoxIdx(waiting.status, onRace);
  return false;
}

// Whoever prefers events to leagues needs to hear of the leagues' boxes only once in a session.
bool BeforeRacePopup::CheckAllLootboxSlotEmpty(const Action& onRace) {
  // The exchange must stay last. It marks the player as told, and the conditions before it keep
  // that from happening when leagues are locked or a slot is filled, which would use up the one
  // showing.
  if (!FeaturesLocker::IsUnlocked(Feature::Leagues) || LootboxStatus::GetFilledSlotsCount() > 0 ||
      std::exchange(WorldState<LastFailedCheck>().toldOfNoBoxes, true))
    return true;
  // The other checks here ask whether they may take a turn but do not take it. This one does.
  AutomaticPopups::TakeTurn(adviceTurn);
  EntryPopup().OpenNoBoxes(onRace);
  return false;
}

bool BeforeRacePopup::CheckLowRankCar(RankDeltaSettings::RaceType raceType, int recommendedRank,
                                      schema::CarClass classFilter, const Action& onRace) {
  const Profile::CarPtr car = CarToRace();
  if (!car || !FeaturesLocker::IsUnlocked(Feature::CarListScreen)) return true;
  CarListService& cars = CarListService::Instance();
  // The card fetched below carries the recommended rank and its race type, so the condition has to
  // be set before the card is asked for.
  cars.SetCondition({.raceMode = schema::TRaceMode::Event,
                     .recommendedCarRank = recommendedRank,
                     .recommendedCarRankRaceType = raceType,
                     .classFilter = classFilter});
  const CarListCardDesc card = cars.GetCarDescription(*car);
  // Any rank type other than Low lets the chain go on, even though the car is below the
  // recommended rank.
  if (GameplaySettings::RankDelta().GetRankType(
          card.rank, card.recommendedRank, card.recommendedRankRaceType) != RankDeltaSettings::RankType::Low)
    return true;
  EntryPopup().OpenLowRank(card, onRace);
  return false;
}

bool BeforeRacePopup::CheckUpgradeCar(const Action& onRace) {
  const Profile::CarPtr car = CarToRace();
  // The manager is tested before CanUpgradeLevel is called. No car, a locked screen or no manager
  // counts as nothing found, so the race is not held up.
  if (!car || !FeaturesLocker::IsUnlocked(Feature::CarUpgradeScreen) || !UpgradeManager::Instance() ||
      !UpgradeManager::CanUpgradeLevel(*car, true))
    return true;
  EntryPopup().OpenUpgrade(*car, onRace);
  return false;
}

}  // namespace zr
