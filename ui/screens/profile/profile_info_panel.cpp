/*
 * Paints the player's identity, records and favourite car from the profile and the league and
 * collections managers. Repaint runs when the panel is enabled and again on each profile update
 * until it is disabled. The collector level goes to the base class, and FavouriteCar, which needs
 * no panel, picks the car for the widgets painted last.
 */
#include "ui/screens/profile/profile_info_panel.h"

#include <algorithm>

#include "meta/collections/collections_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/registry/player_stats_service.h"
#include "meta/registry/services_manager.h"
#include "schema/types/cars.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"

namespace zr {

void ProfileInfoPanel::Describe(FieldTable& table) {
  // The base keeps its labels private and binds them itself; without this call ShowCollectorLevel
  // would have none to write to.
  CollectorLevelLabels::Describe(table);
  table.Field("avatar", &ProfileInfoPanel::avatar);
  table.Field("playerNameLabel", &ProfileInfoPanel::playerNameLabel);
  table.Field("trophyLabel", &ProfileInfoPanel::trophyLabel);
  table.Field("trophyLabelTemplate", &ProfileInfoPanel::trophyLabelTemplate);
  table.Field("maxTrophyLabel", &ProfileInfoPanel::maxTrophyLabel);
  table.Field("maxTrophyLabelTemplate", &ProfileInfoPanel::maxTrophyLabelTemplate);
  table.Field("mvpTrophyLabel", &ProfileInfoPanel::mvpTrophyLabel);
  table.Field("mvpTrophyLabelTemplate", &ProfileInfoPanel::mvpTrophyLabelTemplate);
  table.Field("leaguesWinLabel", &ProfileInfoPanel::leaguesWinLabel);
  table.Field("leaguesWinLabelTemplate", &ProfileInfoPanel::leaguesWinLabelTemplate);
  table.Field("carsUnlockedLabel", &ProfileInfoPanel::carsUnlockedLabel);
  table.Field("carsUnlockedLabelTemplate", &ProfileInfoPanel::carsUnlockedLabelTemplate);
  table.Field("carSlot", &ProfileInfoPanel::carSlot);
  table.Field("carClass", &ProfileInfoPanel::carClass);
  table.Field("carRank", &ProfileInfoPanel::carRank);
  table.Field("carStars", &ProfileInfoPanel::carStars);
}
template struct Registered<ProfileInfoPanel>;

// The settings change the name while they lie over the profile.
void ProfileInfoPanel::OnEnabled() {
  Profile::onProfileUpdate.Add(this, &ProfileInfoPanel::Repaint);
  Repaint();
}

// Must name the same object and method as the Add in OnEnabled, or profile updates would go on
// repainting a disabled panel.
void ProfileInfoPanel::OnDisabled() { Profile::onProfileUpdate.Remove(this, &ProfileInfoPanel::Repaint); }

void ProfileInfoPanel::Repaint() {
  IconManager::GetHelmetIconAsync(Profile::Server().iconId, avatar);
  playerNameLabel->text = EscapeRichText(ServicesManager::GetPlayerStatsService()->PlayerNameForUI());
  trophyLabel->text = Format(trophyLabelTemplate, LeagueManager::Cups());
  const CollectorLevelManager& levels = ServicesManager::GetCollectionsManager()->CollectorLevels();
  ShowCollectorLevel(levels.CollectorLevel(), levels.CollectorPoints());

  maxTrophyLabel->text = Format(maxTrophyLabelTemplate, LeagueManager::Instance()->RecordCups());
  mvpTrophyLabel->text = Format(mvpTrophyLabelTemplate, *Profile::Client().stats->leagueMvp);
  leaguesWinLabel->text = Format(leaguesWinLabelTemplate, *Profile::Client().stats->leagueWins);
  carsUnlockedLabel->text = Format(carsUnlockedLabelTemplate, Profile::Instance()->CarsCount());

  const Profile::CarPtr car = FavouriteCar();
  // The car comes last because it may be missing; the texts above are then already painted and the
  // car widgets are left as they are.
  if (!car) return;
  carSlot->Set(car->data);
  carClass->Set(car->data->carClass);
  carRank->Set(*car);
  carStars->Repaint(car->Stars());
}

std::shared_ptr<OwnedCar> ProfileInfoPanel::FavouriteCar() {
  const auto& usage = *Profile::Client().stats->carUsage;
  // std::ranges::max needs a non-empty range, so a player without recorded usage gets the current
  // car of the current fleet.
  if (usage.empty()) return Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // Usage counts of 3, 7 and 7 give the second entry, as the first of equal maxima wins.
  const schema::CarModel model =
      std::ranges::max(usage, {}, [](const auto& entry) { return *entry->timesUsed; })->carModel;
  // Usage is kept by model, so the skin worn on that model is looked up first; GetCarByModel
  // stands in when that lookup gives null.
  const Profile::CarPtr worn = Profile::GetCarById(ToText(Profile::Instance()->GetWornSkin(model)));
  return worn ? worn : CarInfo::GetCarByModel(model);
}

}  // namespace zr
