#pragma once

#include <array>
#include <string_view>

#include "graphics/car_look/paint/car_paint_settings.h"

namespace zr {

class CarWheelPhysics;
class CarWheelsFrictionVfx;
class MeshRenderer;

enum class WheelsOrientation { Forward, Right, Left };

// Draws a car's four wheels as one mesh with two materials: the first for brakes and supports, which only steer, and
// the second for tyres and rims, which also spin. The mesh holds the wheels where they rest; each vertex names its wheel
// in u and its detail in v, and the shader moves it with that wheel's matrix.
class CarWheels : public Component {
 public:
  static constexpr size_t WheelCount = 4, DetailCount = 4, StaticDetailCount = 2, DynamicDetailCount = 2;
  static constexpr std::array<std::string_view, DetailCount> detailToNodeName = {"brake", "support", "tire",
                                                                                 "rim"};
  static constexpr std::array<int, DetailCount> detailToMaterialIndex = {0, 0, 1, 1},
                                                detailToMaterialID = {0, 1, 0, 1};
  static constexpr std::array<std::string_view, WheelCount> wheelToNodeName = {"wheel_fl", "wheel_fr",
                                                                               "wheel_rl", "wheel_rr"};
  static constexpr std::array<bool, WheelCount> wheelToFlip = {true, false, true,
                                                               false};  // the left nodes face backwards

  // Smooths a wheel's roll angle over the last physics steps, for frames that lie between them.
  class RollAngleFilter {
   public:
    static constexpr size_t Size = 4;
    static constexpr float Weight = 1.0f / Size, UpperLimit = 20 * pi;

    explicit RollAngleFilter(float radians = 0) { _valuesFixedUpdate.fill(radians); }
    void Push(float radians);  // a jump of more than half of UpperLimit is taken as a wrap
    float Extrapolate(float shareOfStep) const;

   private:
    std::array<float, Size + 1> _valuesFixedUpdate;  // oldest first
  };

  void ShowWheels(bool show);
  void SetWheelsOrientation(WheelsOrientation orientation);  // for a car that stands on display
  void SetOutlineMaterial(std::shared_ptr<Material> staticMaterial, std::shared_ptr<Material> dynamicMaterial,
                          Ref<MeshRenderer> renderer);
  Matrix RestToWorld(size_t wheel) const;  // moves the mesh's wheel to where its node is now
  void CopyFrom(const CarWheels& source);

  // --- the matrices of the wheels that are being drawn; all cars share them ---
  static void SetBatchData(Material& material);
  static void SetCustomData(size_t wheel, const Vec4& values);  // in the bottom row of its matrix
  static void SetBatchData2(Material& material);                // a spare matrix with a row for each wheel
  static void SetCustomData2(size_t wheel, const Vec4& values);

  // --- how far the picture of each wheel is smeared, in degrees ---
  void InitDeltaAngles();
  const std::array<float, WheelCount>& DeltaAngles() const { return _deltaAngles; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStep() override;
  void OnVisible() override { ShowOutline(true); }
  void OnInvisible() override { ShowOutline(false); }
  void OnBeforeRender(Camera& camera) override;
  static void Describe(FieldTable& table);

 private:
  struct Materials {
    std::shared_ptr<Material> fixed, spinning;
  };

  void Init();
  void FillConstants(const Materials& materials) const;
  void ShowOutline(bool show) const;

  std::array<Ref<SceneObject>, WheelCount> _batchTransforms;
  std::array<Vec3, WheelCount> _restPositions;  // in the mesh
  CarPaintSettings::Details _carPaintSettingsStatic, _carPaintSettingsDynamic;
  // Notes for tools, which the game doesn't read.
  std::vector<Vec3> _wheelScales;
  int _wheelsVertexCount = 0;
  float _wheelSpinSpeedForPreview = 0;

  std::array<Ref<CarWheelPhysics>, WheelCount> _wheels;  // none on a car that only stands
  std::array<RollAngleFilter, WheelCount> _rollAngles;
  std::array<float, WheelCount> _deltaAngles{};
  Materials _materials, _outlineMaterials;
  Ref<MeshRenderer> _meshRenderer, _outlineMeshRenderer;
  Ref<CarWheelsFrictionVfx> _frictionVfx;  // only in a race
};

}  // namespace zr
