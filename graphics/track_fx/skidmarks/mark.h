#pragma once

#include <memory>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

// One skid mark: a strip of quads with an opacity at each vertex. Its points come in pairs of a left and a right one:
// 1. A start cap, which is the first left point twice.
// 2. The committed pairs. The first is transparent, and the last, the live pair, follows the wheel.
// 3. The lead pair, a little ahead of the live one.
// 4. An end cap. The caps give the quads between two marks of one mesh no width.
class Mark : public std::enable_shared_from_this<Mark> {
 public:
  struct Point {
    Vec3 position;
    float alpha = 0;
  };

  explicit Mark(size_t capacity) : _capacity(capacity) { positions.reserve(capacity); }

  std::vector<Point> positions;
  float maxAlpha = 0;  // of a finished mark: what is left of its life
  Bounds boundingBox;
  bool isInProcess = false;  // a pen still draws it

  void Start(const Point& left, const Point& right) { Start(left, right, left, right); }
  void Start(const Point& left0, const Point& right0, const Point& left1, const Point& right1);
  void UpdateLastPoint(const Point& left, const Point& right, const Vec3& direction);
  // Commits the live pair. Returns the mark to go on with: this one, a new one when this is full, or none.
  std::shared_ptr<Mark> NewPoint(const Point& left, const Point& right, const Vec3& direction);
  void Cut();  // from now on it only fades
  void Reset(const Point& left, const Point& right);
  void BoundsAndAlphaContinuousCalculation(const Point& point);

 private:
  // Pairs by the distance of their left point from the end of the strip.
  static constexpr size_t livePair = 6, leadPair = 4, endCap = 2;

  Point* PairAt(size_t fromEnd) { return &positions[positions.size() - fromEnd]; }
  void FoldIn(size_t fromEnd);

  size_t _capacity;
  Vec3 _min, _max;
};

// The pen of one wheel. Physics steps tell it where it is, and in each frame it extends its mark.
class SkidmarkDrawer {
 public:
  void Draw(const Vec3& position, const Vec3& roadUp, float alpha, float halfWidth);
  void Empty() { _draw = false; }
  void OnBeforeRendering(bool timeToPlace);
  void GetPoints(Mark::Point& left, Mark::Point& right, Vec3& direction) const;
  void ReleaseMark();

 private:
  Vec3 _lastPosition, _lastDirection, _lastRoadUp;
  float _lastAlpha = 0, _lastWidth = 0;
  bool _draw = false;
  std::shared_ptr<Mark> _mark;  // shared, because a pen may outlive the renderer
};

}  // namespace zr
