#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/resources.h"

namespace zr {

class Texture;

// A program for the graphics card: content/<path>.glsl, with a part below "#vertex" and one below "#fragment". Both
// begin with content/shaders/common.glsl, which declares what the renderer itself sets. Compiled when first used.
class Shader : public Asset {
 public:
  std::string vertex, fragment;

  Shader();
  ~Shader() override;

  // Named values are numbered once, so that setting them every frame costs no text comparison.
  static int ValueId(std::string_view name);
  static std::string_view ValueName(int id);

  // Values that every material sees, unless it has its own of that name.
  static void SetGlobal(int id, const Vec4& value);
  static void SetGlobal(int id, std::shared_ptr<Texture> texture);
  static Vec4 Global(int id);

 private:
  friend class Device;
  std::shared_ptr<struct DeviceShader> _device;
};

}  // namespace zr
