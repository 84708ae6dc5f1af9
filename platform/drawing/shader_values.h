#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

class Texture;

// The name of a shader's value or keyword as a number. Making one from a text looks the name up, so code that runs
// every frame keeps it:
//
//   static const ShaderId glowId("_Glow");
class ShaderId {
 public:
  ShaderId(std::string_view name);
  ShaderId(const std::string& name) : ShaderId(std::string_view(name)) {}
  ShaderId(const char* name) : ShaderId(std::string_view(name)) {}
  ShaderId(int number) : _number(number) {}

  operator int() const { return _number; }
  std::string_view Name() const;

 private:
  int _number;
};

struct ShaderValue {
  int id;
  Vec4 value;
  std::vector<float> numbers;  // of a matrix or an array
  std::shared_ptr<Texture> texture;
};

// Named values and keywords for shaders: those of a material, those of one renderer or one draw (a property block), or
// the global ones. A shader takes each value from the first of block, material and globals that has it. One that
// nobody has is zero, the identity matrix, a white texture or a black cubemap. A keyword is on if any of them has it.
class ShaderValues {
 public:
  void Set(ShaderId id, const Vec4& value) { Make(id).value = value; }
  void Set(ShaderId id, float value) { Set(id, Vec4{value, 0, 0, 0}); }
  void Set(ShaderId id, const Vec3& value) { Set(id, Vec4{value.x, value.y, value.z, 0}); }
  void Set(ShaderId id, const Color& value) { Set(id, Vec4{value.r, value.g, value.b, value.a}); }
  void Set(ShaderId id, const Matrix& value) { SetArray(id, std::span(&value, 1)); }
  void Set(ShaderId id, std::shared_ptr<Texture> texture) { Make(id).texture = std::move(texture); }
  // The elements are copied. Shaders declare them as float[], vec4[] and mat4[].
  void SetArray(ShaderId id, std::span<const float> values);
  void SetArray(ShaderId id, std::span<const Vec4> values);
  void SetArray(ShaderId id, std::span<const Color> values);
  void SetArray(ShaderId id, std::span<const Matrix> values);
  void Remove(ShaderId id);

  const ShaderValue* Find(ShaderId id) const;
  Vec4 Get(ShaderId id) const;
  float GetNumber(ShaderId id) const { return Get(id).x; }
  Color GetColor(ShaderId id) const;
  Matrix GetMatrix(ShaderId id) const;
  std::shared_ptr<Texture> GetTexture(ShaderId id) const;

  void SetKeyword(ShaderId keyword, bool on);
  bool HasKeyword(ShaderId keyword) const;

  bool IsEmpty() const { return _values.empty() && _keywords.empty(); }
  void Clear();

 private:
  ShaderValue& Make(ShaderId id);
  void SetNumbers(ShaderId id, std::span<const std::byte> floats);

  std::vector<ShaderValue> _values;
  std::vector<int> _keywords;  // those that are on
};

using PropertyBlock = ShaderValues;

}  // namespace zr
