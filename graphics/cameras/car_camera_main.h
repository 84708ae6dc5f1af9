#pragma once

#include <vector>

#include "foundation/maths/filters.h"
#include "graphics/cameras/car_camera.h"
#include "graphics/cameras/car_camera_random_wobbler.h"
#include "graphics/cameras/jitter.h"
#include "graphics/cameras/jump_fail_landing_effect.h"
#include "graphics/cameras/slo_mo_rotation.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/effects/player_camera_shake.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/track/road_position_static.h"
#include "race/track/spline_curve.h"
#include "rendering/post/vignette_params.h"

namespace zr {

class PostProcessor;

// An effect that hangs on the chase camera and shows what its car does, such as speed lines.
class CameraCarEffect {
 public:
  virtual ~CameraCarEffect() = default;
  virtual void AttachToCar(CarController& car, CarCamera& camera) = 0;
};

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

  // --- reactions ---
  struct SurfaceJitter {
    RoadSurfaceType surface = RoadSurfaceType::None;
    std::shared_ptr<PlayerCameraJitter> cameraJitter;
    static void Describe(FieldTable& table);
  };
  float roadIntersectionCheckDistance = 0.7f;  // metres within which the road lifts the camera
  float roadIntersectionMinDistance = 0.35f;   // metres of the greatest lift
  float nitroEffectFadeTime = 0.1f;            // seconds
  Color colorizeOnSingleNitro, colorizeOnDoubleNitro;
  VignetteParams vignetteOnSingleNitro, vignetteOnDoubleNitro;
  float speedOffsetOnSingleNitro = 50, speedOffsetOnDoubleNitro = 75;  // km/h

  void AddSloMoRotation(SceneObject& target, SceneObject& other,
                        std::shared_ptr<PlayerCameraSloMoRotation> settings) {
    _sloMoRotation.Start(target, other, std::move(settings));
  }

  // Gameplay reports its hits here. By design the chase camera stays steady: hits show as blur and waves instead.
  void AddShake(const PlayerCameraShake&) {}
  void AddLandingShake(const PlayerCameraShake&) {}
  void AddCameraShakeCollision(const Vec3& /*offset*/) {}
  void AddCameraCarShakeCollision(float /*direction*/) {}
  void AddCameraShakeWallCollision(float /*direction*/) {}
  void AddJumpFailLandingShake(float /*direction*/, float /*carSpeedKmh*/) {}

  CurvePointFast POI() const { return _pointOfInterest; }

  // While the player's car is hidden for its respawn. The first form reaches the race's current camera if it is one of
  // these; attaching unfreezes.
  static void Freeze(bool value);
  void Freeze() { _isFrozen = true; }
  void UnFreeze() { _isFrozen = false; }

  void OnCreated() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  void UpdateCamera(float dt, float dtUnscaled) override;
  void OnCarAttach() override;
  void OnCarSwitch() override;
  void OnCarDetach() override { Unsubscribe(); }

 private:
  static constexpr float filterStep = 0.005f;  // seconds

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

  // --- car_camera_main_reactions.cpp ---
  void UpdateJitter(float dt);
  Quat WithJitter(const Quat& rotation) const;
  Vec3 Wobble(float dt);
  void ApplySloMoRotation(float dtUnscaled, Vec3& position, Quat& rotation);
  Vec3 AirSwing(const Quat& rotation) const;
  Vec3 LiftOutOfRoad(const Vec3& position, const Quat& rotation);
  void UpdateBoostScreenEffects(float dt);
  void PlayDistortionWave() const;
  void Subscribe();
  void Unsubscribe();
  void AttachEffects();
  void OnNitroActivate(CarController& car);
  void OnNitroDeactivate(CarController& car);
  void OnSpeedUpZoneActivate(PowerUpReward type);
  void OnSpeedUpZoneDeactivate(PowerUpReward type);
  static void DescribeReactions(FieldTable& table);

  // --- settings ---
  std::vector<SurfaceJitter> _surfaceJitters;  // other surfaces are smooth
  std::shared_ptr<PlayerCameraJitter> _airJitter;
  CarCameraRandomWobbler _wobbler;
  Curve _horSwingInTheAir;      // over one period, 0..1
  float _horSwingScale = 0.5f;  // metres
  float _horSwingDuration = 1;  // seconds of a period
  PlayerCameraJumpFailLandingEffect _jumpFailLandingEffect;
  Ref<SceneObject> _vfxSpeedEffectObj, _vfxRoadSurfaceEffect;  // each has a CameraCarEffect; may be none
  bool _enableSpeedEffect = true, _enableRoadSurfaceEffect = true;
  std::shared_ptr<PlayerCameraShake> _shakeLanding, _shakeCollision, _shakeWallCollision;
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
  Jitter _jitter;
  float _jitterFactor = 0, _jitterAmp = 0;
  bool _actionCamera = false;
  SloMoRotation _sloMoRotation;
  ExpFilter _nitroEffectFactorOuter;  // strength of the boost's screen effects, 0..1
  ExpFilter _nitroEffectFactorInner;  // from the look of a single boost to that of a double one, 0..1
  Ref<PostProcessor> _affectedPost;   // shows those effects until this camera goes
  Ref<CarController> _subscribedCar;

  RoadPositionStatic::Sample _sample;  // the road 10 m ahead
};

}  // namespace zr
