#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "platform/scene/object.h"
#include "schema/types/leagues.h"
#include "schema/types/progress.h"
#include "ui/screens/social/friends/friend_list.h"

namespace zr {

class AnchoredRect;
class Label;
class LayoutElement;
class RoadmapFriendGroupIcon;
class RoadmapFriendIcon;
class RoadmapFriendLabel;
class RoadmapSegment;
class UIContextMenu;
struct Currencies;

// The trophy road: the leagues and the reward milestones in the order of their trophies, one segment of road for each,
// with the player's markers and the friends' helmets on it. The static queries need no road on the screen.
//
// A road position p lies on segment floor(p), at the share p - floor(p) of its length. Every milestone stands in the
// middle of its segment.
class Roadmap : public Component {
 public:
  struct Milestone {
    Ref<RoadmapSegment> segment;  // null until the road is built
    int trophy = 0;
    // Exactly one of the two is set.
    std::shared_ptr<schema::TTrophyRoadMilestone> milestonePrefab;
    std::shared_ptr<schema::League> leaguePrefab;
  };

  // Turns trophies into road positions. Entry 0 of both tables is the start of the road.
  struct Milestones {
    std::vector<int> trophy;
    std::vector<float> trackPos;
    std::vector<Milestone> list;

    void BuildMilestoneData(std::vector<Milestone> milestones);
    float TrackPos(int trophies) const;
  };

  // --- milestones: roadmap_milestones.cpp ---
  static std::vector<Milestone> GetMilestonesList();  // at equal trophies the league comes first
  static std::optional<Milestone>
  GetFirstMilestone();  // with a reward; none before the league's status is known
  static bool WasCollectTutorialReward() { return WasCollectTutorialReward(GetFirstMilestone()); }
  static bool WasCollectTutorialReward(const std::optional<Milestone>& first);
  static bool CanCollectTutorialReward();
  static bool CanCollectAnyReward(bool checkLeagueStatus);
  static bool IsMilestoneRewardCollected(const Milestone& milestone);  // true for a league
  // For each car model, as a number, the trophies of the lowest unclaimed milestone that can give it.
  static void FillCarModelRewardToMilestoneTrophy(std::map<int, int>& trophiesByModel);

  // --- the road on the screen ---
  void Init();
  void Build();
  void Clear();
  void SetProgress();
  void SetIconOnTracker(int trophies, SceneObject& icon, bool adjustLabel);
  void SetIconOnSpline(float position, SceneObject& icon, bool adjustLabel);
  const Milestones& GetMilestones() const { return milestones; }
  const std::vector<Ref<RoadmapSegment>>& Parts() const { return parts; }
  Ref<SceneObject> PostionTracker() const { return postionTracker; }

  // --- friends on it: roadmap_friends.cpp ---
  void SetFriendsProgress();
  Ref<UIContextMenu> ContextMenu() const { return contextMenu; }
  const std::vector<Ref<RoadmapFriendIcon>>& FriendIcons() const { return friendIcons; }
  const std::vector<Ref<RoadmapFriendGroupIcon>>& FriendGroupIcons() const { return friendGroupIcons; }

  void OnDisabled() override { Clear(); }
  static void Describe(FieldTable& table);

 private:
  Ref<RoadmapSegment> GetRoadmapSegment(
      const Milestone& milestone) const;  // the template; null if there is none
  Ref<RoadmapSegment> AddSegment(Ref<RoadmapSegment> proto);
  static void SetSegmentData(Milestone& milestone, Ref<RoadmapSegment> segment);
  Ref<RoadmapSegment> GetCurrencySegment(const Currencies& amounts) const;
  int SegmentIndexAt(float position) const;
  RoadmapSegment& SegmentOf(const FriendList::ItemPtr& item) const;

  void SetFriendPosition(const FriendList::ItemPtr& item);
  void CheckFriendIconsOvercrowded();
  void CheckFriendIconsOverlap();
  void CheckFriendIconsOverlapFor(RoadmapFriendGroupIcon& group, bool ignorePlayerMarkers = false);
  void CheckFriendIconsOverlapFor(RoadmapFriendIcon& icon, bool ignorePlayerMarkers = false);
  void AddFriendGroupIconOnTrack(const std::vector<Ref<RoadmapFriendIcon>>& icons, int trophies);
  void SetFriendLabel(RoadmapFriendIcon& icon);
  void OnFriendIconClick(const FriendList::ItemPtr& item);
  std::vector<Ref<SceneObject>> Overlapping(SceneObject& icon) const;
  void MoveAside(SceneObject& icon, int trophies, SceneObject& obstacle);

  // --- settings; lengths are canvas units ---
  Ref<SceneObject> container;
  float minWidth = 0, segmentWidth = 440;
  Ref<SceneObject> postionTracker, maxPostionTracker;  // the player's trophies now, and the record
  Ref<Label> postionTrackerLabel;
  Ref<RoadmapFriendIcon> helmetTracker;
  Ref<RoadmapFriendGroupIcon> friendGroupTracker;
  Ref<RoadmapSegment> lootboxSegment, coinsSegment, vaziruruSegment, ticketsSegment, carSegment,
      leagueSegment;
  Ref<RoadmapSegment> upgradePartSegment, classMaterialSegment, tierBlueprintSegment, toolSegment;
  Ref<RoadmapSegment> steelTokensSegment, tarnelTokensSegment;
  Ref<UIContextMenu> contextMenu;

  // --- state ---
  Ref<LayoutElement> layoutElement;
  std::vector<Ref<RoadmapSegment>> parts;
  std::vector<Ref<RoadmapFriendIcon>> friendIcons;
  std::vector<Ref<RoadmapFriendGroupIcon>> friendGroupIcons;
  Milestones milestones;
  float roadWidth = 0;  // where the middle of the next segment goes
  Ref<RoadmapFriendLabel> lastSelected;
};

}  // namespace zr
