/*
 * Turns a shading into the state of the graphics card for one draw: a program, its values, its
 * textures and the render state. Bind works out the keyword bits, fetches or compiles the program
 * for them, looks up what that program reads and sets the render state last. Programs stay with
 * their shader, one for each pair of keywords and pass, until the device is opened again.
 * LookAlike and LookOf use the same lookup to compare or fingerprint draws, and since they may
 * compile as well, they too need a current context.
 */
#include <epoxy/gl.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <tuple>
#include <utility>

#include "platform/core/log.h"
#include "platform/drawing/backend/gpu.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/cubemap.h"
#include "platform/scene/fingerprint.h"

namespace zr {

int Gpu::device = 0;

namespace {

constexpr int longestLog = 2000;  // characters

// What stands in for a shader that doesn't compile. It depends on no file, since any of them may be the broken one.
constexpr const char* standInVertex = R"(#version 300 es
layout(std140) uniform Frame { mat4 worldToClip; };
layout(location = 0) in vec3 position;
layout(location = 4) in vec4 x;
layout(location = 5) in vec4 y;
layout(location = 6) in vec4 z;
void main() {
  vec4 p = vec4(position, 1.0);
  gl_Position = worldToClip * vec4(dot(x, p), dot(y, p), dot(z, p), 1.0);
})";
constexpr const char* standInFragment = R"(#version 300 es
out mediump vec4 fragment;
void main() { fragment = vec4(1.0, 0.0, 1.0, 1.0); })";

// 0 when it fails; then `log` tells why.
unsigned CompileText(GLenum stage, const char* text, std::string& log) {
  const unsigned made = glCreateShader(stage);
  glShaderSource(made, 1, &text, nullptr);
  glCompileShader(made);
  GLint good = 0;
  glGetShaderiv(made, GL_COMPILE_STATUS, &good);
  if (good) return made;
  char buffer[longestLog] = "";
  glGetShaderInfoLog(made, sizeof buffer, nullptr, buffer);
  log = buffer;
  glDeleteShader(made);
  return 0;
}

// Takes over both stages. 0 when it fails.
unsigned Link(unsigned vertex, unsigned fragment, std::string_view path) {
  // With a failed stage there is nothing to link. OpenGL ignores the deletion of name 0, so the
  // clean-up below needs no check.
  unsigned program = vertex && fragment ? glCreateProgram() : 0;
  if (program) {
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    GLint good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (!good) {
      char log[longestLog] = "";
      glGetProgramInfoLog(program, sizeof log, nullptr, log);
      LogError("content/{0}.glsl: {1}", path, log);
      glDeleteProgram(std::exchange(program, 0));
    }
  }
  // A stage that is attached to a program lives on until the program is deleted, so this gives up
  // just our own hold on it.
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  return program;
}

// Drivers begin a message with "0:12(5):", "ERROR: 0:12:" or "0(12)". 0 when it is none of these.
size_t FirstLineOf(const std::string& log) {
  size_t line = 0;
  const size_t start = log.find_first_of("0123456789");
  // In "ERROR: 0:12:" the scan starts at the first digit, skips the number 0 and the colon, and
  // reads 12. If the pattern breaks off earlier, `line` stays 0.
  if (start != log.npos) std::sscanf(log.c_str() + start, "%*d%*[:(]%zu", &line);
  return line;
}

bool IsSampler(GLenum type) { return type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE; }

// Lists once what the linked program reads, so that later draws needn't ask the driver. The
// program must be current here, because glUniform1i writes to the current one.
void FindValues(DeviceProgram& program) {
  glUseProgram(program.name);
  const GLuint block = glGetUniformBlockIndex(program.name, "Frame");
  if (block != GL_INVALID_INDEX) glUniformBlockBinding(program.name, block, 0);
  GLint count = 0;
  glGetProgramiv(program.name, GL_ACTIVE_UNIFORMS, &count);
  // A sampler reads unit 0 until it is told otherwise, so the shadow map needs no call of its own.
  int unit = 1;  // unit 0 belongs to the shadow map
  for (GLint i = 0; i < count; ++i) {
    char buffer[100];
    GLint size = 0;
    GLenum type = 0;
    glGetActiveUniform(program.name, static_cast<GLuint>(i), sizeof buffer, nullptr, &size, &type, buffer);
    const GLint location = glGetUniformLocation(program.name, buffer);
    if (location < 0 || type == GL_SAMPLER_2D_SHADOW) continue;  // of the frame's block, or the shadow map
    const std::string_view name = buffer;
    // Arrays are reported as "name[0]", and cutting at the bracket gives the name they are set by.
    // Without a bracket the whole name is kept.
    program.values.push_back({ShaderId(name.substr(0, name.find('['))), location, type, size, unit});
    // The unit is stored in the program for good, so a draw has only to bind the texture there.
    // Other types don't use up a unit.
    if (IsSampler(type)) glUniform1i(location, unit++);
  }
}

void SetTexture(const DeviceProgram::Value& wanted, const Texture* texture) {
  static const Cubemap blackCube;
  const bool wantsCube = wanted.type == GL_SAMPLER_CUBE;
  // A cube map for a flat sampler, or the reverse, is treated like a missing texture, since OpenGL
  // can't bind it to the other kind.
  const bool fits = texture && wantsCube == (dynamic_cast<const Cubemap*>(texture) != nullptr);
  unsigned name = fits ? Gpu::Use(*texture) : 0;
  if (!name) name = wantsCube ? Gpu::Use(blackCube) : Gpu::Use(*Texture::White());
  // Must come after Use, which may upload something and then leaves another unit active.
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(wanted.unit));
  glBindTexture(wantsCube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D, name);
}

// Elements that nobody has set are zero, and matrices the identity, whatever the last material left there.
void SetArray(const DeviceProgram::Value& wanted, const ShaderValue* value) {
  // Numbers per element: an array of 3 matrices needs 48, one of 3 vectors needs 12.
  const size_t floats = wanted.type == GL_FLOAT_MAT4 ? 16 : wanted.type == GL_FLOAT ? 1 : 4;
  const size_t needed = floats * static_cast<size_t>(wanted.count);
  std::span<const float> numbers = value ? value->numbers : std::span<const float>();
  if (numbers.size() < needed) {
    static std::vector<float> padded;  // keeps its memory from call to call
    // `numbers` still points into the value's own memory here, not into `padded`, so overwriting
    // the old contents is harmless.
    padded.assign(numbers.begin(), numbers.end());
    const Matrix identity;
    // Goes on where the given numbers end. With one matrix given of two, index 16 is m[0][0] and
    // gets 1, 17 is m[0][1] and gets 0, and 21 is m[1][1] and gets 1.
    for (size_t i = padded.size(); i < needed; ++i)
      padded.push_back(floats == 16 ? identity.m[i / 4 % 4][i % 4] : 0);
    numbers = padded;
  }
  // The count is the shader's, so numbers beyond the end of its array are ignored.
  if (wanted.type == GL_FLOAT_MAT4)
    glUniformMatrix4fv(wanted.location, wanted.count, GL_FALSE, numbers.data());
  if (wanted.type == GL_FLOAT_VEC4) glUniform4fv(wanted.location, wanted.count, numbers.data());
  if (wanted.type == GL_FLOAT) glUniform1fv(wanted.location, wanted.count, numbers.data());
}

void SetValue(const DeviceProgram::Value& wanted, const ShaderValue* value) {
  if (IsSampler(wanted.type)) return SetTexture(wanted, value ? value->texture.get() : nullptr);
  if (wanted.count > 1 || wanted.type == GL_FLOAT_MAT4) return SetArray(wanted, value);
  // The driver shortens an array of which a shader uses only the first element.
  float v[4] = {};
  // Up to four of its numbers, with zeros for those it lacks; if it has none, its plain value. A
  // value that is missing altogether sends zeros, so nothing remains from the draw before.
  if (value && !value->numbers.empty())
    std::copy_n(value->numbers.begin(), std::min(value->numbers.size(), std::size(v)), v);
  else if (value)
    std::memcpy(v, &value->value, sizeof v);
  switch (wanted.type) {
    case GL_FLOAT: return glUniform1fv(wanted.location, 1, v);
    case GL_FLOAT_VEC2: return glUniform2fv(wanted.location, 1, v);
    case GL_FLOAT_VEC3: return glUniform3fv(wanted.location, 1, v);
    case GL_FLOAT_VEC4: return glUniform4fv(wanted.location, 1, v);
    // Integers and booleans take the first component as a whole number.
    default: return glUniform1i(wanted.location, ToInt(v[0]));
  }
}

// The first source that has the value wins, and null sources are passed over. Null means that none
// has it, and the caller decides about defaults.
const ShaderValue* FindValue(const Shading& shading, int id) {
  const ShaderValue* value = nullptr;
  for (const ShaderValues* values : shading.values)
    if (values && !value) value = values->Find(id);
  return value;
}

bool HaveSameState(const Material& a, const Material& b) {
  const auto stateOf = [](const Material& material) {
    const Material::Stencil& stencil = material.stencil;
    // Has to cover whatever SetState reads from a material. A field left out here would let two
    // draws share a call, and the second would be drawn with the state of the first.
    return std::tuple(material.blend, material.cull, material.writesDepth, material.testsDepth,
                      material.writesColor, material.addsGlow, material.depthOffset, material.Queue(),
                      stencil.test, stencil.reference, stencil.mask, stencil.writes);
  };
  return stateOf(a) == stateOf(b);
}

void SetFlag(GLenum flag, bool on) { on ? glEnable(flag) : glDisable(flag); }

void SetBlend(const Material& material, bool keepsAlpha) {
  using Blend = Material::Blend;
  const Blend blend = material.blend;
  SetFlag(GL_BLEND, blend != Blend::Opaque);
  if (blend == Blend::Opaque) return;
  // What the shader puts out is multiplied by `source`, what is already there by `below`, and the
  // two are added. Multiply thus gives new * old + 0, Add gives new * alpha + old, and Alpha gives
  // new * alpha + old * (1 - alpha).
  const GLenum source = blend == Blend::Multiply        ? GL_DST_COLOR
                        : blend == Blend::Premultiplied ? GL_ONE
                                                        : GL_SRC_ALPHA;
  const GLenum below = blend == Blend::Multiply ? GL_ZERO
                       : blend == Blend::Add    ? GL_ONE
                                                : GL_ONE_MINUS_SRC_ALPHA;
  // With factors 0 and 1 the target's alpha stays as it is, and a glowing material adds its own to
  // it. Otherwise Alpha takes its alpha at full weight: 0.5 drawn over 0 leaves 0.5, where the
  // colour's factor would leave 0.25.
  if (keepsAlpha)
    glBlendFuncSeparate(source, below, material.addsGlow ? GL_ONE : GL_ZERO, GL_ONE);
  else
    glBlendFuncSeparate(source, below, blend == Blend::Alpha ? GL_ONE : source, below);
}

void SetStencil(const Material& material, bool isUsed) {
  using Test = Material::Stencil::Test;
  const Material::Stencil& stencil = material.stencil;
  const bool tests = stencil.test != Test::Always;
  // An opaque material that tests nothing also writes its reference, and so replaces the mark of
  // whatever it covers.
  const bool writes = stencil.writes || (!tests && material.blend == Material::Blend::Opaque);
  // OpenGL writes no stencil while the test is off, so a material that just writes needs it on as
  // well, with GL_ALWAYS.
  SetFlag(GL_STENCIL_TEST, isUsed && (tests || writes));
  if (!isUsed) return;
  glStencilFunc(!tests                        ? GL_ALWAYS
                : stencil.test == Test::Equal ? GL_EQUAL
                                              : GL_NOTEQUAL,
                stencil.reference, stencil.mask);
  // The mark is replaced where both the stencil and the depth test pass; hidden pixels keep
  // theirs.
  glStencilOp(GL_KEEP, GL_KEEP, writes ? GL_REPLACE : GL_KEEP);
  glStencilMask(stencil.mask);
}

void SetState(const Material& material, TargetRules rules) {
  SetBlend(material, rules.keepsAlpha);
  SetStencil(material, rules.usesStencil);
  SetFlag(GL_CULL_FACE, material.cull != Material::Cull::None);
  glCullFace(material.cull == Material::Cull::Front ? GL_FRONT : GL_BACK);
  // While the depth test is off, OpenGL writes no depth either. A material that writes without
  // testing therefore turns it on and lets everything pass.
  SetFlag(GL_DEPTH_TEST, material.testsDepth || material.writesDepth);
  glDepthFunc(material.testsDepth ? GL_LEQUAL : GL_ALWAYS);
  glDepthMask(material.writesDepth);
  glColorMask(material.writesColor, material.writesColor, material.writesColor, material.writesColor);
  SetFlag(GL_POLYGON_OFFSET_FILL, material.depthOffset != 0);
  // The first number grows with the slope of the surface, the second is a constant step. A
  // positive offset moves the surface away from the camera.
  glPolygonOffset(material.depthOffset, 2 * material.depthOffset);
}

}  // namespace

DeviceProgram::~DeviceProgram() {
  if (device == Gpu::device) glDeleteProgram(name);
}

// The first place, for a section's block, stays empty, and lookups skip it. The shading borrows
// its pointers, so the material and the block must outlive it.
Shading Shading::Of(const Material& material, const ShaderValues* block, int pass) {
  return {material.UsedShader().get(), &material, {nullptr, block, &material, &Shader::Globals()}, pass};
}

unsigned Gpu::Compile(const Shader& shader, Shader::Stage stage, uint64_t keywords, int pass) {
  const bool isVertex = stage == Shader::Stage::Vertex;
  // The version has to be the very first line of the text, so the defines go between it and the
  // shader's own lines.
  std::string text =
      Format("#version 300 es\nprecision highp float;\nprecision highp int;\n#define {0}\n#define PASS {1}\n",
             isVertex ? "VERTEX" : "FRAGMENT", pass);
  // Bit i stands for the shader's keyword i, as in KeywordsOf.
  for (size_t i = 0; i < shader._keywords.size(); ++i)
    if (keywords >> i & 1) text += Format("#define {0} 1\n", ShaderId(shader._keywords[i]).Name());
  // By line number.
  std::vector<const Shader::Line*> origins(static_cast<size_t>(std::ranges::count(text, '\n')) + 1);
  for (const Shader::Line& line : shader._lines) {
    if (line.stage != stage && line.stage != Shader::Stage::Both) continue;
    text.append(line.text).push_back('\n');
    origins.push_back(&line);
  }

  std::string log;
  if (const unsigned made = CompileText(isVertex ? GL_VERTEX_SHADER : GL_FRAGMENT_SHADER, text.c_str(), log))
    return made;
  const Shader::Line* origin = origins[std::min(FirstLineOf(log), origins.size() - 1)];
  const bool isIncluded = origin && !shader._files[origin->file].empty();
  LogError("content/{0}:{1}: the shader {2} doesn't compile: {3}",
           isIncluded ? "shaders/" + shader._files[origin->file] : shader.path + ".glsl",
           origin ? origin->number : 0, shader.Name(), log);
  return 0;
}

uint64_t Gpu::KeywordsOf(const Shading& shading) {
  static const int blended = ShaderId("BLENDED");
  uint64_t keywords = 0;
  // A keyword is on if any source switches it on; BLENDED also follows from the blend mode. The
  // bits leave room for 64 keywords.
  for (size_t i = 0; i < shading.shader->_keywords.size(); ++i) {
    const int keyword = shading.shader->_keywords[i];
    bool on = keyword == blended && shading.state->blend != Material::Blend::Opaque;
    for (const ShaderValues* values : shading.values) on = on || (values && values->HasKeyword(keyword));
    keywords |= static_cast<uint64_t>(on) << i;
  }
  return keywords;
}

const DeviceProgram& Gpu::Use(const Shader& shader, uint64_t keywords, int pass) {
  auto& programs = shader._programs;
  // The list is emptied as a whole, so its programs all belong to one opening of the device and
  // the first can speak for the rest.
  if (!programs.empty() && programs[0]->device != device) programs.clear();
  for (const auto& program : programs)
    if (program->keywords == keywords && program->pass == pass) return *program;

  // The list holds pointers, so a reference handed out earlier stays good when the list grows. The
  // entry is kept even if compiling fails, which spares a broken shader from being compiled and
  // logged with every draw.
  DeviceProgram& program = *programs.emplace_back(std::make_unique<DeviceProgram>());
  program.keywords = keywords;
  program.pass = pass;
  program.device = device;
  const unsigned vertex = Compile(shader, Shader::Stage::Vertex, keywords, pass);
  // After a failed vertex stage the fragment stage isn't tried, so one mistake in a shared line is
  // reported once.
  program.name =
      Link(vertex, vertex ? Compile(shader, Shader::Stage::Fragment, keywords, pass) : 0, shader.path);
  if (std::string log; !program.name)
    program.name = Link(CompileText(GL_VERTEX_SHADER, standInVertex, log),
                        CompileText(GL_FRAGMENT_SHADER, standInFragment, log), shader.path);
  if (program.name) FindValues(program);
  std::string names;
  for (size_t i = 0; i < shader._keywords.size(); ++i)
    if (keywords >> i & 1) names.append(" ").append(ShaderId(shader._keywords[i]).Name());
  LogWarning("Compiled {0}, pass {1}{2}", shader.path, pass, names);
  return program;
}

bool Gpu::LookAlike(const Shading& a, const Shading& b) {
  const uint64_t keywords = KeywordsOf(a);
  if (a.shader != b.shader || a.pass != b.pass || keywords != KeywordsOf(b) ||
      !HaveSameState(*a.state, *b.state))
    return false;
  // Asks just for values that this program reads, so a difference in one it doesn't use won't keep
  // two draws apart. A value that is set in one and missing in the other counts as different, even
  // if it equals the default.
  return std::ranges::all_of(
      Use(*a.shader, keywords, a.pass).values, [&](const DeviceProgram::Value& wanted) {
        const ShaderValue *one = FindValue(a, wanted.id), *other = FindValue(b, wanted.id);
        return one == other || (one && other && one->value == other->value &&
                                one->numbers == other->numbers && one->texture == other->texture);
      });
}

Gpu::Look Gpu::LookOf(const Shading& shading, const ShaderValues& defaults) {
  const DeviceProgram& program = Use(*shading.shader, KeywordsOf(shading), shading.pass);
  Fingerprint places, rest;
  // The program's name stands for shader, keywords and pass together.
  rest.Add(program.name).Add(shading.state->Queue());
  for (const DeviceProgram::Value& wanted : program.values) {
    const ShaderValue* value = FindValue(shading, wanted.id);
    // Defaults count as well, so a change in them changes the look.
    if (!value) value = defaults.Find(wanted.id);
    if (!value) continue;
    places.AddBytes(value->numbers.data(), value->numbers.size() * sizeof(float));
    rest.Add(value->value);
    // This version also moves on when a render texture becomes the target again, not just when
    // pixels are changed.
    if (value->texture) rest.Add(VersionOf(*value->texture));
  }
  return {places.Value(), rest.Value()};
}

bool Gpu::Bind(const Shading& shading, const ShaderValues& defaults, TargetRules rules) {
  if (!shading.shader) return false;
  const DeviceProgram& program = Use(*shading.shader, KeywordsOf(shading), shading.pass);
  if (!program.name) return false;
  glUseProgram(program.name);
  // Values stay in a program from one draw to the next, so all of them are set again, including
  // those that no source has.
  for (const DeviceProgram::Value& wanted : program.values) {
    const ShaderValue* value = FindValue(shading, wanted.id);
    SetValue(wanted, value ? value : defaults.Find(wanted.id));
  }
  // Comes after the values, because looking up a render texture may create it, and that changes
  // the colour mask.
  SetState(*shading.state, rules);
  return true;
}

}  // namespace zr
