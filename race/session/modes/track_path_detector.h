#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "race/track/track_objects.h"

// Laps and road sections are detected with chains of triggers along the track, which a car has to pass in their order.
namespace zr {

class CarController;

class ITrackPathDetector {
 public:
  virtual ~ITrackPathDetector() = default;
  virtual void NotifyOnTrackPathColliderEnter(CarController& car, int index) = 0;
};

// One trigger of a chain. It reports the cars that enter it to its detector.
class TrackPathCollider : public Component {
 public:
  void Init(Ref<ITrackPathDetector> detector, int index);
  void OnTriggerEnter(Collider& other) override;

 private:
  Ref<ITrackPathDetector> _pathDetector;
  int _trackPathIndex = -1;
};

// Which trigger of a chain each car has to pass next. A car that comes back from the pool goes on where it was.
class TrackPathProgress {
 public:
  bool Knows(CarController& car) const;
  // Ignores a trigger out of turn. True when the car has passed the last one; it then starts over.
  bool Pass(CarController& car, int index, size_t chainLength);

 private:
  struct Entry {
    Ref<CarController> car;
    int nextIndex = 0;
  };
  std::vector<Entry> _entries;
};

// The lap detector of a race scene. The last trigger of its chain is the lap line.
class TrackPathDetector : public SingletonDestructible<TrackPathDetector>, public ITrackPathDetector {
 public:
  Notification<CarController&> onCarLapComplete;

  void SetPathColliders(std::vector<Ref<TrackPathCollider>> colliders);  // in the track's order
  int FinishTrackPathIndex() const { return static_cast<int>(_pathColliders.size()) - 1; }
  Ref<TrackPathCollider> FinishPathCollider() const;
  void NotifyOnTrackPathColliderEnter(CarController& car, int index) override;

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<TrackPathCollider>> _pathColliders;
  TrackPathProgress _progress;
};

// Makes the lap detector's chain from a group of the track file, in the order of its lines.
class LapChain : public TrackObjects {
 protected:
  void Connect(const Track& track, const std::vector<Placed>& objects) override;
};

// The detector of one road section.
class TrackCertainPathDetector : public Component, public ITrackPathDetector {
 public:
  std::vector<Ref<TrackPathCollider>> pathColliders;  // in order

  Notification<CarController&> onCarPathStart;  // a car has touched any of the triggers for the first time
  Notification<CarController&> onCarPathComplete;

  void NotifyOnTrackPathColliderEnter(CarController& car, int index) override;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  TrackPathProgress _progress;
};

}  // namespace zr
