#pragma once

#include "foundation/startup/singletons.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/scene/object.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/upward/car_plates.h"

namespace zr {

class CarController;
class CarEmotionController;
class CarHUDGetPoints;
class Image;
class Label;
class Participant;
class UIBatch;
class UIBatchStateAnimation;

// Shows an object of the scene only within a band of distances from a camera, and turns it as that is turned.
class SceneIntegratedHUDScaler : public Component {
 public:
  Ref<SceneObject> hud;
  float tooCloseToCamera = 3, visibilityDistance = 80;  // metres

  void AttachCamera(SceneObject& camera) { _cameraTransform = camera; }
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _cameraTransform;
};

class SceneIntegratedObjectHUDScaler : public SceneIntegratedHUDScaler {};

// An opponent's place and name. A new place shows only once it has held for a moment.
class CarHUDPlace : public Component {
 public:
  static constexpr float updateDelay = 0.5f;  // seconds

  Ref<UIBatch> uiBatch;             // draws all of it
  Ref<UIBatchStateAnimation> fade;  // for CarPlateArranger
  Ref<SceneObject> placeRoot;
  Ref<Image> teamHelmet;  // only stored, and may be missing
  Ref<Label> positionPlayer, nameLabel;
  Ref<Image> nameBkg, iconFrame;
  Color firstTeamColor{0, 0, 1, 1}, secondTeamColor{1, 0, 0, 1}, singleModeColor{0.5f, 0.5f, 0.5f, 1};
  float cutIfCloseToScreenBorder = 0;  // metres that a car has to be in front of the camera

  void SetTarget(Participant& participant);

  void OnCreated() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool ShouldBeDrawn() const;
  bool IsCarVisible(const CarController& car) const;
  static bool IsPlaceShown();
  void ShowPlace(bool show);

  Ref<Participant> _participant;
  DelayedValue<int> _delayedPlace{updateDelay};
};

// Who drives a car, on a panel in the colour of the team. For the intro of a team race.
class CarHUDTeam : public Component {
 public:
  struct Team {
    Ref<SceneObject> root;
    Ref<Label> playerName, carName, carRating, playerRank;
    Ref<Image> avatar;
    static void Describe(FieldTable& table);
  };

  Team blueTeam, orangeTeam;

  void Repaint(const TeamCompetitionManager::TeamPlayerPtr& player) const;  // hides both for none

  static void Describe(FieldTable& table);
};

// The plate that floats above a racing car.
class CarSceneIntegratedHUD : public Component {
 public:
  Ref<SceneIntegratedHUDScaler> sceneIntegratedHudScaler;
  Ref<CarHUDPlace> carHUDPlace;
  Ref<CarHUDTeam> carHUDTeam;
  bool showHudCarLevel = false;  // only stored

  static Ref<CarSceneIntegratedHUD> Of(Ref<CarController> car);  // none without a car or a plate
  void SetVisibleTeam(bool visible) const;
  void SetupHealthBarOnly(int /*health*/) const {}      // A plate has no bar; the goal shows the hits.
  Ref<CarEmotionController> EmotionController() const;  // always none: emotions have an object of their own

  void OnCreated() override;
  void OnStarted() override { MoveToPivot(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OnAttachParticipant();
  void MoveToPivot();

  Ref<CarController> _car;
};

// Gives every racing car of its scene a plate and a place for emotions, except on the race server.
class SceneIntegratedHUDManager : public SingletonDestructible<SceneIntegratedHUDManager>, public CarPlates {
 public:
  Ref<CarSceneIntegratedHUD> carSceneIntegratedHud;  // templates
  Ref<CarEmotionController> carEmotion;
  Ref<CarHUDGetPoints> carPoints;  // for the player's car

  void CreateHUD(CarController& car) override;
  void ShowHUD(CarController& car, bool show) override;
  void SetCamera(CarController& car, SceneObject& camera) override;
  void PlaceHUD(CarController& car, const Vec3& position, float scale) override;
  void SetupHealthBarOnly(CarController& car, int health) override;

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  void ShowPointsOver(CarController& car) const;
};

}  // namespace zr
