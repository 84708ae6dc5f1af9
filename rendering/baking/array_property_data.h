#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Material;

// Arrays that were computed while a scene was baked. It sets them on their material whenever it is enabled.
class ArrayPropertyData : public Component {
 public:
  struct Property {
    std::string name;
    std::variant<std::vector<float>, std::vector<Vec2>, std::vector<Vec3>, std::vector<Vec4>,
                 std::vector<Color>, std::vector<Matrix>>
        values;
  };

  // Shorter vectors are filled up with zeros.
  void Initialize(std::shared_ptr<Material> material, std::span<const Property> properties);
  void Apply(const std::shared_ptr<Material>& material) const;

  void OnEnabled() override { Apply(_material); }
  static void Describe(FieldTable& table);

 private:
  template <class T>
  struct NamedArray {
    std::string name;
    std::vector<T> values;
    static void Describe(FieldTable& table) {
      table.Field("name", &NamedArray::name).Field("values", &NamedArray::values);
    }
  };
  using StoredMatrix = std::array<float, 16>;  // column by column

  std::shared_ptr<Material> _material;
  std::vector<NamedArray<float>> _floatArray;
  std::vector<NamedArray<Vec4>> _vectorArray;
  std::vector<NamedArray<StoredMatrix>> _matrixArray;
};

}  // namespace zr
