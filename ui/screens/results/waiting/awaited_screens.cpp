/*
 * Supplies weak definitions of functions that belong to other screens. The linker prefers an
 * ordinary definition of the same function and reports no duplicate, so a real body takes over
 * without a change here. Most of these do nothing or return an empty value, but the car list
 * throws and going to a match really starts a league race.
 */
#include "meta/leagues/league_manager.h"
#include "meta/modes/mode_race.h"
#include "race/session/flow/race_end_controller.h"
#include "ui/screens/campaign/result/campaign_result_screen.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"

namespace zr {

// Weak stand-ins that let the program link until the garage, campaign and league screens bring the real bodies.

[[gnu::weak]] CarListCardDesc CarListService::GetCarDescription(const OwnedCar&) const { return {}; }
// A reference can't be empty, so there is nothing harmless to return here.
[[gnu::weak]] CarListService& CarListService::Instance() {
  throw std::logic_error("There is no car list yet");
}
[[gnu::weak]] void LeagueModeScreen::Open() {}
[[gnu::weak]] Ref<UpgradeScreen> UpgradeScreen::Open(schema::CarBaseId) { return {}; }
[[gnu::weak]] void CampaignResultScreen::Open() {}
[[gnu::weak]] void LeagueScreenV4::SetHasNewLootbox(bool) {}
[[gnu::weak]] void EnhancementInfoPopUp::ShowEconomyInfo() {}
// The starting trophies, the mode and the target event are all set before the race starts, so that
// they are in place when it ends. The flag is ignored.
[[gnu::weak]] void LeagueScreenV4::GoToMatch(bool) {
  LeagueManager& leagues = *LeagueManager::Instance();
  leagues.SetLeagueRaceStartTrophies(LeagueManager::Cups());
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceEndController::SetTargetEvent(leagues.GetLeagueSlotManager().GetCurrentRaceEvent());
  leagues.StartOfflineRaceEx({});
}

}  // namespace zr
