/*
 * Pairs two lanes by cutting the strip between them into patches, each with a linear rule that
 * turns a distance on the left lane into one on the right. The constructor builds the patches,
 * their middles and groups of middles, and the queries only read them. Evaluating looks up the
 * patch and blends the two lanes. Finding the closest place goes from groups to middles to one
 * patch, then halves that patch and moves on to its neighbours if needed. All of this relies on
 * patch starts rising along both lanes.
 */
#include "race/track/spline_surface.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/core/log.h"

namespace zr {

SplineSurface::SplineSurface(const SplineCurve& left, const SplineCurve& right, float step,
                             float smallestRightStep)
    : _left(&left), _right(&right) {
  // Rounds to whole patches and then adjusts the step, so that the last patch ends exactly at the
  // end of the left lane: 10.25 m at a step of 0.5 gives 21 patches of about 0.488 m.
  const int count = std::max(RoundToInt(left.Length() / step), 1);
  _step = left.Length() / static_cast<float>(count);
  _invStep = 1 / _step;

  // Takes the widest gap between points of equal index as the reach for finding cross-sections.
  // The margin matters because the search refuses a hit exactly at its radius.
  float searchRadius = 0;
  for (size_t i = 0; i < std::min(left.Points().size(), right.Points().size()); ++i)
    searchRadius = std::max(searchRadius, Distance(left.Points()[i].position, right.Points()[i].position));
  searchRadius *= 1.01f;  // parallel lanes lie exactly that far apart

  _patches.resize(count);
  for (int i = 0; i < count; ++i) {
    Patch& patch = _patches[i];
    patch.param1 = static_cast<float>(i) * _step;
    patch.param2 = i == 0 ? 0
                          : right.FindInvertedClosestPointOnSplineConservative(
                                left.GetPointByDistance(patch.param1), searchRadius);
  }
  // In a tight bend neighbouring cross-sections meet: push their ends apart, forward and then back from the end.
  for (int i = 1; i < count; ++i)
    _patches[i].param2 = std::max(_patches[i].param2, _patches[i - 1].param2 + smallestRightStep);
  float next = right.Length();
  for (int i = count - 1; i >= 0; --i)
    next = _patches[i].param2 = std::min(_patches[i].param2, next - smallestRightStep);

  _centers.reserve(count);
  for (int i = 0; i < count; ++i) {
    Patch& patch = _patches[i];
    const float end = i + 1 < count ? _patches[i + 1].param2 : right.Length();
    // A patch from 1 to 1.5 on the left and 1.1 to 1.7 on the right gets k = 1.2 and b = -0.1, so
    // 1.25 maps to 1.4, the middle of both. Neighbouring patches share their border, so the
    // mapping has no jumps.
    patch.k = (end - patch.param2) * _invStep;
    patch.b = patch.param2 - patch.k * patch.param1;
    if (!(patch.k > 0)) LogError("Incorrect patch curve is generated {0}", patch.k);
    _centers.push_back(0.25f *
                       (left.SamplePositionByDistanceUnsafe(patch.param1) +
                        left.SamplePositionByDistanceUnsafe(patch.param1 + _step) +
                        right.SamplePositionByDistanceUnsafe(patch.param2) +
                        right.SamplePositionByDistanceUnsafe(patch.k * (patch.param1 + _step) + patch.b)));
  }
  // The middle member serves as the centre and the radius grows until it covers every member. A
  // shorter last group works alike: 40 patches end with 32..39 around number 36.
  for (int first = 0; first < count; first += Group::size) {
    const int end = std::min(first + Group::size, count);
    Group& group = _groups.emplace_back(_centers[(first + end) / 2], 0.0f);
    for (int i = first; i < end; ++i)
      group.radius = std::max(group.radius, Distance(group.center, _centers[i]));
  }
}

CurvePointFast SplineSurface::Evaluate(float splineParameter, float interpolation) const {
  const CurvePointFast a = _left->GetPointByDistanceUnsafe(splineParameter);
  const CurvePointFast b =
      _right->GetPointByDistanceUnsafe(ConvertSplineParamFromLeftToRight(splineParameter));
  return {BlendRotations(a.rotation, b.rotation, interpolation),
          LerpUnclamped(a.position, b.position, interpolation)};
}

// Gives the position that Evaluate would, without unpacking or blending rotations.
Vec3 SplineSurface::EvaluatePosition(float splineParameter, float interpolation) const {
  return LerpUnclamped(
      _left->SamplePositionByDistanceUnsafe(splineParameter),
      _right->SamplePositionByDistanceUnsafe(ConvertSplineParamFromLeftToRight(splineParameter)),
      interpolation);
}

float SplineSurface::ConvertSplineParamFromRightToLeft(float splineParameter) const {
  const float held = Clamp(splineParameter, _patches.front().param2, _right->Length());
  // The search starts at the second patch, so there is always one before the result, and that one
  // holds the value. Undoing its rule with k = 1.2 and b = -0.1 takes 1.4 back to 1.25.
  auto behind = std::upper_bound(_patches.begin() + 1, _patches.end(), held,
                                 [](float value, const Patch& patch) { return value < patch.param2; });
  const Patch& patch = *(behind - 1);
  return (held - patch.b) / patch.k;
}

// The nearest place to a position, found patch by patch.
struct SplineSurface::PatchSearch {
  const SplineSurface& surface;
  const Vec3& position;
  bool canMoveLeft = true, canMoveRight = true;  // the nearest place of every patch so far lay at that border

  // Squared distance to the line across the road at the parameter.
  float Measure(const Patch& patch, float splineParameter, float& interpolation) const {
    const Vec3 a = surface._left->SamplePositionByDistanceUnsafe(splineParameter);
    const Vec3 b = surface._right->SamplePositionByDistanceUnsafe(patch.k * splineParameter + patch.b);
    const Vec3 across = b - a, offset = position - a;
    // Both values carry the width squared, so they compare without a root: 1 m into a strip 4 m
    // wide is 4 against 16, an interpolation of 0.25.
    const float width = LengthSquared(across), along = Dot(offset, across);
    if (along < 0) {
      interpolation = 0;
      return LengthSquared(offset);
    }
    if (along > width) {
      interpolation = 1;
      return LengthSquared(position - b);
    }
    // Where the lanes are less than 1 mm apart the division would be unstable or by zero, so the
    // middle is taken.
    interpolation = width < 0.000001f ? 0.5f : along / width;
    return LengthSquared(offset - across * interpolation);
  }

  // Halves the patch twelve times: to about 0.1 mm.
  float Search(const Patch& patch, Place& found) {
    float low = patch.param1, high = low + surface._step, middle = (low + high) * 0.5f;
    float interpolation;
    float atLow = Measure(patch, low, interpolation), atHigh = Measure(patch, high, interpolation);
    float atMiddle = Measure(patch, middle, interpolation);
    for (int i = 0; i < 12; ++i) {
      // Drops the half next to the farther end, which relies on the distance having a single low
      // point within the patch. Each round clears one of the two flags, so after a search at most
      // one is left: the one whose border every round moved towards.
      if (atLow > atHigh) {
        canMoveLeft = false;
        low = middle;
        atLow = atMiddle;
      } else {
        canMoveRight = false;
        high = middle;
        atHigh = atMiddle;
      }
      middle = (low + high) * 0.5f;
      // Has to be the last measurement of the round, because it leaves in `interpolation` the
      // value that belongs to `middle`.
      atMiddle = Measure(patch, middle, interpolation);
    }
    found = {middle, interpolation};
    return atMiddle;
  }
};

int SplineSurface::FindPatch(const Vec3& position, float radius, float expected) const {
  if (expected >= 0) {
    // Nothing farther away than this patch can win. The margin keeps rounding from losing the patch itself.
    const float known = Distance(position, _centers[SplineParamToPatchIndex(expected)]) * 1.0001f;
    radius = std::min(radius, known);
  }
  int nearest = -1;
  for (size_t group = 0; group < _groups.size(); ++group) {
    // By the triangle inequality no member can be within the radius if the group's centre is
    // beyond this reach: with 10 m and a group radius of 4 m, one test at 15 m skips the whole
    // group. The radius shrinks with each find, so later groups drop out sooner.
    const float reach = radius + _groups[group].radius;
    if (LengthSquared(position - _groups[group].center) > reach * reach) continue;
    const size_t first = group * Group::size, end = std::min(first + Group::size, _centers.size());
    for (size_t i = first; i < end; ++i) {
      const float squared = LengthSquared(position - _centers[i]);
      if (squared > radius * radius) continue;
      nearest = static_cast<int>(i);
      radius = std::sqrt(squared);
    }
  }
  return nearest;
}

bool SplineSurface::GetClosestPoint(const Vec3& position, float radius, Place& found, float expected) const {
  found = {};
  int i = FindPatch(position, radius, expected);
  if (i < 0) return false;
  PatchSearch search{*this, position};
  float nearest = std::numeric_limits<float>::infinity();
  const int last = static_cast<int>(_patches.size()) - 1;
  for (;;) {
    Place place;
    const float distance = search.Search(_patches[i], place);
    if (distance < nearest) {
      nearest = distance;
      found = place;
    }
    // The patch with the nearest middle need not hold the nearest place. The flags are kept from
    // patch to patch and never set again, so the walk goes one way only and cannot swing between
    // two neighbours.
    if (i > 0 && search.canMoveLeft)
      --i;
    else if (i < last && search.canMoveRight)
      ++i;
    else
      return true;
  }
}

bool SplineSurface::TraceForward(float& distance, float& splineParameter, float interpolation) const {
  if (distance == 0) return true;
  // On the left lane the parameter already is the distance in metres, so it can simply be added
  // to.
  if (interpolation < 0.001f) {
    const float target = splineParameter + distance;
    if (target < 0 || target > _left->Length()) {
      // What is left keeps its sign: from 99 on a lane of 100 m, a move of 3 stops at 100 with 2
      // left, and from 1 a move of -3 stops at 0 with -2 left.
      distance = target < 0 ? target : target - _left->Length();
      splineParameter = target < 0 ? 0 : _left->Length();
      return false;
    }
    splineParameter = target;
    distance = 0;
    return true;
  }

  // Metres from the start along the line of this interpolation.
  auto along = [&](float left, float right) { return (1 - interpolation) * left + interpolation * right; };
  const int last = static_cast<int>(_patches.size()) - 1;
  int i = SplineParamToPatchIndex(splineParameter);
  // Lengths are blended like positions: halfway across a patch with k = 1.2, one metre of
  // parameter counts as 1.1 m, so a move of 0.55 m raises the parameter by 0.5.
  const float here = along(splineParameter, _patches[i].k * splineParameter + _patches[i].b);
  const float target = here + distance, end = along(_left->Length(), _right->Length());
  if (target < 0 || target >= end) {
    distance = target < 0 ? target : target - end;
    splineParameter = target < 0 ? 0 : _left->Length();
    return false;
  }
  // Neighbouring patches are stretched alike, so the first guess is right or next to it.
  auto start = [&](int patch) { return along(_patches[patch].param1, _patches[patch].param2); };
  // The two loops correct the guess until the target lies between the start of patch i and that of
  // the next. They can rely on `start` rising with the index, since both lanes' patch starts do.
  i = std::clamp(i + ToInt(distance * _invStep / along(1, _patches[i].k)), 0, last);
  while (i > 0 && start(i) > target) --i;
  while (i < last && start(i + 1) <= target) ++i;
  splineParameter = _patches[i].param1 + (target - start(i)) / along(1, _patches[i].k);
  distance = 0;
  return true;
}

}  // namespace zr
