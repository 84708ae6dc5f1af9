#pragma once

#include <vector>

#include "platform/canvas/pointer.h"
#include "platform/scene/object.h"

namespace zr {

class Image;
class Label;
class RoadmapFriendLabel;
class RoadmapReward;

// The trophies of a milestone, on a sign that makes way when a marker comes close.
class RoadmapMilestoneLabel : public Component {
 public:
  void SetMilestone(int trophies);
  void CheckOffset(Vec2 icon);  // relative to the middle of the segment

  static void Describe(FieldTable& table);

 private:
  Ref<Label> label;
  Ref<SceneObject> on, off;  // reached, or still ahead
  float maxOffset = 0;       // its height once it has made way, canvas units
  float minDistance = 4;     // squared canvas units

  bool movedAwayFromRoad = false;
};

// One milestone's piece of the trophy road. A share t runs from 0 at its left end to 1 at its right.
class RoadmapSegment : public Component {
 public:
  Ref<RoadmapReward> reward;  // may be missing
  Ref<RoadmapMilestoneLabel> milestone;
  std::vector<Ref<RoadmapFriendLabel>> friendLabels;
  float blindZoneStart = -1, blindZoneEnd = -1;  // shares that icons and the highlight skip; -1: none

  void SetMilestone(int trophies) { milestone->SetMilestone(trophies); }
  void SetProgress(float t);  // highlights the road up to there
  float Progress() const { return progress; }
  Vec2 GetPositionOnSpline(float t) const;  // relative to its middle
  float ApplyBlindZone(float t) const;

  static void Describe(FieldTable& table);

 private:
  Ref<Image> mesh;           // the highlight, a filled image
  std::vector<Vec2> spline;  // at least two points of the road's middle line, at equal steps of t

  float progress = 0;
};

// Takes the taps on the road and hands them to the reward or the friends' icon under the finger.
class RoadmapRewardClicker : public Component, public PointerClickHandler {
 public:
  void OnPointerClick(PointerEvent& event) override;
  static void Describe(FieldTable&) {}
};

}  // namespace zr
