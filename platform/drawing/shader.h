#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

class Texture;

// One named value of a material, or a global one.
struct ShaderValue {
  int id;  // Shader::ValueId
  Vec4 value;
  std::shared_ptr<Texture> texture;

  static const ShaderValue* Find(const std::vector<ShaderValue>& values, int id);
  static ShaderValue& Make(std::vector<ShaderValue>& values, int id);
};

// A program for the graphics card: content/<path>.glsl, with a part below "#vertex" and one below "#fragment". Both
// begin with content/shaders/common.glsl, which declares what the renderer itself sets. Compiled when first used.
class Shader : public Asset {
 public:
  std::string vertex, fragment;

  Shader();
  ~Shader() override;

  // Names are numbered once, so that setting values every frame compares no text.
  static int ValueId(std::string_view name);
  static std::string_view ValueName(int id);

  // Values that every material sees unless it has its own of that name.
  static void SetGlobal(int id, const Vec4& value);
  static void SetGlobal(int id, std::shared_ptr<Texture> texture);
  static const ShaderValue* FindGlobal(int id);

 private:
  friend struct Gpu;
  mutable std::shared_ptr<struct DeviceShader> _device;
};

}  // namespace zr
