/*
 * Builds the road from the milestone list, one copied segment for each milestone that has a
 * template, and sets the player's markers on it. Init runs Build, SetProgress and
 * SetFriendsProgress in that order, because the markers need the segments and the table that turns
 * trophies into road positions. A position is then split into a segment index and a share along
 * that segment's spline. Clear takes the road down before each build and when the component is
 * disabled.
 */
#include "ui/screens/profile/road/roadmap.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "meta/leagues/league_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/canvas/layout.h"
#include "platform/core/log.h"
#include "schema/enumerations/common.h"
#include "server/cars/car_info.h"
#include "ui/framework/popups/context_menu.h"
#include "ui/screens/profile/road/roadmap_friend_icons.h"
#include "ui/screens/profile/road/roadmap_reward.h"
#include "ui/screens/profile/road/roadmap_segment.h"

namespace zr {

void Roadmap::Describe(FieldTable& table) {
  table.Field("container", &Roadmap::container);
  table.Field("minWidth", &Roadmap::minWidth);
  table.Field("segmentWidth", &Roadmap::segmentWidth);
  table.Field("postionTracker", &Roadmap::postionTracker);
  table.Field("maxPostionTracker", &Roadmap::maxPostionTracker);
  table.Field("helmetTracker", &Roadmap::helmetTracker);
  table.Field("friendGroupTracker", &Roadmap::friendGroupTracker);
  table.Field("postionTrackerLabel", &Roadmap::postionTrackerLabel);
  table.Field("lootboxSegment", &Roadmap::lootboxSegment);
  table.Field("coinsSegment", &Roadmap::coinsSegment);
  table.Field("vaziruruSegment", &Roadmap::vaziruruSegment);
  table.Field("ticketsSegment", &Roadmap::ticketsSegment);
  table.Field("carSegment", &Roadmap::carSegment);
  table.Field("leagueSegment", &Roadmap::leagueSegment);
  table.Field("upgradePartSegment", &Roadmap::upgradePartSegment);
  table.Field("classMaterialSegment", &Roadmap::classMaterialSegment);
  table.Field("tierBlueprintSegment", &Roadmap::tierBlueprintSegment);
  table.Field("toolSegment", &Roadmap::toolSegment);
  table.Field("steelTokensSegment", &Roadmap::steelTokensSegment);
  table.Field("tarnelTokensSegment", &Roadmap::tarnelTokensSegment);
  table.Field("contextMenu", &Roadmap::contextMenu);
}
template struct Registered<Roadmap>;

void Roadmap::Init() {
  layoutElement = Get<LayoutElement>();
  // AddSegment adds to this width, so it starts afresh here. With minWidth 1000, scale 1 and ten
  // segments of 440 it ends at 500 + 4400 = 4900.
  layoutElement->minimum.x = minWidth * container->LocalScale().x * 0.5f;
  Build();
  SetProgress();
  SetFriendsProgress();
}

// A milestone whose reward has no kind of segment is left out, so that the segments and the table stay in step.
void Roadmap::Build() {
  Clear();
  std::vector<Milestone> built;
  for (Milestone& milestone : GetMilestonesList()) {
    const Ref<RoadmapSegment> proto = GetRoadmapSegment(milestone);
    if (!proto) continue;
    // Writes the segment into the milestone, so it must come before the copy into built.
    SetSegmentData(milestone, AddSegment(proto));
    built.push_back(milestone);
  }
  milestones.BuildMilestoneData(std::move(built));
}

void Roadmap::Clear() {
  for (const Ref<RoadmapFriendLabel>& label : Object().GetAllInChildren<RoadmapFriendLabel>(true)) {
    label->Set(nullptr);
    label->Object().SetActive(false);
  }
  DestroyAndClear(parts);
  DestroyAndClear(friendIcons);
  DestroyAndClear(friendGroupIcons);
  // Segments are placed by their middles: with a width of 440 the first stands at 220, the next at
  // 660.
  roadWidth = segmentWidth * 0.5f;
}

Ref<RoadmapSegment> Roadmap::GetRoadmapSegment(const Milestone& milestone) const {
  // Leagues come first because they have no milestonePrefab to read awards from.
  if (milestone.leaguePrefab) return leagueSegment;
  const ItemList& awards = milestone.milestonePrefab->awardItemIds;
  // The first award picks the kind of segment, though currency amounts are read from the whole
  // list.
  const std::string first = At(awards, 0);
  if (CarInfo::IsCar(first)) return carSegment;
  switch (DropItemsInfo::GetDropItemType(first)) {
    case DropType::Lootbox: return lootboxSegment;
    case DropType::Currency: return GetCurrencySegment(DropItemsInfo::GetCurrencyDrop(awards));
    case DropType::UpgradePart:
      switch (GetItemTypeByName(first, true)) {
        case UpgradePartType::ClassMaterial: return classMaterialSegment;
        case UpgradePartType::TierBlueprint: return tierBlueprintSegment;
        case UpgradePartType::Tool: return toolSegment;
        default: return upgradePartSegment;
      }
    default: LogError("Unsupported drop type"); return {};
  }
}

Ref<RoadmapSegment> Roadmap::GetCurrencySegment(const Currencies& amounts) const {
  using enum schema::TCashType;
  const std::pair<schema::TCashType, Ref<RoadmapSegment>> segments[] = {{Coin, coinsSegment},
                                                                        {Gear, vaziruruSegment},
                                                                        {Ticket, ticketsSegment},
                                                                        {SteelToken, steelTokensSegment},
                                                                        {TarnelToken, tarnelTokensSegment},
                                                                        {SeasonExp, {}},
                                                                        {AutoraceTicket, {}},
                                                                        {LeagueTrophies, {}}};
  for (const auto& [type, segment] : segments) {
    // The first type in table order with a positive amount wins, so 100 coins with 5 tickets give
    // the coins segment. A type without a template is logged and gives null, and Build then leaves
    // the milestone out.
    if (amounts.GetByCashType(type) <= 0) continue;
    if (!segment) LogError("Unsupported currency type::{0}", type);
    return segment;
  }
  LogError("Parse currency item error");
  return {};
}

Ref<RoadmapSegment> Roadmap::AddSegment(Ref<RoadmapSegment> proto) {
  const Ref<RoadmapSegment> segment = Copy(proto, container);
  segment->Object().SetActive(true);
  segment->Get<AnchoredRect>()->anchoredPosition = {roadWidth, 0};
  parts.push_back(segment);
  roadWidth += segmentWidth;
  // roadWidth counts in the container's own units, while the layout needs the width after scaling.
  layoutElement->minimum.x += segmentWidth * container->LocalScale().x;
  return segment;
}

void Roadmap::SetSegmentData(Milestone& milestone, Ref<RoadmapSegment> segment) {
  milestone.segment = segment;
  segment->SetMilestone(milestone.trophy);
  if (!segment->reward) return;
  if (milestone.leaguePrefab) return segment->reward->RepaintLeague(*milestone.leaguePrefab);
  segment->reward->Setup(milestone.milestonePrefab);
  segment->reward->Repaint(At(*milestone.milestonePrefab->awardItemIds, 0));
}

void Roadmap::SetProgress() {
  const int cups = LeagueManager::Cups(), record = LeagueManager::Instance()->RecordCups();
  postionTrackerLabel->text = std::to_string(cups);
  postionTracker->SetActive(true);
  SetIconOnTracker(cups, *postionTracker, true);

  // The road is filled up to the record, not the present trophies. A record at position 2.5 fills
  // segments 0 and 1, half of segment 2 and none after it.
  const float reached = milestones.TrackPos(record);
  SetIconOnSpline(reached, *maxPostionTracker, true);
  for (size_t i = 0; i < parts.size(); i++) parts[i]->SetProgress(Clamp01(reached - float(i)));
  // At the record both markers would stand on one spot, so the second is hidden.
  maxPostionTracker->SetActive(cups < record);
}

// The very end of the road belongs to its last segment.
int Roadmap::SegmentIndexAt(float position) const { return std::min(ToInt(position), int(parts.size()) - 1); }

void Roadmap::SetIconOnTracker(int trophies, SceneObject& icon, bool adjustLabel) {
  SetIconOnSpline(milestones.TrackPos(trophies), icon, adjustLabel);
}

void Roadmap::SetIconOnSpline(float position, SceneObject& icon, bool adjustLabel) {
  // Without segments SegmentIndexAt would give -1.
  if (parts.empty()) return;
  // On a road of three segments the end, position 3, gives index 2 and share 1, the far end of the
  // last one.
  const int index = SegmentIndexAt(position);
  RoadmapSegment& segment = *parts[index];
  const Vec2 onSegment = segment.GetPositionOnSpline(position - float(index));
  // Both positions must count from the same anchor, since the segment's is added to the offset
  // along its spline.
  icon.Get<AnchoredRect>()->anchoredPosition = segment.Get<AnchoredRect>()->anchoredPosition + onSegment;
  if (adjustLabel) segment.milestone->CheckOffset(onSegment);
}

}  // namespace zr
