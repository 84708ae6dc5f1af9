/*
 * Scrolls the profile page and hides what lies far outside the display. OnEnabled builds the road
 * and its backgrounds and ties the buttons and the scroller to the methods below; RepaintAsync
 * waits a frame, then places the buttons and picks what to centre on. CenterOn sets the content's
 * position at once or starts a glide, and both ways call OnScrollChanged to refresh segments,
 * buttons and backgrounds. The _centring routine holds the glide or the wait for a segment.
 */
#include "ui/screens/profile/profile_screen.h"

#include <algorithm>
#include <cmath>

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/canvas/layout.h"
#include "platform/core/world_state.h"
#include "platform/input/input.h"
#include "ui/framework/common/glide.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/leagues/party/party_top_bar.h"
#include "ui/screens/profile/profile_info_panel.h"
#include "ui/screens/profile/road/roadmap_background_list.h"
#include "ui/screens/profile/road/roadmap_reward.h"
#include "ui/screens/profile/road/roadmap_segment.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/upward/trophy_road_screens.h"

namespace zr {

namespace {

struct RoadFocus {
  int centerOnTrophy = TrophyRoadScreens::playersTracker;
};

// 0 at the left edge of the display, 1 at the right.
float ShareOfDisplay(const SceneObject& object) {
  return object.Get<AnchoredRect>()->ScreenRect().Center().x / float(Screen::Width());
}

}  // namespace

// Opens the profile for the top bar.
class ProfileScreenOpener : public SingletonDontdestroy<ProfileScreenOpener>, public TrophyRoadScreens {
 public:
  void OpenAndCenterOnTracker(int trophies, std::function<void()> onOpened) override {
    ProfileScreen::OpenAndCenterOnTracker(trophies, std::move(onOpened));
  }
  void LateInit() override { Upward<TrophyRoadScreens>::Offer(this); }
};
template struct Registered<ProfileScreenOpener>;
template struct Registered<TestProfileScreen>;

void ProfileScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("roadmap", &ProfileScreen::roadmap);
  table.Field("scroller", &ProfileScreen::scroller);
  table.Field("content", &ProfileScreen::content);
  table.Field("backgroundList", &ProfileScreen::backgroundList);
  table.Field("infoPanel", &ProfileScreen::infoPanel);
  table.Field("xMargin", &ProfileScreen::xMargin);
  table.Field("prevBtn", &ProfileScreen::prevBtn);
  table.Field("nextBtn", &ProfileScreen::nextBtn);
}
template struct Registered<ProfileScreen>;

void ProfileScreen::OpenAndCenterOnTracker(int trophies, std::function<void()> onOpened) {
  WorldState<RoadFocus>().centerOnTrophy = trophies;
  OpenAsync(std::move(onOpened));
}

void ProfileScreen::OnEnabled() {
  // The order matters: the segments must exist before the layout is rebuilt, and the layout must
  // be up to date before OnScrollChanged measures where things lie on the display.
  roadmap->Init();
  LayoutGroup::Rebuild(*content);
  backgroundList->Init(roadmap->GetMilestones().list);
  UIHelper::SetAction(prevBtn, this, [this] { CenterOn(infoPanel->Object(), true); });
  UIHelper::SetAction(nextBtn, this, [this] { CenterOn(roadmap->PostionTracker(), true); });
  scroller->onValueChanged.Add(this, [this](Vec2) { OnScrollChanged(); });
  OnScrollChanged();

  constexpr float revealDelay = 1;  // seconds
  const bool* showsReward = std::any_cast<bool>(&ContextObject());
  if (const Ref<RoadmapReward> reward = showsReward && *showsReward ? FirstNotCollectedRewards() : nullptr)
    CoroutineStarter::InvokeAfterDelay(reward.Get(), revealDelay, [this, reward] {
      if (IsActive()) CenterOn(reward->RewardTakenIcon(), true);
    });
  // Used up here, so that enabling the screen again does not jump to a reward. It must follow the
  // last read of showsReward, which points into the context.
  SetContextObject({});
  FriendGroup::onChanged.Add(this, &ProfileScreen::FollowParty);
  FollowParty();
}

void ProfileScreen::OnDisabled() {
  FriendGroup::onChanged.Remove(this, &ProfileScreen::FollowParty);
  if (!scroller) return;
  scroller->onValueChanged.RemoveAll();
  StopScrolling();
}

void ProfileScreen::OnHide() {
  if (!InStack()) UnblockTopBar(*this);
}

void ProfileScreen::OnShow() {
  UpdateScrollNextFrame();
  Upward<LootboxScreens>::Get().OpenIfHaveInstantBox(false);
}

Routine ProfileScreen::RepaintAsync() {
  co_await NextFrame();
  PlaceJumpButtons();
  // From 0 up, the last milestone within that number is centred, and the strip stays put if no
  // reward is found; in the tutorial nothing is centred.
  const int trophies = WorldState<RoadFocus>().centerOnTrophy;
  if (Tutorial().EnableTutorial())
    OnScrollChanged();
  else if (const Ref<RoadmapReward> reward =
               trophies < 0 ? FirstNotCollectedRewards() : FindLastRoadmapReward(trophies))
    CenterOn(reward->Object(), false);
  else if (trophies < 0)
    CenterOn(roadmap->PostionTracker(), false);
}

// Each button's pivot lies on its outer edge.
void ProfileScreen::PlaceJumpButtons() {
  const auto place = [](Button& button, float pixelX) {
    AnchoredRect& rect = *button.Get<AnchoredRect>();
    rect.anchoredPosition.x += rect.FromScreen({pixelX, 0}).x;
  };
  const Rect safe = Screen::SafeArea();
  place(*prevBtn, std::max(safe.x, xMargin));
  place(*nextBtn, std::min(safe.Right(), float(Screen::Width()) - xMargin));
}

void ProfileScreen::FollowParty() { StartRoutine(LetPartyBlockTopBar(this)); }

// --- rewards ---

Ref<RoadmapReward> ProfileScreen::FirstNotCollectedRewards() const {
  for (const Ref<RoadmapSegment>& segment : roadmap->Parts())
    if (segment->reward && segment->reward->CanTake()) return segment->reward;
  return {};
}

Ref<RoadmapReward> ProfileScreen::FindLastRoadmapReward(int trophies) const {
  Ref<RoadmapReward> last;
  // The list is in trophy order, so the last match is the highest: milestones at 100, 200 and 300
  // give the one at 200 for 250 trophies, and null below 100.
  for (const Roadmap::Milestone& milestone : roadmap->GetMilestones().list)
    if (milestone.trophy <= trophies && milestone.segment) last = milestone.segment->reward;
  return last;
}

// --- scrolling ---

void ProfileScreen::CenterOn(const std::optional<Roadmap::Milestone>& milestone) {
  if (!milestone) return;
  if (milestone->segment) return CenterOn(milestone->segment->Object(), false);
  StopScrolling();
  _centring = StartRoutine(CenterWhenBuilt(milestone->trophy));
}

Routine ProfileScreen::CenterWhenBuilt(int trophies) {
  for (;;) {
    co_await NextFrame();
    // The caller's milestone is a copy whose segment stays null, so the built list is searched
    // again each frame until the segment turns up or StopScrolling ends the wait.
    for (const Roadmap::Milestone& milestone : roadmap->GetMilestones().list)
      if (milestone.trophy == trophies && milestone.segment)
        co_return CenterOn(milestone.segment->Object(), false);
  }
}

void ProfileScreen::CenterOn(Ref<SceneObject> target, bool animated) {
  if (!target) return;
  const float goal = GoalFor(*target);
  if (animated) {
    StopScrolling();
    _centring = StartRoutine(ScrollTo(goal));
  } else {
    // Leaves _centring alone, since CenterWhenBuilt ends through this branch and must not stop
    // itself.
    content->anchoredPosition.x = goal;
    OnScrollChanged();
  }
}

float ProfileScreen::GoalFor(SceneObject& target) const {
  LayoutGroup::Rebuild(*content);  // the canvas does not while the screen is being opened
  const float view = scroller->Viewport().Size().x;
  const float inContent = content->FromScreen(target.Get<AnchoredRect>()->ScreenRect().Center()).x;
  // Centres the target but keeps the content's ends from coming inside the view. With a view of
  // 1000 and content of 5000, a target at 2000 gives -1500, one at 200 gives 0 and one at 4900
  // gives -4000. The min comes last so that content narrower than the view stays at 0.
  return std::min(std::max(view / 2 - inContent, view - content->Size().x), 0.0f);
}

Routine ProfileScreen::ScrollTo(float goalX) {
  constexpr float closeEnough = 30;  // canvas units
  // Dragging and leftover speed would fight the glide, so dragging is off until it ends and the
  // speed is cleared.
  scroller->horizontal = false;
  scroller->velocity = {};
  // Each step covers a share of the remaining way and so would creep towards the goal; within 30
  // units it jumps the rest.
  while (std::fabs(content->anchoredPosition.x - goalX) > closeEnough) {
    content->anchoredPosition.x = Lerp(content->anchoredPosition.x, goalX, GlideShare(0.1f));
    OnScrollChanged();
    co_await NextFrame();
  }
  content->anchoredPosition.x = goalX;
  scroller->horizontal = true;
  OnScrollChanged();
}

void ProfileScreen::StopScrolling() {
  // A stopped ScrollTo does not reach its own last lines, so dragging is turned on again here.
  _centring.Stop();
  scroller->horizontal = true;
}

void ProfileScreen::UpdateScrollNextFrame() {
  CoroutineStarter::InvokeAfterFrames(this, 1, [this] { OnScrollChanged(); });
}

void ProfileScreen::OnScrollChanged() {
  constexpr float reach = 0.5f;      // of the display's width, beyond its edges
  constexpr float panelMargin = 50;  // canvas units
  for (const Ref<RoadmapSegment>& segment : roadmap->Parts()) {
    const float x = ShareOfDisplay(segment->Object());
    // On a display 1000 pixels wide, segments centred between -500 and 1500 stay active. Inactive
    // ones are measured too, so they return when they come near.
    segment->Object().SetActive(x > -reach && x < 1 + reach);
  }
  // Measured until the panel has a width, then kept: a panel 600 wide gives 650, and the back
  // button shows once the content has moved further left than -650.
  if (infoPanelWidth <= panelMargin) infoPanelWidth = infoPanel->Get<AnchoredRect>()->Size().x + panelMargin;
  const bool isOnTop = ScreenController::Instance().IsTop<ProfileScreen>();
  SetActiveSafe(prevBtn, isOnTop && content->anchoredPosition.x < -infoPanelWidth);
  SetActiveSafe(nextBtn, isOnTop && ShareOfDisplay(*roadmap->PostionTracker()) > 1);
  backgroundList->OnScrollChanged();
}

}  // namespace zr
