/*
 * Records where the object has been and draws a strip through those places. OnLateFrame drops old
 * points and adds the current one, Prepare turns the list into two vertices per point for the
 * given camera, and LocalBounds encloses the same points. They are kept in world space, so the
 * object's later movement doesn't drag them along.
 */
#include "platform/particles/trail_renderer.h"

#include <utility>

#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/material.h"

namespace zr {

template struct Registered<TrailRenderer>;

void TrailRenderer::OnCreated() {
  if (materials.empty() && Device::IsOpen())
    materials = {Resources::Load<Material>("materials/particles/trail")};
}

void TrailRenderer::OnDisabled() {
  Renderer::OnDisabled();
  Clear();
}

void TrailRenderer::OnLateFrame() {
  if (!Device::IsOpen()) return;
  const double now = Time::Now();
  std::erase_if(_points, [&](const Point& point) { return now - point.time > time; });
  // True only if emission was also on the last time this line ran. The first point after a pause
  // is therefore not joined, which leaves a gap in the ribbon.
  const bool goesOn = std::exchange(_wasEmitting, emitting);
  if (!emitting) return;

  const size_t count = _points.size();
  // The last point is replaced until it is far enough from the one before. With 0.5 metres and
  // steps of 0.2, the points become 0, 0.6 and then a moving 0.8. An unjoined point is kept, since
  // it starts a new stretch.
  const bool movesLast = goesOn && count >= 2 && _points.back().isJoined &&
                         Distance(_points[count - 2].position, _points.back().position) < minVertexDistance;
  if (movesLast) _points.pop_back();
  _points.push_back({Object().Position(), now, goesOn});
}

Bounds TrailRenderer::LocalBounds() const {
  Bounds bounds{_points.empty() ? Object().Position() : _points[0].position, {}};
  for (const Point& point : _points) bounds.Include(point.position);
  // The ribbon reaches half its width to each side, so this covers curve values up to 2.
  bounds.extents += Vec3::One() * widthMultiplier;
  return bounds;
}

void TrailRenderer::Prepare(const Camera& camera) {
  _geometry.vertices.clear();
  _geometry.indices.clear();
  const Vec3 eye = camera.Object().Position();
  for (size_t i = 0; i < _points.size(); ++i) {
    const Point& point = _points[i];
    // The direction between both neighbours. At either end the point itself stands in for the
    // missing one, and a lone point makes no triangles.
    const Vec3 heading =
        _points[std::min(i + 1, _points.size() - 1)].position - _points[i ? i - 1 : 0].position;
    const float share = InverseLerp(0, time, static_cast<float>(Time::Now() - point.time));
    const float width = widthMultiplier * (widthCurve.Keys().empty() ? 1 : widthCurve.Evaluate(share));
    const Vec3 toEye = Normalized(eye - point.position);
    const Vec3 across = Normalized(Cross(heading, toEye)) * (width / 2);
    const uint32_t tint = PackColor(colorGradient.Evaluate(share));
    const auto first = static_cast<uint32_t>(_geometry.vertices.size());
    _geometry.vertices.push_back({point.position - across, toEye, {share, 0}, tint});
    _geometry.vertices.push_back({point.position + across, toEye, {share, 1}, tint});
    // The pair of the previous point lies just before `first`: the second point has 2 there and
    // gives the triangles 0, 2, 3 and 0, 3, 1.
    if (i > 0 && point.isJoined)
      _geometry.indices.insert(_geometry.indices.end(),
                               {first - 2, first, first + 1, first - 2, first + 1, first - 1});
  }
  _geometry.Changed({});
}

void TrailRenderer::Describe(FieldTable& table) {
  using T = TrailRenderer;
  Renderer::Describe(table);
  table.Priority(effectsPriority);
  table.Field("time", &T::time).Field("minVertexDistance", &T::minVertexDistance);
  table.Field("widthMultiplier", &T::widthMultiplier).Field("widthCurve", &T::widthCurve);
  table.Field("colorGradient", &T::colorGradient).Field("emitting", &T::emitting);
}

}  // namespace zr
