/*
 * Puts the player's friends on the road and thins them out until the icons are readable. Helmets
 * and groups go into friendIcons and friendGroupIcons, to which this code only appends. A merged
 * icon stays in its list but is inactive, so each later step has to test for that. The segments
 * and the milestone table must be built before, since both placing and labelling look them up.
 */
#include <algorithm>
#include <map>

#include "foundation/upward/tutorial_state.h"
#include "platform/canvas/rectangle.h"
#include "ui/screens/profile/road/roadmap.h"
#include "ui/screens/profile/road/roadmap_friend_icons.h"
#include "ui/screens/profile/road/roadmap_segment.h"

namespace zr {

namespace {

// Such places can be compared only while helmets, groups and the player's markers share one frame
// of coordinates.
Vec2 PlaceOnRoad(const SceneObject& icon) { return icon.Get<AnchoredRect>()->anchoredPosition; }

int AverageOfIcons(const std::vector<Ref<RoadmapFriendIcon>>& icons) {
  FriendList::Items friends;
  for (const Ref<RoadmapFriendIcon>& icon : icons) friends.push_back(icon->Friend());
  return AverageTrophies(friends);
}

}  // namespace

// 1. Every friend gets a helmet at the friend's trophies.
// 2. The helmets of a crowded segment become one group.
// 3. What overlaps a marker of the player steps aside once; what overlaps other friends joins them.
// 4. The helmets that are left get a label, or are hidden when their segment has none free.
void Roadmap::SetFriendsProgress() {
  // Without segments SegmentOf would have nothing to index.
  if (Tutorial().EnableTutorial() || parts.empty()) return;
  for (const FriendList::ItemPtr& item : FriendList::GetFriendsList()) SetFriendPosition(item);
  CheckFriendIconsOvercrowded();
  CheckFriendIconsOverlap();
  CheckFriendIconsOverlap();  // for the groups that the first pass has made
  for (const Ref<RoadmapFriendIcon>& icon : friendIcons)
    if (icon->Object().IsActive()) SetFriendLabel(*icon);
}

// Goes by the friend's trophies, not by where the icon stands, so a helmet that stepped aside
// still counts for its own segment.
RoadmapSegment& Roadmap::SegmentOf(const FriendList::ItemPtr& item) const {
  return *parts[SegmentIndexAt(milestones.TrackPos(AverageTrophies({item})))];
}

void Roadmap::SetFriendPosition(const FriendList::ItemPtr& item) {
  const Ref<RoadmapFriendIcon> icon = Copy(helmetTracker, helmetTracker->Object().Parent());
  icon->Object().SetActive(true);
  icon->Set(item);
  icon->onClick.Add(this, &Roadmap::OnFriendIconClick);
  friendIcons.push_back(icon);
  SetIconOnTracker(AverageTrophies({item}), icon->Object(), false);
}

// Three helmets in a segment stay single, four are merged. Friends at 100, 120, 140 and 160
// trophies become a group at 520 / 4 = 130.
void Roadmap::CheckFriendIconsOvercrowded() {
  constexpr size_t crowd = 4;
  for (const Ref<RoadmapSegment>& segment : parts) {
    std::vector<Ref<RoadmapFriendIcon>> icons = friendIcons;
    std::erase_if(icons, [&](const auto& icon) { return &SegmentOf(icon->Friend()) != segment.Get(); });
    if (icons.size() >= crowd) AddFriendGroupIconOnTrack(icons, AverageOfIcons(icons));
  }
}

void Roadmap::AddFriendGroupIconOnTrack(const std::vector<Ref<RoadmapFriendIcon>>& icons, int trophies) {
  const Ref<RoadmapFriendGroupIcon> group = Copy(friendGroupTracker, friendGroupTracker->Object().Parent());
  group->Object().SetActive(true);
  group->Add(icons);
  friendGroupIcons.push_back(group);
  SetIconOnTracker(trophies, group->Object(), true);
}

// The group overload never appends to friendGroupIcons, nor the helmet overload to friendIcons.
// That must stay so, or these loops would run on invalid iterators.
void Roadmap::CheckFriendIconsOverlap() {
  for (const Ref<RoadmapFriendGroupIcon>& group : friendGroupIcons) CheckFriendIconsOverlapFor(*group);
  for (const Ref<RoadmapFriendIcon>& icon : friendIcons) CheckFriendIconsOverlapFor(*icon);
}

// The other icons whose circles touch this one's: the player's markers first, then groups, then helmets.
std::vector<Ref<SceneObject>> Roadmap::Overlapping(SceneObject& icon) const {
  // The order matters because callers act on the first hit they can use: an icon first gets clear
  // of a marker, and only then joins others from its new place.
  std::vector<Ref<SceneObject>> hits = {postionTracker, maxPostionTracker};
  for (const auto& group : friendGroupIcons) hits.push_back(group->Object());
  for (const auto& helmet : friendIcons) hits.push_back(helmet->Object());
  const auto radius = [](const SceneObject& object) { return object.Get<AnchoredRect>()->Size().x / 2; };
  std::erase_if(hits, [&](const Ref<SceneObject>& other) {
    return other.Get() == &icon || !other->IsActive() ||
           Distance(PlaceOnRoad(*other), PlaceOnRoad(icon)) > radius(*other) + radius(icon);
  });
  return hits;
}

// Takes in at most one neighbour per call; the rest wait for their own check or the next pass. The
// flag ends the recursion: MoveAside starts from the trophies' place each time, so two markers
// close together could otherwise send the icon back and forth.
void Roadmap::CheckFriendIconsOverlapFor(RoadmapFriendGroupIcon& group, bool ignorePlayerMarkers) {
  if (!group.Object().IsActive()) return;
  for (const Ref<SceneObject>& hit : Overlapping(group.Object())) {
    if (const auto helmet = hit->Get<RoadmapFriendIcon>()) return group.Add(*helmet);
    if (const auto other = hit->Get<RoadmapFriendGroupIcon>()) return group.Add(*other);
    if (ignorePlayerMarkers) continue;
    MoveAside(group.Object(), AverageTrophies(group.Friends()), *hit);
    return CheckFriendIconsOverlapFor(group, true);
  }
}

// A friend joins one group only. Further helmets that touch that group join it in the second pass.
void Roadmap::CheckFriendIconsOverlapFor(RoadmapFriendIcon& icon, bool ignorePlayerMarkers) {
  if (!icon.Object().IsActive()) return;
  for (const Ref<SceneObject>& hit : Overlapping(icon.Object())) {
    if (const auto group = hit->Get<RoadmapFriendGroupIcon>()) return group->Add(icon);
    if (const auto other = hit->Get<RoadmapFriendIcon>()) {
      // Helmets at 200 and 301 trophies make a group at 250. Both are hidden by it, so neither
      // starts another group.
      const std::vector<Ref<RoadmapFriendIcon>> both = {&icon, other};
      return AddFriendGroupIconOnTrack(both, AverageOfIcons(both));
    }
    if (ignorePlayerMarkers) continue;
    MoveAside(icon.Object(), AverageTrophies({icon.Friend()}), *hit);
    return CheckFriendIconsOverlapFor(icon, true);
  }
}

// Moves away from the obstacle, forward if both have the same x. The step counts from the place of
// the trophies: 2.5 becomes 2.8 or 2.2. Near the start, 0.1 - 0.3 is clamped to 0.
void Roadmap::MoveAside(SceneObject& icon, int trophies, SceneObject& obstacle) {
  constexpr float step = 0.3f;  // of a segment
  const float position =
      milestones.TrackPos(trophies) + (PlaceOnRoad(icon).x < PlaceOnRoad(obstacle).x ? -step : step);
  SetIconOnSpline(std::clamp(position, 0.0f, float(parts.size())), icon, false);
}

// Slots go to helmets in the order of friendIcons. Grouped friends never get here, so they use
// none up.
void Roadmap::SetFriendLabel(RoadmapFriendIcon& icon) {
  for (const Ref<RoadmapFriendLabel>& slot : SegmentOf(icon.Friend()).friendLabels) {
    if (slot->Friend()) continue;
    slot->Set(icon.Friend());
    slot->Repaint(false);
    slot->SetContextMenu(contextMenu);
    return slot->Object().SetActive(true);
  }
  icon.Object().SetActive(false);
}

void Roadmap::OnFriendIconClick(const FriendList::ItemPtr& item) {
  for (const Ref<RoadmapFriendLabel>& slot : SegmentOf(item).friendLabels) {
    if (!slot->Friend() || slot->Friend()->profileId != item->profileId) continue;
    // The old label is restored before the new one is marked, so a second tap on the same helmet
    // leaves it selected. A slot without a friend can't be repainted.
    if (lastSelected && lastSelected->Friend()) lastSelected->Repaint(false);
    slot->Repaint(true);
    lastSelected = slot;
  }
}

}  // namespace zr
