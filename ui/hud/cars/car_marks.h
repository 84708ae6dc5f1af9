#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/pools/scene_object_pool.h"
#include "foundation/settings/race_stats_type.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class Animator;
class CarController;
class Image;
class Label;
class Sprite;
class UIBatchStateAnimation;

// Small marks that can stand on a car's plate. Each follows its car from Init on.

// The car's count towards the race's goal.
class CarHUDScore : public Component {
 public:
  Ref<Label> scoreLabel;
  Ref<SceneObject> icnKills, icnPoints, icnDrift;  // only the player's car shows one
  Ref<SceneObject> icnTokens;                      // only stored, and may be missing

  void Init(CarController& car);
  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<CarController> _car;
};

// A floating cell with points and their reason, which goes back to the pool after a while.
class HudPointsCell : public PoolObject {
 public:
  Ref<Label> message, points;
  Ref<Animator> animator;
  float lifeTime = 2;  // seconds

  Notification<HudPointsCell&> onCellDeactivate;

  void Init(const std::string& pointsText, const std::string& messageText, SceneObject& parent);
  void Init(SceneObject& parent);
  void Refresh(const std::string& pointsText, const std::string& messageText);
  void Refresh(const std::string& pointsText);

  void Activate() override;
  void Deactivate() override;
  bool IsActive() const override { return IsActiveAndEnabled(); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::optional<double> _expiry;  // game time; none while it is in the pool
};

// Shows a cell for each of the player's gains in score.
class CarHUDGetPoints : public Component {
 public:
  Ref<SceneObject> grid;
  Ref<HudPointsCell> cellPrefab;
  int maxRecords = 3;

  void Init(CarController& car);
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnStatsChange(const std::string& participantId, RaceStatsType type, int amount);
  void MakeRoom();

  Ref<CarController> _car;
  std::vector<Ref<HudPointsCell>> _activeCels;
};

// Marks an opponent who leads by score.
class CarHUDLeaderMark : public Component {
 public:
  Ref<SceneObject> mark;

  void Init(CarController& car);

  static void Describe(FieldTable& table);
};

// Marks the car that the player is meant to hunt.
class CarHUDNemesisMark : public Component {
 public:
  Ref<SceneObject> mark;

  void Init(CarController& car);

  static void Describe(FieldTable& table);
};

class CarHUDLevel : public Component {
 public:
  Ref<SceneObject> carLevelContainer;
  Ref<Label> levelTxt;

  void SetCarLevel(int level) const;
  void Show(bool show) const { carLevelContainer->SetActive(show); }

  static void Describe(FieldTable& table);
};

// The helmet of a bot.
class CarAvatarController : public Component {
 public:
  Ref<Image> image;

  void Setup(std::shared_ptr<Sprite> sprite, bool isBot) const;
  void Show(bool show) const;

  static void Describe(FieldTable& table);
};

// Keeps a batched group of graphics over an object of the scene, at the same size however far that is, and fades it out
// while the object is out of range or hidden.
class HUDWorldToUI : public Component {
 public:
  Ref<SceneObject> target, uiSubject;
  float minCameraDistance = 3, maxCameraDistance = 80;  // metres
  Ref<UIBatchStateAnimation> uiBatchAnimation;
  bool checksOcclusion = true;
  std::vector<std::string> occludingLayers;  // none: it is always in sight
  float targetYOffset = 0.5f;                // metres
  int framesPerCast = 1;                     // the instances take turns

  void OnEnabled() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  bool IsInSight(const Vec3& eye);

  int _scriptID = 0;
  bool _lastCastResult = true;
};

}  // namespace zr
