/*
 * Looks up the current race to answer a race scene's questions. Init offers the object under both
 * of its interfaces; CurrentSpring then picks the manager to ask by RaceEndController's mode,
 * while the other questions go to the campaign alone. Nothing is stored here, so answers follow
 * the managers' state at the time of the call.
 */
#include "meta/modes/mode_race_facts.h"

#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/events/game_events_manager.h"
#include "meta/modes/unanswered_reports.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/types/campaign.h"
#include "schema/types/events.h"

namespace zr {

template struct Registered<ModeRaceFacts>;

namespace {

const CampaignRacePtr& CurrentCampaignRace() { return CampaignManager::Instance()->CurrentRace(); }

// A null record still yields the kind, so the caller can name the mode without a spring id.
RaceSprings::Choice SpringOf(const auto* record, std::string kind) {
  if (!record) return {.kind = std::move(kind)};
  return {record->springId, std::move(kind), record->nameInGame};
}

}  // namespace

void ModeRaceFacts::Init() {
  SingletonDontdestroy::Init();
  Upward<RaceSprings>::Offer(this);
  Upward<CampaignHiddenObject>::Offer(this);
  UnansweredReports::Current();  // those of earlier runs wait for the first synchronisation
}

RaceSprings::Choice ModeRaceFacts::CurrentSpring() const {
  switch (RaceEndController::CurrentMode()) {
    case schema::TRaceMode::Campaign:
      return SpringOf(HasCurrentRace() ? &CurrentCampaignRace()->Prefab() : nullptr, "Campaign");
    case schema::TRaceMode::Event:
      return SpringOf(GameEventsManager::Instance()->CurrentEventPrefab().get(), "Event");
    case schema::TRaceMode::DailyChallenge: {
      // Both the race and its record may be null, and either case ends in a choice with only the
      // kind.
      const DailyRacePtr race = DailyChallengeManager::Instance()->CurrentRace();
      return SpringOf(race ? race->gameEventPrefab.get() : nullptr, "Daily Challenge");
    }
    default: return {};
  }
}

bool ModeRaceFacts::HasCurrentRace() const { return CurrentCampaignRace() != nullptr; }
// The test for a race comes first, so that && never reaches through a null pointer.
bool ModeRaceFacts::IsMainRace() const { return HasCurrentRace() && CurrentCampaignRace()->IsMainRace(); }

bool ModeRaceFacts::IsHiddenObjecGoalAlreadyCompleted() const {
  return HasCurrentRace() && CurrentCampaignRace()->IsHiddenObjecGoalAlreadyCompleted();
}

}  // namespace zr
