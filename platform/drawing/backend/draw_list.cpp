#include "platform/drawing/backend/draw_list.h"

#include <epoxy/gl.h>

#include <tuple>

#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"

namespace zr {
namespace {

// By its scale: its triangles turn the other way.
bool IsMirrored(const DrawList::Item& item) {
  const auto row = [&](int i) {
    return Vec3{item.instance.rows[i].x, item.instance.rows[i].y, item.instance.rows[i].z};
  };
  return Dot(Cross(row(0), row(1)), row(2)) < 0;
}

// The distance in two steps: what is near is drawn first and hides the rest, and equal meshes still share calls.
int DistanceBand(const DrawList::Item& item) {
  constexpr float near = 40;  // metres
  return item.distance < near ? 0 : 1;
}

auto CallOf(const DrawList::Item& item) {
  return std::tie(item.shading, item.mesh, item.firstIndex, item.indexCount);
}

bool IsDrawnEarlier(const DrawList::Item& a, const DrawList::Item& b) {
  const Material &first = *a.shading.state, &second = *b.shading.state;
  if (first.Queue() != second.Queue()) return first.Queue() < second.Queue();
  const bool isBlended = first.blend != Material::Blend::Opaque;
  if (isBlended != (second.blend != Material::Blend::Opaque)) return !isBlended;
  if (isBlended && a.distance != b.distance) return a.distance > b.distance;
  if (isBlended) return std::tie(a.mesh, a.firstIndex, a.shading) < std::tie(b.mesh, b.firstIndex, b.shading);
  if (DistanceBand(a) != DistanceBand(b)) return DistanceBand(a) < DistanceBand(b);
  return CallOf(a) != CallOf(b) ? CallOf(a) < CallOf(b) : a.distance < b.distance;
}

}  // namespace

DrawList::DrawList(const ShaderValues& defaults, Device::Figures& figures)
    : _defaults(defaults), _figures(figures) {
  glGenBuffers(1, &_buffer);
}

void DrawList::Add(const Shading& shading, const Mesh& mesh, int section, const Matrix& pose,
                   const Color& tint, float distance) {
  const auto [first, count] = mesh.IndexRange(section);
  if (count && shading.shader) _items.push_back({shading, &mesh, first, count, {pose, tint}, distance});
}

bool DrawList::TestsStencil() const {
  return std::ranges::any_of(_items, [](const Item& item) {
    return item.shading.state->stencil.test != Material::Stencil::Test::Always;
  });
}

void DrawList::Sort() {
  std::ranges::sort(_items, IsDrawnEarlier);
  _instances.clear();
  for (const Item& item : _items) _instances.push_back(item.instance);
  glBindBuffer(GL_ARRAY_BUFFER, _buffer);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_instances.size() * sizeof(Instance)),
               _instances.data(), GL_STREAM_DRAW);
}

void DrawList::Draw(TargetRules rules, int first, int end) const {
  const Shading* bound = nullptr;
  for (size_t at = 0, next; at < _items.size(); at = next) {
    const Item& item = _items[at];
    const auto sharesCall = [&](const Item& other) {
      return CallOf(item) == CallOf(other) && IsMirrored(item) == IsMirrored(other);
    };
    for (next = at + 1; next < _items.size() && sharesCall(_items[next]);) ++next;
    const int queue = item.shading.state->Queue();
    if (queue < first || queue >= end) continue;
    if ((!bound || *bound != item.shading) && !Gpu::Bind(item.shading, _defaults, rules)) continue;
    bound = &item.shading;
    DrawCall(at, next - at);
  }
}

void DrawList::DrawCall(size_t first, size_t count) const {
  const Item& item = _items[first];
  glBindVertexArray(Gpu::Use(*item.mesh).vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, _buffer);
  for (unsigned i = 0; i < Gpu::instanceInputs; ++i)
    Gpu::SetVertexInputs(sizeof(Instance), {{4, GL_FLOAT, first * sizeof(Instance) + i * sizeof(Vec4)}},
                         Gpu::firstInstanceInput + i);
  glFrontFace(IsMirrored(item) ? GL_CCW : GL_CW);
  constexpr GLenum primitives[] = {GL_TRIANGLES, GL_LINES, GL_POINTS};  // by Mesh::Topology
  const auto indices = static_cast<GLsizei>(item.indexCount), copies = static_cast<GLsizei>(count);
  glDrawElementsInstanced(primitives[static_cast<int>(item.mesh->topology)], indices, GL_UNSIGNED_INT,
                          reinterpret_cast<void*>(item.firstIndex * sizeof(uint32_t)), copies);
  ++_figures.drawCalls;
  if (item.mesh->topology == Mesh::Topology::Triangles) _figures.triangles += indices / 3 * copies;
}

}  // namespace zr
