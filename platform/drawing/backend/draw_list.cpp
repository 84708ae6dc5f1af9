/*
 * Collects what is to be drawn, puts it in order and issues it in few instanced OpenGL calls.
 * Items come in through Add and Extend; Sort then orders them, merges pooled geometry into one
 * mesh and uploads the instances, and Draw issues the calls for a range of queues. An item's place
 * in the list is also the place of its instance in the buffer, so the list must not change between
 * Sort and Draw. A current OpenGL context is needed throughout.
 */
#include "platform/drawing/backend/draw_list.h"

#include <epoxy/gl.h>

#include <span>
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
  // The sign of the determinant. Scale (-1, 1, 1) gives -1 and is mirrored; (-1, -1, 1) gives 1
  // and is not, as two flips cancel out.
  return Dot(Cross(row(0), row(1)), row(2)) < 0;
}

// The distance in two steps: what is near is drawn first and hides the rest, and equal meshes still share calls.
int DistanceBand(const DrawList::Item& item) {
  constexpr float near = 40;  // metres
  return item.sight.distance < near ? 0 : 1;
}

auto CallOf(const DrawList::Item& item) {
  // References into the item, not copies. Shading leads, so sorting by this brings equal shadings
  // together and spares binds.
  return std::tie(item.shading, item.mesh, item.firstIndex, item.indexCount);
}

// For neighbours. The geometry of pooled meshes lies one after the other, so theirs may differ.
bool ShareCall(const DrawList::Item& a, const DrawList::Item& b) {
  // A pooled run is drawn as a single copy, so the instances must be equal. Other meshes are drawn
  // once per item and may differ in theirs.
  if (a.mesh->isPooled) return b.mesh->isPooled && a.shading == b.shading && a.instance == b.instance;
  return CallOf(a) == CallOf(b) && IsMirrored(a) == IsMirrored(b);
}

bool IsDrawnEarlier(const DrawList::Item& a, const DrawList::Item& b) {
  const Material &first = *a.shading.state, &second = *b.shading.state;
  if (first.Queue() != second.Queue()) return first.Queue() < second.Queue();
  const bool isBlended = first.blend != Material::Blend::Opaque;
  if (isBlended != (second.blend != Material::Blend::Opaque)) return !isBlended;
  // Far to near, since blending mixes with what is already drawn behind.
  if (isBlended && a.sight.distance != b.sight.distance) return a.sight.distance > b.sight.distance;
  if (isBlended) return std::tie(a.mesh, a.firstIndex, a.shading) < std::tie(b.mesh, b.firstIndex, b.shading);
  if (DistanceBand(a) != DistanceBand(b)) return DistanceBand(a) < DistanceBand(b);
  return CallOf(a) != CallOf(b) ? CallOf(a) < CallOf(b) : a.sight.distance < b.sight.distance;
}

bool Overlap(const Rect& a, const Rect& b) {
  // Edges that merely touch don't overlap: spans 0 to 10 and 10 to 20 fail the test 10 < 10.
  return a.x < b.Right() && b.x < a.Right() && a.y < b.Top() && b.y < a.Top();
}

// Whether two blended items look the same in either order.
bool Commute(const DrawList::Item& a, const DrawList::Item& b) {
  const auto onlyAddsLight = [](const Material& material) {
    // Sums don't depend on order, but a depth or stencil write could make the other item fail its
    // test.
    return material.blend == Material::Blend::Add && !material.writesDepth && !material.stencil.writes;
  };
  return !Overlap(a.sight.area, b.sight.area) ||
         (onlyAddsLight(*a.shading.state) && onlyAddsLight(*b.shading.state));
}

}  // namespace

DrawList::DrawList(const ShaderValues& defaults, Device::Figures& figures)
    : _defaults(defaults), _figures(figures) {
  glGenBuffers(1, &_buffer);
  // After FillPool, items point at _pool, and ShareCall must still take them for pooled.
  _pool.isPooled = true;
}

void DrawList::Add(const Shading& shading, const Mesh& mesh, int section, const Matrix& pose,
                   const Color& tint, const Sight& sight) {
  const auto [first, count] = mesh.IndexRange(section);
  // FillPool relies on no item being empty. The mesh is kept by address, so it must outlive the
  // drawing.
  if (count && shading.shader) _items.push_back({shading, &mesh, first, count, {pose, tint}, sight});
}

bool DrawList::Extend(const Shading& shading, const Mesh& mesh, int section, const Matrix& pose,
                      const Color& tint) {
  const auto [first, count] = mesh.IndexRange(section);
  if (_items.empty() || !shading.shader) return false;
  Item& last = _items.back();
  // The section must go on where the last item ends: after indices 0 to 35, only one that starts
  // at 36 fits. On false nothing was added, and the caller has to use Add.
  if (last.mesh != &mesh || last.firstIndex + last.indexCount != first ||
      last.instance != Instance(pose, tint) || !Gpu::LookAlike(last.shading, shading))
    return false;
  last.indexCount += count;
  return true;
}

bool DrawList::TestsStencil() const {
  return std::ranges::any_of(_items, [](const Item& item) {
    return item.shading.state->stencil.test != Material::Stencil::Test::Always;
  });
}

void DrawList::Sort() {
  std::ranges::sort(_items, IsDrawnEarlier);
  GatherBlended();
  // Needs the final order, because a pooled run is drawn as one unbroken range of indices. It also
  // points items at _pool, which it empties first, so the same items can't be sorted twice.
  FillPool();
  _instances.clear();
  for (const Item& item : _items) _instances.push_back(item.instance);
  glBindBuffer(GL_ARRAY_BUFFER, _buffer);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_instances.size() * sizeof(Instance)),
               _instances.data(), GL_STREAM_DRAW);
}

void DrawList::GatherBlended() {
  const auto isBlended = [](const Item& item) {
    return item.shading.state->blend != Material::Blend::Opaque;
  };
  // Moves a blended item back to the nearest one that can share its call, if it looks the same in
  // either order with those between. With A B C, where A and C share and B lies apart from C, the
  // result is A C B.
  for (auto item = std::ranges::find_if(_items, isBlended); item != _items.end(); ++item) {
    for (auto earlier = item; earlier != _items.begin();) {
      --earlier;
      if (earlier->shading.state->Queue() != item->shading.state->Queue()) break;
      if (ShareCall(*earlier, *item)) {
        // Puts the item right behind its partner and shifts those between by one. The position of
        // item then holds one already handled, so the loop goes on correctly.
        std::rotate(earlier + 1, item, item + 1);
        break;
      }
      if (!Commute(*earlier, *item)) break;
    }
  }
}

void DrawList::FillPool() {
  _pool.vertices.clear();
  _pool.indices.clear();
  for (Item& item : _items) {
    if (!item.mesh->isPooled) continue;
    const auto indices = std::span(item.mesh->indices).subspan(item.firstIndex, item.indexCount);
    const auto [low, high] = std::ranges::minmax(indices);
    const auto vertices = std::span(item.mesh->vertices).subspan(low, high - low + 1);
    // With 10 vertices in the pool and low at 100, offset is -90 modulo 2^32, and index 103
    // becomes 13, the fourth vertex copied.
    const auto offset = static_cast<uint32_t>(_pool.vertices.size()) - low;  // may wrap round, and back again
    item.mesh = &_pool;
    item.firstIndex = static_cast<uint32_t>(_pool.indices.size());
    _pool.vertices.insert(_pool.vertices.end(), vertices.begin(), vertices.end());
    for (const uint32_t index : indices) _pool.indices.push_back(offset + index);
  }
  if (!_pool.indices.empty()) _pool.Changed({});
}

void DrawList::Draw(TargetRules rules, int first, int end) const {
  constexpr int portion = 10'000;  // triangles
  const bool isSoftware = Device::Info().IsSoftware();
  int begun = _figures.triangles;
  const Shading* bound = nullptr;
  for (size_t at = 0, next; at < _items.size(); at = next) {
    const Item& item = _items[at];
    // Equal shading means an equal queue, so the test below on the first item holds for the whole
    // run.
    for (next = at + 1; next < _items.size() && ShareCall(item, _items[next]);) ++next;
    const int queue = item.shading.state->Queue();
    if (queue < first || queue >= end) continue;
    // Checked before each call; past the deadline the rest of the list stays undrawn.
    if (std::chrono::steady_clock::now() > rules.deadline) return;
    if ((!bound || *bound != item.shading) && !Gpu::Bind(item.shading, _defaults, rules)) continue;
    bound = &item.shading;
    DrawCall(at, next - at);
    // A software renderer shades vertices in these calls, and pixels on other threads once it is told to begin.
    if (isSoftware && _figures.triangles - begun > portion) {
      // Starts the count anew: with calls of 4,000 triangles, the flush comes after every third.
      begun = _figures.triangles;
      glFlush();
    }
  }
}

void DrawList::DrawCall(size_t first, size_t count) const {
  const Item& item = _items[first];
  glBindVertexArray(Gpu::Use(*item.mesh).vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, _buffer);
  // The byte offset does the work of a base instance: copy 0 reads the instance of item first. The
  // vertex array and the buffer must be bound before, since the inputs are recorded with both.
  for (unsigned i = 0; i < Gpu::instanceInputs; ++i)
    Gpu::SetVertexInputs(sizeof(Instance), {{4, GL_FLOAT, first * sizeof(Instance) + i * sizeof(Vec4)}},
                         Gpu::firstInstanceInput + i);
  // ShareCall lets no mirrored item join one that is not, so the first speaks for the run.
  glFrontFace(IsMirrored(item) ? GL_CCW : GL_CW);
  constexpr GLenum primitives[] = {GL_TRIANGLES, GL_LINES, GL_POINTS};  // by Mesh::Topology
  const Item& last = _items[first + count - 1];
  const bool isPooled = item.mesh == &_pool;
  // A pooled run from index 30 whose last item starts at 90 with 12 indices takes 102 - 30 = 72,
  // drawn once.
  const uint32_t indexCount =
      isPooled ? last.firstIndex + last.indexCount - item.firstIndex : item.indexCount;
  const auto indices = static_cast<GLsizei>(indexCount), copies = static_cast<GLsizei>(isPooled ? 1 : count);
  glDrawElementsInstanced(primitives[static_cast<int>(item.mesh->topology)], indices, GL_UNSIGNED_INT,
                          reinterpret_cast<void*>(item.firstIndex * sizeof(uint32_t)), copies);
  ++_figures.drawCalls;
  // 36 indices in 5 copies count as 60 triangles.
  if (item.mesh->topology == Mesh::Topology::Triangles) _figures.triangles += indices / 3 * copies;
}

}  // namespace zr
