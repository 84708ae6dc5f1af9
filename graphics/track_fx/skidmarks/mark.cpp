/*
 * Lays the vertices of skid marks behind a wheel. The pen keeps what the last physics step told
 * it, and in each frame makes a left and a right point of it, with which it starts a mark, moves
 * its live end or commits a pair. A full mark is cut and drawing goes on in another. A mark gets
 * its real bounding box only when it is cut.
 */
#include "graphics/track_fx/skidmarks/mark.h"

#include <utility>

#include "graphics/track_fx/skidmarks/skidmark_renderer.h"
#include "platform/drawing/meshes/mesh.h"

namespace zr {

void Mark::Reset(const Point& left, const Point& right) {
  positions.clear();
  // The box grows from a real point; begun at zero, it would reach to the origin of the world.
  _min = _max = left.position;
  maxAlpha = left.alpha;
  BoundsAndAlphaContinuousCalculation(right);
  boundingBox = Mesh::neverCulled;
}

void Mark::BoundsAndAlphaContinuousCalculation(const Point& point) {
  _min = Min(_min, point.position);
  _max = Max(_max, point.position);
  maxAlpha = std::max(maxAlpha, point.alpha);
}

void Mark::FoldIn(size_t fromEnd) {
  BoundsAndAlphaContinuousCalculation(PairAt(fromEnd)[0]);
  BoundsAndAlphaContinuousCalculation(PairAt(fromEnd)[1]);
}

void Mark::Start(const Point& left0, const Point& right0, const Point& left1, const Point& right1) {
  Reset(left0, right0);
  BoundsAndAlphaContinuousCalculation(left1);
  BoundsAndAlphaContinuousCalculation(right1);
  isInProcess = true;
  const Point first{left0.position}, last{left1.position};
  // Ten points: the start cap at 0 and 1, the transparent pair at 2, the live pair at 4, the lead
  // pair at 6 and the end cap at 8. PairAt counts from the end, so livePair finds 10 - 6 = 4.
  positions = {first, first, first, {right0.position}, left1, right1, last, {right1.position}, last, last};
}

void Mark::UpdateLastPoint(const Point& left, const Point& right, const Vec3& direction) {
  PairAt(livePair)[0] = left;
  PairAt(livePair)[1] = right;
  PairAt(leadPair)[0].position = left.position + direction;
  PairAt(leadPair)[1].position = right.position + direction;
  PairAt(endCap)[0].position = PairAt(endCap)[1].position = left.position + direction;
}

std::shared_ptr<Mark> Mark::NewPoint(const Point& left, const Point& right, const Vec3& direction) {
  if (!isInProcess) return nullptr;
  // With a capacity of 64, the 10 points of the start leave room for 27 commits. The next one goes
  // to another mark, which begins at this one's lead pair so that no gap shows.
  if (positions.size() + 2 > _capacity) {
    std::shared_ptr<Mark> next = SkidmarkRenderer::GetMark();
    if (next) next->Start(PairAt(leadPair)[0], PairAt(leadPair)[1], left, right);
    Cut();
    return next;
  }
  // The live pair moves until it is committed, so its place counts towards the box only now.
  FoldIn(livePair);
  positions.resize(positions.size() +
                   2);  // the old lead pair becomes the live one, and the old cap the lead pair
  UpdateLastPoint(left, right, direction);
  return shared_from_this();
}

void Mark::Cut() {
  constexpr float margin = 5;  // metres
  if (!std::exchange(isInProcess, false)) return;
  FoldIn(livePair);
  FoldIn(leadPair);
  boundingBox = Bounds::Between(_min - Vec3::One() * margin, _max + Vec3::One() * margin);
}

void SkidmarkDrawer::Draw(const Vec3& position, const Vec3& roadUp, float alpha, float halfWidth) {
  _lastDirection = position - std::exchange(_lastPosition, position);
  _lastRoadUp = roadUp;
  _lastAlpha = alpha;
  _lastWidth = halfWidth;
  _draw = true;
}

void SkidmarkDrawer::GetPoints(Mark::Point& left, Mark::Point& right, Vec3& direction) const {
  constexpr float standsBelow = 1e-5f;  // metres
  const Vec3 side = -Cross(_lastDirection, _lastRoadUp);
  // For a move of 0.5 m, a half width of 0.2 m and a unit up vector at right angles, scale is 0.4:
  // the points lie 0.2 m to each side, and the lead pair 0.2 m ahead. At rest scale is 0, which
  // avoids a division by zero.
  const float length = Length(side), scale = length > standsBelow ? _lastWidth / length : 0;
  left = {_lastPosition + side * scale, _lastAlpha};
  right = {_lastPosition - side * scale, _lastAlpha};
  direction = _lastDirection * scale;
}

void SkidmarkDrawer::OnBeforeRendering(bool timeToPlace) {
  if (!_draw || !SkidmarkRenderer::CanDraw(_lastPosition)) return ReleaseMark();
  Mark::Point left, right;
  Vec3 direction;
  GetPoints(left, right, direction);
  if (!_mark) {
    _mark = SkidmarkRenderer::GetMark();
    if (_mark) _mark->Start(left, right);
  } else if (timeToPlace) {
    _mark = _mark->NewPoint(left, right, direction);
  } else {
    _mark->UpdateLastPoint(left, right, direction);
  }
}

void SkidmarkDrawer::ReleaseMark() {
  if (_mark) std::exchange(_mark, nullptr)->Cut();
}

}  // namespace zr
