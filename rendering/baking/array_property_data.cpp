/*
 * Sorts arrays of six types into the three kinds that it stores, floats, vectors of four and
 * matrices, and sets them on a material by name. Initialize only stores; the material gets the
 * values when Apply runs, as it does on enabling.
 */
#include "rendering/baking/array_property_data.h"

#include <bit>
#include <cstring>

#include "platform/drawing/material.h"

namespace zr {

template struct Registered<ArrayPropertyData>;

void ArrayPropertyData::Initialize(std::shared_ptr<Material> material, std::span<const Property> properties) {
  _material = std::move(material);
  // A second call replaces the arrays of the first.
  _floatArray.clear();
  _vectorArray.clear();
  _matrixArray.clear();
  for (const Property& property : properties) {
    const auto store = [&]<class T>(const std::vector<T>& values) {
      if constexpr (std::is_same_v<T, float>) {
        _floatArray.push_back({property.name, values});
      } else if constexpr (std::is_same_v<T, Matrix>) {
        // Kept as plain floats, bit for bit, which needs a Matrix of exactly 16 floats; Apply
        // turns them back.
        auto& matrices = _matrixArray.emplace_back(property.name).values;
        for (const Matrix& matrix : values) matrices.push_back(std::bit_cast<StoredMatrix>(matrix));
      } else {
        auto& vectors = _vectorArray.emplace_back(property.name).values;
        for (const T& value : values) {
          // Starts as zeros, and the copy covers only the value's own size: a Vec2 of 1, 2 becomes
          // 1, 2, 0, 0. No type here may be larger than four floats.
          std::array<float, 4> parts{};
          std::memcpy(parts.data(), &value, sizeof value);
          vectors.push_back(std::bit_cast<Vec4>(parts));
        }
      }
    };
    std::visit(store, property.values);
  }
}

void ArrayPropertyData::Apply(const std::shared_ptr<Material>& material) const {
  if (!material) return;
  for (const auto& [name, values] : _floatArray) material->SetArray(name, values);
  for (const auto& [name, values] : _vectorArray) material->SetArray(name, values);
  for (const auto& [name, values] : _matrixArray) {
    std::vector<Matrix> matrices;
    for (const StoredMatrix& stored : values) matrices.push_back(std::bit_cast<Matrix>(stored));
    material->SetArray(name, matrices);
  }
}

void ArrayPropertyData::Describe(FieldTable& table) {
  using A = ArrayPropertyData;
  table.Field("_material", &A::_material).Field("_floatArray", &A::_floatArray);
  table.Field("_vectorArray", &A::_vectorArray).Field("_matrixArray", &A::_matrixArray);
}

}  // namespace zr
