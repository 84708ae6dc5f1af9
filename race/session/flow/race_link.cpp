/*
 * Connects the layers below the race with the code that runs it. Init offers the one RaceLink
 * object under four interfaces, and calls that arrive through them are passed on to the race, its
 * end controller, the line-up, the statistics or the road. Most answers are read at the moment of
 * the call, and several have to hold when no race is loaded, hence the checks of Race::Instance().
 */
#include "race/session/flow/race_link.h"

#include "foundation/dev/performance_report.h"
#include "foundation/settings/network_settings.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/definitions/race_event.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"
#include "race/track/road.h"
#include "race/upward/looks/race_cameras.h"
#include "rendering/baking/baking_markers.h"
#include "rendering/quality/quality_profile.h"

namespace zr {

// An explicit instantiation, which creates the template's members for this class here without any
// other code having to name them.
template struct Registered<RaceLink>;

// The object is offered once per interface, so a further base interface needs its own Offer here
// before others can reach it.
void RaceLink::Init() {
  SingletonDontdestroy::Init();
  Upward<CurrentRace>::Offer(this);
  Upward<RaceFacts>::Offer(this);
  Upward<PerformanceReportFacts>::Offer(this);
  Upward<RoadPlaces>::Offer(this);
}

bool RaceLink::IsRaceOn() const { return Race::IsOn(); }
// A paused race goes on later, so the program must not leave it meanwhile.
bool RaceLink::IsRaceActive() const {
  // The player is looked at only when a race exists. A race whose controller isn't active still
  // counts for as long as the player hasn't ended it.
  return RaceEndController::IsRaceActive() || (Race::Instance() && !PlayerContext::Player().isRaceEnded);
}
void RaceLink::SetRaceActive(bool active) { RaceEndController::SetRaceActive(active); }

// Both lists are emptied together, so that neither keeps entries of cars from the race before.
void RaceLink::ForgetCars() {
  CarController::Instances().clear();
  CarController::DestroyedInstances().clear();
}

// Does nothing outside multiplayer races, unlike CreateFakeMultiplayerTeams, which doesn't ask.
void RaceLink::CreateOfflineTeams() {
  if (RaceEndController::IsMultiplayer())
    TeamCompetitionManager::Instance()->CreateOffline(RaceEndController::IsTeamRace());
}

void RaceLink::CreateFakeMultiplayerTeams() {
  TeamCompetitionManager::Instance()->CreateFakeMultiplayer(RaceEndController::IsTeamRace());
}

bool RaceLink::IsLeague() const { return Race::IsLeague(); }
std::string RaceLink::PlayerId() const { return PlayerContext::PlayerId(); }

// Passes on just the win and the best score. An undefined result becomes an empty optional, so
// that it can't be mistaken for a defeat.
std::optional<RaceFacts::Result> RaceLink::PlayerResult() const {
  const RaceEndUtils::RaceResult result = RaceEndUtils::GetPlayerRaceResult(PlayerContext::Player());
  return result.isDefined ? std::optional(Result{result.isWinner, result.isMvp}) : std::nullopt;
}

int RaceLink::GetCountByAllCars(const std::string& playerId, RaceStatsType type) const {
  return RaceStats::GetCountByAllCars(playerId, type);
}

bool RaceLink::IsBeingDriven() const {
  const std::optional<TypeCarCamera> camera = Upward<RaceCameras>::Get().CurrentCameraType();
  // Without a current camera the optional is empty and equals neither type, so the answer is
  // false.
  return Race::Instance() && (camera == TypeCarCamera::Race || camera == TypeCarCamera::Crash);
}

void RaceLink::FillIn(PerformanceReport& report) const {
  report.serverType = NetworkSettings::Instance().GetServerType();
  report.opponentsCount = Race::Instance() ? static_cast<int>(Race::Instance()->Opponents().size()) : 0;
  report.gameMode = ToText(RaceEndController::CurrentMode());
  report.online = UNetwork::IsConnected();
  // Without a target event the scene and track names in the report stay as the caller left them.
  if (const RaceEventPtr& race = RaceEndController::TargetRaceEvent()) {
    report.sceneName = race->trackLocation.sceneName;
    report.trackCodeName = race->trackLocation.trackCodeName;
  }
  report.isBaked = StaticGeometryParent::IsSceneBaked();
  const ZRQualitySettings::Profile& quality = ZRQualitySettings::Profile::Current();
  report.targetFPS = static_cast<int>(quality.targetFps);
  report.textureResolutionDownsample = quality.textureResolutionDownsample;
  report.resolutionMultiplier = quality.resolutionMultiplier;
  report.useObstacles = quality.useObstacles;
  report.useVFX = quality.useVfx;
  report.useSFX = quality.useSfx;
}

// Gives the segment, the position along it and the position across it in lanes: lane 2 with an
// interpolation of 0.25 becomes 2.25. Empty when no lane is found within the radius.
std::optional<RoadPlaces::Place> RaceLink::FindClosest(const Vec3& position, float radius) const {
  const Road::PositionOnSpline closest = Road::FindClosestLane(position, radius);
  if (!closest) return {};
  const int lane = closest.lane->indexInSegment;
  const std::vector<SplineSurface>& surfaces = closest.lane->segment->Surfaces();
  SplineSurface::Place across;
  // A segment can have fewer surfaces than lanes, so the index is held at the last one: lane 3 of
  // three surfaces uses surface 2. The check for an empty list comes first, because size() - 1
  // would wrap round. After a miss the place is reset, so that nothing half written gets into the
  // sum.
  if (surfaces.empty() || !surfaces[std::min(static_cast<size_t>(lane), surfaces.size() - 1)].GetClosestPoint(
                              position, radius, across))
    across = {};
  return Place{closest.lane->segment->Id(), closest.splinePosition,
               static_cast<float>(lane) + across.interpolation};
}

}  // namespace zr
