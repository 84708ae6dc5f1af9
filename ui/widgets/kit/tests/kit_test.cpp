/*
 * Tests widgets of the kit and some of their neighbours through what they show and which calls
 * they make. KitTest builds objects from JSON on a canvas in pixels and feeds touches to them, the
 * SheetTest cases build theirs from short text sheets, and the last case makes its object in code
 * and talks to the server. Where a widget reacts on a frame, the case runs some before it checks.
 */
#include "platform/canvas/canvas.h"
#include "platform/controls/slider.h"
#include "platform/core/time.h"
#include "platform/drawing/material.h"
#include "schema/types/economy.h"
#include "server/calls/developer_calls.h"
#include "server/profile/player_level_system.h"
#include "server/profile/profile.h"
#include "ui/tests/sheet_test.h"
#include "ui/widgets/controls/control_looks.h"
#include "ui/widgets/controls/touch_controls.h"
#include "ui/widgets/controls/view_pager.h"
#include "ui/widgets/display/ui_guard.h"
#include "ui/widgets/kit/car_badges.h"
#include "ui/widgets/kit/player_values.h"
#include "ui/widgets/kit/tooltip_rank_view.h"

namespace zr {
namespace {

// The fixed size makes the numbers in the cases work: the middle of the screen is at x 640, so a
// centred box 400 wide spans 440 to 840.
struct KitTest : OwnContentTest {
  KitTest() { Screen::Set(1280, 720); }

  // Puts the objects on a canvas whose units are pixels, and gives the first T among them.
  template <class T>
  T& Show(const std::string& objects) {
    // The argument may hold several objects with commas between them, which become children of one
    // canvas. The file has to be written first, because LoadTemplate finds it by name.
    Write("kit.json",
          R"({ "components": { "AnchoredRect": {}, "Canvas": {}, "Raycaster": {} }, "children": [)" +
              objects + "] }");
    const Ref<SceneObject> canvas = Copy(Resources::LoadTemplate("kit"));
    Frames(2);
    return *canvas->GetInChildren<T>();
  }
  void Touch(zr::Touch::Phase phase, float x) {
    // Finger 0 stays at half the height of the screen. The frame after each push lets the widgets
    // see every phase by itself, even in a Drag.
    Input::PushTouch(0, phase, {x, 360});
    Frames(1);
  }
  // The finger jumps to its goal in one move, and equal ends make a plain tap.
  void Drag(float from, float to) {
    Touch(zr::Touch::Phase::Began, from);
    Touch(zr::Touch::Phase::Moved, to);
    Touch(zr::Touch::Phase::Ended, to);
  }
};

TEST_F(KitTest, PagerWrapsAroundBothWaysAndIgnoresSwipesDuringATurn) {
  auto& pager =
      Show<UIViewPager>(R"({ "components": { "AnchoredRect": { "sizeDelta": [800, 300] }, "Image": {},
      "UIViewPager": { "content": "row", "imagePrefab": "row/page", "dotsHolder": "dots", "dotPrefab": "dots/dot",
                       "textDescription": "caption", "descriptions": ["a", "b"], "turnDelay": 10 } }, "children": [
    { "name": "row", "components": { "AnchoredRect": {} }, "children": [ { "name": "page", "components": { "AnchoredRect": {}, "Image": {} } } ] },
    { "name": "dots", "components": { "AnchoredRect": {} }, "children": [
      { "name": "dot", "components": { "AnchoredRect": {}, "Image": {}, "UIViewPagerDot": { "image": "." } } } ] },
    { "name": "caption", "components": { "AnchoredRect": {}, "Label": {} } } ] })");
  const auto a = std::make_shared<Sprite>(), b = std::make_shared<Sprite>(), c = std::make_shared<Sprite>();
  pager.SetSprites({a, b, c});
  std::vector<std::shared_ptr<Sprite>> pages;
  for (const Ref<Image>& page : pager.Object().Find("row")->GetAllInChildren<Image>())
    pages.push_back(page->sprite);
  // Three sprites take five pages: a copy of the last stands in front and a copy of the first at
  // the end, so that a turn past either end has a page to slide to.
  EXPECT_EQ(pages, (std::vector{c, a, b, c, a}));

  Drag(500, 700);
  // The second swipe comes while the first still turns. Were it taken, the pager would end at 2
  // and not at 3.
  Drag(500, 700);
  Frames(30);
  EXPECT_EQ(pager.Position(), 3);
  EXPECT_EQ(pager.Object().Find("row")->Get<AnchoredRect>()->anchoredPosition.x, -300);
  Frames(500);  // it turns by itself
  EXPECT_EQ(pager.Position(), 1);
  EXPECT_EQ(pager.Object().GetInChildren<Label>()->text, "a");

  pager.SetSprites({a});
  // A single sprite leaves nothing to turn to, so the swipe changes nothing.
  Drag(700, 500);
  EXPECT_EQ(pager.Position(), 1);
}

// The track spans 440 to 840. A press at 540 gives (540 - 440) / 400 = 0.25, and 1000 is held at
// 1; then 640 gives 0.5, and 100 is held at 0. The two releases repeat the last value, so six
// touches make four calls.
TEST_F(KitTest, SliderFollowsTheFingerWithinItsTrackAndTellsOnlyChanges) {
  auto& slider = Show<UISlider>(R"({ "components": { "AnchoredRect": { "sizeDelta": [400, 50] }, "Image": {},
      "UISlider": { "sliderBox": ".", "barImage": "." } } })");
  std::vector<float> values;
  slider.onChanged.Add(&slider, [&](float value) { values.push_back(value); });
  Drag(540, 1000);
  Drag(640, 100);
  EXPECT_EQ(values, (std::vector<float>{0.25f, 1, 0.5f, 0}));
}

TEST_F(KitTest, FastButtonFiresOnThePressAlone) {
  auto& button =
      Show<UIFastButton>(R"({ "components": { "AnchoredRect": {}, "Image": {}, "UIFastButton": {} } })");
  int clicks = 0;
  button.onClick.Add(&button, [&] { clicks++; });
  Touch(zr::Touch::Phase::Began, 640);
  EXPECT_EQ(clicks, 1);
  Touch(zr::Touch::Phase::Ended, 640);
  button.interactable = false;
  // A whole tap on the disabled button must leave the count at 1.
  Drag(640, 640);
  EXPECT_EQ(clicks, 1);
}

// The canvas reaches 640 to each side of its middle, so at 620 the object sticks out. Moving from
// 0 to 10 stays in full view and does not count again; leaving to 2000 and coming back does.
TEST_F(KitTest, ViewedNotificationComesOnceForEachEntryIntoFullView) {
  auto& watcher = Show<UIViewedNotification>(
      R"({ "components": { "AnchoredRect": {}, "UIViewedNotification": { "rectTransform": "." } } })");
  int views = 0;
  watcher.onViewed.Add(&watcher, [&] { views++; });
  for (const auto& [x, expected] : {std::pair(620.f, 0), {0.f, 1}, {10.f, 1}, {2000.f, 1}, {0.f, 2}}) {
    watcher.Get<AnchoredRect>()->anchoredPosition.x = x;
    Frames(30);
    EXPECT_EQ(views, expected) << x;
  }
}

// Only the width is taken over: the hidden sibling's 2 joins the resizer's own 1 to make 3, while
// its height of 5 is ignored.
TEST_F(KitTest, ResizerTakesTheSpaceOfAHiddenSiblingAndGivesItBack) {
  auto& resizer = Show<UILayoutResizer>(R"({ "components": { "LayoutElement": { "flexible": [1, 1] },
      "UILayoutResizer": { "elements": [{ "element": "../other", "useWidth": true }] } } },
    { "name": "other", "active": false, "components": { "LayoutElement": { "flexible": [2, 5] } } })");
  EXPECT_EQ(resizer.Get<LayoutElement>()->flexible, (Vec2{3, 1}));
  resizer.elements[0].element->Object().SetActive(true);
  Frames(1);
  EXPECT_EQ(resizer.Get<LayoutElement>()->flexible, (Vec2{1, 1}));
}

// The colour's index is the number less one, up to a limit: 2 stars use colour 1, and 9 use colour
// 4, although just three stars are there to show.
TEST_F(KitTest, StarsTakeTheColourOfTheirNumber) {
  auto& stars =
      Show<UICarStars>(R"({ "components": { "UICarStars": { "stars": ["a", "b", "c"] } }, "children": [
    { "name": "a", "components": { "AnchoredRect": {}, "Image": {} } }, { "name": "b", "components": { "AnchoredRect": {}, "Image": {} } },
    { "name": "c", "components": { "AnchoredRect": {}, "Image": {} } } ] })");
  for (const auto& [count, shown, color] : {std::tuple(2, 2u, 1), {9, 3u, 4}}) {
    stars.Set(count, true);
    EXPECT_EQ(stars.Object().GetAllInChildren<Image>().size(), shown);
    EXPECT_EQ(stars.Object().GetInChildren<Image>()->color, StarColors::DefaultColors()[color]);
  }
}

// The second call has no maximum and no star effect, so its text shows both that zero lines are
// left out and that the first call's lines are gone. The minus of its bonus belongs to the number
// itself.
TEST_F(KitTest, RankTooltipLeavesOutWhatIsZeroAndIsDrawnAnew) {
  auto& tooltip = Show<TooltipRankView>(
      R"({ "components": { "TooltipRankView": { "titlePrefab": "title", "itemPrefab": "line" } }, "children": [
    { "name": "title", "components": { "AnchoredRect": {}, "Label": {}, "FormatLabel": { "format": "{0}:" }, "TooltipTitleItemView": { "descLabel": "." } } },
    { "name": "line", "components": { "AnchoredRect": {}, "Label": {}, "TooltipItemView": { "descLabel": ".", "valueLabel": "value" } }, "children": [
      { "name": "value", "components": { "AnchoredRect": {}, "Label": {}, "FormatLabel": { "format": "{0};" } } } ] } ] })");
  // Joins the labels in the order of the objects, so the comparison also checks the order of
  // titles and lines. The colons and semicolons come from the formats above.
  const auto shown = [&] {
    std::string text;
    for (const Ref<Label>& label : tooltip.Object().GetAllInChildren<Label>()) text += label->text + " ";
    return text;
  };
  tooltip.SetRankWithStars({.current = 120, .max = 150, .bonus = 3}, 2.5f, true);
  EXPECT_EQ(shown(),
            "Rank: Current 120; Maximum 150; Track competence +3; Next star effect: All parameters +2.5%; ");
  tooltip.SetDefaultRank({.current = 120, .bonus = -3, .add = 5});
  EXPECT_EQ(shown(), "Rank: Current 120; Track competence -3; Next upgrade 5; ");
}

// --- on sheets ---

TEST_F(SheetTest, TogglesAndButtonsDriveWhatShowsTheirState) {
  Show(R"(  toggle name=flag at=left +Animator +UIAnimationToggle animationFlag=Lit
  toggle name=look at=right +Animator +UIToggleAnimation
  ui/controls/switch name=switch at=top
  button name=button at=bottom +UIButtonStatesController enabledStateHolder=on disabledStateHolder=off
    box name=on
    box name=off
)");
  // Checked before the change, so that Highlighted further down is known to come from the toggle.
  EXPECT_TRUE(On<Animator>("look").IsInState("Normal"));
  for (const char* name : {"flag", "look"}) On<Toggle>(name).ChangeByPlayer(true);
  On<UISwitchToggle>("switch").SetIsOn(true);
  On<Button>("button").interactable = false;
  Frames(2);
  EXPECT_TRUE(On<Animator>("flag").GetBool("Lit"));
  EXPECT_TRUE(On<Animator>("look").IsInState("Highlighted"));
  EXPECT_TRUE(At("switch/on")->IsActive());
  EXPECT_FALSE(At("button/on")->IsActive());
  EXPECT_TRUE(At("button/off")->IsActive());
  On<UIToggleAnimation>("look").DisableToggle();
  Frames(2);
  EXPECT_TRUE(On<Animator>("look").IsInState("Disabled"));
}

TEST_F(SheetTest, ImagesLoadTurnGreyAndMoveByThemselves) {
  Show(R"(  image name=loaded at=left size=100 +UIImageFromResources imagePath=Icons/Interface/star
  image name=grey icon=Icons/Interface/star at=center size=100 +UIGrayscale +UIGrayScale grayScaleAmount=0.5
  image name=moved icon=Icons/Interface/star at=right size=100 +ClipPlayer clips=ui/animations/pulse +PlayAnimationAutomatically animation=.
)");
  EXPECT_EQ(On<Image>("loaded").sprite, Resources::Load<Sprite>("Icons/Interface/star"));
  EXPECT_EQ(On<Image>("grey").material->GetNumber("_GrayscaleAmount"), 0.5f);
  // With the game's time stopped the pulse must still grow the image, so its clip may not depend
  // on the time scale.
  Time::SetScale(0);
  Pass(0.3f);
  EXPECT_GT(At("moved")->LocalScale().x, 1);
}

TEST_F(SheetTest, WhatTheGameNeverShowsHidesItself) {
  Show(R"(  box name=booster +BoosterWithTooltip
  box name=goals +UITestGoalStates
  box name=goal +UITestGoalStateItem
)");
  for (const char* name : {"booster", "goals", "goal"}) {
    // Switching the object on by hand shows that it hides itself again and was not merely loaded
    // hidden.
    At(name)->SetActive(true);
    Frames(1);
    EXPECT_FALSE(At(name)->IsActive()) << name;
  }
}

TEST_F(SheetTest, ASearchStopsAtTheNextGuard) {
  Show(R"(  box name=root +UIGuard isRoot=true
    image name=mine
    box name=guarded +UIGuard
      image name=other
)");
  // Only the image named mine counts, since the other lies behind a nested guard.
  EXPECT_EQ(UIGuard::GetAll<Image>(*At("root")).size(), 1u);
  SceneObject& copy = SceneObject::Create("copy");
  UIGuard::CopyScripts(*At("root"), copy, {&TypeOf<UIGuard>()});
  EXPECT_TRUE(copy.Get<UIGuard>());
}

TEST_F(SheetTest, TheLevelsBarCountsFromTheLastLevelUp) {
  StartGame();
  Show(R"(  row name=info +UIPlayerInfo
    text @nameLabel
    text @levelLabel
    ui/results/bar @progressBar
)");
  Profile::Server().level = 5;
  const int needed = PlayerLevelSystem::GetPlayerLevelInfo().next.experience;
  // The fund is edited directly, so the case raises the notification itself to make the bar
  // repaint. A quarter of the need should fill a quarter of the bar; the tolerance absorbs the
  // integer division.
  Profile::Server().fund.Edit().values.Edit()[schema::TCashType::Exp] = needed / 4;
  Profile::onChangedCash.SafetyInvoke(schema::TCashType::Exp);
  EXPECT_NEAR(On<UIPlayerInfo>("info").progressBar->Value(), 0.25f, 0.01f);
}

using PlayerValueTest = WorldTest;

TEST_F(PlayerValueTest, FollowsTheBalanceOnlyWhileItIsShown) {
  StartGame();
  SceneObject& object = SceneObject::Create("balance");
  // The object is inactive until the loop, so the component is first enabled with its settings in
  // place.
  object.SetActive(false);
  UIPlayerValue& value = object.Add<UIPlayerValue>();
  value.type = RaceStatsType::Gear;
  value.updateFromProfile = true;
  value.textMesh = object.Add<Label>();
  const int start = Profile::Gears();
  // The balance grows by 5 in both rounds, but in the second the widget is hidden and does not
  // listen, so its label stays at start + 5.
  for (const auto& [shown, balance] : {std::pair(true, start + 5), {false, start + 10}}) {
    object.SetActive(shown);
    server::CheatAdd("Gear#5");
    ASSERT_TRUE(FramesUntil([&] { return Profile::Gears() == balance; }));
    EXPECT_EQ(value.textMesh->text, std::to_string(start + 5));
  }
}

}  // namespace
}  // namespace zr
