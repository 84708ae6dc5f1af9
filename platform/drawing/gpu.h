#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "platform/maths/maths.h"

// Inside of the drawing layer: what the graphics card holds for meshes, textures and shaders. Numbers are OpenGL's
// names. Everything is made when it is first drawn, again after a change, and again for another device.

namespace zr {

class Material;
class Mesh;
class RenderTexture;
class Shader;
class Texture;

struct DeviceMesh {
  unsigned vertexArray = 0, vertices = 0, indices = 0;
  uint32_t version = 0;
  int device = 0;  // which opening of the device made it
  ~DeviceMesh();
};

struct DeviceTexture {
  unsigned name = 0;
  unsigned frameBuffer = 0, depth = 0;  // of a render texture
  uint32_t version = 0;
  int device = 0;
  ~DeviceTexture();
};

struct DeviceShader {
  struct Value {
    int id;  // Shader::ValueId
    int location;
    int unit;  // of a texture, else -1
    int floats;
  };
  unsigned program = 0;  // 0 when it doesn't compile
  std::vector<Value> values;
  int device = 0;
  ~DeviceShader();
};

// One object in the buffer that every draw call reads: the rows of its local-to-world matrix and its tint.
struct Instance {
  Vec4 rows[3];
  Color color;
};

// One input of a vertex shader in a buffer of vertices.
struct VertexInput {
  int size;       // numbers
  unsigned type;  // GL_FLOAT, or GL_UNSIGNED_BYTE for 0..1
  size_t offset;  // bytes from the start of the vertex
};

struct Gpu {
  static int device;  // counts openings; 0 while closed

  static const DeviceMesh& Use(const Mesh& mesh);
  static unsigned Use(const Texture& texture);
  static const DeviceTexture& UseTarget(const RenderTexture& target);
  static const DeviceShader& Use(const Shader& shader);
  static void Close();  // frees what belongs to no asset

  // The inputs 0, 1, ... of the bound vertex array, from the bound buffer.
  static void SetVertexInputs(int bytesPerVertex, std::initializer_list<VertexInput> inputs);

  // Makes the material current: its program, values and state. False when its shader can't be used.
  static bool Bind(const Material& material, const std::shared_ptr<Shader>& otherwise);
  static void ForgetBound();  // at the start of a pass

  static std::shared_ptr<Texture> Read(unsigned frameBuffer, int width, int height);
};

}  // namespace zr
