#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/resources.h"
#include "platform/drawing/shader_values.h"

namespace zr {

// A program for the graphics card: content/shaders/<name>.glsl, with a part below "#vertex" and one below "#fragment".
// Both begin with content/shaders/common.glsl, which declares what the renderer itself sets, and with what stands
// above "#vertex". Besides GLSL a file may hold:
//
//   #include "lighting.glsl"   another file under content/shaders/
//   #ifdef CAR_SHIELD          a keyword, as is every name in capitals that #ifdef, #ifndef or defined() asks for
//   #if PASS == 1              the number of the pass that is drawn
//   #tag Wireframe             lets cameras with that replacement tag draw its materials
//
// The keyword BLENDED is on for materials that are not opaque. Each combination of keywords and pass is compiled when it
// is first used. One that fails is logged with file and line, and draws in magenta.
class Shader : public Asset {
 public:
  enum class Stage { Both, Vertex, Fragment };

  Shader();
  ~Shader() override;

  static std::shared_ptr<Shader> Find(std::string_view name);   // "Postprocess/Compose"
  static std::shared_ptr<Shader> Parse(std::string_view text);  // faults show when it is compiled

  std::string_view Name() const;
  bool Declares(ShaderId value) const;
  bool HasTag(std::string_view tag) const;

  static int ValueId(std::string_view name) { return ShaderId(name); }
  static ShaderId MainColorId();    // "_Color", white unless it is set
  static ShaderId MainTextureId();  // "_MainTex"

  // What every material sees unless it has its own value of that name. They end with the world.
  static ShaderValues& Globals();

 private:
  friend struct Gpu;

  struct Line {
    std::string text;
    Stage stage;
    size_t file;  // in _files
    int number;
  };

  void Read(std::string_view text, const std::string& file, Stage& stage);
  void NoteNames(std::string_view line);

  std::vector<Line> _lines;
  std::vector<std::string> _files;  // under content/shaders/; the shader's own has no name here
  std::vector<int> _values, _keywords;
  std::vector<std::string> _tags;
  mutable std::vector<std::unique_ptr<struct DeviceProgram>> _programs;
};

}  // namespace zr
