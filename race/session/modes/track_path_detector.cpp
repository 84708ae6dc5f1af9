/*
 * Follows each car through a numbered chain of triggers and reports when it has passed the whole
 * chain in order. A trigger hands the car and its own index to its detector, which lets its
 * progress table decide whether that index was due. The lap detector and the section detector
 * share this mechanism and differ in where their chain comes from and in what they announce.
 * Triggers must be numbered before they can report.
 */
#include "race/session/modes/track_path_detector.h"

#include "foundation/containers/lists.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"

namespace zr {

namespace {

void NumberChain(const std::vector<Ref<TrackPathCollider>>& colliders, Ref<ITrackPathDetector> detector) {
  // The index is the place in the list, so the order of the list alone decides the order in which
  // cars have to pass.
  for (int index = 0; const Ref<TrackPathCollider>& collider : colliders) collider->Init(detector, index++);
}

}  // namespace

void TrackPathCollider::Init(Ref<ITrackPathDetector> detector, int index) {
  _pathDetector = detector;
  _trackPathIndex = index;
}

void TrackPathCollider::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = other.Get<CarController>();
  // Until Init has run there is no detector, and an entering car is ignored.
  if (car && _pathDetector) _pathDetector->NotifyOnTrackPathColliderEnter(*car, _trackPathIndex);
}
template struct Registered<TrackPathCollider>;

bool TrackPathProgress::Knows(CarController& car) const { return FindEntry(_entries, &Entry::car, Ref(car)); }

bool TrackPathProgress::Pass(CarController& car, int index, size_t chainLength) {
  auto entry = std::ranges::find(_entries, Ref(car), &Entry::car);
  // A new car is entered with trigger 0 due, even if it touched another one first. Knows is
  // therefore true after any first contact.
  if (entry == _entries.end()) entry = _entries.insert(entry, {car});
  if (index != entry->nextIndex) return false;
  // The remainder wraps the last index to 0: in a chain of three, index 2 gives 3 % 3 = 0, which
  // both restarts the car and marks the chain as complete.
  entry->nextIndex = (index + 1) % static_cast<int>(chainLength);
  return entry->nextIndex == 0;
}

// --- laps ---

void TrackPathDetector::Init() {
  SingletonDestructible::Init();
  NumberChain(_pathColliders, {this, Life()});
}

void TrackPathDetector::SetPathColliders(std::vector<Ref<TrackPathCollider>> colliders) {
  _pathColliders = std::move(colliders);
  NumberChain(_pathColliders, {this, Life()});
}

Ref<TrackPathCollider> TrackPathDetector::FinishPathCollider() const {
  return At(_pathColliders, FinishTrackPathIndex());
}

void TrackPathDetector::NotifyOnTrackPathColliderEnter(CarController& car, int index) {
  if (_progress.Pass(car, index, _pathColliders.size())) onCarLapComplete.SafetyInvoke(car);
}

void TrackPathDetector::Describe(FieldTable& table) {
  table.Field("pathColliders", &TrackPathDetector::_pathColliders);
}
template struct Registered<TrackPathDetector>;

void LapChain::Connect(const Track&, const std::vector<Placed>& objects) {
  std::vector<Ref<TrackPathCollider>> colliders;
  // Keeps the order of the placed objects, which makes the last one the lap line.
  for (const Placed& placed : objects) colliders.push_back(placed.object->Get<TrackPathCollider>());
  TrackPathDetector::Instance()->SetPathColliders(std::move(colliders));
}
template struct Registered<LapChain>;

// --- sections ---

void TrackCertainPathDetector::OnCreated() { NumberChain(pathColliders, {this, Life()}); }

void TrackCertainPathDetector::NotifyOnTrackPathColliderEnter(CarController& car, int index) {
  // This has to come before Pass, which enters the car in the table. In a chain of a single
  // trigger, start and completion are both raised by the same call.
  if (!_progress.Knows(car)) onCarPathStart.SafetyInvoke(car);
  if (_progress.Pass(car, index, pathColliders.size())) onCarPathComplete.SafetyInvoke(car);
}

void TrackCertainPathDetector::Describe(FieldTable& table) {
  table.Field("pathColliders", &TrackCertainPathDetector::pathColliders);
}
template struct Registered<TrackCertainPathDetector>;

}  // namespace zr
