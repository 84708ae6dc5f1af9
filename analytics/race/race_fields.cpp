/*
 * Writes groups of fields about a race and its player into an event that the caller owns. The
 * functions keep no state and read the managers live, so the moment of the call decides which
 * values are reported. FillRacerData gathers the player's side and ends with the group of friends.
 * The others can be called in whatever order suits the recorder.
 */
#include "analytics/race/race_fields.h"

#include "analytics/race/mode_facts.h"
#include "foundation/containers/lists.h"
#include "meta/leagues/league_manager.h"
#include "race/car/controller/car_controller.h"
#include "race/car/input/car_input.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/analytics/analytics.h"
#include "services/upward/social_facts.h"

namespace zr {

namespace {

// The size starts at 1 for the player, who is not among the opponents: two human and five bot
// opponents give 3. Without a race it stays 1.
void FillGroupInfo(Json& event) {
  int groupSize = 1, friends = 0;
  if (const Ref<Race> race = Race::Instance())
    for (const ParticipantPtr& opponent : race->Opponents()) groupSize += opponent->IsHuman();
  event.Set("group_size", groupSize);

  const SocialFacts& social = Upward<SocialFacts>::Get();
  if (const std::optional<SocialFacts::Group> group = social.FriendGroup()) {
    event.Set("group_uid", group->id);
    const std::vector<schema::Bytes> friendIds = social.FriendIds();
    // The player's own id is skipped, so a group of the player, one friend and one stranger gives
    // 1. Without a group the number is 0 and "group_uid" is not set.
    for (const schema::Bytes& id : group->playerIds)
      friends += id != *Profile::Instance()->profile.id && Contains(friendIds, id);
  }
  event.Set("friends_number", friends);
}

}  // namespace

void FillRaceData(Json& event) {
  event.Set("game_mode", GetRaceDataGameMode());
  event.Set("game_mode_type", GetRaceDataGameModeType());
  event.Set("league_id", LeagueManager::CurrentLeagueId());
  // Without a target race event neither name is set.
  if (const RaceEventPtr& race = RaceEndController::TargetRaceEvent()) {
    event.Set("world_name", race->trackLocation.sceneName);
    event.Set("track_name", race->trackLocation.trackCodeName);
  }
}

void FillPlayersData(Json& event) {
  int players = 0, bots = 0;
  // Outside the league the total is the playable bots plus one for the player, so seven bots give
  // 8. Cars without a player are skipped.
  if (!Race::IsLeague()) {
    for (const CarController* car : CarController::Instances())
      bots += car->Player() && car->Player()->isBot && !car->Player()->isNotPlayable;
    players = bots + 1;
  } else if (const Ref<TeamCompetitionManager> lineUp = TeamCompetitionManager::Instance()) {
    // A row counts as a player even while it has no participant, but then not as a bot. A league
    // race without a line-up reports 0 for both.
    for (const auto& row : lineUp->Players()) {
      players++;
      bots += row->participant && row->participant->isBot;
    }
  }
  event.Set("number_players", players);
  event.Set("number_bots", bots);
}

int FillTargetsData(Json& event) {
  Json::Array targets;
  int reached = 0;
  for (const RaceGoal& goal : GetRaceGoals()) {
    targets.push_back(Json::Object{{"target_id", ToText(goal.type)},
                                   {"value", Analytics::Round2(goal.need)},
                                   {"progress", Analytics::Round2(goal.Have())}});
    // The goal itself decides whether it is reached, not the rounded figures reported above.
    reached += goal.IsReached();
  }
  event.Set("slot", Upward<LeagueState>::Get().GetSelectedSlot());
  // The size has to be read before the next line moves the list away.
  event.Set("targets_count", static_cast<int>(targets.size()));
  event.Set("targets_detail", Analytics::JsonArray(std::move(targets)));
  return reached;
}

void FillRacerData(Json& event) {
  Analytics::FillCarElementsData(event);
  Analytics::FillCurrencyData(event);
  Analytics::FillLootboxStatusData(event);
  Analytics::FillPlayerProgressData(event);
  Analytics::FillSelectedCarData(event);
  // Every input type except InputD is reported as "swipes".
  event.Set("controls", InputManager::CurrentInputType() == InputType::InputD ? "buttons" : "swipes");
  FillGroupInfo(event);
}

}  // namespace zr
