#pragma once

#include <memory>
#include <string>

#include "platform/maths/curve.h"
#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class Animator;
class Material;
class Renderer;

// Raises the damage that the car's touch deals. Meanwhile a part of its body, the hull, flies off to the camera and
// fades; at the end it flies back, and only then the damage is as before.
class CarAbilityVeilstrike : public ComponentAbility {
 public:
  // A flight between the hull's place on the car, at 0, and a place before the camera, at 1.
  struct SplineItem {
    float seconds = 0.5f;
    Curve alpha;  // the fade value along it
    Vec3 movementDirectionOnCar;
    Vec3 pointOnCamera, movementDirectionOnCamera, eulersRotationOnCamera;  // in the camera's frame
    std::string startTrigger, endTrigger;                                   // of the animator; may be empty
    static void Describe(FieldTable& table);
  };

  // The value of the phantom material that receives the fade.
  struct MaterialPropertySetter {
    enum class MaterialPropertyType { Float, Vector, Color };  // a colour receives nothing
    std::string name;
    MaterialPropertyType type = MaterialPropertyType::Float;
    int component = 0;  // of a vector, 0 to 3; the others become 0

    void Set(Material& material, float value) const;
    static void Describe(FieldTable& table);
  };

  Ref<SceneObject> movingObject;  // the hull, with a renderer
  SplineItem shootOffTheHull, returnTheHullBack;
  std::shared_ptr<Material> phantomBodyMaterial;
  MaterialPropertySetter materialPropertySetter;
  float damageMultyplier = 1.5f;
  Ref<Animator> animator;

  void Setup() override;
  void Init() override { RefuseInit(); }

  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  void Show(bool on) override;
  void ShowFailLook(bool) override {}

 private:
  Routine Fly(const SplineItem& spline, bool isBack);
  void PlaceHull(const SplineItem& spline, float t, const SceneObject& camera) const;
  void RestoreDamage();
  void Fire(const std::string& trigger) const;

  std::vector<std::shared_ptr<Material>> _originalMaterials;
  Vec3 _relativePositionOnCar;
  Quat _relativeRotationOnCar;
  std::optional<float> _savedScaleDamage;  // while the damage is raised
  Routine _flight;
};

}  // namespace zr
