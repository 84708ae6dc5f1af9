#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

class Animator;
class CameraMover;
class CinematicCameraController;
class FreeViewCameraController;
class GiftCameraController;
class GiftCube;
class InputClick;
struct DissolveSettings;

// Runs the unboxing scene:
// 1. The player taps the box open. A skin has no box: its base car dissolves into it.
// 2. The camera flies around the car, until the player touches the screen.
// 3. The camera is handed to the player.
// Every box and every car gets a fresh copy of the scene.
class GiftManager : public Component {
 public:
  enum class State {
    PREVIEW,
    BOX,
    CAR,
    CINEMATIC_MOVE,
    CAMERA_RESETTING,
    ALL_UNLOCKED,
    CAMERA_MOVE_AFTER_LAST_UNLOCK
  };

  struct Callbacks {
    std::function<void()> onCompleteShow, onDestroyBox, onTapCube;  // each may be empty
  };

  static inline Notification<> onOpenGift, onFindTreasure, onFinishCameraResettingAfterBoxOpen,
      onCarRotationFirstTime;
  static inline Notification<const std::string& /*carName*/> onFinishCameraLastMove;

  static Ref<GiftManager> Instance();
  static void SetOnActivate(
      std::function<void()> action);  // runs once, when a manager is next created or enabled
  static void Clear();                // forgets the instance, that action and all listeners

  void SetState(State state);
  void SetBox(Callbacks callbacks);  // one that opens with a single tap
  void SetCar(schema::CarBaseId carBaseId, bool isSkin, Callbacks callbacks);
  void TapBox();  // from elsewhere on the screen
  Ref<SceneObject> CurrentCar() const { return _currentCar; }
  Ref<GiftCameraController> GetGiftCameraController() const { return _giftCameraController; }

  // No car has treasures.
  int TreasuresAllCount() const { return 0; }
  int TreasuresOpenedCount() const { return 0; }

  void MoveCameraForBoxPreview();
  void MoveCameraTowardBox();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void SetCarInternal(schema::CarBaseId carBaseId);
  void OnDestoyCube();
  Routine FocusOnAsync();
  Routine SkinUnpacking();
  Routine FlyAround();
  void SetFlying(bool flying);
  Routine ResetCameraParamsAsync();

  // --- settings ---
  Ref<GiftCameraController> _giftCameraController;
  Ref<FreeViewCameraController> _freeCameraController;
  Ref<CinematicCameraController> _cinematicCameraController;
  Ref<CameraMover> _cameraMover;
  Ref<InputClick> _inputClick;
  Ref<GiftCube> _giftCube;
  Ref<SceneObject> _carSlot, _boxHolder, _confettiForSkin, _tapMeArrow;
  std::shared_ptr<DissolveSettings> _disolveFadeOut, _disolveFadeIn;
  Ref<Animator> _animator;  // of the fly-arounds; the CameraProxy beside it is on while it is
  std::vector<std::string> _randomAnimations;
  int _numAnimations = 1;
  float _delayBetweenFlyArounds = 0, _delayBeforeFlyAround = 0;  // seconds
  float _finishCameraDistance = 4, _finishCameraPolar = 18.4f, _finishCameraAzimuth = 80;
  float _previewCameraDistance = 5, _previewCameraPolar = 18.4f, _previewCameraAzimuth = 80;

  // --- state ---
  Ref<SceneObject> _currentCar;
  schema::CarBaseId _carBaseId = schema::CarBaseId::None;
  bool _isSkin = false;
  Callbacks _callbacks;
};

// Takes two parts of the interface to itself when the gift opens.
class GiftUI : public Component {
 public:
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _carPerformanceScene, _progressScene;
};

}  // namespace zr
