/*
 * Shows and hides the banners that introduce a race: the city with its goal, the teams and single
 * team players. The methods don't call one another or keep any progress, so the caller sets the
 * order and the timing. The texts come from the race event, the goal and the team line-up at the
 * moment of each call, and icons are requested asynchronously. The plates over the cars are
 * switched separately and are not part of HideAll.
 */
#include "ui/hud/messages/race_intro.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/upward.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/events/game_events_manager.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/session/definitions/race_event.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "server/profile/owned_car.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/hud/cars/car_plate.h"
#include "ui/hud/screen/hud_screen.h"

namespace zr {

template struct Registered<HUDRaceIntro>;

std::string HUDRaceIntro::RandomHelmet() {
  static constexpr const char* helmets[] = {"black_Helmet", "blue_helmet",   "brown_helmet", "green_helmet",
                                            "grey_helmet",  "orange_helmet", "pink_helmet",  "purple_helmet",
                                            "red_helmet",   "white_helmet",  "yellow_helmet"};
  // The bound follows the size of the array, so a name appended after yellow_helmet would become
  // the one that is never drawn.
  return helmets[Random::Shared().Range(0, int(std::size(helmets)) - 1)];  // bots never wear the last
}

void HUDRaceIntro::OnCreated() {
  // Only the instance that HUDScreen holds as its intro offers itself as RaceIntroBanners; another
  // copy stays out of it.
  if (HUDScreen::RaceIntro().Get() == this) Upward<RaceIntroBanners>::Offer(this);
}

void HUDRaceIntro::HideAll() {
  SetActiveSafe(std::vector{city.root, blueTeam, orangeTeam, blueTeamPlayer.root}, false);
}

void HUDRaceIntro::ShowCity() {
  if (Tutorial().IsIntroRace()) return;  // the coach stands there, and says it all
  // The target race event and the goal are dereferenced unchecked, so both must be set before the
  // city is shown.
  const RaceEvent& race = *RaceEndController::TargetRaceEvent();
  const RaceGoal& goal = *RaceEndController::Goal();
  city.root->SetActive(true);
  city.cityNameLabel->text = Localize(race.trackLocation.trackCodeName);
  city.cityDescLabel->text = Race::IsEvent() ? GameEventsManager::Instance()->EventName() : goal.GoalName();
  // A timed race needs the wording that takes its limit, in seconds.
  city.goalLabel->text =
      race.timedRace ? goal.ObjectiveTextTimed(race.timeLimitInSeconds) : goal.ObjectiveText();
}

// Team 1 is blue, and any other index means orange.
void HUDRaceIntro::ShowTeam(int teamIdx, bool show) {
  (teamIdx == 1 ? blueTeam : orangeTeam)->SetActive(show);
}

void HUDRaceIntro::ShowTeamPlayer(const TeamCompetitionManager::TeamPlayer& player, bool show) {
  const TeamPlayerBanner& banner = blueTeamPlayer;
  banner.root->SetActive(show);
  // Hiding stops here, before the player's data is read.
  if (!show) return;
  // The name is text chosen by a player, and unescaped markup in it would be taken as formatting
  // by the label.
  banner.playerName->text = EscapeRichText(player.participant->name);
  // Without an icon id the avatar image is left as it was.
  if (!player.participant->avatarIconId.empty()) {
    banner.avatar->SetEnabled(true);
    IconManager::GetHelmetIconAsync(player.participant->avatarIconId, banner.avatar);
  }
  banner.playerRank->text = UIFontSprite::GetSpriteTag(UIFontSprite::Cup) + " " +
                            UIColor::GetColoredOswaldString(UIColor::White, player.cups);
  banner.carName->text = player.car->data->title;
  // The rating includes the gain from bonuses: a rank of 540 with a gain of 25 shows 565.
  banner.carRating->text = std::to_string(player.rank + player.bonusesRankGain);
  IconManager::GetCarClassIconAsync(ToText(player.car->data->carClass), banner.carClass);
}

void HUDRaceIntro::SetVisibleTeamCarHud(bool visible) {
  // Outside multiplayer, or when there is no team line-up, nothing is changed.
  const Ref<TeamCompetitionManager> lineUp = TeamCompetitionManager::Instance();
  if (!RaceEndController::IsMultiplayer() || !lineUp) return;
  // Both teams are covered, and a player whose car has no plate is skipped.
  for (const int team : {1, 2})
    for (const auto& player : lineUp->GetTeam(team))
      if (const auto plate = CarSceneIntegratedHUD::Of(player->participant->currentCarController))
        plate->SetVisibleTeam(visible);
}

void HUDRaceIntro::CityBanner::Describe(FieldTable& table) {
  table.Field("root", &CityBanner::root);
  table.Field("cityNameLabel", &CityBanner::cityNameLabel);
  table.Field("cityDescLabel", &CityBanner::cityDescLabel);
  table.Field("goalLabel", &CityBanner::goalLabel);
}

void HUDRaceIntro::TeamPlayerBanner::Describe(FieldTable& table) {
  table.Field("root", &TeamPlayerBanner::root);
  table.Field("avatar", &TeamPlayerBanner::avatar);
  table.Field("carClass", &TeamPlayerBanner::carClass);
  table.Field("playerName", &TeamPlayerBanner::playerName);
  table.Field("playerRank", &TeamPlayerBanner::playerRank);
  table.Field("carName", &TeamPlayerBanner::carName);
  table.Field("carRating", &TeamPlayerBanner::carRating);
}

// The city and player banners are structs whose own Describe methods list their fields; the two
// team banners are plain objects.
void HUDRaceIntro::Describe(FieldTable& table) {
  table.Field("city", &HUDRaceIntro::city);
  table.Field("blueTeam", &HUDRaceIntro::blueTeam);
  table.Field("orangeTeam", &HUDRaceIntro::orangeTeam);
  table.Field("blueTeamPlayer", &HUDRaceIntro::blueTeamPlayer);
}

}  // namespace zr
