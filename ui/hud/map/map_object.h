#pragma once

#include <vector>

#include "foundation/pools/scene_object_pool.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class AnchoredRect;
class Animator;
class CarController;
class ChalengeAbstract;
class Label;
class ShapeGraphic;

// A marker on the city map: a car, a roaming trap or a target of the campaign. It has an icon for everything that it
// can stand for, anchored at its lower left corner, and removes itself when that is gone.
class HudMapObject : public PoolObject {
 public:
  // The members' names are the triggers of the animators.
  enum class Mark {
    None,
    Our,
    Other,
    Nemesis,
    Leader,
    Destroyed,
    Target,
    Path,
    Boss,
    Gator,
    Phantom,
    Twinstack
  };
  struct MarkLook {
    Mark mark = Mark::None;
    Ref<AnchoredRect> icon;
    Ref<Animator> animator;
    static void Describe(FieldTable& table);
  };

  std::vector<MarkLook> looks;
  Ref<Label> textCampaignTarget, textCampaignPath;
  Ref<ShapeGraphic> lineCampaignPath;
  float lineWidth = 4;  // canvas units

  Notification<HudMapObject&> onDeactivate;

  void Init(Vec2 mapSize, CarController& car);
  void InitGator(Vec2 mapSize, SceneObject& gator);
  void InitBossCar(Vec2 mapSize, CarController& boss);
  void InitPhantomDog(Vec2 mapSize);
  void InitCampaignPoint(Vec2 mapSize, const Vec3& position, float realSeconds);
  // Until that has ended.
  void InitCampaignPoint(Vec2 mapSize, const Vec3& position, ChalengeAbstract& challenge);
  void InitCampaignPath(Vec2 mapSize, const Vec3& from, const Vec3& to, float realSeconds);

  void Activate() override { Object().SetActive(true); }
  void Deactivate() override;
  bool IsActive() const override { return Object().IsActive(); }
  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Begin(Vec2 mapSize, Mark mark, Ref<SceneObject> target);
  void UpdateMark(Mark mark);
  void UpdateCarIcons();
  Vec2 OnMap(const Vec3& position) const;
  void DrawLine(const std::vector<Vec3>& points) const;
  Routine DeactivateAfter(float realSeconds);

  Mark _mark = Mark::None;
  Vec2 _mapSize;  // canvas units
  Ref<AnchoredRect> _icon;
  Ref<SceneObject> _target;  // followed
  Ref<CarController> _targetCar;
  Ref<ChalengeAbstract> _challenge;
};

}  // namespace zr
