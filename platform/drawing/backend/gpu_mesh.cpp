/*
 * Keeps a mesh's copy on the graphics card in step with the mesh itself. Use compares the version
 * it last uploaded with the mesh's own and returns at once when they match; otherwise it fills the
 * buffers again and lays out the inputs. What was made under an earlier opening of the device
 * counts as lost: it is made anew, and its old names are not deleted.
 */
#include <epoxy/gl.h>

#include <atomic>

#include "platform/drawing/backend/gpu.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/scene/fingerprint.h"

namespace zr {
namespace {

template <class T>
void Upload(GLenum kind, unsigned buffer, const std::vector<T>& data, GLenum use) {
  glBindBuffer(kind, buffer);
  glBufferData(kind, static_cast<GLsizeiptr>(data.size() * sizeof(T)), data.data(), use);
}

// An optional stream reads as zero unless every vertex has an entry in it.
template <class T>
void UploadStream(unsigned input, unsigned buffer, const std::vector<T>& data, size_t vertexCount,
                  GLenum use) {
  // A short stream would let a draw read past the end of its buffer, so the input is switched off
  // and takes the constant zero.
  if (data.empty() || data.size() < vertexCount) {
    glDisableVertexAttribArray(input);
    glVertexAttrib4f(input, 0, 0, 0, 0);
    return;
  }
  Upload(GL_ARRAY_BUFFER, buffer, data, use);
  Gpu::SetVertexInputs(sizeof(T), {{sizeof(T) / sizeof(float), GL_FLOAT, 0}}, input);
}

}  // namespace

Instance::Instance(const Matrix& pose, const Color& tint) : color(tint) {
  // Row i gathers entry i of all four columns, with the translation m[3][i] as its fourth number.
  // The matrix's last row is left out, which suits poses without perspective.
  for (int i = 0; i < 3; ++i) rows[i] = {pose.m[0][i], pose.m[1][i], pose.m[2][i], pose.m[3][i]};
}

DeviceMesh::~DeviceMesh() {
  if (device != Gpu::device) return;
  glDeleteVertexArrays(1, &vertexArray);
  glDeleteBuffers(static_cast<GLsizei>(buffers.size()), buffers.data());
}

void Gpu::SetVertexInputs(int bytesPerVertex, std::initializer_list<VertexInput> inputs, unsigned first) {
  for (const VertexInput& input : inputs) {
    glEnableVertexAttribArray(first);
    // Bytes are normalised, so 255 arrives in the shader as 1.
    glVertexAttribPointer(first++, input.size, input.type, input.type == GL_UNSIGNED_BYTE, bytesPerVertex,
                          reinterpret_cast<void*>(input.offset));
  }
}

uint32_t Gpu::NewVersion() {
  static std::atomic<uint32_t> last;
  return ++last;
}

uint64_t Gpu::VersionOf(const Mesh& mesh) { return mesh._version; }

const DeviceMesh& Gpu::Use(const Mesh& mesh) {
  std::shared_ptr<DeviceMesh>& held = mesh._device;
  // A copy of a mesh shares what the original has uploaded, until either changes.
  const bool isNew =
      !held || held->device != device || (held.use_count() > 1 && held->version != mesh._version);
  if (!isNew && held->version == mesh._version) return *held;
  if (isNew) {
    held = std::make_shared<DeviceMesh>();
    held->device = device;
    glGenVertexArrays(1, &held->vertexArray);
    glGenBuffers(static_cast<GLsizei>(held->buffers.size()), held->buffers.data());
  }
  held->version = mesh._version;

  const GLenum use = isNew ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW;
  // Has to be bound first, since the vertex array records the index buffer and the inputs that are
  // set after it.
  glBindVertexArray(held->vertexArray);
  Upload(GL_ELEMENT_ARRAY_BUFFER, held->buffers[0], mesh.indices, use);
  Upload(GL_ARRAY_BUFFER, held->buffers[1], mesh.vertices, use);
  SetVertexInputs(sizeof(Vertex), {{3, GL_FLOAT, offsetof(Vertex, position)},
                                   {3, GL_FLOAT, offsetof(Vertex, normal)},
                                   {2, GL_FLOAT, offsetof(Vertex, uv)},
                                   {4, GL_UNSIGNED_BYTE, offsetof(Vertex, color)}});
  // The vertex takes inputs 0 to 3 and the instances 4 to 7, so the loop leaves `input` at 8 and
  // the streams get 8, 9 and 10.
  unsigned input = firstInstanceInput;
  // The buffer of the instances is named with each draw call.
  for (; input < firstInstanceInput + instanceInputs; ++input) glVertexAttribDivisor(input, 1);
  UploadStream(input++, held->buffers[2], mesh.uvZw, mesh.vertices.size(), use);
  UploadStream(input++, held->buffers[3], mesh.uv2, mesh.vertices.size(), use);
  UploadStream(input, held->buffers[4], mesh.tangents, mesh.vertices.size(), use);
  return *held;
}

}  // namespace zr
