#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "platform/drawing/shader.h"
#include "platform/maths/maths.h"

namespace zr {

// A shader with its named values: numbers, colours and textures. Shared by all that hold it; make a copy to change it
// for one object. A value that was never set reads as the global one, then as zero.
class Material : public Asset {
 public:
  enum class Blend { Opaque, Alpha, Add, Multiply, Premultiplied };
  enum class Cull { Back, Front, None };

  std::shared_ptr<Shader> shader;  // none: content/shaders/lit
  Blend blend = Blend::Opaque;
  Cull cull = Cull::Back;
  bool writesDepth = true;
  bool testsDepth = true;
  bool castsShadow = true;
  int order = 0;  // lower is drawn first; within one order opaque before blended

  void Set(int id, const Vec4& value);
  void Set(int id, float value) { Set(id, Vec4{value, 0, 0, 0}); }
  void Set(int id, const Color& value) { Set(id, Vec4{value.r, value.g, value.b, value.a}); }
  void Set(int id, std::shared_ptr<Texture> texture);
  template <class V>
  void Set(std::string_view name, V value) {
    Set(Shader::ValueId(name), value);
  }

  const ShaderValue* Find(int id) const { return ShaderValue::Find(_values, id); }
  Vec4 Get(int id) const;
  float GetNumber(std::string_view name) const { return Get(Shader::ValueId(name)).x; }
  Color GetColor(std::string_view name) const;
  std::shared_ptr<Texture> GetTexture(std::string_view name) const;

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  struct StoredValue {
    std::string name;
    std::vector<float> numbers;  // one to four
    std::shared_ptr<Texture> texture;
    static void Describe(FieldTable& table);
  };

  std::vector<StoredValue> _stored;
  std::vector<ShaderValue> _values;
};

}  // namespace zr
