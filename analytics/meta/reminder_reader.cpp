/*
 * Gathers the remaining times of lootboxes, league slots, seasons and offers into plain records.
 * Each call reads the managers anew, so the times are those of the moment of the call and grow old
 * in the caller's hands. Changes are not pushed from here: the caller subscribes to the two
 * notifications handed out at the end and then asks again.
 */
#include "meta/leagues/league_slot_manager.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/offers/offers_helper.h"
#include "meta/seasons/seasons_manager.h"
#include "race/session/scene/race.h"
#include "services/upward/reminder_facts.h"

namespace zr {

// Tells the local notifications which timers of the meta-game are running. It stands beside their manager.
class ReminderReader : public Component, public ReminderFacts {
 public:
  void OnCreated() override { Upward<ReminderFacts>::Offer(this); }

 private:
  static Season SeasonOf(const SeasonInfo& info) {
    // The order counts: the name and the four spans fill Season's members by position.
    return {info.name, info.GetSecondsTillSeasonStart(), info.GetSecondsTillSeasonMid(),
            info.GetSecondsTillOneDayToSeasonEnd(), info.GetSecondsTillSeasonFinish()};
  }

  std::vector<OpeningLootbox> OpeningLootboxes() const override {
    std::vector<OpeningLootbox> boxes;
    // A box in progress without a configuration has no name to show and is left out.
    for (const LootboxStatus::Status& slot : LootboxStatus::GetAllSlots())
      if (slot.state == LootboxStatus::State::InProgress && slot.cfg)
        boxes.push_back({slot.cfg->boxName, slot.timeLeft});
    return boxes;
  }

  std::vector<LeagueSlot> LeagueSlots() const override {
    std::vector<LeagueSlot> slots;
    // Slots count from 1 and each gives one entry, so slot n stands at index n - 1. With three
    // slots and the second unavailable, index 1 holds a default LeagueSlot and the third slot
    // keeps its place.
    for (int slot = 1; slot <= LeagueSlotManager::GetMaximumSlots(); slot++) {
      const RaceEventPtr next = LeagueSlotManager::IsSlotAvailable(slot)
                                    ? LeagueSlotManager::GetNextRaceEventForSlot(slot)
                                    : nullptr;
      slots.push_back(next ? LeagueSlot{true, LeagueSlotManager::GetNextRotationTimeLeftForSlot(slot),
                                        next->goal.GoalName()}
                           : LeagueSlot());
    }
    return slots;
  }

  bool IsSeasonUnlocked() const override { return SeasonsManager::IsSeasonUnlocked(); }

  std::optional<Season> NextSeason() const override {
    const std::optional<SeasonInfo> next = SeasonsManager::GetNextSeasonInfo();
    return next ? std::optional(SeasonOf(*next)) : std::nullopt;
  }

  std::optional<Season> CurrentSeason() const override {
    // The check comes before the instance is used. NextSeason makes no such check, so a caller
    // that cares about the lock has to ask IsSeasonUnlocked as well.
    if (!SeasonsManager::IsSeasonActiveAndUnlocked()) return {};
    return SeasonOf(SeasonsManager::Instance()->GetCurrentSeasonInfo());
  }

  std::optional<DailyOffer> DailyVaziruruOffer() const override {
    const auto offer = OffersHelper::GetDailyVaziruruOffer();
    if (!offer || !offer->IsActive()) return {};
    return DailyOffer{offer->LastTimeRewardReceived(), offer->TimeExpiration()};
  }

  std::vector<TimeSpan> BeginnerPacksTimeLeft() const override {
    std::vector<TimeSpan> timesLeft;
    for (const OfferPtr& offer : OffersHelper::CurrentOffers())
      if (offer->Type() == schema::TOfferType::beginner_pack1 && !offer->IsExpired())
        timesLeft.push_back(offer->GetLeftTimeSpan());
    return timesLeft;
  }

  bool IsInRace() const override { return bool(Race::Instance()); }
  // The caller gets the manager's own notification by reference, so handlers added to it are
  // called by the manager directly.
  Notification<>& OnUpdateSeasonState() override { return SeasonsManager::onUpdateState; }
  Notification<>& OnUpdateOffers() override { return OffersHelper::onUpdateOffers; }
};

template struct Registered<ReminderReader>;

}  // namespace zr
