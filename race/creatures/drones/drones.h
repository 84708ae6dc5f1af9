#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"

// Drones that fly over the road ahead of the local player. They have no effect on the race.
namespace zr {

class Animator;
class NodeSpline;

// One kind of flight. Its curves run over the share of the way, from 0 to 1.
struct DroneSettings : Asset {
  float dronesHeight = 0, strafeRange = 0;  // metres; the strafe is along the world's x axis
  Curve heightCurve, strafeCurve;           // factors on those
  Vec2 durationRange;                       // seconds
  Curve pathEasing;                         // share of the way by share of the duration
  std::array<int, 2> pathRange{};           // metres ahead of the player at which it starts and ends

  static void Describe(FieldTable& table);
};

class IDroneController {
 public:
  virtual ~IDroneController() = default;
  virtual void Init(std::vector<Vec3> path) = 0;
  virtual void Start(float duration, const Curve& easing) = 0;
};

// Flies along a smooth curve through its path, and then removes itself.
class DroneController : public Component, public IDroneController {
 public:
  Ref<SceneObject> model;  // what is seen of it
  Ref<Animator> animator;
  std::vector<std::string> animations;  // states, of which it plays one
  Ref<NodeSpline> spline;               // these two are without effect: it flies its path and never turns
  Quat targetRotation;

  void Init(std::vector<Vec3> path) override;
  void Start(float duration, const Curve& easing) override;

  static void Describe(FieldTable& table);

 private:
  std::vector<Vec3> _path;
};

// Launches one drone after the other. They are its children, so they and their flights end with it.
class DronesController : public Component {
 public:
  static constexpr float minSplineStep = 20;  // metres of road between two points of a path

  Ref<DroneController> dronePrefab;
  Vec2 instantiationRate;  // least and most seconds between two launches
  float maxSplineGap = 0;  // metres of world height, up or down, beyond which a path ends
  std::vector<std::shared_ptr<DroneSettings>> droneSettings;
  float random = 0;  // without effect

  // The local player has to have a car on the road.
  std::vector<Vec3> GetDronePath(int start, int end, const DroneSettings& settings) const;

  void OnStarted() override { StartRoutine(Launch()); }
  static void Describe(FieldTable& table);

 private:
  Routine Launch();
};

}  // namespace zr
