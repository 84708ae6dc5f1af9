#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "foundation/settings/collision_settings.h"
#include "platform/content/resources.h"

namespace zr {

class Material;
class Mesh;
struct CarVisualDamagePreset;

// The dents of a car. It keeps a damage value at each point of a coarse grid over the car, seen from above, and the
// body's shader crumples each vertex by the value that it interpolates from the corners of its box.
class CarVisualDamage : public Component {
 public:
  using DamageType = CarVisualDamageSettings::DamageType;
  using Materials = std::span<const std::shared_ptr<Material>>;

  static constexpr int BoxesNumberX = 2, BoxesNumberZ = 3;
  static constexpr size_t VertexNumber = (BoxesNumberX + 1) * (BoxesNumberZ + 1);
  static constexpr Bounds CoolBounds{{0, 0.6f, 0.35f}, {0.73f, 0.46f, 1.95f}};

  // How a dented surface is roughened.
  struct Noise {
    float scale = 8;                  // bumps for each metre
    float positionAmplitude = 0.02f;  // metres
    float normalAmplitude = 0.2f;
    Vec3 scaleVector = Vec3::One(), amplitudeVector = Vec3::One(), indentation = Vec3::One();

    void Apply(Materials materials) const;
    static void Describe(FieldTable& table);
  };

  // Damage runs out over `areaSize` metres, and no point stays below `wholeCarMinDamage`. Ignored before the start.
  void AddDamage(const Vec3& worldPosition, DamageType type, float areaSize, float damage,
                 float wholeCarMinDamage);
  void ClearDamage();
  const std::array<float, VertexNumber>& Damage() const { return _damage; }  // 0..1, in rows from the tail
  const Bounds& GetBounds() const { return _bounds; }

  // --- preparing content ---
  void CopyFrom(const CarVisualDamage& source);
  static void Prepare(SceneObject& car);
  // Writes into each vertex's green its box, and into blue and alpha its place across and along that.
  static void ProcessGeometry(std::span<Mesh* const> meshes);

  void OnStarted() override;
  void OnEnabled() override { PushGrid(); }
  static void Describe(FieldTable& table);

 private:
  void PushGrid() const;

  std::shared_ptr<CarVisualDamagePreset> _preset;  // goes before `_noise`
  Noise _noise;
  Bounds _bounds = CoolBounds;  // in the car's frame

  std::vector<std::shared_ptr<Material>> _materials;
  std::array<float, VertexNumber> _damage{};
  std::array<Vec2, VertexNumber> _vertices;  // x and z
  bool _hasStarted = false;
};

struct CarVisualDamagePreset : Asset {
  CarVisualDamage::Noise noise;

  void Apply(CarVisualDamage::Materials materials) const { noise.Apply(materials); }
  static void Describe(FieldTable& table) { table.Field("noise", &CarVisualDamagePreset::noise); }
};

}  // namespace zr
