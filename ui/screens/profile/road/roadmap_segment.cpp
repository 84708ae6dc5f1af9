/*
 * Draws a single stretch of road and turns progress along it, from 0 to 1, into a filled mesh and
 * points for icons. Both go through ApplyBlindZone, so the fill and the icons agree. The trophy
 * label and the handling of taps on the road are here too.
 */
#include "ui/screens/profile/road/roadmap_segment.h"

#include <algorithm>

#include "meta/leagues/trophy_road.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/screens/profile/road/roadmap_friend_icons.h"
#include "ui/screens/profile/road/roadmap_reward.h"

namespace zr {

void RoadmapMilestoneLabel::Describe(FieldTable& table) {
  table.Field("label", &RoadmapMilestoneLabel::label);
  table.Field("on", &RoadmapMilestoneLabel::on);
  table.Field("off", &RoadmapMilestoneLabel::off);
  table.Field("maxOffset", &RoadmapMilestoneLabel::maxOffset);
  table.Field("minDistance", &RoadmapMilestoneLabel::minDistance);
}
template struct Registered<RoadmapMilestoneLabel>;

void RoadmapMilestoneLabel::SetMilestone(int trophies) {
  label->text = Format(R"(<sprite="Atlas_for_tags" name="icn_cup_white"><font="Oswald Bold SDF"> {0}</font>)",
                       trophies);
  on->SetActive(TrophyRoad::WasReached(trophies));
  off->SetActive(!TrophyRoad::WasReached(trophies));
}

void RoadmapMilestoneLabel::CheckOffset(Vec2 icon) {
  Vec2& place = Get<AnchoredRect>()->anchoredPosition;
  // The squared distance is compared with minDistance as it stands, so a setting of 2500 means 50
  // units. The label moves once and isn't moved back.
  if (movedAwayFromRoad || Dot(icon - place, icon - place) >= minDistance) return;
  place.y = maxOffset;
  movedAwayFromRoad = true;
}

void RoadmapSegment::Describe(FieldTable& table) {
  table.Field("mesh", &RoadmapSegment::mesh);
  table.Field("spline", &RoadmapSegment::spline);
  table.Field("reward", &RoadmapSegment::reward, "none");
  table.Field("milestone", &RoadmapSegment::milestone);
  table.Field("blindZoneStart", &RoadmapSegment::blindZoneStart);
  table.Field("blindZoneEnd", &RoadmapSegment::blindZoneEnd);
  table.Field("friendLabels", &RoadmapSegment::friendLabels);
}
template struct Registered<RoadmapSegment>;

void RoadmapSegment::SetProgress(float t) {
  // Keeps the plain value; only the fill skips the blind zone.
  progress = t;
  mesh->fillAmount = ApplyBlindZone(t);
}

float RoadmapSegment::ApplyBlindZone(float t) const {
  if (blindZoneStart < 0 || blindZoneEnd < 0 || t <= blindZoneStart) return t;
  return Lerp(blindZoneEnd, 1.0f, InverseLerp(blindZoneStart, 1.0f, t));
}

Vec2 RoadmapSegment::GetPositionOnSpline(float t) const {
  const int steps = int(spline.size()) - 1;
  const float way = ApplyBlindZone(t) * float(steps);
  const int from = std::clamp(ToInt(way), 0, steps - 1);
  return Lerp(spline[from], spline[from + 1], way - float(from));
}

template struct Registered<RoadmapRewardClicker>;

void RoadmapRewardClicker::OnPointerClick(PointerEvent& event) {
  // Comes before the checks, so even a touch that hits nothing stops the scrolling.
  Object().GetInParents<ProfileScreen>()->StopScrolling();
  const Ref<SceneObject> hit = event.hit;
  if (event.dragging || !hit) return;
  if (const auto reward = hit->GetInParents<RoadmapReward>()) reward->TakeReward();
  if (const auto icon = hit->GetInParents<RoadmapFriendIcon>()) icon->onClick.SafetyInvoke(icon->Friend());
  if (const auto group = hit->GetInParents<RoadmapFriendGroupIcon>()) group->OnClick();
}

}  // namespace zr
