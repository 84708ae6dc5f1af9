/*
 * Checks the canvas from the outside: where rectangles end up, what is drawn, which control gets a
 * touch, and how lists, controls and texts behave. The fixture makes a world, a screen and a
 * canvas; a test adds objects to it, pushes touches, keys or text into Input and runs frames,
 * since input takes effect only in a frame. Expected numbers follow from the 800 x 600 screen,
 * whose middle is {400, 300}. Much depends on the time between taps, so the helpers Tap and
 * TapQuickly aren't interchangeable.
 */
#include <gtest/gtest.h>

#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/layout.h"
#include "platform/canvas/painter.h"
#include "platform/canvas/quick_taps.h"
#include "platform/canvas/text/label.h"
#include "platform/canvas/text/text_layout.h"
#include "platform/controls/button.h"
#include "platform/controls/dropdown.h"
#include "platform/controls/scroll_view.h"
#include "platform/controls/slider.h"
#include "platform/controls/text_input.h"
#include "platform/controls/toggle.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"

namespace zr {
namespace {

// A screen of 800 x 600 with one canvas that covers it.
struct CanvasTest : testing::Test {
  CanvasTest() {
    Screen::Set(800, 600);
    canvas = &MakeCanvas("Canvas");
  }

  Canvas& MakeCanvas(const char* name, int order = 0) {
    SceneObject& object = SceneObject::Create(name);
    object.Add<AnchoredRect>();
    object.Add<Raycaster>();
    auto& made = object.Add<Canvas>();
    made.sortingOrder = order;
    return made;
  }

  // With the anchors left as they are, a position counts from the middle of the parent, with y
  // upwards: {0, 200} on the root is {400, 500} on the screen.
  AnchoredRect& Make(const char* name, Ref<SceneObject> parent, Vec2 position, Vec2 size) {
    auto& rect = SceneObject::Create(name, parent).Add<AnchoredRect>();
    rect.anchoredPosition = position;
    rect.sizeDelta = size;
    return rect;
  }
  // The Image comes along because it is what a touch hits; the control on the same object then
  // gets the event.
  template <class Control>
  Control& MakeControl(const char* name, Ref<SceneObject> parent, Vec2 position, Vec2 size) {
    AnchoredRect& rect = Make(name, parent, position, size);
    rect.Object().Add<Image>();
    return rect.Object().Add<Control>();
  }
  SceneObject& Root() { return canvas->Object(); }

  // Each phase has a frame of its own, so it is dealt with before the next one is pushed.
  void Touch(Touch::Phase phase, Vec2 at) {
    Input::PushTouch(0, phase, at);
    world.Frame();
  }
  void TapQuickly(Vec2 at) {
    Touch(Touch::Phase::Began, at);
    Touch(Touch::Phase::Ended, at);
  }
  void Tap(Vec2 at) {
    world.Frame();  // shows what the last one has changed
    // Half a second of rest makes the coming tap one of its own and not the continuation of quick
    // taps.
    world.Frame(0.5);
    TapQuickly(at);
  }

  World world;
  Canvas* canvas;
};

TEST_F(CanvasTest, PlacesRectanglesByTheirAnchors) {
  AnchoredRect& panel = Make("panel", Root(), {}, {});
  // The insets are left, bottom, right and top: 800 - 10 - 30 = 760 wide and 600 - 20 - 40 = 540
  // high.
  panel.Stretch(10, 20, 30, 40);
  EXPECT_EQ(panel.ScreenRect(), (Rect{10, 20, 760, 540}));
  AnchoredRect& corner = Make("corner", panel.Object(), {}, {});
  // The panel ends at 770 on the right and 560 at the top, so the corner starts at 770 - 5 - 50 =
  // 715 and 560 - 6 - 40 = 514.
  corner.SetInset(AnchoredRect::Edge::Right, 5, 50);
  corner.SetInset(AnchoredRect::Edge::Top, 6, 40);
  EXPECT_EQ(corner.ScreenRect(), (Rect{715, 514, 50, 40}));

  // Moved through its object, it keeps its anchors.
  corner.Object().SetLocalPosition({0, 0, 0});
  // Local zero is the middle of the panel, {390, 290}, less half the size of 50 x 40. The anchors
  // still hold to the right edge, so a screen 200 wider moves x from 365 to 565.
  EXPECT_EQ(corner.ScreenRect(), (Rect{365, 270, 50, 40}));
  Screen::Set(1000, 600);
  world.Frame();
  EXPECT_EQ(corner.ScreenRect().x, 565);

  canvas->Object().Add<CanvasScaler>().reference = {500, 300};
  // 1000 x 600 is twice the reference, so the panel's insets double as well: 1000 - 20 - 60 = 920
  // and 600 - 40 - 80 = 480.
  EXPECT_EQ(canvas->PixelsPerUnit(), 2);
  EXPECT_EQ(panel.ScreenRect(), (Rect{20, 40, 920, 480}));
}

TEST_F(CanvasTest, DrawsInFewCallsAndOnlyWhatChanged) {
  for (float x : {0.0f, 50.0f, 100.0f}) {
    AnchoredRect& rect = Make("tile", Root(), {x, 0}, {40, 40});
    rect.Object().Add<Image>();
    Make("text", rect.Object(), {}, {40, 20}).Object().Add<Label>().text = "42";
  }
  const CanvasDrawing& drawing = canvas->Drawing();
  // Images without a sprite and letters come from the same atlas page, which is what lets them
  // share one draw call.
  EXPECT_EQ(drawing.batches.size(), 1u);
  // Three tiles, each with one quad for the image and two for the digits, at four vertices a quad.
  // Emptying one text takes away 8 of the 36, and hiding the last tile 12 more.
  EXPECT_EQ(drawing.vertices.size(), 3u * 3 * 4);
  uint32_t version = drawing.version;
  canvas->Drawing();
  EXPECT_EQ(drawing.version, version);
  Root().GetInChildren<Label>()->text = "";
  EXPECT_EQ(canvas->Drawing().vertices.size(), 28u);
  Root().Child(2).SetActive(false);
  EXPECT_EQ(canvas->Drawing().vertices.size(), 16u);
  // One step for each of the two changes; asking again without a change has added none. The
  // reference stays good because the drawing is updated in place.
  EXPECT_EQ(drawing.version, version + 2);

  // A mask cuts what is below it.
  SceneObject& window = Root().Child(0);
  window.Add<RectMask>();
  Make("inside", window, {30, 0}, {40, 40}).Object().Add<Image>();
  canvas->Drawing();
  float right = 0;
  // The window's own image has vertices 0 to 3 and its text is empty, so 4 to 7 belong to the new
  // image. That reaches from 410 to 450, and the window, which ends at 420, cuts it there.
  for (size_t i = 4; i < 8; ++i) right = std::max(right, drawing.vertices[i].position.x);
  EXPECT_EQ(right, 420);
}

TEST_F(CanvasTest, GivesATouchToTheTopmostControlOfTheTopmostCanvas) {
  std::string clicked;
  auto make = [&](const char* name, SceneObject& parent) -> Button& {
    auto& button = MakeControl<Button>(name, parent, {0, 0}, {100, 100});
    button.onClick.Add(&button, [&clicked, name] { clicked += name; });
    return button;
  };
  // Both cover the same place, and the later sibling lies on top. It gets the first tap; once its
  // image is no target for touches, the second tap falls through to the lower one.
  Button& low = make("low ", Root());
  Button& high = make("high ", Root());
  Tap({400, 300});
  high.Object().Get<Image>()->raycastTarget = false;
  Tap({400, 300});
  EXPECT_EQ(clicked, "high low ");

  // Another canvas above takes the touch, also where it does nothing with it.
  Canvas& above = MakeCanvas("above", 1);
  above.Object().Add<Image>();
  Tap({400, 300});
  // Without its raycaster the upper canvas is still drawn but takes no touches, so this tap
  // reaches the low button again.
  above.Get<Raycaster>()->SetEnabled(false);
  Tap({400, 300});
  EXPECT_EQ(clicked, "high low low ");

  // Lifted above that canvas, a control still gets its taps.
  above.Get<Raycaster>()->SetEnabled(true);
  auto& lift = low.Object().Add<Canvas>();
  lift.overrideSorting = true;
  // Order 2 beats the 1 of the covering canvas, although the button is a child of the root canvas
  // with order 0. Time stands still from here on, which must not stop taps.
  lift.sortingOrder = 2;
  Time::SetScale(0);
  Tap({400, 300});
  EXPECT_EQ(clicked, "high low low low ");

  clicked.clear();
  auto& group = low.Object().Add<CanvasGroup>();
  group.interactable = false;
  Tap({400, 300});
  group.interactable = true;
  // Now the group lets taps through again, but nobody listens. Either tap would leave a word in
  // `clicked` if it went wrong.
  low.onClick.RemoveAll();
  Tap({400, 300});
  EXPECT_EQ(clicked, "");
  for (const bool isCaught : {false, true}) {
    group.blocksRaycasts = isCaught;
    // When the group doesn't block, the touch goes to the image of the canvas above, so there is
    // something to hit in both cases.
    EXPECT_EQ(&Pointers::HitTest({400, 300})->Object() == &low.Object(), isCaught);
  }

  // With its canvas, what is lifted above it is hidden, too.
  above.SetEnabled(false);
  canvas->isHidden = true;
  EXPECT_FALSE(Pointers::HitTest({400, 300}));
}

// A button that stays may be tapped as fast as one likes. Where it is covered or gone with its page, or would pay again, the
// rest of quick taps press nothing, however many they are.
TEST_F(CanvasTest, QuickTapsPressOnlyWhatTheFirstHasAimedAt) {
  constexpr Vec2 place{400, 300}, elsewhere{480, 300};
  // Three buttons of one size in one place: the window lies above the button and the button above
  // the one behind. Switching one off uncovers the next. `elsewhere` is 80 pixels to the right and
  // still on them, as they reach from 300 to 500.
  auto& behind = MakeControl<Button>("Behind", Ref(Root()), {}, {200, 100});
  auto& button = MakeControl<Button>("Button", Ref(Root()), {}, {200, 100});
  auto& window = MakeControl<Button>("Window", Ref(Root()), {}, {200, 100});
  std::string clicked;
  std::function<void()> act, buy;
  behind.onClick.Add(&behind, [&] { clicked += 'b'; });
  window.onClick.Add(&window, [&] {
    clicked += 'w';
    if (buy) buy();
  });
  button.onClick.Add(&button, [&] {
    clicked += '*';
    if (act) act();
  });
  // In the case that opens a window, the first tap gives the star, the two quick ones on the same
  // spot press nothing, and the one beside them and the one after the pause press the window: *ww.
  // A button that merely makes room loses none of the four.
  const struct {
    const char* what;
    std::function<void()> act;
    const char* clicked;  // by three quick taps, another one beside them, and one after a pause
  } cases[] = {
      {"stays", {}, "*****"},
      {"stays on a new page", &Input::DropEarlyPresses, "*****"},
      {"opens a window", [&] { window.Object().SetActive(true); }, "*ww"},
      {"makes room for the next", [&] { button.Object().SetActive(false); }, "*bbbb"},
      {"goes with its page", [&] { button.Object().SetActive(false), Input::DropEarlyPresses(); }, "*bb"},
      {"would pay again", &QuickTaps::End, "***"},
      {"puts its next step in its place",
       [&] {
         button.Object().SetActive(false);
         Input::DropEarlyPresses();
         // The only difference from the case of the button that goes with its page. It lets the
         // two quick taps count, so *bb becomes *bbbb.
         QuickTaps::GoOn();
       },
       "*bbbb"},
  };
  for (const auto& with : cases) {
    button.Object().SetActive(true);
    window.Object().SetActive(false);
    act = with.act;
    clicked.clear();
    Tap(place);
    TapQuickly(place);
    // Three pixels off is still the same aim, while 80 pixels off in the next line is a new one.
    TapQuickly(place + Vec2{3, 0});
    TapQuickly(elsewhere);
    Tap(place);
    EXPECT_EQ(clicked, with.clicked) << "a button that " << with.what;
  }

  // Whoever opens a window and buys there, again and again, means each of his taps.
  act = [&] {
    window.Object().SetActive(true);
    Input::DropEarlyPresses();
  };
  buy = [&] {
    window.Object().SetActive(false);
    Input::DropEarlyPresses();
    QuickTaps::End();
  };
  button.Object().SetActive(true);
  window.Object().SetActive(false);
  clicked.clear();
  world.Frame(0.5);
  // Only 0.1 seconds lie between the taps, but each is aimed at another spot than the one before.
  // So opening and buying take turns and no tap is lost, in spite of the calls that drop early
  // presses and end quick taps.
  for (const Vec2 next : {place, elsewhere, place, elsewhere}) {
    TapQuickly(next);
    world.Frame(0.1);
  }
  EXPECT_EQ(clicked, "*w*w");

  // A page that takes long to build opens under a finger that has tapped all the while.
  act = [&] {
    Input::DropEarlyPresses();
    window.Object().SetActive(true);
  };
  clicked.clear();
  Tap(place);
  // One frame of a whole second stands for the slow building of the page. Although it is longer
  // than the rest in Tap, it doesn't count as a pause.
  world.Frame(1);
  TapQuickly(place);
  EXPECT_EQ(clicked, "*");

  // So do two pages in turn. The taps that were dropped meanwhile are no pause.
  window.Object().SetActive(false);
  clicked.clear();
  Tap(place);
  for (int frame = 0; frame < 7; ++frame) {
    // The second page comes after 0.4 seconds, which leaves 0.3 before the tap. The whole 0.7
    // would be a pause, but it must not be counted across the new page.
    if (frame == 4) Input::DropEarlyPresses();
    world.Frame(0.1);
  }
  TapQuickly(place);
  EXPECT_EQ(clicked, "*");

  // Whoever taps on before that page, but not as if by a double click, presses what it has there once it can be seen.
  buy = {};
  // Seven taps follow the first. At 0.15 seconds apart they pass for one run of quick taps and
  // none counts; at 0.25 four of them press the window.
  for (const auto& [pause, expected] : {std::pair{0.15, "*"}, {0.25, "*wwww"}}) {
    window.Object().SetActive(false);
    clicked.clear();
    Tap(place);
    for (int tap = 1; tap < 8; ++tap) {
      world.Frame();  // builds the page
      world.Frame(pause);
      TapQuickly(place);
    }
    EXPECT_EQ(clicked, expected) << pause;
  }
}

TEST_F(CanvasTest, AFingerThatSlidesToAnotherButtonCanTapItAtOnce) {
  int clicks = 0;
  MakeControl<Button>("from", Ref(Root()), {}, {50, 50});
  auto& to = MakeControl<Button>("to", Ref(Root()), {100, 0}, {50, 50});
  to.onClick.Add(&to, [&] { ++clicks; });
  Touch(Touch::Phase::Began, {400, 300});
  Touch(Touch::Phase::Moved, {500, 300});
  Touch(Touch::Phase::Ended, {500, 300});
  // The press began on the other button, so lifting the finger here is no click. It must not count
  // as the first of quick taps either: each of the three that follow clicks.
  EXPECT_EQ(clicks, 0);
  for (int tap = 1; tap <= 3; ++tap) {
    TapQuickly({500, 300});
    EXPECT_EQ(clicks, tap);
  }
}

TEST_F(CanvasTest, TellsATapFromADragInAList) {
  auto& scroll = MakeControl<ScrollView>("scroll", Root(), {0, 0}, {200, 100});
  AnchoredRect& content = Make("content", scroll.Object(), {0, 0}, {200, 400});
  // Anchored and pivoted at its top, the content has y = 0 when the list shows its beginning. It
  // is 400 high in a view of 100, so y = 300 is the end.
  content.SetAnchors({0.5f, 1}, {0.5f, 1});
  content.pivot = {0.5f, 1};
  scroll.content = &content;
  int clicks = 0;
  auto& button = MakeControl<Button>("button", content.Object(), {0, 0}, {200, 400});
  button.onClick.Add(&button, [&] { ++clicks; });
  world.Frame();
  EXPECT_EQ(scroll.NormalizedPosition().y, 1);

  // Five pixels are a finger's tremble and still a tap. The 60 pixels below make a drag, which
  // must not click the button under it.
  Touch(Touch::Phase::Began, {400, 300});
  Touch(Touch::Phase::Moved, {400, 305});
  Touch(Touch::Phase::Ended, {400, 305});
  EXPECT_EQ(clicks, 1);
  Touch(Touch::Phase::Began, {400, 300});
  for (float y = 310; y <= 360; y += 10) Touch(Touch::Phase::Moved, {400, y});
  Touch(Touch::Phase::Ended, {400, 360});
  EXPECT_EQ(clicks, 1);
  // The move that starts a drag doesn't scroll yet, so about 50 of the 60 pixels arrive.
  EXPECT_NEAR(content.anchoredPosition.y, 50, 15);
  for (int i = 0; i < 300; ++i) world.Frame();
  EXPECT_GT(content.anchoredPosition.y, 60);  // thrown

  // Dragged beyond its end it springs back, at time scale 0 as well.
  Time::SetScale(0);
  scroll.SetNormalizedPosition(Axis::Vertical, 0);
  Touch(Touch::Phase::Began, {400, 260});
  for (float y = 280; y <= 340; y += 20) Touch(Touch::Phase::Moved, {400, y});
  EXPECT_GT(content.anchoredPosition.y, 305);
  // The finger goes 60 pixels after the move that starts the drag. Beyond the end the content
  // follows with resistance, so it stays short of 300 + 60.
  EXPECT_LT(content.anchoredPosition.y, 360);
  Touch(Touch::Phase::Ended, {400, 340});
  for (int i = 0; i < 120; ++i) world.Frame();
  EXPECT_NEAR(content.anchoredPosition.y, 300, 0.1);

  // Content that fits rests where it is anchored.
  scroll.horizontal = true;
  scroll.movement = ScrollView::Movement::Clamped;
  content.sizeDelta = {80, 60};
  content.anchoredPosition = {-30, -20};
  Time::SetScale(1);
  world.Frame();
  EXPECT_EQ(content.anchoredPosition, Vec2());

  // A list that gets its size after it was switched on doesn't glide to its place.
  scroll.movement = ScrollView::Movement::Elastic;
  scroll.SetEnabled(false);
  scroll.SetEnabled(true);
  // The first frame sees content without a size, the second its real one. It must be in place
  // right then, as springing back would take many frames.
  content.sizeDelta = {};
  world.Frame();
  content.sizeDelta = {80, 60};
  content.anchoredPosition = {-30, -20};
  world.Frame();
  EXPECT_EQ(content.anchoredPosition, Vec2());
}

TEST_F(CanvasTest, OnlyTheFingerThatCameLastDragsAList) {
  auto& scroll = MakeControl<ScrollView>("scroll", Root(), {0, 0}, {400, 400});
  // Without limits or inertia the content moves exactly as far as the finger that drags it, so the
  // positions can be compared for equality.
  scroll.movement = ScrollView::Movement::Unrestricted;
  scroll.inertia = false;
  AnchoredRect& content = Make("content", scroll.Object(), {0, 0}, {400, 400});
  scroll.content = &content;
  const auto put = [&](int finger, Touch::Phase phase, float y) {
    Input::PushTouch(finger, phase, {350 + 50 * static_cast<float>(finger), y});
    world.Frame();
    return content.anchoredPosition.y;
  };
  put(0, Touch::Phase::Began, 300);
  // These 30 pixels only start the drag; the next 20 are scrolled.
  EXPECT_EQ(put(0, Touch::Phase::Moved, 330), 0);
  EXPECT_EQ(put(0, Touch::Phase::Moved, 350), 20);
  put(1, Touch::Phase::Began, 200);
  put(1, Touch::Phase::Moved, 230);
  // The second finger has taken over, so this way of 100 pixels is ignored. Its own 10 pixels then
  // bring 20 to 30.
  EXPECT_EQ(put(0, Touch::Phase::Moved, 250), 20);
  EXPECT_EQ(put(1, Touch::Phase::Moved, 240), 30);
  put(1, Touch::Phase::Ended, 240);
  // Starts the first finger's drag anew from where it is now. Only the 10 pixels after it are
  // scrolled, so the content doesn't jump by what the finger did while it waited.
  put(0, Touch::Phase::Moved, 260);
  EXPECT_EQ(put(0, Touch::Phase::Moved, 270), 40);  // goes on alone

  // A view inside the list passes on the drags of its own finger.
  PointerEvent own{.finger = 0, .position = {400, 300}}, passedOn{.finger = 1, .position = {400, 100}};
  // Called directly, as an inner view would do it. The drag that began last owns the list, so
  // neither a move nor the end of the other one may touch it: 40 stays, and 10 pixels of
  // `passedOn` make 50.
  scroll.OnBeginDrag(own);
  scroll.OnBeginDrag(passedOn);
  scroll.OnDrag(own);
  EXPECT_EQ(content.anchoredPosition.y, 40);
  scroll.OnEndDrag(own);
  passedOn.position.y = 110;
  scroll.OnDrag(passedOn);
  EXPECT_EQ(content.anchoredPosition.y, 50);

  // Nor does the finger that doesn't drag press what it came on, a button or the list itself, even if it lies still.
  put(0, Touch::Phase::Ended, 270);
  struct Tapped : Component, PointerClickHandler {
    // A click may also arrive at the end of a drag, marked as such; only one without the mark
    // counts as a tap.
    void OnPointerClick(PointerEvent& event) override { clicks += !event.dragging; }
    int clicks = 0;
  };
  content.Object().Add<Image>();
  auto& tapped = content.Object().Add<Tapped>();
  auto& button = MakeControl<Button>("button", content.Object(), {0, 0}, {400, 400});
  button.onClick.Add(&button, [&tapped] { ++tapped.clicks; });
  for (const bool isOnButton : {true, false})
    for (const bool liesStill : {false, true}) {
      // With the button off, the touch lands on the content itself, whose own handler counts into
      // the same number.
      button.Object().SetActive(isOnButton);
      for (const int finger : {0, 1}) put(finger, Touch::Phase::Began, 300);
      if (!liesStill) put(0, Touch::Phase::Moved, 330);
      put(1, Touch::Phase::Moved, 330);
      for (const int finger : {0, 1}) put(finger, Touch::Phase::Ended, 330);
      EXPECT_EQ(tapped.clicks, 0) << isOnButton << liesStill;
    }
}

// Pages, the garage's car and the ring of boxes are thrown by the way of the whole drag.
TEST_F(CanvasTest, AFingerThatTakesOverADragThrowsNothingByItsWayBefore) {
  struct Swiped : Component, DragHandler {
    // Records the way from press to start, which gives the direction, and at the end the whole
    // vertical way, by which a throw would be judged.
    void OnBeginDrag(PointerEvent& event) override { begins.push_back(event.position - event.pressPosition); }
    void OnDrag(PointerEvent&) override {}
    void OnEndDrag(PointerEvent& event) override { ways.push_back(event.position.y - event.pressPosition.y); }
    std::vector<Vec2> begins;
    std::vector<float> ways;
  };
  auto& swiped = MakeControl<Swiped>("swiped", Root(), {0, 0}, {400, 400});
  // Runs no frame itself, so that the moves of both fingers can fall into the same one.
  const auto put = [&](int finger, Touch::Phase phase, float y) {
    Input::PushTouch(finger, phase, {350 + 50 * static_cast<float>(finger), y});
  };
  for (const int finger : {0, 1}) {
    put(finger, Touch::Phase::Began, 200);
    world.Frame();
  }
  for (float y = 220; y <= 400; y += 20) {
    for (const int finger : {0, 1}) put(finger, Touch::Phase::Moved, y);
    world.Frame();
  }
  // The waiting finger trembles, which must not turn its swipe: a list within a list goes by the direction.
  put(0, Touch::Phase::Moved, 399);
  world.Frame();
  // The finger that drags is lifted first. The other one takes over for the moment it still lies
  // there, and ends a drag of its own.
  for (const int finger : {1, 0}) {
    put(finger, Touch::Phase::Ended, 400);
    world.Frame();
    world.Frame();
  }
  ASSERT_EQ(swiped.ways.size(), 2u);
  EXPECT_EQ(swiped.ways[0], 200);
  // The second finger has gone 200 pixels as well, but while it waited. Its drag counts from the
  // takeover, and its start still points upwards although the last thing it did was to tremble
  // down by one.
  EXPECT_LE(std::abs(swiped.ways[1]), 2);
  EXPECT_GT(swiped.begins[1].y, 0.9f);
}

TEST_F(CanvasTest, TellsOfValuesThatThePlayerChanges) {
  int told = 0;
  auto& group = Root().Add<ToggleGroup>();
  Toggle* toggles[2];
  for (Toggle*& toggle : toggles) {
    toggle = &MakeControl<Toggle>("toggle", Root(), {0, &toggle == toggles ? 100.0f : 200.0f}, {50, 50});
    toggle->group = &group;
    toggle->onValueChanged.Add(toggle, [&](bool) { ++told; });
  }
  // Set by code, a toggle tells nobody. The slider below is different: SetValue calls its
  // listeners.
  toggles[0]->SetIsOn(true);
  EXPECT_EQ(told, 0);
  Tap({400, 500});
  EXPECT_EQ(told, 2);  // one on, one off
  EXPECT_EQ(group.Chosen().Get(), toggles[1]);
  // In a group, a tap on the chosen toggle doesn't switch it off, and nothing is told.
  Tap({400, 500});
  EXPECT_TRUE(toggles[1]->IsOn());
  EXPECT_EQ(told, 2);

  auto& slider = MakeControl<Slider>("slider", Root(), {0, 0}, {100, 20});
  slider.maximum = 10;
  slider.wholeNumbers = true;
  float value = -1;
  slider.onValueChanged.Add(&slider, [&](float now) { value = now; });
  slider.SetValue(4);
  EXPECT_EQ(value, 4);
  // The slider reaches from 350 to 450, so 422 is 72 of 100 parts. Of a maximum of 10 that is 7.2,
  // rounded to 7.
  Tap({422, 300});
  EXPECT_EQ(value, 7);

  auto& dropdown = MakeControl<Dropdown>("dropdown", Root(), {0, -100}, {100, 20});
  dropdown.list = Make("list", dropdown.Object(), {0, -40}, {100, 60}).Object();
  dropdown.list->Add<VerticalLayout>();
  Toggle& item = MakeControl<Toggle>("item", dropdown.list, {}, {100, 20});
  item.Object().Add<LayoutElement>().preferred = {100, 20};
  dropdown.item = item.Object();
  dropdown.SetOptions({{"one", {}}, {"two", {}}, {"three", {}}});
  dropdown.OnCreated();
  int chosen = -1;
  dropdown.onValueChanged.Add(&dropdown, [&](int now) { chosen = now; });
  Tap({400, 200});
  ASSERT_TRUE(dropdown.IsOpen());
  // The list is centred 40 below the button, from 130 to 190. Its items are 20 high and run from
  // the top down, so 160 is the middle of the second one, index 1.
  Tap({400, 160});
  EXPECT_EQ(chosen, 1);
  EXPECT_FALSE(dropdown.IsOpen());

  // A tap beside the list and the back key close it without a choice.
  Tap({400, 200});
  Tap({10, 10});
  EXPECT_FALSE(dropdown.IsOpen());
  Tap({400, 200});
  // Returns whether there was a list to close, so the second call says no.
  EXPECT_TRUE(Dropdown::CloseOpenOne() && !dropdown.IsOpen() && !Dropdown::CloseOpenOne());

  // Neither does a double click where the list covers its button.
  dropdown.list->Get<AnchoredRect>()->anchoredPosition = {};
  Tap({400, 200});
  // The second item now lies under the finger. If the tap chose it, the list would close, so its
  // staying open is the proof.
  TapQuickly({400, 200});
  EXPECT_TRUE(dropdown.IsOpen());
  EXPECT_EQ(chosen, 1);
}

TEST_F(CanvasTest, TakesTypedText) {
  auto& input = MakeControl<TextInput>("input", Root(), {0, 0}, {200, 40});
  input.label = Make("label", input.Object(), {}, {200, 40}).Object().Add<Label>();
  input.longest = 4;
  std::string ended;
  input.onEndEdit.Add(&input, [&](std::string text) { ended = text; });
  EXPECT_FALSE(Input::TextField());
  Tap({400, 300});
  Input::PushText("h\xC3\xB6<b>");
  world.Frame();
  EXPECT_EQ(Input::TextField(), input.Get<AnchoredRect>()->ScreenRect());
  // The limit counts characters, not bytes: the umlaut takes two bytes, so four characters are
  // five bytes here. What looks like a tag is kept as typed.
  EXPECT_EQ(input.Text(), "h\xC3\xB6<b");
  Input::PushKey(Key::Backspace, true);
  world.Frame();
  EXPECT_EQ(input.Text(), "h\xC3\xB6<");
  Tap({10, 10});
  world.Frame();
  EXPECT_EQ(ended, "h\xC3\xB6<");
  EXPECT_FALSE(Input::TextField());
  EXPECT_EQ(input.label->PlainText(), "h\xC3\xB6<");

  auto& submit = MakeControl<Button>("submit", Root(), {0, 100}, {200, 40});
  std::string sent;
  submit.onClick.Add(&submit, [&] { sent = input.Text(); });
  input.enterButton = submit;
  Tap({400, 300});
  Input::PushKey(Key::SelectAll, true);
  world.Frame();
  Input::PushText("new");
  // Text and Enter arrive in the same frame. The text has to replace the selection before Enter
  // presses the button, or the old text would be sent.
  Input::PushKey(Key::Enter, true);
  world.Frame();
  EXPECT_EQ(sent, "new");
}

TEST_F(CanvasTest, SharesOutARow) {
  AnchoredRect& row = Make("row", Root(), {0, 0}, {330, 50});
  auto& layout = row.Object().Add<HorizontalLayout>();
  layout.padding = {10, 10, 5, 5};
  layout.spacing = 5;
  struct Case {
    Vec2 minimum, preferred, flexible;
    float x, width;
  };
  // 310 wide inside; 2 gaps leave 300: 50 + 100 are wanted, the last takes the rest.
  const Case cases[] = {{{20, 0}, {50, 10}, {-1, -1}, 10, 50},
                        {{0, 0}, {100, 10}, {-1, -1}, 65, 100},
                        {{0, 0}, {0, 10}, {1, -1}, 170, 150}};
  std::vector<AnchoredRect*> children;
  for (const Case& child : cases) {
    children.push_back(&Make("child", row.Object(), {}, {}));
    auto& element = children.back()->Object().Add<LayoutElement>();
    element.minimum = child.minimum, element.preferred = child.preferred, element.flexible = child.flexible;
  }
  world.Frame();
  Rect area = row.ScreenRect();
  // Each child starts after the one before and a gap of 5: 10, then 10 + 50 + 5 = 65, then 65 +
  // 100 + 5 = 170. The last gets 300 - 150 = 150.
  for (size_t i = 0; i < children.size(); ++i) {
    EXPECT_EQ(children[i]->ScreenRect().x - area.x, cases[i].x);
    EXPECT_EQ(children[i]->ScreenRect().width, cases[i].width);
    EXPECT_EQ(children[i]->ScreenRect().Top(), area.Top() - 5);
  }
  // Too narrow, every child goes towards its minimum by the same share: 20 of 150 are left to keep.
  row.sizeDelta.x = 20 + 10 + 85;
  world.Frame();
  EXPECT_EQ(children[0]->Size().x, 35);
  EXPECT_EQ(children[1]->Size().x, 50);
}

TEST_F(CanvasTest, MeasuresAndBreaksTexts) {
  auto& label = Make("label", Root(), {}, {300, 100}).Object().Add<Label>();
  auto width = [&](const char* text) {
    label.text = text;
    return label.PreferredSize().x;
  };
  float plain = width("racing cars");
  EXPECT_GT(plain, 80);
  EXPECT_FLOAT_EQ(width("<color=#FF0000>racing</color> cars"), plain);
  EXPECT_NEAR(width("<size=200%>racing cars</size>"), 2 * plain, 0.1);
  // An unknown tag isn't markup but text, so it takes up room and stays in the plain text.
  EXPECT_GT(width("racing <tag>cars"), plain);
  EXPECT_EQ(label.PlainText(), "racing <tag>cars");
  EXPECT_EQ(width("one\ntwo"), std::max(width("one"), width("two")));

  label.text = "one two three four";
  label.Area().sizeDelta.x = width("one two three four") * 0.6f;
  EXPECT_EQ(label.LineCount(), 2);
  label.overflow = Label::Overflow::Ellipsis;
  // A height of 1 leaves room for no second line, so the text is cut after the first and gets its
  // dots there.
  const TextLayout cut(label, {label.Area().Size().x, 1});
  ASSERT_EQ(cut.Lines().size(), 1);
  for (size_t i = cut.Lines()[0].begin + 1; i < cut.Lines()[0].end; ++i) {
    const TextLayout::Glyph &glyph = cut.Glyphs()[i], &before = cut.Glyphs()[i - 1];
    EXPECT_GE(glyph.place.x, before.place.x + before.advance - 0.01f) << "dots on top of the letters";
  }
  label.wrap = false;
  EXPECT_EQ(label.LineCount(), 1);
  label.overflow = Label::Overflow::Overflow;
  label.smallestSize = 10;
  // Only has to come back: fitting the size to a text that may overflow has nothing to aim at.
  canvas->Drawing();
  label.smallestSize = 0;

  label.text = "read <link=\"https://example.org/terms\">the terms</link>";
  label.Area().sizeDelta = {300, 40};
  Rect area = label.Area().ScreenRect();
  // The text is centred in 300 pixels, so this is the empty part on either side. Five pixels
  // inside its left end lies "read", which is no link, and five inside its right end the linked
  // words.
  float start = (300 - label.PreferredSize().x) / 2;
  EXPECT_EQ(label.LinkAt({area.x + start + 5, 300}), "");
  EXPECT_EQ(label.LinkAt({area.Right() - start - 5, 300}), "https://example.org/terms");
}

TEST_F(CanvasTest, StandsInTheWorldWhereTheCameraSeesIt) {
  SceneObject& eye = SceneObject::Create("Eye");
  eye.tag = "MainCamera";
  auto& camera = eye.Add<Camera>();
  Canvas& sign = MakeCanvas("sign");
  sign.space = Canvas::Space::World;
  sign.Object().SetPosition({0, 0, 10});
  sign.Object().SetLocalScale({0.01f, 0.01f, 0.01f});
  sign.Object().Add<Image>();
  sign.Get<AnchoredRect>()->sizeDelta = {100, 100};  // a metre
  auto middle = [&] {
    Vec2 sum;
    // One image has four vertices, so the sum of their quarters is its middle.
    for (const OverlayVertex& vertex : sign.Drawing().vertices) sum += vertex.position / 4;
    return sum;
  };
  EXPECT_NEAR(Distance(middle(), Vec2{400, 300}), 0, 0.1f);
  eye.SetPosition({1, 0, 0});
  // Only the camera has moved, yet the drawing has to be made anew, since it holds screen
  // positions. The sign reaches half a metre to each side and has left the middle of the screen,
  // so nothing is hit there.
  EXPECT_NEAR(middle().x, camera.WorldToScreen({0, 0, 10}).x, 0.1f);
  EXPECT_EQ(Pointers::HitTest({400, 300}), nullptr);
}

}  // namespace
}  // namespace zr
