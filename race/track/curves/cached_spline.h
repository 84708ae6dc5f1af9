#pragma once

#include <array>
#include <optional>
#include <vector>

#include "platform/scene/object.h"
#include "race/track/curves/linear_part.h"

namespace zr {

class LinearApproximation;

// A node spline that is cheap to ask: it is cut into nearly straight parts when its object is created, and no query
// evaluates it or allocates afterwards. It tells the point at a spline position, and the spline position nearest to a
// point. Queries need IsCached.
class CachedSpline : public Component {
 public:
  struct SplinePosition {
    int segment = 0;           // the index of a part
    float position = 0;        // the segment parameter in that part
    float globalPosition = 0;  // the spline position
    bool operator==(const SplinePosition& other) const {
      return segment == other.segment && position == other.position;
    }
    size_t GetHashCode() const { return std::hash<int>()(segment) ^ std::hash<float>()(position); }
  };

  // Finds the part that holds a spline position with one look-up and, rarely, a short scan.
  class PartIndexSearchCache {
   public:
    static constexpr int entryCount = 128;
    static PartIndexSearchCache Create(const std::vector<LinearPart>& parts);
    int GetPartIndex(
        float splinePosition) const;  // for 0 up to 1, without 1; a border belongs to the earlier part

   private:
    struct Entry {
      int begin = 0, end = 0;  // the first and the last part that reach into the entry's range
    };
    std::array<Entry, entryCount> _entries;
    std::vector<float> _cachedLength;  // the spline position at which each part ends
  };

  // --- settings ---
  Ref<NodeSpline> spline;
  Ref<LinearApproximation> linearPoints;   // where to cut it; without these it is cut where it turns
  float splineLinearThreshold = 0.998f;    // cosine of the turn that starts a new part
  bool goingBack = false;                  // it may double back, so that several parts lie near one point
  float concurrentScalarThreshold = 0.5f;  // neighbours overlap when the cosine between them is below this
  bool hackDistance = false;  // where parts overlap, an answer near the previous one is preferred
  float hackLength = 4;       // metres that a jump over the whole spline counts for that

  void CreateCache(const LinearPart::UpdateHeight& hmap, bool rebuild);
  bool IsCached() const { return !_parts.empty(); }
  const std::vector<LinearPart>& Parts() const { return _parts; }
  float Length() const;  // metres
  static SplinePosition StartSplinePos() { return {}; }
  SplinePosition EndSplinePos() const { return {LastPart(), 1, 1}; }
  size_t GetHashCode() const;

  // The point at a spline position, held at the ends.
  SplinePosition GetPositionOnSpline(float splinePosition, Vec3& position, Vec3& tangent) const;
  Vec3 GetPositionOnSpline(float splinePosition) const;
  Vec3 GetTangentToSpline(float splinePosition) const;
  void GetExactPosition(const SplinePosition& coord, Vec3& position, Vec3& tangent) const;
  // Locates a point; the distance is in metres, positive on the left. Something that moves passes its previous answer,
  // and then pays for one or two projections.
  SplinePosition GetPositionOnSpline(const Vec3& point, float& signedDistance, Vec3& position, Vec3& tangent,
                                     const std::optional<SplinePosition>& previous = {}) const;

  void OnCreated() override;
  void OnEnabled() override { InitInternalCaches(false); }
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  struct Match;  // what one part says about a point

  int LastPart() const { return static_cast<int>(_parts.size()) - 1; }
  std::vector<float> Breaks() const;
  std::vector<float> GetLinearParts() const;
  void LinkOverlaps();
  void InitInternalCaches(bool force);

  Match Ask(int part, const Vec3& point) const;
  Match AtEnd(int part, bool isFarEnd, const Vec3& point) const;
  Match GetPositionOnLinearSpline(const Vec3& point, const std::optional<SplinePosition>& previous) const;
  Match GetPositionOnGoingBackSpline(const Vec3& point) const;
  Match GetPositionOnGoingBackSpline(const Vec3& point, const SplinePosition& previous) const;

  std::vector<LinearPart> _parts;  // by spline position
  std::optional<PartIndexSearchCache> _partIndexSearchCache;
  float _length = 0;  // metres, when the parts were made
};

}  // namespace zr
