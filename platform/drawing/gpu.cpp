/*
 * Turns meshes, textures, render targets and shaders into OpenGL objects when they are first
 * needed. An asset holds a shared record of its objects, and the Use methods compare the record's
 * device number, and its version where it has one, to decide whether to return it, refill it or
 * make another. Bind builds on them: it fetches the shader and its textures through Use, then sets
 * uniforms and state. It remembers what it bound in variables of this file, so after OpenGL's
 * state was changed elsewhere, ForgetBound has to come before the next Bind. A current OpenGL
 * context is needed throughout.
 */
#include "platform/drawing/gpu.h"

#include <epoxy/gl.h>

#include <unordered_set>

#include "platform/core/log.h"
#include "platform/drawing/material.h"
#include "platform/drawing/mesh.h"
#include "platform/drawing/shader.h"
#include "platform/drawing/texture.h"

namespace zr {

int Gpu::device = 0;

namespace {

// Uploads bind their texture here, so that they don't replace one that Bind has just put on a
// lower unit.
constexpr GLenum uploadUnit = GL_TEXTURE15;  // materials use the ones below

// Only compared by address, never read through.
const Material* boundMaterial = nullptr;
unsigned boundProgram = 0;
unsigned whiteTexture = 0;

// Puts the version line first, as GLSL demands, then defines VERTEX or FRAGMENT so that the text
// that follows can tell the stages apart. Returns 0 after logging the card's message, and the
// caller tests for that.
unsigned CompileStage(GLenum stage, const std::string& common, const std::string& text,
                      const std::string& name) {
  const std::string all = "#version 300 es\nprecision highp float;\nprecision highp int;\n" +
                          std::string(stage == GL_VERTEX_SHADER ? "#define VERTEX\n" : "#define FRAGMENT\n") +
                          common + text;
  const GLchar* source = all.c_str();
  const unsigned made = glCreateShader(stage);
  glShaderSource(made, 1, &source, nullptr);
  glCompileShader(made);
  GLint good = 0;
  glGetShaderiv(made, GL_COMPILE_STATUS, &good);
  if (good) return made;
  std::string log(2000, 0);
  GLsizei length = 0;
  glGetShaderInfoLog(made, 2000, &length, log.data());
  log.resize(static_cast<size_t>(length));
  LogError("Shader {0}: {1}", name, log);
  glDeleteShader(made);
  return 0;
}

// Lists the uniforms that Bind has to fill and gives textures their units in the order in which
// OpenGL reports them: two plain samplers get units 1 and 2. The program must be current for
// glUniform1i, and boundProgram is kept in step with that.
void FindValues(DeviceShader& made) {
  glUseProgram(made.program);
  boundProgram = made.program;
  GLint count = 0;
  glGetProgramiv(made.program, GL_ACTIVE_UNIFORMS, &count);
  int unit = 1;  // unit 0 belongs to the shadow map
  for (GLint i = 0; i < count; ++i) {
    char name[100];
    GLint size = 0;
    GLenum type = 0;
    glGetActiveUniform(made.program, static_cast<GLuint>(i), sizeof name, nullptr, &size, &type, name);
    const GLint location = glGetUniformLocation(made.program, name);
    if (location < 0 || type == GL_SAMPLER_2D_SHADOW) continue;  // of the frame's block; the shadow map
    const int floats = type == GL_FLOAT ? 1 : type == GL_FLOAT_VEC2 ? 2 : type == GL_FLOAT_VEC3 ? 3 : 4;
    const bool isTexture = type == GL_SAMPLER_2D;
    made.values.push_back({Shader::ValueId(name), location, isTexture ? unit : -1, floats});
    // A program keeps its uniforms, so the unit is written once here and Bind only has to put the
    // texture on it.
    if (isTexture) glUniform1i(location, unit++);
  }
}

void SetBlend(Material::Blend blend) {
  if (blend == Material::Blend::Opaque) {
    glDisable(GL_BLEND);
    return;
  }
  glEnable(GL_BLEND);
  switch (blend) {
    case Material::Blend::Add: glBlendFunc(GL_SRC_ALPHA, GL_ONE); break;
    case Material::Blend::Multiply: glBlendFunc(GL_DST_COLOR, GL_ZERO); break;
    case Material::Blend::Premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
    // Alpha has factors of its own so that coverage adds up: 0.5 over 0.5 gives 0.5 + 0.5 * 0.5 =
    // 0.75. With the colour's factors it would be 0.5 * 0.5 + 0.5 * 0.5 = 0.5.
    default: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  }
}

void SetFlag(GLenum flag, bool on) { on ? glEnable(flag) : glDisable(flag); }

}  // namespace

DeviceMesh::~DeviceMesh() {
  // Names from another opening of the device may by now belong to other objects, so they are left
  // alone.
  if (device != Gpu::device) return;
  glDeleteVertexArrays(1, &vertexArray);
  glDeleteBuffers(1, &vertices);
  glDeleteBuffers(1, &indices);
}

DeviceTexture::~DeviceTexture() {
  if (device != Gpu::device) return;
  glDeleteTextures(1, &name);
  if (frameBuffer) glDeleteFramebuffers(1, &frameBuffer);
  if (depth) glDeleteRenderbuffers(1, &depth);
}

DeviceShader::~DeviceShader() {
  // OpenGL ignores program 0, so a shader that failed needs no check.
  if (device == Gpu::device) glDeleteProgram(program);
}

// The place in the list is the input's index in the shader. Bytes are normalized, so 255 arrives
// as 1.0. The offset travels as a pointer because OpenGL reads it as a distance into the bound
// array buffer.
void Gpu::SetVertexInputs(int bytesPerVertex, std::initializer_list<VertexInput> inputs) {
  GLuint index = 0;
  for (const VertexInput& input : inputs) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index++, input.size, input.type, input.type == GL_UNSIGNED_BYTE, bytesPerVertex,
                          reinterpret_cast<void*>(input.offset));
  }
}

const DeviceMesh& Gpu::Use(const Mesh& mesh) {
  std::shared_ptr<DeviceMesh>& held = mesh._device;
  if (!held || held->device != device) {
    held = std::make_shared<DeviceMesh>();
    held->device = device;
    // One behind, so that the check below finds the new buffers out of date and fills them. A
    // version of 0 wraps around and still differs.
    held->version = mesh._version - 1;
    glGenVertexArrays(1, &held->vertexArray);
    glGenBuffers(1, &held->vertices);
    glGenBuffers(1, &held->indices);
    glBindVertexArray(held->vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, held->vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, held->indices);
    SetVertexInputs(sizeof(Vertex), {{3, GL_FLOAT, offsetof(Vertex, position)},
                                     {3, GL_FLOAT, offsetof(Vertex, normal)},
                                     {2, GL_FLOAT, offsetof(Vertex, uv)},
                                     {4, GL_UNSIGNED_BYTE, offsetof(Vertex, color)}});
    for (GLuint index = 4; index < 8; ++index) {  // an Instance each: the buffer is named with each draw call
      glEnableVertexAttribArray(index);
      // Advances the input once per instance instead of once per vertex.
      glVertexAttribDivisor(index, 1);
    }
  }
  if (held->version != mesh._version) {
    const GLenum use = held->version == mesh._version - 1 ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW;
    held->version = mesh._version;
    // The vertex array remembers its index buffer but not the array buffer, so only the latter is
    // bound again.
    glBindVertexArray(held->vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, held->vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.vertices.size() * sizeof(Vertex)),
                 mesh.vertices.data(), use);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.indices.size() * 4),
                 mesh.indices.data(), use);
  }
  return *held;
}

// Returns the texture's name after bringing it up to date. Filter and wrap are read only after an
// upload, so a new setting takes hold with the texture's next version.
unsigned Gpu::Use(const Texture& texture) {
  if (const auto* target = dynamic_cast<const RenderTexture*>(&texture)) return UseTarget(*target).name;
  std::shared_ptr<DeviceTexture>& held = texture._device;
  const bool isNew = !held || held->device != device;
  if (isNew) {
    held = std::make_shared<DeviceTexture>();
    held->device = device;
    glGenTextures(1, &held->name);
  }
  if (!isNew && held->version == texture._version) return held->name;
  held->version = texture._version;
  const int width = texture.Width(), height = texture.Height();
  // With fewer pixels than its size asks for there is nothing to send, and the texture keeps what
  // it has on the card. The version is already noted, so this isn't tried again until the next
  // change.
  if (texture.pixels.size() < static_cast<size_t>(width) * static_cast<size_t>(height)) return held->name;
  glActiveTexture(uploadUnit);
  glBindTexture(GL_TEXTURE_2D, held->name);
  Rect& part = texture._changed;
  // A new texture has no storage yet, which glTexSubImage2D would need, so it is sent whole
  // whatever part has changed.
  if (isNew || part.width >= static_cast<float>(width)) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 texture.pixels.data());
  } else {
    const int x = ToInt(part.x), y = ToInt(part.y);
    // Lets OpenGL step over whole rows of the picture while it reads a narrower part. In a picture
    // 256 wide, a part at x 10, y 2 starts at pixel 2 * 256 + 10 = 522.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, width);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, ToInt(part.width), ToInt(part.height), GL_RGBA, GL_UNSIGNED_BYTE,
                    texture.pixels.data() + y * width + x);
    // The row length holds for later uploads too, and they expect tightly packed rows.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
  }
  part = {};
  const bool smooth = texture.filter != Texture::Filter::Nearest,
             mipmaps = texture.filter == Texture::Filter::Mipmaps;
  // An upload changes only the largest level, so the smaller ones are made again from it.
  if (mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                  mipmaps  ? GL_LINEAR_MIPMAP_NEAREST
                  : smooth ? GL_LINEAR
                           : GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
  const GLint wrap = texture.wrap == Texture::Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  return held->name;
}

// A changed target gets a whole new record, since storage from glTexStorage2D can't be resized.
// Letting go of the old record frees its objects once nobody else holds it.
const DeviceTexture& Gpu::UseTarget(const RenderTexture& target) {
  std::shared_ptr<DeviceTexture>& held = target._device;
  if (held && held->device == device && held->version == target._version) return *held;
  held = std::make_shared<DeviceTexture>();
  held->device = device;
  held->version = target._version;
  // OpenGL refuses storage with a side of 0.
  const int width = std::max(target.Width(), 1), height = std::max(target.Height(), 1);
  glGenTextures(1, &held->name);
  glActiveTexture(uploadUnit);
  glBindTexture(GL_TEXTURE_2D, held->name);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  // The filter for enlarging is linear by default and needs no call.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glGenFramebuffers(1, &held->frameBuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, held->frameBuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, held->name, 0);
  if (target.HasDepth()) {
    glGenRenderbuffers(1, &held->depth);
    glBindRenderbuffer(GL_RENDERBUFFER, held->depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, held->depth);
  }
  return *held;
}

// The record is kept even when compiling or linking fails, with program 0, so a broken shader is
// reported once per device rather than with each draw. It has no version: new text in the shader
// doesn't replace a record that is already held.
const DeviceShader& Gpu::Use(const Shader& shader) {
  std::shared_ptr<DeviceShader>& held = shader._device;
  if (held && held->device == device) return *held;
  held = std::make_shared<DeviceShader>();
  held->device = device;
  const std::string common = Resources::ReadFile("shaders/common.glsl").value_or("");
  const unsigned vertex = CompileStage(GL_VERTEX_SHADER, common, shader.vertex, shader.path);
  // Compiled even when the vertex stage failed, so that the errors of both are logged together.
  const unsigned fragment = CompileStage(GL_FRAGMENT_SHADER, common, shader.fragment, shader.path);
  if (vertex && fragment) {
    held->program = glCreateProgram();
    glAttachShader(held->program, vertex);
    glAttachShader(held->program, fragment);
    glLinkProgram(held->program);
    GLint good = 0;
    glGetProgramiv(held->program, GL_LINK_STATUS, &good);
    if (good) {
      const GLuint block = glGetUniformBlockIndex(held->program, "Frame");
      // Binding point 0 is where the frame's buffer is read from. A shader that doesn't use the
      // block has no index for it.
      if (block != GL_INVALID_INDEX) glUniformBlockBinding(held->program, block, 0);
      FindValues(*held);
    } else {
      char log[2000] = "";
      glGetProgramInfoLog(held->program, sizeof log, nullptr, log);
      LogError("Shader {0}: {1}", shader.path, log);
      glDeleteProgram(held->program);
      held->program = 0;
    }
  }
  // A linked program no longer needs its stages. OpenGL ignores the 0 of a stage that failed.
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  return *held;
}

// The white texture has no asset whose record would free it. It must go while the context still
// exists, and what was bound is forgotten because a later device may hand out the same program
// numbers.
void Gpu::Close() {
  glDeleteTextures(1, &whiteTexture);
  whiteTexture = 0;
  ForgetBound();
}

void Gpu::ForgetBound() {
  boundMaterial = nullptr;
  boundProgram = 0;
}

// Looks for a value in the material first, then among the global ones, and falls back to a default
// Vec4 or a white texture. White leaves a colour unchanged when a shader multiplies by it.
bool Gpu::Bind(const Material& material, const std::shared_ptr<Shader>& otherwise) {
  const std::shared_ptr<Shader>& chosen = material.shader ? material.shader : otherwise;
  if (!chosen) return false;
  const DeviceShader& shader = Use(*chosen);
  if (!shader.program) return false;
  // Only address and program are compared, so values changed since the last Bind reach the card
  // after ForgetBound or after another material was bound.
  if (boundMaterial == &material && boundProgram == shader.program) return true;
  if (boundProgram != shader.program) glUseProgram(boundProgram = shader.program);

  for (const DeviceShader::Value& wanted : shader.values) {
    const ShaderValue* value = material.Find(wanted.id);
    if (!value) value = Shader::FindGlobal(wanted.id);
    if (wanted.unit >= 0) {
      // Use may upload and switch the active unit, so it has to run before the unit of this value
      // is chosen.
      unsigned name = value && value->texture ? Use(*value->texture) : 0;
      if (!name) {
        if (!whiteTexture) {
          const uint32_t white = 0xFFFFFFFF;
          glGenTextures(1, &whiteTexture);
          glActiveTexture(uploadUnit);
          glBindTexture(GL_TEXTURE_2D, whiteTexture);
          glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
          // The default filter expects mipmaps, without which this texture would be incomplete.
          glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        }
        name = whiteTexture;
      }
      glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(wanted.unit));
      glBindTexture(GL_TEXTURE_2D, name);
      continue;
    }
    const Vec4 v = value ? value->value : Vec4();
    switch (wanted.floats) {
      case 1: glUniform1f(wanted.location, v.x); break;
      case 2: glUniform2f(wanted.location, v.x, v.y); break;
      case 3: glUniform3f(wanted.location, v.x, v.y, v.z); break;
      default: glUniform4f(wanted.location, v.x, v.y, v.z, v.w);
    }
  }
  SetBlend(material.blend);
  SetFlag(GL_CULL_FACE, material.cull != Material::Cull::None);
  glCullFace(material.cull == Material::Cull::Front ? GL_FRONT : GL_BACK);
  // OpenGL writes no depth while the test is off. A material that writes without testing therefore
  // keeps it on, with a comparison that always passes.
  SetFlag(GL_DEPTH_TEST, material.testsDepth || material.writesDepth);
  glDepthFunc(material.testsDepth ? GL_LEQUAL : GL_ALWAYS);
  // The mask also governs glClear, so depth can't be cleared while it is off.
  glDepthMask(material.writesDepth);
  // Noted last, when program, values and state are in place.
  boundMaterial = &material;
  return true;
}

// Waits until the card has finished drawing. Rows arrive from the bottom up, the new texture must
// have room for width * height pixels, and the frame buffer stays bound for reading.
std::shared_ptr<Texture> Gpu::Read(unsigned frameBuffer, int width, int height) {
  auto texture = std::make_shared<Texture>(width, height);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frameBuffer);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, texture->pixels.data());
  return texture;
}

}  // namespace zr
