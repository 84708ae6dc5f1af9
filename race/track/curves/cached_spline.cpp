/*
 * Cuts a node spline into nearly straight parts once and answers later queries from those parts.
 * CreateCache finds the breaks, builds the parts, extends each towards the next and links those
 * that overlap; InitInternalCaches then makes the table through which a spline position finds its
 * part. A query by point projects onto one part at a time: a plain way is walked from part to
 * part, while one that goes back is compared across all parts or, given a previous answer, across
 * the overlapping ones. Queries index the parts unchecked, so the cache must exist first.
 */
#include "race/track/curves/cached_spline.h"

#include <algorithm>

#include "platform/core/log.h"
#include "race/track/curves/node_spline.h"

namespace zr {

template struct Registered<CachedSpline>;

// --- building ---

void CachedSpline::OnCreated() {
  CreateCache({}, false);
  InitInternalCaches(true);
}

// The table is missing when no spline is set or its length stays 0 after Update, since CreateCache
// then returns before it makes parts.
void CachedSpline::OnStarted() {
  if (!_partIndexSearchCache) LogError("Empty ar not precomputed CachedSpline {0}", Name());
}

void CachedSpline::CreateCache(const LinearPart::UpdateHeight& hmap, bool rebuild) {
  if ((IsCached() && !rebuild) || !spline) return;
  if (spline->Length() <= 0) spline->Update();
  if (spline->Length() <= 0) return;
  _length = spline->Length();

  const std::vector<float> breaks = Breaks();
  _parts.clear();
  for (size_t i = 0; i + 1 < breaks.size(); ++i) _parts.emplace_back(breaks[i], breaks[i + 1], *spline, hmap);
  // Must come before LinkOverlaps, which reads the extension points through SegmentEndP. Sample 0
  // of the next part is the shared border, so sample 1 is the first one beyond it. The last part
  // keeps the copy of its own end.
  for (int i = 0; i < LastPart(); ++i) _parts[i].SetSafetyExtensionPoint(_parts[i + 1].Points()[1]);
  LinkOverlaps();
  InitInternalCaches(true);
}

// From 0 to 1. A repeated break is dropped, because nothing can be projected onto a part without a length.
std::vector<float> CachedSpline::Breaks() const {
  std::vector<float> breaks{0};
  if (!linearPoints)
    breaks = GetLinearParts();
  else
    for (const Ref<SceneObject>& marker : linearPoints->points)
      breaks.push_back(spline->ClosestParameter(marker->Position(), LinearPart::searchIterations, 0, 1,
                                                LinearPart::searchStep));
  // GetLinearParts has already ended with 1, and a marker at an end of the spline gives exactly 0
  // or 1, so repeats are normal here. Only neighbours are compared, so the markers must be listed
  // in spline order.
  breaks.push_back(1);
  breaks.erase(std::unique(breaks.begin(), breaks.end()), breaks.end());
  return breaks;
}

// It probes every metre. A part ends one probe before the direction has turned too far.
std::vector<float> CachedSpline::GetLinearParts() const {
  const int count = ToInt(spline->Length());
  const auto probe = [count](int i) { return static_cast<float>(i) / static_cast<float>(count); };
  std::vector<float> breaks{0};
  Vec3 reference = spline->Tangent(0);
  for (int i = 1; i < count; ++i) {
    const Vec3 tangent = spline->Tangent(probe(i));
    // The turn is measured from the part's reference, not from the probe before, so a slow bend is
    // cut too. At 0.998 the limit is about 3.6 degrees.
    if (Dot(reference, tangent) >= splineLinearThreshold) continue;
    breaks.push_back(probe(i - 1));
    reference = tangent;
  }
  breaks.push_back(1);
  return breaks;
}

void CachedSpline::LinkOverlaps() {
  // Only the place along the chord counts, not the distance sideways or in height. Linked parts
  // may therefore lie far apart, and the query's score has to tell them apart.
  const auto accepts = [](const LinearPart& part, const LinearPart::PointInfo& sample) {
    return part.IsValidInEpsilon(part.GetParam(sample.p));
  };
  for (int j = 0; j < LastPart(); ++j)
    for (int k = j + 1; k <= LastPart(); ++k) {
      LinearPart &early = _parts[j], &late = _parts[k];
      const bool farEndsOverlap = accepts(late, early.SegmentStartP()) || accepts(early, late.SegmentEndP());
      // Neighbours always share their near ends, so they overlap only when they fold back.
      const bool nearEndsOverlap =
          k == j + 1 ? Dot(early.Dir(), late.Dir()) < concurrentScalarThreshold
                     : accepts(late, early.SegmentEndP()) || accepts(early, late.SegmentStartP());
      if (!farEndsOverlap && !nearEndsOverlap) continue;
      early.concurents.push_back(k);
      late.concurents.push_back(j);
    }
}

void CachedSpline::InitInternalCaches(bool force) {
  // A table made for older parts has to go after a rebuild; without force an existing one is kept.
  // The parts' inverse lengths are set below as well, and queries by spline position depend on
  // them.
  if (force) _partIndexSearchCache.reset();
  if (!IsCached() || _partIndexSearchCache) return;
  _partIndexSearchCache = PartIndexSearchCache::Create(_parts);
  for (LinearPart& part : _parts) part.InitInternalCaches();
}

// Each entry covers 1/128 of the spline. With two parts that end at 0.3 and 1, entries 0 to 37
// hold {0, 0}, entry 38 (about 0.297 to 0.305) holds {0, 1}, and the rest hold {1, 1}.
CachedSpline::PartIndexSearchCache CachedSpline::PartIndexSearchCache::Create(
    const std::vector<LinearPart>& parts) {
  PartIndexSearchCache cache;
  std::vector<float>& ends = cache._cachedLength;
  for (const LinearPart& part : parts)
    ends.push_back((ends.empty() ? 0 : ends.back()) + part.Originallength());
  // The summed lengths may round to just under 1, and the loop below would then run past the last
  // part at the final entry.
  ends.back() = 1;
  int last = 0;
  for (int entry = 0; entry < entryCount; ++entry) {
    // A part that ends exactly on the entry's upper border isn't passed yet, so the next entry
    // starts with it and the border stays with the earlier part.
    const int first = last;
    while (ends[last] < static_cast<float>(entry + 1) / entryCount) ++last;
    cache._entries[entry] = {first, last};
  }
  return cache;
}

// Position 0.299 falls into entry 38 of the example above, and 0.299 <= 0.3 gives part 0. At 1 the
// index would be 128, one past the table.
int CachedSpline::PartIndexSearchCache::GetPartIndex(float splinePosition) const {
  const Entry& entry = _entries[ToInt(splinePosition * entryCount)];
  for (int part = entry.begin; part < entry.end; ++part)
    if (splinePosition <= _cachedLength[part]) return part;
  return entry.end;
}

float CachedSpline::Length() const { return _length > 0 ? _length : spline ? spline->Length() : 0; }

size_t CachedSpline::GetHashCode() const {
  size_t hash = 0;
  for (const LinearPart& part : _parts) hash ^= part.GetHashCode();
  return hash;
}

// --- by spline position ---

CachedSpline::SplinePosition CachedSpline::GetPositionOnSpline(float splinePosition, Vec3& position,
                                                               Vec3& tangent) const {
  const bool isInside = splinePosition > 0 && splinePosition < 1;
  // Beyond the ends the place is held, but globalPosition keeps what was asked: 1.2 gives the last
  // part, position 1 and globalPosition 1.2.
  SplinePosition place = splinePosition <= 0 ? StartSplinePos() : EndSplinePos();
  place.globalPosition = splinePosition;
  if (isInside) place.segment = _partIndexSearchCache->GetPartIndex(splinePosition);

  const LinearPart& part = _parts[place.segment];
  const LinearPart::PointInfo& end = splinePosition <= 0 ? part.SegmentStartP() : part.SegmentEndP();
  position = end.p;
  tangent = end.t;
  if (isInside) part.GetPositionOnSpline(splinePosition, position, tangent, place.position);
  return place;
}

Vec3 CachedSpline::GetPositionOnSpline(float splinePosition) const {
  Vec3 position, tangent;
  GetPositionOnSpline(splinePosition, position, tangent);
  return position;
}

Vec3 CachedSpline::GetTangentToSpline(float splinePosition) const {
  Vec3 position, tangent;
  GetPositionOnSpline(splinePosition, position, tangent);
  return tangent;
}

void CachedSpline::GetExactPosition(const SplinePosition& coord, Vec3& position, Vec3& tangent) const {
  float distance = 0;
  _parts[coord.segment].GetExactPosition(coord.position, distance, position, tangent);
}

// --- by nearness ---

struct CachedSpline::Match {
  int part = 0;
  float local = 0;  // the segment parameter
  float distance = 0;
  Vec3 position, tangent;
  bool isAccepted = false;  // the point lies beside the part, not beyond one of its ends

  // Height counts too, so that a way that passes above itself is told apart.
  float AbsDist(const Vec3& point) const { return std::fabs(distance) + std::fabs(position.y - point.y); }
};

CachedSpline::Match CachedSpline::Ask(int part, const Vec3& point) const {
  Match match;
  match.part = part;
  match.isAccepted =
      _parts[part].GetPositionOnSpline(point, match.distance, match.position, match.tangent, match.local);
  return match;
}

// The distance is the plain one, without a sign.
CachedSpline::Match CachedSpline::AtEnd(int part, bool isFarEnd, const Vec3& point) const {
  const LinearPart::PointInfo& end = isFarEnd ? _parts[part].SegmentEndP() : _parts[part].SegmentStartP();
  return {part, isFarEnd ? 1.0f : 0.0f, Distance(point, end.p), end.p, end.t};
}

CachedSpline::SplinePosition CachedSpline::GetPositionOnSpline(
    const Vec3& point, float& signedDistance, Vec3& position, Vec3& tangent,
    const std::optional<SplinePosition>& previous) const {
  const Match match = !goingBack ? GetPositionOnLinearSpline(point, previous)
                      : previous ? GetPositionOnGoingBackSpline(point, *previous)
                                 : GetPositionOnGoingBackSpline(point);
  signedDistance = match.distance;
  position = match.position;
  tangent = match.tangent;
  return {match.part, match.local, _parts[match.part].ToGlobalPosition(match.local)};
}

// Walks from part to part towards the point. It never turns round, so it can't swing between two parts.
CachedSpline::Match CachedSpline::GetPositionOnLinearSpline(
    const Vec3& point, const std::optional<SplinePosition>& previous) const {
  int part = previous && previous->segment >= 0 && previous->segment <= LastPart() ? previous->segment : 0;
  for (int direction = 0;; part += direction) {
    const Match match = Ask(part, point);
    if (match.isAccepted) return match;
    const int onward = match.local >= 1 ? 1 : -1;
    // On the outside of a bend a point can lie past the end of part 3 and before the start of part
    // 4. Coming from 3, part 4 points back, so its start is the answer. Otherwise the walk stops
    // at the first or last part.
    if (direction == -onward || part + onward < 0 || part + onward > LastPart())
      return AtEnd(part, onward > 0, point);
    direction = onward;
  }
}

// Tries every part.
CachedSpline::Match CachedSpline::GetPositionOnGoingBackSpline(const Vec3& point) const {
  Match best;
  float least = std::numeric_limits<float>::infinity();
  for (int part = 0; part <= LastPart(); ++part) {
    Match match = Ask(part, point);
    float score = match.AbsDist(point);
    if (!match.isAccepted) {
      // The side is known only from the chord and must be saved before match is replaced. The
      // score uses the plain distance, and the sign is put back afterwards.
      const float side = Sign(match.distance);
      const Match start = AtEnd(part, false, point), end = AtEnd(part, true, point);
      match = start.distance < end.distance ? start : end;
      score = match.distance;
      match.distance *= side;
    }
    if (score < least) best = match, least = score;
  }
  // For a far end, SegmentEndP gave the extension point, which can lie beyond the part. Reading
  // parameter 1 moves the position back to the part's own last sample.
  GetExactPosition({best.part, best.local}, best.position, best.tangent);
  return best;
}

// Walks on from the previous answer, and then tries the parts that overlap the one that it has reached.
CachedSpline::Match CachedSpline::GetPositionOnGoingBackSpline(const Vec3& point,
                                                               const SplinePosition& previous) const {
  // With hackLength 4, a candidate a quarter of the spline away from the previous answer counts as
  // 1 m farther off.
  const auto score = [&](const Match& match) {
    const float jump = std::fabs(previous.globalPosition - _parts[match.part].ToGlobalPosition(match.local));
    return match.AbsDist(point) + (hackDistance ? jump * hackLength : 0);
  };
  const Match reached = GetPositionOnLinearSpline(point, previous);
  // The walk may have answered with an end, whose distance has no sign, so the part is asked again
  // for the side of its chord.
  Match best = Ask(reached.part, point);
  float least = score(best);
  if (!best.isAccepted)
    best.distance = AtEnd(best.part, best.local >= 0, point).distance * Sign(best.distance);
  best.local = reached.local;

  for (const int part : _parts[reached.part].concurents)
    if (const Match match = Ask(part, point); match.isAccepted && score(match) < least)
      best = match, least = score(match);
  return best;
}

void CachedSpline::Describe(FieldTable& table) {
  table.Field("spline", &CachedSpline::spline)
      .Field("linearPoints", &CachedSpline::linearPoints)
      .Field("splineLinearThreshold", &CachedSpline::splineLinearThreshold)
      .Field("goingBack", &CachedSpline::goingBack)
      .Field("concurrentScalarThreshold", &CachedSpline::concurrentScalarThreshold)
      .Field("hackDistance", &CachedSpline::hackDistance)
      .Field("hackLength", &CachedSpline::hackLength);
}

}  // namespace zr
