#pragma once

#include <array>
#include <chrono>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/drawing/shader.h"

// Inside of the drawing layer: what the graphics card holds for meshes, textures and shaders. Numbers are OpenGL's
// names. Everything is made when it is first drawn, again after a change, and again for another device.
namespace zr {

class Material;
class Mesh;
class RenderTexture;

struct DeviceMesh {
  unsigned vertexArray = 0;
  std::array<unsigned, 5> buffers{};  // indices, vertices and the three optional streams
  uint32_t version = 0;
  int device = 0;  // which opening of the device made it
  ~DeviceMesh();
};

struct DeviceTexture {
  // How it is read, as last told to the graphics card.
  struct Sampling {
    int minFilter = 0, magFilter = 0, wrap = 0, anisotropy = 0, firstLevel = 0;
    bool operator==(const Sampling&) const = default;
  };

  unsigned name = 0;
  unsigned frameBuffer = 0, depth = 0;  // of a render texture
  // What is drawn into when it has several samples for each pixel.
  unsigned sampledBuffer = 0, sampledColor = 0;
  unsigned second = 0;        // the texture that is attached as its second target
  uint32_t drawings = 0;      // how often it has become the target
  bool isUnresolved = false;  // its samples are newer than its pixels
  bool hasLevels = false;
  Sampling sampling;
  uint32_t version = 0;
  int device = 0;
  ~DeviceTexture();
};

// A shader compiled for one pass and one set of keywords.
struct DeviceProgram {
  struct Value {
    int id;  // a ShaderId
    int location;
    unsigned type;
    int count;  // of an array's elements, else 1
    int unit;   // of a texture
  };

  uint64_t keywords = 0;  // one bit for each keyword that the shader knows
  int pass = 0;
  unsigned name = 0;  // 0 if even the fallback shader does not compile
  std::vector<Value> values;
  int device = 0;
  ~DeviceProgram();
};

// One object in the buffer that every draw call reads: the rows of its local-to-world matrix and its tint.
struct Instance {
  Instance(const Matrix& pose, const Color& tint);
  Vec4 rows[3];
  Color color;
  bool operator==(const Instance&) const = default;
};

// One input of a vertex shader in a buffer of vertices.
struct VertexInput {
  int size;       // numbers
  unsigned type;  // GL_FLOAT, or GL_UNSIGNED_BYTE for 0..1
  size_t offset;  // bytes from the start of the vertex
};

// The shader, render state and values of one draw call.
struct Shading {
  const Shader* shader = nullptr;
  const Material* state = nullptr;  // blending, culling, depth and stencil
  // Where values are looked up, in this order: the section's block, the renderer's block, the material, the globals.
  std::array<const ShaderValues*, 4> values{};
  int pass = 0;

  static Shading Of(const Material& material, const ShaderValues* block = nullptr, int pass = 0);
  auto operator<=>(const Shading&) const = default;
};

// What holds for all draw calls into one target.
struct TargetRules {
  bool usesStencil = false;  // some material tests it; otherwise nobody has to mark it
  bool keepsAlpha = false;   // blended materials leave the alpha as it is
  // The picture goes without what would be drawn later.
  std::chrono::steady_clock::time_point deadline = std::chrono::steady_clock::time_point::max();
};

struct Gpu {
  static int device;  // counts openings; 0 while closed
  static constexpr unsigned firstInstanceInput = 4, instanceInputs = 4;

  // --- gpu_mesh.cpp ---
  static const DeviceMesh& Use(const Mesh& mesh);
  // The inputs first, first + 1, ... of the bound vertex array, from the bound buffer.
  static void SetVertexInputs(int bytesPerVertex, std::initializer_list<VertexInput> inputs,
                              unsigned first = 0);

  // --- gpu_texture.cpp ---
  static unsigned Use(const Texture& texture);
  static DeviceTexture& UseTarget(const RenderTexture& target);
  // All of its pixels.
  static void BindTarget(const RenderTexture& target, const RenderTexture* second = nullptr);
  static void LimitTo(const Rect* pixels);  // all that is drawn next; null: the whole target
  // Colour, depth and stencil, between targets of one size.
  static void Copy(const RenderTexture& from, const RenderTexture& to, const Rect& pixels);
  static void Clear(const Color* color);  // depth, stencil and, when it is given, colour
  static void Discard(const RenderTexture& target, bool color, bool depth);
  static std::shared_ptr<Texture> Read(const RenderTexture& target);
  static void Read(const RenderTexture& target, const Rect& pixels,
                   std::vector<uint32_t>& picture);               // only these
  static std::vector<uint32_t> PixelsOf(const Texture& texture);  // none unless the graphics card holds it
  // For before a pass that reads what the last one has drawn. A software renderer would wait for that by itself, but only
  // after the pass's clear, for which its threads would have to wake once more. What is drawn while they rest can also be
  // read without a wait in later frames: see Painter::ReuseQueue.
  static void FinishPasses();

  // --- gpu_shader.cpp ---
  static uint64_t KeywordsOf(const Shading& shading);
  static const DeviceProgram& Use(const Shader& shader, uint64_t keywords, int pass);
  // Whether the shader finds the same values, and the same render state, in both.
  static bool LookAlike(const Shading& a, const Shading& b);
  // These change with anything that the shader reads, apart from the frame's block.
  struct Look {
    uint64_t places = 0;  // of the arrays, which tell where the parts of a thing stand
    uint64_t rest = 0;
  };
  static Look LookOf(const Shading& shading, const ShaderValues& defaults);
  // For each content of any mesh or texture another one, which no later one gets, even at the same address. Any thread.
  static uint32_t NewVersion();
  static uint64_t VersionOf(const Mesh& mesh);
  static uint64_t VersionOf(const Texture& texture);
  // Binds the program, its values and the render state. `defaults` supplies the values that no other source has.
  // Returns false if nothing can be drawn.
  static bool Bind(const Shading& shading, const ShaderValues& defaults, TargetRules rules = {});

 private:
  static void SetSampling(const Texture& texture, unsigned kind);
  static unsigned Compile(const Shader& shader, Shader::Stage stage, uint64_t keywords, int pass);
};

}  // namespace zr
