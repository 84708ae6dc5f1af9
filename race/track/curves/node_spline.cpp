/*
 * Turns the nodes into a dense list of world-space samples, each with its distance along the line,
 * and answers from that list by interpolation. A spline position is a share of the whole length,
 * so equal steps cover equal distances. Update must run before the queries, and again when the
 * nodes or the object's transform change.
 */
#include "race/track/curves/node_spline.h"

#include <algorithm>

namespace zr {

template struct Registered<NodeSpline>;
template struct Registered<LinearApproximation>;

// Between two nodes the line is a cubic Hermite curve whose end tangents are as long as its chord.
void NodeSpline::Update() {
  constexpr float sampleSpacing = 0.25f;  // metres
  _samples.clear();
  const Matrix& toWorld = Object().LocalToWorld();
  for (size_t i = 0; i + 1 < nodes.size(); ++i) {
    const Vec3 start = toWorld.Point(nodes[i].position), end = toWorld.Point(nodes[i + 1].position);
    const float chord = Distance(start, end);
    const Vec3 out = Normalized(toWorld.Direction(nodes[i].forward)) * chord,
               in = Normalized(toWorld.Direction(nodes[i + 1].forward)) * chord;
    const Vec3 square = (end - start) * 3 - out * 2 - in, cube = (start - end) * 2 + out + in;
    const int count = std::max(1, ToInt(chord / sampleSpacing));
    // A later stretch skips its first sample, which is the last one of the stretch before.
    for (int k = _samples.empty() ? 0 : 1; k <= count; ++k) {
      const float t = static_cast<float>(k) / static_cast<float>(count);
      const Vec3 position = start + (out + (square + cube * t) * t) * t;
      const float distance = _samples.empty() ? 0 : Length() + Distance(_samples.back().position, position);
      _samples.push_back({position, Normalized(out + (square * 2 + cube * (3 * t)) * t), distance});
    }
  }
}

NodeSpline::Sample NodeSpline::At(float splinePosition) const {
  if (_samples.empty()) return {};
  const float distance = Clamp01(splinePosition) * Length();
  // Leaving out both outer samples keeps to[-1] and *to valid at the ends. Update makes either no
  // samples or at least two. With samples at 0, 0.25 and 0.5 m, 0.3 m lies between the last two
  // with share 0.2.
  const auto to =
      std::ranges::lower_bound(_samples.begin() + 1, _samples.end() - 1, distance, {}, &Sample::distance);
  const Sample& from = to[-1];
  const float share = InverseLerp(from.distance, to->distance, distance);
  return {Lerp(from.position, to->position, share), Lerp(from.tangent, to->tangent, share), distance};
}

float NodeSpline::ClosestParameter(const Vec3& point, int iterations, float from, float to,
                                   float step) const {
  constexpr float closeEnough = 0.001f;  // metres along the line
  const auto gap = [&](float at) { return LengthSquared(Position(at) - point); };
  // The scan stops short of `to`, so that end is the first candidate.
  float best = to;
  for (int i = 0; from + static_cast<float>(i) * step < to; ++i)
    if (const float probe = from + static_cast<float>(i) * step; gap(probe) < gap(best)) best = probe;

  // The nearest point is where the tangent stops pointing towards the given one.
  float low = std::max(from, best - step), high = std::min(to, best + step);
  // With step 0.01 on a 100 m line, the 2 m around the best probe shrink below a millimetre in 11
  // halvings.
  for (int i = 0; i < iterations && (high - low) * Length() > closeEnough; ++i) {
    const float middle = (low + high) / 2;
    const Sample sample = At(middle);
    (Dot(point - sample.position, sample.tangent) > 0 ? low : high) = middle;
  }
  // If low never left `from`, the answer is exactly `from`; if high never left `to`, it is exactly
  // `to`. CachedSpline needs this to recognise repeated breaks.
  return low == from ? from : high;
}

void NodeSpline::Node::Describe(FieldTable& table) {
  table.Field("position", &Node::position).Field("forward", &Node::forward);
}

void NodeSpline::Describe(FieldTable& table) { table.Field("nodes", &NodeSpline::nodes); }

void LinearApproximation::Describe(FieldTable& table) { table.Field("points", &LinearApproximation::points); }

}  // namespace zr
