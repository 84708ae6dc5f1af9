#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/maths.h"
#include "platform/resources.h"

namespace zr {

class Shader;
class Texture;

// A shader with its named values: numbers, colours and textures. Shared by all that hold it; make a copy to change it
// for one object. A value that was never set reads as the shader's global one, then as zero.
class Material : public Asset {
 public:
  enum class Blend { Opaque, Alpha, Add, Multiply, Premultiplied };
  enum class Cull { Back, Front, None };

  std::shared_ptr<Shader> shader;    // none: content/shaders/lit
  Blend blend = Blend::Opaque;
  Cull cull = Cull::Back;
  bool writesDepth = true;
  bool testsDepth = true;
  bool castsShadow = true;
  int order = 0;                     // lower is drawn first; opaque before blended within one order

  void Set(int id, const Vec4& value);
  void Set(int id, float value) { Set(id, Vec4{value, 0, 0, 0}); }
  void Set(int id, const Color& value) { Set(id, Vec4{value.r, value.g, value.b, value.a}); }
  void Set(int id, std::shared_ptr<Texture> texture);
  template <class V>
  void Set(std::string_view name, V value) { Set(IdOf(name), value); }

  bool Has(int id) const { return Find(id) != nullptr; }
  Vec4 Get(int id) const;
  float GetNumber(std::string_view name) const { return Get(IdOf(name)).x; }
  Color GetColor(std::string_view name) const;
  std::shared_ptr<Texture> GetTexture(std::string_view name) const;

  std::shared_ptr<Material> Copy() const { return std::make_shared<Material>(*this); }

  void OnRestored() override;
  static void Describe(FieldTable& table);

 private:
  friend class Device;
  struct Value {
    std::string name;                // as stored
    std::vector<float> numbers;      // as stored: one to four
    std::shared_ptr<Texture> texture;
    int id = -1;
    Vec4 value;
    static void Describe(FieldTable& table);
  };
  static int IdOf(std::string_view name);
  const Value* Find(int id) const;
  Value& Make(int id);

  std::vector<Value> _values;
};

}  // namespace zr
