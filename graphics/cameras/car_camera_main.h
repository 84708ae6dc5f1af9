#pragma once

#include <vector>

#include "foundation/maths/filters.h"
#include "graphics/cameras/car_camera.h"
#include "race/track/road_position_static.h"
#include "race/track/spline_curve.h"

namespace zr {

// The chase camera. It follows a point that slides along the road with the car and turns with the road ahead rather
// than with the car's body, from behind and above, at a distance that grows with the speed.
//
// Lists by boost mode hold one value for each number of burning nitro capacities; a speed-up zone moves two entries on.
// They need at least two, and the last one is never used.
class CarCameraMain : public CarCamera {
 public:
  struct CameraSmoothOptions {
    float minVerticalRotate = -0.8f, maxVerticalRotate = 0.2f;  // of the pitch correction, in quarter turns
    float horizontalRotateScale = 2;                            // of the turn-in before its smooth step
    float horizontalRotateSmooth = 0.6f;                        // 0..1: how much the turn-in is damped
    float radiusForRaycast = 1.5f;  // metres, of the sphere that looks for obstacles
    float minVerticalRotateByObstacle = -0.5f, maxVerticalRotateByObstacle = 0;
    static void Describe(FieldTable& table);
  };

  // --- place ---
  Curve distanceToTarget;                 // metres behind the point over the speed in km/h
  float DistanceAdditive = 0;             // metres
  float angleOfCar = 0;                   // degrees above the point
  float VerticalRotationAdditive = 0;     // degrees
  float HorizontalRotationAdditive = 0;   // degrees about the point
  std::vector<float> heightOffset{0, 0};  // metres by which it goes down, by boost mode
  float heightOffsetAir = 0, heightOffsetAbility = 0;
  float targetOffsetForward = 0;  // metres by which it goes forward
  float targetOffsetForwardNitro = 0;
  float targetOffsetForwardDrift = 0, targetOffsetForwardAbility = 0;  // in addition
  float cameraPositionFilterTime = 0.25f;                              // seconds

  // --- picture ---
  float heightInClipSpace = 0;             // how far the point lies below the middle, 1 at the lower edge
  std::vector<float> fieldOfView{60, 60};  // degrees by boost mode
  float fieldOfViewAir = 140, fieldOfViewAbility = 140;
  float croppingOffsetY = 0, croppingScaleY = 1;

  CurvePointFast POI() const { return _pointOfInterest; }

  // While the player's car is hidden for its respawn. The first form reaches the race's current camera if it is one of
  // these; attaching unfreezes.
  static void Freeze(bool value);
  void Freeze() { _isFrozen = true; }
  void UnFreeze() { _isFrozen = false; }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 protected:
  void UpdateCamera(float dt, float dtUnscaled) override;
  void OnCarAttach() override;
  void OnCarSwitch() override {}  // filters and point stay
  void OnCarDetach() override {}

 private:
  // Mean of the last 20 values.
  class Filter {
   public:
    void Add(float value);
    float Value() const { return _value; }

   private:
    std::vector<float> _values;
    float _value = 0;
  };

  size_t IndexByBoost(size_t length) const;
  void UpdateTimeInAirAndLanding(float dt);
  bool IsLanding() const { return _timeLanding > 0 && _timeLanding < _landingBounceDuration; }
  void UpdateFieldOfView(float dt);
  void UpdateTargetOffset(float dt);
  Vec3 GetCameraPosition();

  void UpdatePointOfInteterest(float dt);
  CurvePointFast GetPointOfInterest(const Vec3& position, const Quat& rotation);
  CurvePointFast GetPointOfInterestOnProject(const Vec3& position, const Quat& rotation);
  void SmoothInterestPoint(CurvePointFast& point);
  float GetCorrectRotation(const Vec3& position, const Vec3& up) const;

  Vec3 TargetUp() const { return _pointOfInterest.Up(); }
  Vec3 TargetRight() const { return _pointOfInterest.Right(); }
  Vec3 TargetForward() const { return _pointOfInterest.Forward(); }

  // --- settings ---
  CurveFilter _heightOffsetFilt, _fovFilter, _targetOffsetFilter;
  float _poiRotationSpeed = 5;               // share of its way that the point turns in a second
  float _additionalAnglePower = 150;         // of the turn-in
  float _carFollowBodyDeflectionAngle = 20;  // degrees from the road beyond which the car's heading counts
  float _carVsRoadForwardRotationFollowRatio = 0.5f;  // 0 all the car's heading then, 1 all the road's
  float _axialRotationRate = 0.2f;                    // degrees of roll for each unit of steering
  float _landingBounceDuration = 1;                   // seconds
  CameraSmoothOptions _animOptions;

  // --- state ---
  CurvePointFast _pointOfInterest;
  ExpFilterVector3 _filteredTargetPosition, _filteredCameraPosition;
  Filter _filter;                          // of the turn-in, degrees
  float _timeInAir = 0, _timeLanding = 0;  // seconds; 0 when not
  uint32_t _maskLayerRoad = 0;
  bool _isFrozen = false;

  RoadPositionStatic::Sample _sample;  // the road 10 m ahead
};

}  // namespace zr
