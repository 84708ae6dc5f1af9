#pragma once

#include <functional>
#include <optional>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/profile/road/roadmap.h"

namespace zr {

class Button;
class ProfileInfoPanel;
class RoadmapBackgroundList;
class RoadmapReward;
class ScrollView;

// The player's own page: one strip that scrolls sideways, with the player's figures at its left end and the trophy road
// behind them. The road is built anew each time it is shown.
class ProfileScreen : public SimpleScreen<ProfileScreen> {
 public:
  // Below 0 it shows the first reward that can be claimed, or else the player's marker.
  static void OpenAndCenterOnTracker(int trophies, std::function<void()> onOpened = {});

  void CenterOn(const std::optional<Roadmap::Milestone>& milestone);
  void CenterOn(Ref<SceneObject> target, bool animated);
  void StopScrolling();  // ends a centring and gives the strip back to the player
  Ref<RoadmapReward> FirstNotCollectedRewards() const;
  Ref<RoadmapReward> FindLastRoadmapReward(int trophies) const;

  Routine RepaintAsync() override;
  void OnShow() override;
  void OnLostFocus() override { UpdateScrollNextFrame(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnHide() override;
  static void Describe(FieldTable& table);

 private:
  void PlaceJumpButtons();
  void OnScrollChanged();
  void UpdateScrollNextFrame();
  float GoalFor(SceneObject& target) const;
  Routine ScrollTo(float goalX);
  Routine CenterWhenBuilt(int trophies);
  void FollowParty();

  // --- settings; lengths are canvas units ---
  Ref<Roadmap> roadmap;
  Ref<ScrollView> scroller;
  Ref<AnchoredRect> content;
  Ref<RoadmapBackgroundList> backgroundList;
  Ref<ProfileInfoPanel> infoPanel;
  float xMargin = 20;  // between the jump buttons and the edges of the display
  Ref<Button> prevBtn, nextBtn;

  // --- state ---
  float infoPanelWidth = 0;
  Routine _centring;
};

// A screen without behaviour or a template, for trying layouts.
class TestProfileScreen : public SimpleScreen<TestProfileScreen> {};

}  // namespace zr
