/*
 * Notices the cars that reach a finish line and passes them on to whoever listens to that line,
 * such as the race end controller. A car comes in through the trigger, is checked, and is reported
 * by FinishForCar; half a second after the last arrival a routine may report the racers who are
 * still on their way in the same manner. Each line also works out its place on the road once, when
 * it is created. The collection gathers a scene's lines at its own creation, and its static
 * functions look it up in the current world at each call, so they find nothing before that.
 */
#include "race/session/flow/race_end_collider.h"

#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/track/road.h"
#include "race/upward/looks/car_vfx_lifetime.h"

namespace zr {

template struct Registered<RaceEndCollider>;
template struct Registered<RaceEndCollidersCollection>;
template struct Registered<RaceEndDependentStuff>;

void RaceEndCollider::OnCreated() {
  RoadPositionStatic::AttachToRoad(_roadState, Object().Position(), Object().Forward());
  // Off the road the distance stays 0, which looks the same as a line right at the edge.
  if (RoadPositionStatic::IsValid(_roadState))
    _distanceToSegmentEdge = RoadPositionStatic::GetDistanceToSegmentEdge(_roadState);
}

std::vector<const RoadSegment*> RaceEndCollider::RoadSegments() const {
  std::vector<const RoadSegment*> segments;
  // Names that the road doesn't know are skipped, so the result can be shorter than the list. The
  // nearest segment isn't filled in here: with no names the result is empty.
  for (const std::string& name : segmentsToAttach)
    if (const RoadSegment* segment = Road::FindSegment(name)) segments.push_back(segment);
  return segments;
}

const RoadSegmentEdge* RaceEndCollider::SegmentEdge() const {
  const RoadSegment* segment = RoadPositionStatic::GetSegment(_roadState);
  return segment ? &segment->LeftEdge() : nullptr;
}

void RaceEndCollider::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> collidable = Collidable::GetCarCollidable(other);
  const Ref<CarController> car = collidable ? collidable->GetCarController() : nullptr;
  // A wreck that slides over the line doesn't finish, nor does anything that isn't a car.
  if (!car || !car->Destructible()->IsAlive()) return;
  FinishForCar(*car);
  // Each arrival starts the wait anew. With cars at 0 s and 0.3 s the others are finished at 0.8
  // s, not at 0.5 s.
  StopAllRoutines();
  StartRoutine(SpeedUpFinish());
}

// Reached from the trigger and from SpeedUpFinish, and doesn't check for repeats. A listener has
// to cope with a car that is reported twice; the race end controller does so by the place that the
// racer already has.
void RaceEndCollider::FinishForCar(CarController& car) {
  const Ref<Participant> driver = car.Player();
  // The simulation's car races nobody, but its run ends at the line.
  const bool counts = driver && (!driver->isNotPlayable || RaceRole::Current().isSimulatingTrack);
  if (counts && !UNetwork::IsPureClient()) onFinishColliderEnter.SafetyInvoke(car);
  if (!car.IsPlayer() && car.IsActiveAndEnabled()) Upward<CarVfxLifetime>::Get().PlayFadeOutFor(car);
}

// Nobody has to wait for the last racer of a race cup.
Routine RaceEndCollider::SpeedUpFinish() {
  // The conditions are tested after the wait, not before it, because the race may be gone by then.
  co_await Seconds(0.5f);
  // A party may be searching its next race by now, and has friends without racers in the line-up.
  if (!Race::Instance() || !RaceEndUtils::CanSpeedUpFinish()) co_return;
  for (const auto& player : TeamCompetitionManager::Instance()->Players()) {
    const Participant& racer = *player->participant;
    // This doesn't ask whether the car is alive, unlike the trigger, so wrecks are finished too. A
    // racer without a car is left out.
    if (!racer.isRaceEnded && racer.currentCarController) FinishForCar(*racer.currentCarController);
  }
}

void RaceEndCollider::Describe(FieldTable& table) {
  table.Field("segmentsToAttach", &RaceEndCollider::segmentsToAttach);
}

void RaceEndCollidersCollection::OnCreated() {
  _colliders = Object().GetAllInChildren<RaceEndCollider>(true);
}

std::vector<Ref<RaceEndCollider>> RaceEndCollidersCollection::Colliders() {
  const auto collection = World::Current().FindAny<RaceEndCollidersCollection>();
  // Hands out a copy, so a caller can go through it while DestroyNotUsedFinishColliders changes
  // the original.
  return collection ? collection->_colliders : std::vector<Ref<RaceEndCollider>>();
}

// With a null argument no line matches, and the whole collection is destroyed.
void RaceEndCollidersCollection::DestroyNotUsedFinishColliders(Ref<RaceEndCollider> inUse) {
  const auto collection = World::Current().FindAny<RaceEndCollidersCollection>();
  if (!collection) return;
  for (const Ref<RaceEndCollider>& line : collection->_colliders)
    if (line && line != inUse) DestroyNow(line->Object());
  // The references to lines that were just destroyed read as null, which is what this removes. It
  // needs the immediate DestroyNow above.
  std::erase(collection->_colliders, nullptr);
}

void RaceEndDependentStuff::DeleteUnused() {
  const auto stuff = World::Current().FindAny<RaceEndDependentStuff>();
  if (!stuff) return;
  // Only the active flag decides here, so the objects of the chosen line must be switched on
  // before the call.
  for (SceneObject* child : stuff->Object().Children())
    if (!child->IsActive()) Destroy(child);
}

}  // namespace zr
