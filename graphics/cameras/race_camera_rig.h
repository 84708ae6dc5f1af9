/*
 * Declares the single object that stands behind three interfaces of the race, for choosing
 * cameras, for the start sequence and for shakes, so that their users depend on none of the camera
 * classes.
 */
#pragma once

#include <memory>

#include "foundation/startup/singletons.h"
#include "race/upward/looks/camera_shakes.h"
#include "race/upward/looks/race_cameras.h"
#include "race/upward/looks/start_cameras.h"

namespace zr {

// A forward declaration is enough, since a shared_ptr may hold an incomplete type.
class CarCamerasAsset;

// Gives the race of its scene a set of cameras.
class RaceCameraRig : public SingletonDestructible<RaceCameraRig>,
                      public RaceCameras,
                      public StartCameras,
                      public CameraShakes {
 public:
  // Must be set before the first SelectCamera, which uses it without a test.
  std::shared_ptr<CarCamerasAsset> cameras;

  // Empty when no camera exists, even if a type is still remembered.
  std::optional<TypeCarCamera> CurrentCameraType() const override;
  void SelectCamera(TypeCarCamera type, bool fadeIn) override;
  Ref<SceneObject> CurrentCameraObject() const override;
  void AttachToCar(CarController& car) override;
  bool IsMainCamera() const override;
  // Offsets on top of the main camera's own pose; each call replaces all three.
  void SetMainCameraAdditives(float horizontalDegrees, float distance, float verticalDegrees) override;
  void FreezeMainCamera(bool freeze) override;

  void SetFlyAroundPosition(const Vec3& position) override;
  void SkipStaticTeamFlyAround() override;
  bool IsCountdownCamera() const override;

  void AddShake(const PlayerCameraShake& shake) override;
  void AddLandingShake(const PlayerCameraShake& shake) override;
  void AddJumpFailLandingShake(float direction, float carSpeedKmh) override;
  void AddCameraShakeCollision(const Vec3& offset) override;
  void AddCameraCarShakeCollision(float direction) override;
  void AddCameraShakeWallCollision(float direction) override;

  // Registers the rig under its interfaces, so it has to run before they are used.
  void Init() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
