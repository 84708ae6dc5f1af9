#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "platform/scene/routine.h"

// Compiles shaders ahead of their first use, so that no frame of the game has to wait for the driver.
namespace zr {

class Material;
class Shader;

// A shader as a race draws it: each combination of keywords and pass is a program of its own.
struct ShaderVariant {
  std::shared_ptr<Shader> shader;
  std::vector<std::string> keywords;
  int pass = 0;

  static void Describe(FieldTable& table);
};

// Warms up its shaders once for the program, some in each frame. Further ones, in later scenes, do nothing.
// `./play --verbose` names each program that is compiled after that.
class ShaderCache : public Component {
 public:
  void WarmupAllShaders();  // at once

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Routine WarmupFrameByFrame();

  std::vector<ShaderVariant> _shaders;
};

// Warms up its shaders whenever it is created, and finds them by name.
class ShaderLibrary : public Component {
 public:
  void WarmupAllShaders();
  // Without "ShaderLibrary/"; none when it is unknown.
  std::shared_ptr<Shader> FindShader(std::string_view name);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<std::shared_ptr<Shader>> _shaders;

  std::vector<std::shared_ptr<Material>> _dummyMaterials;
  std::optional<std::map<std::string, std::shared_ptr<Shader>, std::less<>>> _dictionary;
};

}  // namespace zr
