/*
 * Runs the small marks of a car's plate, in two ways. CarHUDScore and HUDWorldToUI read the state
 * of the race or the camera anew each frame, while the leader mark, the nemesis mark and the
 * points cells subscribe in Init and change on events. A gain in score takes a HudPointsCell from
 * the pool; when its time is up, the cell tells its owner, which drops it from its list, and then
 * goes back to the pool. The level and the avatar change only when a caller sets them.
 */
#include "ui/hud/cars/car_marks.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/destroy_for_server.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/effects/active_camera.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/nemesis/nemesis_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "rendering/ui_batching/ui_batch.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<CarHUDScore>;
template struct Registered<HudPointsCell>;
template struct Registered<CarHUDGetPoints>;
template struct Registered<CarHUDLeaderMark>;
template struct Registered<CarHUDNemesisMark>;
template struct Registered<CarHUDLevel>;
template struct Registered<CarAvatarController>;
template struct Registered<HUDWorldToUI>;

void CarHUDScore::OnCreated() { DestroyForServer(*this); }

void CarHUDScore::Init(CarController& car) {
  _car = car;
  scoreLabel->text = std::to_string(0);
}

void CarHUDScore::OnFrame() {
  using enum schema::TRaceGoalType;
  // The participant can arrive later than the car, so until then the label keeps the 0 from Init.
  if (!_car || !_car->Player()) return;
  const std::string& id = _car->Player()->id;
  // The number is written for every car, but the icon is switched on only over the player's own.
  const auto show = [this](Ref<SceneObject> icon, int value) {
    SetActiveSafe(icon, _car->IsPlayer());
    scoreLabel->text = std::to_string(value);
  };
  // The goal has one value, so at most one of the three cases below applies. With any other goal
  // the text stays as it was.
  const GoalType goal = RaceEndController::GetRaceType();
  if (IsOneOf(goal, TakedownTrial, TakedownCompetition))
    show(icnKills, RaceStats::GetCountByAllCars(id, RaceStatsType::DestroyCar));
  if (goal == DriftTrial) show(icnDrift, RaceStats::GetValueByAllCars(id, RaceStatsType::DriftScore));
  if (IsOneOf(goal, ScoreTrial, ScoreCompetition))
    show(icnPoints, RaceScoreManager::Instance()->GetScore(id));
  scoreLabel->SetEnabled(RaceEndController::IsGameStarted());
}

// --- HudPointsCell ---

void HudPointsCell::Init(const std::string& pointsText, const std::string& messageText, SceneObject& parent) {
  points->text = pointsText;
  message->text = messageText;
  Init(parent);
}

// Activate starts the lifetime. The pose and scale are then reset, because a cell from the pool
// may still have those of its last use.
void HudPointsCell::Init(SceneObject& parent) {
  Activate();
  Object().SetParent(parent, false);
  Object().SetLocalPose({}, {});
  Object().SetLocalScale(Vec3::One());
}

void HudPointsCell::Refresh(const std::string& pointsText, const std::string& messageText) {
  message->text = messageText;
  Refresh(pointsText);
}

// Starts the lifetime again, so a cell that is refreshed in time stays up: with a lifeTime of 2, a
// refresh at second 11 keeps it until second 13.
void HudPointsCell::Refresh(const std::string& pointsText) {
  points->text = pointsText;
  animator->SetTrigger("Update");
  _expiry = Time::Now() + lifeTime;
}

void HudPointsCell::Activate() {
  Object().SetActive(true);
  _expiry = Time::Now() + lifeTime;
}

void HudPointsCell::Deactivate() {
  Object().SetActive(false);
  // Emptying _expiry marks the cell as finished. A second call finds it empty and stops here, so
  // the owner is told once and the pool gets the cell once.
  if (!std::exchange(_expiry, {})) return;
  // The owner is told first, while the cell is still its own; after Destroy the pool may hand it
  // to someone else.
  onCellDeactivate.SafetyInvoke(*this);
  SceneObjectPool::Destroy(*this);
}

void HudPointsCell::OnFrame() {
  // An empty _expiry means that the cell is not in use, so there is nothing to end.
  if (_expiry && Time::Now() > *_expiry) Deactivate();
}

// --- CarHUDGetPoints ---

void CarHUDGetPoints::Init(CarController& car) {
  // Only the first car adds the handlers. A later Init replaces the car and returns, since adding
  // them again would show each gain twice.
  if (std::exchange(_car, car)) return;
  RaceStats::onStatsChange.Add(this, &CarHUDGetPoints::OnStatsChange);
  RaceEventsMediator::Instance()->onObstacleHitChain.Add(this, [this](Participant& participant, int) {
    // An obstacle chain of the player's adds no cell here; it only frees a place when the list is
    // full.
    if (PlayerContext::IsPlayer(participant)) MakeRoom();
  });
}

void CarHUDGetPoints::OnStatsChange(const std::string& participantId, RaceStatsType type, int amount) {
  const ScoreSettings& settings = GameplaySettings::Score();
  if (!IsActiveAndEnabled() || participantId != PlayerContext::PlayerId() || !_car || !_car->IsPlayer() ||
      !settings.RaceStatAffectScore(type))
    return;
  // If the race counts Score, each type that affects the score gets a cell. If it counts a single
  // stat, only that one does: where DestroyCar is counted, a gain of DriftScore stops here.
  const RaceStatsType counted = RaceEndUtils::RaceEndTypeToStat(RaceEndController::GetRaceType());
  if (type != counted && counted != RaceStatsType::Score) return;  // it brings nothing in this race
  MakeRoom();
  HudPointsCell& cell = *SceneObjectPool::Create(cellPrefab);
  const ScoreSettings::ScoreStatData& stat = settings.GetScoreStatData(type);
  // An amount of 5 gives "+5". The stat itself decides whether the amount takes the plural or the
  // singular text.
  cell.Init(Format("+{0}", amount), Localize(stat.CountsSeveral(amount) ? stat.text : stat.textSingle),
            *grid);
  // A reused cell may still carry the handler from its last use, so the old ones go before the new
  // one is added.
  cell.onCellDeactivate.RemoveAll();
  cell.onCellDeactivate.Add(
      this, [this](HudPointsCell& gone) { std::erase(_activeCels, Ref<HudPointsCell>(gone)); });
  _activeCels.push_back(cell);
}

// The list is not touched here: Deactivate raises onCellDeactivate, whose handler erases the cell.
// With maxRecords at 3 and three cells up, two are left afterwards. The test for an empty list
// keeps back() valid even when maxRecords is 0.
void CarHUDGetPoints::MakeRoom() {
  if (!_activeCels.empty() && std::ssize(_activeCels) >= maxRecords) _activeCels.back()->Deactivate();
}

void CarHUDGetPoints::OnDisabled() {
  // The list is emptied before the loop, which runs over the old contents. Each Deactivate calls
  // the handler that erases from _activeCels, and erasing from the vector being walked would break
  // the loop.
  for (const Ref<HudPointsCell>& cell : std::exchange(_activeCels, {}))
    if (cell) cell->Deactivate();
}

// --- the simple marks ---

void CarHUDLeaderMark::Init(CarController& car) {
  mark->SetActive(false);
  RaceScoreManager::Instance()->onLeaderChange.Add(
      this, [this, car = Ref<CarController>(car)](Participant& leader) {
        // Every car's mark hears of the new leader and compares it with its own participant, so
        // the old leader's mark goes off in the same round. When the player leads, no car is
        // marked.
        mark->SetActive(car && car->Player().Get() == &leader && !PlayerContext::IsPlayer(leader));
      });
}

void CarHUDNemesisMark::Init(CarController& car) {
  mark->SetActive(false);
  // Without a manager there is nothing to follow, and the mark stays hidden.
  if (const Ref<NemesisManager> nemeses = NemesisManager::Instance())
    nemeses->onNemesisPotencialChange.Add(this, [this, car = Ref<CarController>(car)] {
      // The notification does not say which car it is about, so each mark asks again for the
      // nemesis of the player's car and compares.
      mark->SetActive(car && NemesisManager::GetNemesisForCar(PlayerContext::Car()) == car);
    });
}

void CarHUDLevel::SetCarLevel(int level) const {
  Show(true);
  levelTxt->text = std::to_string(level);
}

// For anyone but a bot the image is only hidden and keeps its old sprite.
void CarAvatarController::Setup(std::shared_ptr<Sprite> sprite, bool isBot) const {
  Show(isBot);
  if (isBot) image->sprite = std::move(sprite);
}

void CarAvatarController::Show(bool show) const { image->SetEnabled(show); }

// --- HUDWorldToUI ---

void HUDWorldToUI::OnEnabled() {
  struct Turns {
    int next = 0;
  };
  // The counter belongs to the world and goes up with each enabling, so components enabled one
  // after another get successive numbers and cast their rays in different frames.
  _scriptID = WorldState<Turns>().next++;
}

void HUDWorldToUI::OnLateFrame() {
  const Ref<Camera> camera = ActiveRenderingCamera();
  if (!camera || !target) return;
  const Vec3 seen = camera->WorldToScreen(target->Position());
  // The range is tested first, so no ray is cast for a target that is too near, too far or behind
  // the camera.
  uiBatchAnimation->SetState(seen.z > minCameraDistance && seen.z < maxCameraDistance &&
                             IsInSight(camera->Object().Position()));
  // The graphics go to the same point of the screen but always at the depth minCameraDistance,
  // which keeps their size constant: a target 40 m away is drawn 3 m from the camera with the
  // default. This also runs while they are out of sight, so that they keep to the target as they
  // fade.
  uiSubject->SetPose(camera->ScreenToWorld({seen.x, seen.y, minCameraDistance}), camera->Object().Rotation());
}

// Walls have one side only, so the line is cast both ways.
bool HUDWorldToUI::IsInSight(const Vec3& eye) {
  if (!checksOcclusion || occludingLayers.empty()) return true;
  // With framesPerCast at 3, number 0 casts in frame 9, number 1 in frame 10 and number 2 in frame
  // 11; in between, each repeats its last result. The max keeps a setting of 0 from dividing by
  // zero.
  if ((Time::Frame() - _scriptID) % std::max(framesPerCast, 1) != 0) return _lastCastResult;
  uint32_t mask = 0;
  for (const std::string& layer : occludingLayers) mask |= Layers::Mask({layer});
  const auto isBlocked = [mask](const Vec3& from, const Vec3& to) {
    RayHit hit;
    // The ray ends at the other point, so what stands behind the target does not count.
    return World::Current().ActiveScene().Physics().RayCast({from, Normalized(to - from)}, Distance(from, to),
                                                            mask, hit);
  };
  // Raised along the target's own up axis, so the point tilts with it.
  const Vec3 point = target->Position() + target->Up() * targetYOffset;
  // The second ray is cast only if the first found nothing. The result is kept for the frames
  // without a cast.
  return _lastCastResult = !isBlocked(eye, point) && !isBlocked(point, eye);
}

void CarHUDScore::Describe(FieldTable& table) {
  table.Field("scoreLabel", &CarHUDScore::scoreLabel);
  table.Field("icnKills", &CarHUDScore::icnKills);
  table.Field("icnPoints", &CarHUDScore::icnPoints);
  table.Field("icnTokens", &CarHUDScore::icnTokens, "none");
  table.Field("icnDrift", &CarHUDScore::icnDrift);
}

void HudPointsCell::Describe(FieldTable& table) {
  table.Field("message", &HudPointsCell::message);
  table.Field("points", &HudPointsCell::points);
  table.Field("animator", &HudPointsCell::animator);
  table.Field("lifeTime", &HudPointsCell::lifeTime);
}

void CarHUDGetPoints::Describe(FieldTable& table) {
  table.Field("grid", &CarHUDGetPoints::grid);
  table.Field("cellPrefab", &CarHUDGetPoints::cellPrefab);
  table.Field("maxRecords", &CarHUDGetPoints::maxRecords);
}

void CarHUDLeaderMark::Describe(FieldTable& table) { table.Field("mark", &CarHUDLeaderMark::mark); }

void CarHUDNemesisMark::Describe(FieldTable& table) { table.Field("mark", &CarHUDNemesisMark::mark); }

void CarHUDLevel::Describe(FieldTable& table) {
  table.Field("carLevelContainer", &CarHUDLevel::carLevelContainer);
  table.Field("levelTxt", &CarHUDLevel::levelTxt);
}

void CarAvatarController::Describe(FieldTable& table) { table.Field("image", &CarAvatarController::image); }

void HUDWorldToUI::Describe(FieldTable& table) {
  table.Field("target", &HUDWorldToUI::target);
  table.Field("uiSubject", &HUDWorldToUI::uiSubject);
  table.Field("minCameraDistance", &HUDWorldToUI::minCameraDistance);
  table.Field("maxCameraDistance", &HUDWorldToUI::maxCameraDistance);
  table.Field("uiBatchAnimation", &HUDWorldToUI::uiBatchAnimation);
  // Switching this off has the same effect as leaving occludingLayers empty: only the distance
  // decides.
  table.Field("checksOcclusion", &HUDWorldToUI::checksOcclusion);
  table.Field("occludingLayers", &HUDWorldToUI::occludingLayers);
  table.Field("targetYOffset", &HUDWorldToUI::targetYOffset);
  table.Field("framesPerCast", &HUDWorldToUI::framesPerCast);
}

}  // namespace zr
