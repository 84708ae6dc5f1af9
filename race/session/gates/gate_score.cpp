/*
 * Lets cars collect points or time at gates, and makes a gate's reward and size follow how often
 * it was collected. A gate joins the list of active gates only once the race is on and it proves
 * reachable; otherwise it switches itself off. The trigger reports a participant, who gets the
 * reward, the effect and the combo step in this order, and a server then sends the new count for
 * other programs to apply by gate id. Posts, trigger and label are laid out from the same points
 * and scale.
 */
#include "race/session/gates/gate_score.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/numbers.h"
#include "foundation/maths/math_utils.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "foundation/text/text.h"
#include "platform/canvas/rectangle.h"
#include "platform/canvas/text/label.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/effects/vfx_particles_controller.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/gates/gate_score_trigger.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/track/road.h"
#include "race/upward/network/score_network.h"
#include "rendering/screen_effects/full_screen_fx.h"

namespace zr {

namespace {

// Belongs to the world and not to a gate, so all gates of a world share it. The frame starts at
// -1, which no real frame equals, so the first one scrolls.
struct SharedGateState {
  std::vector<GateScore*> activeGates;
  int64_t lastScrolledFrame = -1;
};

bool IsSoloGateTimeCup() {
  return RaceEndController::GetRaceType() == schema::TRaceGoalType::GateTimeCup_Single;
}

}  // namespace

const std::vector<GateScore*>& GateScore::ActiveGates() { return WorldState<SharedGateState>().activeGates; }

bool GateScore::IsGateTime() {
  return RaceEndController::GetRaceType() == schema::TRaceGoalType::GateTimeCup_MP || IsSoloGateTimeCup();
}

// Takes over a count that was decided elsewhere. An unknown or inactive id is ignored, and an
// equal count does nothing, so a repeated message does not start the growth again.
void GateScore::CollectGate(int id, int count) {
  const auto gate = std::ranges::find(ActiveGates(), id, &GateScore::_id);
  if (gate != ActiveGates().end() && (*gate)->_collectedCount != count) (*gate)->SetCollectedCount(count);
}

// Puts the number in place of each percent sign of the message. Both rewards are passed in, and
// the type of race picks the one that is shown.
std::string GateScore::RewardText(int points, float seconds) {
  const RaceEventsSettings& settings = GameplaySettings::RaceEvents();
  return IsGateTime() ? ReplaceAll(settings.gateTimeMessage, "%", LocalizeNumber(ToText(seconds)))
                      : ReplaceAll(settings.gateScoreMessage, "%", std::to_string(points));
}

// --- taking part in a race ---

void GateScore::OnCreated() {
  // Both begin at the size set in the scene, so a gate does not grow before its count is set.
  _startScale = _needScale = gateScale;
  RoadPositionStatic::AttachToRoad(_roadPosition, Object().Position(), Object().Forward());
  RoadPositionStatic::Validate(_roadPosition);
}

void GateScore::OnEnabled() {
  gateTrigger->onCollectedGate.Add(this, &GateScore::OnCollected);
  Revalidate();
  // Reachability is measured from the base spawn point, so before the race is on the check waits
  // for the event.
  if (Race::IsOn())
    CheckReachability();
  else
    Race::onSwitchStateToOn.Add(this, &GateScore::CheckReachability);
}

// Undoes what enabling did, whether or not the check has already run. The trigger may be gone
// before the gate, and erasing a gate that was never active changes nothing.
void GateScore::OnDisabled() {
  StopAllRoutines();
  if (gateTrigger) gateTrigger->onCollectedGate.Remove(this, &GateScore::OnCollected);
  Race::onSwitchStateToOn.Remove(this, &GateScore::CheckReachability);
  std::erase(WorldState<SharedGateState>().activeGates, this);
}

void GateScore::CheckReachability() {
  // Each enabling gets one check, so the gate must not hear of the next switch to on.
  Race::onSwitchStateToOn.Remove(this, &GateScore::CheckReachability);
  if (!IsReachable()) return Object().SetActive(false);
  WorldState<SharedGateState>().activeGates.push_back(this);
  RevalidateLabel();  // a client may have learned the race's goal only now
}

// A gate has to stand on the road, not just behind the start, and on a way that leads from the start.
bool GateScore::IsReachable() const {
  constexpr float farthestFromRoad = 20, behindStart = 50;  // metres
  // The segment has to exist before the road position is sampled below.
  if (!Road::GetSegmentByIndex(_roadPosition.segmentId)) return false;
  if (Distance(Object().Position(), RoadPositionStatic::SampleState(_roadPosition).position) >=
      farthestFromRoad)
    return false;
  const RoadPosition& start = CarSpawnManager::GetBasePoint().RoadState().value();
  // On the start's own segment the spline parameters decide: 0.2 lies behind a start at 0.3. On
  // another segment the gate counts as behind if less than 50 metres lead from it to the start.
  const bool isBehind = start.segmentId == _roadPosition.segmentId
                            ? _roadPosition.splineParameter < start.splineParameter
                            : Road::GetDistanceTo(_roadPosition, start, true) < behindStart;
  // The flag waives only the search for a way from the start. A gate behind the start is refused
  // all the same.
  return !isBehind && (dontCheckPathToStart || Road::GetDistanceTo(start, _roadPosition) < Road::unreachable);
}

void GateScore::OnFrame() {
  // The exchange marks the frame as done while it tests it, so only the first gate with a material
  // scrolls the stripes. Otherwise they would run faster with every gate. A gate without a
  // material does not use up the frame.
  if (!stripesMaterial ||
      std::exchange(WorldState<SharedGateState>().lastScrolledFrame, Time::Frame()) == Time::Frame())
    return;
  static const int uvOffset = Shader::ValueId("uvOffset");
  Vec4 offset = stripesMaterial->Get(uvOffset);
  // Wraps at 1, so 0.95 and a step of 0.1 give 0.05 and the offset does not grow without end.
  offset.y = Repeat(offset.y + stripesScrollingSpeed * Time::Delta(), 1);
  stripesMaterial->Set(uvOffset, offset);
}

// --- collecting ---

void GateScore::OnCollected(Participant& participant) {
  const Ref<CarController> car = participant.currentCarController;
  // A wreck that rolls through collects nothing, and the steps below can rely on the car being
  // there.
  if (participant.isNotPlayable || !car || !car->Destructible()->IsAlive()) return;
  // In the solo cup the time goes to the race's limit, which a bot must not extend.
  if (participant.isBot && IsSoloGateTimeCup()) return;
  CollectByPlayer(participant);
  Vfx(participant);
  Combo(participant);
}

void GateScore::CollectByPlayer(Participant& participant) {
  const ScoreSettings& settings = GameplaySettings::Score();
  if (IsGateTime()) {
    // The reward is looked up with the count before this pass, so the first car gets the one for
    // number 0.
    const float seconds = settings.GetGateTimeForNumber(_collectedCount, gateType);
    participant.AddGateTime(seconds);
    // A pure client credits the participant but leaves the clocks of the race to the server.
    if (!UNetwork::IsPureClient()) AddRaceTime(participant, seconds);
  } else {
    participant.AddGateScore(settings.GetGatePointsForNumber(_collectedCount, gateType));
  }
  // Raised only after the reward was given. The server sends the raised count, which the receiver
  // stores as it is.
  SetCollectedCount(_collectedCount + 1);
  if (UNetwork::IsServer()) Upward<ScoreNetwork>::Get().SendCollectGate(_id, _collectedCount);
}

// The next reward, and the size that the gate grows to.
void GateScore::SetCollectedCount(int count) {
  _collectedCount = count;
  const ScoreSettings& settings = GameplaySettings::Score();
  const int rewards =
      IsGateTime() ? settings.GateTimeMaxNumber(gateType) : settings.GatePointMaxNumber(gateType);
  // From a start of 0.5 with 4 rewards, the first pass gives 0.5 + 0.5 / 4 = 0.625. Without
  // rewards the division would be by zero, so the gate goes to full size.
  _needScale = rewards == 0
                   ? 1
                   : Lerp(_startScale, 1, static_cast<float>(_collectedCount) / static_cast<float>(rewards));
  // In the solo cup neither the label nor the size follows the count.
  if (IsSoloGateTimeCup()) return;
  RevalidateLabel();
  SetScale(gateScale);
}

// The solo cup extends the limit of the race, and the team cup the clock of the participant's
// team. Any team other than 1 counts as the second.
void GateScore::AddRaceTime(const Participant& participant, float seconds) {
  if (IsSoloGateTimeCup())
    RaceEndController::Instance()->RaceTimeMutator().AddToTimeLimit(seconds);
  else if (participant.team == 1)
    RaceScoreManager::Instance()->AddTeam1Time(seconds);
  else
    RaceScoreManager::Instance()->AddTeam2Time(seconds);
}

void GateScore::Vfx(Participant& participant) const {
  if (UNetwork::IsServer() || !vfxOnGateEnter) return;
  const Ref<VFXParticlesController> effect = SceneObjectPool::Create(vfxOnGateEnter);
  // The pool may give nothing, and then the camera effect is left out too.
  if (!effect) return;
  if (PlayerContext::IsPlayer(participant) && cameraFXSettings) cameraFXSettings->Play();
  CarController& car = *participant.currentCarController;
  const BoxCollider& body = *car.Get<BoxCollider>();
  // The front of the car's box: for a body 4 metres long, 2 metres ahead of its centre.
  effect->AttachTo(car.Object(), body.center + Vec3::Forward() * (body.size.z / 2));
  effect->Play();
  effect->Deactivate();  // once it has played
}

void GateScore::Combo(Participant& participant) {
  // The first gate of a participant continues a combo from nothing. After that the last gate must
  // be one of those linked before this one, or the count starts over from here and no listener is
  // told.
  if (participant.LastGate() && !Contains(prevGates, participant.LastGate()))
    return participant.ResetGatePass(this);
  participant.PassGate(*this);
  if (PlayerContext::IsPlayer(participant)) onPassed.SafetyInvoke(participant.GateComboCount());
}

// --- size and layout ---

Vec3 GateScore::GetClosestPoint(const Vec3& point) const {
  return gateTrigger->Get<Collider>()->ClosestPoint(point);
}

// Turns a point from the gate's own space into the world. The scale is left out, so this is where
// the post stands at full size. An index out of range throws.
Vec3 GateScore::GetPoint(int index) const {
  return Object().Position() + Object().Rotation() * points.at(static_cast<size_t>(index));
}

// The inverse of GetPoint, so a point that is set and read again stays in place. An index out of
// range is ignored.
void GateScore::SetPoint(int index, const Vec3& worldPosition, bool revalidate) {
  if (index < 0 || index >= std::ssize(points)) return;
  points[static_cast<size_t>(index)] = Inverse(Object().Rotation()) * (worldPosition - Object().Position());
  if (revalidate) Revalidate();
}

void GateScore::SetScale(float scale) {
  gateScale = scale;
  // A growth that is already running reads the needed size anew each frame, so it picks up a later
  // target without a second routine.
  if (!IsSoloGateTimeCup() && !_growth.IsRunning()) _growth = StartRoutine(Grow());
}

// The trigger follows only at the end, because each change of a collider makes the physics world rebuild its index.
Routine GateScore::Grow() {
  while (gateScale < _needScale) {
    // The last step is cut to the target: from 0.58 with a step of 0.05 towards 0.6 it ends at
    // 0.6.
    gateScale = std::min(gateScale + animationScale, _needScale);
    RevalidatePosts();
    RevalidateLabel();
    co_await NextFrame();
  }
  RevalidateTrigger();
}

void GateScore::Revalidate() {
  // The posts come first, because trigger and label take their places from them.
  RevalidatePosts();
  RevalidateTrigger();
  RevalidateLabel();
}

// The gate itself moves onto the line between its first two posts and looks along it, while they stay where they are.
void GateScore::RevalidatePosts() {
  constexpr float samePlace = 1e-6f;  // square metres
  constexpr float sameRotation = 0.999f;
  const size_t count = std::min(points.size(), pointsStaff.size());
  if (count >= 2) {
    // Read before the gate moves, since GetPoint depends on its pose and would give other places
    // afterwards.
    const Vec3 position = Object().Position(), first = GetPoint(0), second = GetPoint(1);
    const float toFirst = Distance(position, first), toSecond = Distance(position, second);
    // Divides the line between the posts in the ratio of their distances from the gate: 2 metres
    // to the first and 6 to the second give a quarter of the way.
    const Vec3 middle = Lerp(first, second, InverseLerp(0, toFirst + toSecond, toFirst));
    const Quat rotation = Quat::LookAlong(second - first, Object().Up());
    if (Distance2(position, middle) > samePlace ||
        std::fabs(Dot(Object().Rotation(), rotation)) < sameRotation) {
      Object().SetPose(middle, rotation);
      // Stored again relative to the new pose, so that both points keep their places in the world.
      // Revalidating here would call this method again.
      SetPoint(0, first, false);
      SetPoint(1, second, false);
    }
  }
  for (size_t i = 0; i < count; ++i) {
    SceneObject& post = *pointsStaff[i];
    // Written only on a real change, which spares the scene needless updates of posts that already
    // stand right.
    if (Distance2(post.LocalPosition(), points[i] * gateScale) > samePlace)
      post.SetLocalPosition(points[i] * gateScale);
    post.SetLocalRotation({});
  }
}

void GateScore::RevalidateTrigger() {
  // Fewer than two posts span no passage, so there is nothing to drive through.
  if (pointsStaff.size() < 2) return gateTrigger->Disable();
  gateTrigger->RevalidateTrigger(pointsStaff[0]->Position(), pointsStaff[1]->Position());
}

void GateScore::RevalidateLabel() {
  if (canvas && pointsStaff.size() >= 2) {
    canvas->SetPosition((pointsStaff[0]->Position() + pointsStaff[1]->Position()) / 2);
    canvas->SetLocalRotation({});
  }
  const ScoreSettings& settings = GameplaySettings::Score();
  // The kind of reward depends on the race's goal, so the text waits until there is one.
  if (label && RaceEndController::Goal())
    label->text = RewardText(settings.GetGatePointsForNumber(_collectedCount, gateType),
                             settings.GetGateTimeForNumber(_collectedCount, gateType));
  // With sizes 100 and 200 a scale of 0.5 gives 150. Being unclamped, the width also follows a
  // scale above 1.
  const float width = LerpUnclamped(minMaxPointsBackSize.x, minMaxPointsBackSize.y, gateScale);
  for (const Ref<AnchoredRect>& background : {pointsBack, canvasBack})
    if (background) background->SetSize(Axis::Horizontal, width);
}

void GateScore::Describe(FieldTable& table) {
  table.Field("id", &GateScore::_id).Field("gateType", &GateScore::gateType);
  table.Field("prevGates", &GateScore::prevGates)
      .Field("dontCheckPathToStart", &GateScore::dontCheckPathToStart);
  table.Field("gateTrigger", &GateScore::gateTrigger);
  table.Field("pointsStaff", &GateScore::pointsStaff).Field("points", &GateScore::points);
  table.Field("gateScale", &GateScore::gateScale).Field("animationScale", &GateScore::animationScale);
  table.Field("canvas", &GateScore::canvas).Field("label", &GateScore::label);
  table.Field("pointsBack", &GateScore::pointsBack).Field("canvasBack", &GateScore::canvasBack);
  table.Field("minMaxPointsBackSize", &GateScore::minMaxPointsBackSize);
  table.Field("stripesMaterial", &GateScore::stripesMaterial);
  table.Field("stripesScrollingSpeed", &GateScore::stripesScrollingSpeed);
  table.Field("vfxOnGateEnter", &GateScore::vfxOnGateEnter)
      .Field("cameraFXSettings", &GateScore::cameraFXSettings);
}
template struct Registered<GateScore>;

// Switches the listed gates off once, when this component is created.
void GateDisable::OnCreated() { SetActiveSafe(gates, false); }

void GateDisable::Describe(FieldTable& table) { table.Field("gates", &GateDisable::gates); }
template struct Registered<GateDisable>;

}  // namespace zr
