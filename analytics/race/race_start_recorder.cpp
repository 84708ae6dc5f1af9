#include "analytics/race/mode_facts.h"
#include "analytics/race/race_fields.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "services/analytics/common_fields.h"
#include "services/analytics/event_upload_sdk.h"
#include "services/analytics/special_currency.h"
#include "services/events/economy/analytic_event_expense.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"
#include "services/events/race/connection_events.h"
#include "services/events/race/race_events.h"

namespace zr {

// Sends "race_start" when the countdown has ended. On the way there it tells the events that lie below the race: the
// tickets are an expense, a league race completes the matchmaking, and the first campaign races are funnel steps.
class RaceStartRecorder : public Component {
 public:
  void OnCreated() override {
    LoadingSceneManager::onLoadStart.Add(this, &ReportTickets);
    Race::onSwitchStateToOn.Add(this, [] {
      if (Race::IsLeague()) AnalyticEventMatchMakingStatus::OnLeagueRaceStart();
    });
    RaceEndController::onRaceStart.Add(this, &OnRaceStart);
    Race::onDisable.Add(this, [] { AnalyticEventRaceStart::GameSessionId().clear(); });
  }

 private:
  static void ReportTickets() {
    if (!LoadingSceneManager::loadingRace) return;
    if (const RaceNameAndCost race = GetCurrentRace(); race.tickets > 0)
      AnalyticEventExpense::Expense(AnalyticEventExpense::SourceType::race_start, race.name,
                                    schema::TCashType::Ticket, race.tickets);
  }

  static void OnRaceStart() {
    std::string& uid = AnalyticEventRaceStart::GameSessionId();
    // A match whose race never began leaves its id behind.
    if (uid.empty() || !UNetwork::IsClient()) uid = NewGuid();

    Json event = CommonEventFields();
    event.Set("race_uid", uid);
    FillRaceData(event);
    event.Set("tickets_cost", GetCurrentRace().tickets);
    event.Set("car_rank", GetCarRatingInRace());
    FillPlayersData(event);
    FillTargetsData(event);
    FillRacerData(event);
    FillMaterialsOwned(event);
    if (Race::IsDailyChallenge() ||
        (Race::IsEvent() && GlobalEventOfGameEvent() != schema::UniqueEvent::None)) {
      AnalyticSupportSpecialCurrency::FillOwnedData();
      AnalyticSupportSpecialCurrency::FillRaceEventNameDict(event, GlobalEventOfGameEvent());
      AnalyticSupportSpecialCurrency::FillOwnedDict(event);
      AnalyticSupportSpecialCurrency::FillSpentDict(event);
    }
    if (Race::IsCampaign()) {
      FillCampaignRaceData(event);
      FillCampaignRaceCompleteData(event);
      AnalyticEventFtueFunnel::OnCampaignRaceStart(CurrentCampaignRaceSerialId());
    }
    Analytics::LogEvent("race_start", event);
  }
};

template struct Registered<RaceStartRecorder>;

}  // namespace zr
