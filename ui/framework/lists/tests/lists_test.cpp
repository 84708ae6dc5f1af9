/*
 * Exercises the list, toggle, paging and layout helpers on small live scenes. ListsTest puts a
 * bare canvas in place and its tests build objects with Make, while the SheetTest cases describe
 * their scene as text for Show and fetch the parts by path with On and At. A test then changes
 * something, lets frames go by with Pass, Frames or world.Frame, and reads the result back. The
 * frames matter, because layout, pooling and animation settle only when the world is stepped.
 * Expected numbers follow from the sizes given in the test itself, so a changed size calls for a
 * new expectation.
 */
#include "platform/canvas/canvas.h"
#include "platform/canvas/layout.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "ui/framework/lists/base_list_ui.h"
#include "ui/framework/lists/drag_and_drop.h"
#include "ui/framework/lists/layout_components.h"
#include "ui/framework/lists/loop_scroll.h"
#include "ui/framework/lists/paged_views.h"
#include "ui/framework/lists/scroll_behaviours.h"
#include "ui/framework/lists/scroll_rect_pool.h"
#include "ui/framework/lists/tests/long_list.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/lists/ui_pool.h"
#include "ui/framework/popups/context_menu.h"
#include "ui/tests/sheet_test.h"

namespace zr {
namespace {

struct ListsTest : ScreenTest {
  ListsTest() {
    canvas = SceneObject::Create("Canvas");
    canvas->Add<AnchoredRect>();
    canvas->Add<Canvas>();
    canvas->Add<Raycaster>();
  }
  // Without a parent the object goes straight under the canvas. Positions count from the middle of
  // the parent, so on the 1280 by 720 screen {100, 0} lies at {740, 360}, which is where the tests
  // tap and drag.
  AnchoredRect& Make(const char* name, Vec2 position, Vec2 size, Ref<SceneObject> parent = {}) {
    auto& rect = SceneObject::Create(name, parent ? parent : canvas).Add<AnchoredRect>();
    rect.anchoredPosition = position;
    rect.sizeDelta = size;
    return rect;
  }
  Ref<SceneObject> canvas;
};

TEST_F(ListsTest, PoolsItemsAFrameAfterTheyCameBack) {
  Ref<Image> prefab = Make("prefab", {}, {10, 10}).Object().Add<Image>();
  Ref<SceneObject> cache = Make("cache", {}, {}).Object();
  UIPool<Image> pool(prefab, cache);
  // Growing the range from three to five keeps the objects already handed out, in the same order,
  // and appends two more.
  std::vector<Ref<Image>> three = pool.ReleaseAllExtraAndGetRangeIncludingActive(3, canvas);
  std::vector<Ref<Image>> five = pool.ReleaseAllExtraAndGetRangeIncludingActive(5, canvas);
  EXPECT_TRUE(std::equal(three.begin(), three.end(), five.begin()));
  pool.ReleaseItems({five[0]});
  EXPECT_FALSE(five[0]->Object().IsActive());
  // A released item is hidden at once but can't be handed out again in the same frame, so this
  // call must yield another object. Only after the pass does it sit under the cache and come back
  // from GetItem.
  EXPECT_NE(pool.GetItem(canvas), five[0]);
  Pass(0.04f);
  EXPECT_EQ(five[0]->Object().Parent(), cache);
  EXPECT_EQ(pool.GetItem(canvas), five[0]);
  // Asking for none gives back whatever is still in use, so this is also a way to release the lot.
  EXPECT_TRUE(pool.ReleaseAllExtraAndGetRangeIncludingActive(0, canvas).empty());
  Pass(0.04f);
  // With `true` the objects are not kept for reuse: after the next pass the cache has no children
  // left. The prefab hangs under the canvas and so doesn't count.
  pool.ReleaseAll(true);
  Pass(0.04f);
  EXPECT_EQ(cache->ChildCount(), 0);
}

struct Row : Component, IBaseListUIItem<std::string> {
  SceneObject& ItemObject() override { return Object(); }
  // Index and data both go into the text, so a check such as "0:d" shows that a reused row was set
  // up anew with its current place.
  void Setup(const std::string& data, int index) override { text = Format("{0}:{1}", index, data); }
  std::string text;
};
struct Rows : BaseListUI<std::string> {};

TEST_F(ListsTest, CopiesItsFirstItemAsOftenAsNeeded) {
  SceneObject& holder = Make("list", {}, {100, 100}).Object();
  holder.SetActive(false);  // painted before its components are created
  Make("row", {}, {100, 10}, holder).Object().Add<Row>();
  auto& list = holder.Add<Rows>();
  list.Setup({"a", "b", "c"});
  list.Setup({"d"});
  holder.SetActive(true);
  auto shown = list.GetCurrentItems();
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown[0]->Get<Row>()->text, "0:d");
  // The list shrank from three rows to one and now grows to two. Rows made for "a", "b" and "c"
  // stay as children and are taken up again, so the child count doesn't rise with repeated calls
  // of Setup.
  list.Setup({"a", "b"});
  EXPECT_EQ(list.GetCurrentItems().size(), 2u);
  EXPECT_EQ(holder.ChildCount(), 4);  // the prototype and three copies
}

// Uses the plain ScreenTest, since OpenLongList opens a screen of its own and needs no canvas from
// the fixture.
TEST_F(ScreenTest, ShowsOnlyWhatIsOnScreenOfALongList) {
  UIScrollController& list = OpenLongList();
  Pass(0.2f);
  ScrollView& scroll = *list.Get<ScrollView>();
  // Counts the row objects under the content, not the entries. The view is 560 high and a row 112,
  // so five fit. With at least eight holders asked for, a limit of twelve leaves some slack but
  // still fails if rows are made for the thousand entries.
  auto rows = [&] { return scroll.content->Object().GetAllInChildren<LongListRow>().size(); };
  EXPECT_EQ(list.FirstVisibleItemIndex(), 0);
  EXPECT_LT(rows(), 12u);
  bool arrived = false;
  list.ScrollToBottom([&] { arrived = true; });
  Pass(1);
  EXPECT_TRUE(arrived);
  // Indexes start at 0, so the last of a thousand entries is 999, although its row shows place
  // 1000.
  EXPECT_EQ(list.LastVisibleItemIndex(), 999);
  EXPECT_LT(rows(), 12u);

  // Removed and added again, in one frame or in two, the list is whole.
  UIScrollController::Entry last = list.GetItemData(999);
  // Takes out 990 entries from index 5 on, which leaves 0 to 4 and the last five, ten in all. The
  // list was at its bottom, so its position now lies far beyond the content.
  list.RemoveRange(5, 990);
  Pass(2);  // springs back to what is left
  EXPECT_GE(list.GetVisibleItems().size(), 5u);
  list.AddRange(std::vector(30, last));
  Pass(0.1f);
  // Ten left and thirty added make 40. The content must then be higher than 39 rows, 4368 units,
  // so a row whose height was not counted would show. The same entry is added thirty times, so
  // duplicates have to count separately.
  EXPECT_EQ(list.ItemsCount(), 40);
  EXPECT_GT(scroll.content->Size().y, 39 * 112);
  // The entry is new and was never added, so the search for it fails and leaves a message in the
  // log.
  list.ScrollTo(std::make_shared<LongListEntry>());
  EXPECT_EQ(log.TakeAll(), std::vector<std::string>{"Item data not found"});
  list.Clear();
  Pass(0.1f);
  // An empty list reports -1, not 0, so that callers can tell it from a list standing at its first
  // item.
  EXPECT_EQ(list.FirstVisibleItemIndex(), -1);
  EXPECT_TRUE(list.GetVisibleItems().empty());
}

TEST_F(ListsTest, SnapsToPages) {
  Screen::Set(1280, 720, 270);
  auto& scroll = Make("scroll", {}, {100, 100}).Object().Add<UIScrollrectFixedScroll>();
  // The three references are empty: GetPositionBySwipe needs only the number of pages, which puts
  // them at 0, 0.5 and 1.
  scroll.Init(std::vector<Ref<AnchoredRect>>(3));
  struct Case {
    float position, swipe, goal;
  };
  // Without a swipe the nearest page wins, so 0.45 goes to 0.5. A swipe of 120 leads to the page
  // before that one, at 0, and -120 to the page after it, at 1. From 0.9 the nearest page is
  // already the last, so a swipe onward stays at 1.
  for (const Case& test :
       {Case{0.45f, 0, 0.5f}, Case{0.45f, 120, 0}, Case{0.45f, -120, 1}, Case{1, 0, 1}, Case{0.9f, -80, 1}})
    EXPECT_EQ(scroll.GetPositionBySwipe(test.position, test.swipe), test.goal)
        << test.position << " " << test.swipe;
}

TEST_F(ListsTest, FillsTheWidthWithCells) {
  auto& grid = Make("grid", {}, {330, 500}).Object().Add<FlexibleGridWithSquareCells>();
  grid.padding = {10, 10, 0, 0};
  grid.spacing = {5, 5};
  grid.constraint = GridLayout::Constraint::FixedColumnCount;
  grid.constraintCount = 3;
  for (int i = 0; i < 4; ++i) Make("cell", {}, {1, 1}, grid.Object());
  world.Frame();
  // The width of 330 less 20 of padding and two gaps of 5 leaves 300, which makes 100 for each of
  // three columns. The height takes the same value, whatever size the cells had before.
  EXPECT_EQ(grid.cellSize, (Vec2{100, 100}));
  Rect first = grid.Object().Child(0).Get<AnchoredRect>()->ScreenRect();
  Rect last = grid.Object().Child(3).Get<AnchoredRect>()->ScreenRect();
  // The fourth cell starts the second row: same left edge as the first, and lower by one cell and
  // one gap, 100 + 5. Screen y grows upwards, hence the order of the subtraction.
  EXPECT_EQ(last.x, first.x);
  EXPECT_EQ(first.y - last.y, 105);
}

TEST_F(ListsTest, SelectsOneToggleOfAGroup) {
  auto& group = canvas->Add<ToggleBaseGroup>();
  std::vector<Ref<ToggleBase>> toggles;
  std::string selected;
  for (int i = 0; i < 3; ++i) {
    SceneObject& object = Make("toggle", {100.0f * static_cast<float>(i), 0}, {50, 50}).Object();
    object.Add<Image>();
    auto& toggle = object.Add<UICommonToggle>();
    toggle.SetGroup(group);
    toggles.push_back(toggle);
  }
  // SetGroup only tells a toggle whom to ask on a click. The group hears of clicks through the
  // listeners that SetToggles adds, so both calls are needed.
  group.SetToggles(toggles);
  group.OnSelected.Add(&group, [&](int index, const std::any&) { selected += std::to_string(index); });
  Tap({740, 360});
  Tap({740, 360});
  Tap({840, 360});
  // The toggles are centred at x 640, 740 and 840. Two taps on the middle one give "1" twice, as a
  // click on a toggle that is already on is reported again, and the last tap adds "2".
  EXPECT_EQ(selected, "112");
  EXPECT_FALSE(toggles[1]->IsOn());
  // No toggle has index -1, so all of them go off. Selecting from code sends no event, which is
  // why the text stays "112".
  group.Select(-1);
  EXPECT_FALSE(toggles[2]->IsOn());
  EXPECT_EQ(selected, "112");
}

TEST_F(ListsTest, SwapsDraggedItems) {
  Ref<DropTarget> slots[2];
  Ref<DragItem> items[2];
  int dropped = 0;
  for (int i = 0; i < 2; ++i) {
    SceneObject& slot = Make("slot", {200.0f * static_cast<float>(i), 0}, {100, 100}).Object();
    slot.Add<Image>();
    slots[i] = slot.Add<DropTarget>();
    SceneObject& item = Make("item", {}, {60, 60}, slot).Object();
    item.Add<Image>();
    items[i] = item.Add<DragItem>();
  }
  world.Frame();
  for (auto& slot : slots) slot->OnDropItem.Add(slot.Get(), [&](DragItem&, DropTarget&) { ++dropped; });
  // Plays one finger's drag. A frame is run after every phase so that the phases are handled one
  // by one, and the stop half-way makes it a real movement rather than a jump.
  auto drag = [&](Vec2 from, Vec2 to) {
    for (auto [phase, at] : {std::pair(Touch::Phase::Began, from),
                             {Touch::Phase::Moved, (from + to) / 2},
                             {Touch::Phase::Moved, to},
                             {Touch::Phase::Ended, to}}) {
      Input::PushTouch(0, phase, at);
      world.Frame();
    }
  };
  drag({640, 360}, {840, 360});
  EXPECT_EQ(slots[1]->GetDragItem(), items[0]);
  EXPECT_EQ(slots[0]->GetDragItem(), items[1]);
  // The target slot was taken, so the two items changed places. That single gesture tells the
  // listeners of a drop twice.
  EXPECT_EQ(dropped, 2);
  EXPECT_EQ(items[0]->Get<AnchoredRect>()->ScreenRect().Center(), (Vec2{840, 360}));
  drag({840, 360}, {1000, 600});  // on nothing
  // An item let go over no slot returns to the one it came from, in parentage as well as in
  // position. By now that is slot 1, not the slot it began the test in.
  EXPECT_EQ(items[0]->Object().Parent(), Ref<SceneObject>(slots[1]->Object()));
  EXPECT_EQ(items[0]->Get<AnchoredRect>()->ScreenRect().Center(), (Vec2{840, 360}));
}

TEST_F(ListsTest, KnowsHeightsOnlyOfCellsThatWereAskedFor) {
  auto& provider = canvas->Add<LoopScrollHeightDataDemoProvider>();
  // The height is -1 until GetData has been called for that index, so a caller has to ask for the
  // data first.
  EXPECT_EQ(provider.GetHeight(7), -1);
  EXPECT_EQ(provider.GetData(7), "7. H: 50");
  EXPECT_EQ(provider.GetHeight(7), 50);
  EXPECT_EQ(canvas->Add<LoopScrollDataDemoProvider>().GetData(7), "7");
}

TEST_F(ListsTest, MovesContentToTheHoldersOnScreen) {
  ScrollRectPool<Image> pool;
  pool.Init(Make("proto", {}, {50, 50}).Object().Add<Image>(), canvas);
  std::string moves;
  std::vector<Ref<AnchoredRect>> holders;
  for (int i = 0; i < 3; ++i) {
    holders.push_back(Make("holder", {0, 1000.0f * static_cast<float>(i)}, {50, 50}));
    // The index is captured by value, because the callbacks run after the loop has ended and would
    // otherwise read a variable that is gone.
    pool.AddHolder(
        holders[i], [&, i](auto, auto) { moves += Format("+{0} ", i); },
        [&, i](auto, auto) { moves += Format("-{0} ", i); });
  }
  // Only holder 0 is on screen, the others lie 1000 and 2000 above it, so one item is made. After
  // the move holder 1 needs content, and the pool takes it from holder 0: "-0" is told before
  // "+1".
  pool.Update();
  holders[0]->anchoredPosition.y = -1000;
  holders[1]->anchoredPosition.y = 0;
  pool.Update();
  EXPECT_EQ(moves, "+0 -0 +1 ");
  // No "-1" is told here. The next update finds holder 1 visible but empty, takes the parked item
  // and attaches it, which adds the second "+1".
  pool.ReleaseContent();
  pool.Update();
  EXPECT_EQ(moves, "+0 -0 +1 +1 ");

  UIFactory factory;
  factory.Init(canvas);
  Ref<Component> proto = Make("other", {}, {1, 1}).Object().Add<Image>();
  EXPECT_TRUE(factory.GetItem<Image>(proto, canvas));
  // An empty prototype yields nothing, while a prototype of the wrong type throws: the one below
  // is an Image and is asked for as a Label.
  EXPECT_FALSE(factory.GetItem<Image>({}, canvas));
  EXPECT_THROW(factory.GetItem<Label>(proto, canvas), std::bad_cast);
}

TEST_F(ListsTest, TurnsPages) {
  auto& pages = Make("pages", {}, {1280, 720}).Object().Add<UIMultiPage>();
  std::vector<Ref<AnchoredRect>> rects;
  for (int i = 0; i < 3; ++i) rects.push_back(Make("page", {}, {1280, 720}, pages.Object()));
  pages.SetPages(rects);
  pages.SetPage(0);
  int changed = 0;
  pages.OnPageChanged.Add(&pages, [&] { ++changed; });
  // Going to the page that is already shown is no change, so the listener must stay silent.
  pages.GotoPage(0, 0.5f);
  EXPECT_EQ(changed, 0);
  PointerEvent event;
  // Drags by `way` and returns the page on which the movement settles. The frame between the drag
  // and its end lets the pages follow the finger, and 0.7 seconds are enough for the animation
  // after it. A negative way pulls the next page in.
  auto drag = [&](float way) {
    pages.OnBeginDrag(event);
    event.delta.x = way;
    pages.OnDrag(event);
    world.Frame();
    pages.OnEndDrag(event);
    Time::SetScale(0);  // the animation runs while the game is paused
    Pass(0.7f);
    return pages.CurrentIdx();
  };
  EXPECT_EQ(drag(500), 0);  // the first page stops after a tenth of the screen
  EXPECT_EQ(drag(-300), 1);
  EXPECT_EQ(drag(300), 0);
  EXPECT_GT(changed, 1);

  auto& swipes = canvas->Add<UISwipePages>();
  swipes.SetContent({rects[0]->Object(), rects[1]->Object(), rects[2]->Object()});
  // These pages run in a ring: one back from the first is the last, and one on from the last is
  // the first.
  swipes.Page(-1);
  EXPECT_EQ(swipes.CurrentIdx(), 2);
  swipes.Page(1);
  EXPECT_EQ(swipes.CurrentIdx(), 0);
}

enum class Speed { Slow, Fast };
struct SpeedGroup : UIEnumToggleGroup<Speed> {};
struct SpeedToggle : UIEnumToggle<Speed> {
  // The value comes from the place among the siblings: the first child stands for Slow and a later
  // one for Fast. The order in which the toggles are made therefore matters.
  Speed CurrentType() const override { return Object().SiblingIndex() == 0 ? Speed::Slow : Speed::Fast; }
};

TEST_F(ListsTest, ChoosesAnEnumerationsValue) {
  SceneObject& object = Make("group", {}, {1, 1}).Object();
  object.SetActive(false);
  auto& group = object.Add<SpeedGroup>();
  Ref<SpeedToggle> toggles[2];
  for (auto& toggle : toggles) {
    toggle = Make("toggle", {}, {1, 1}, object).Object().Add<SpeedToggle>();
    toggle->group = group;
  }
  // The value is chosen while the group is inactive and has to survive until it is switched on.
  // The listener is added only after that, so it hears nothing of this first choice.
  group.SetActiveEnum(Speed::Fast);
  object.SetActive(true);
  EXPECT_TRUE(toggles[1]->IsOn());
  std::string told;
  group.onSelectedChanged.Add(&group, [&](Speed before, Speed now) { told += ToText(before) + ToText(now); });
  // A change by the player passes on the old value and the new one, in this order.
  toggles[0]->ChangeByPlayer(true);
  EXPECT_EQ(told, "FastSlow");
  EXPECT_EQ(group.SelectedEnum(), Speed::Slow);
}

TEST_F(ListsTest, KeepsBarAndListInStep) {
  auto& scroll = Make("scroll", {}, {100, 100}).Object().Add<ScrollView>();
  AnchoredRect& content = Make("content", {0, 50}, {100, 400}, scroll.Object());
  content.pivot = {0.5f, 1};
  scroll.content = &content;
  auto& bar = Make("bar", {}, {10, 100}).Object().Add<Scrollbar>();
  auto& fix = bar.Object().Add<UIScrollBarFix>();
  fix.SetScroll(scroll);
  Pass(0.1f);
  // The view shows 100 of 400 units, so the handle fills a quarter of the bar. The content's top
  // edge lies at 50, level with that of the view, which is the value 1.
  EXPECT_EQ(bar.HandleSize(), 0.25f);
  EXPECT_EQ(bar.Value(), 1);
  PointerEvent event;
  // The pointer goes down on the bar first, as when a player takes the handle. The list must then
  // follow the bar, and the later frames must not pull the bar back to the old place.
  fix.OnPointerDown(event);
  world.Frame();
  bar.SetValue(0.5f);
  EXPECT_FLOAT_EQ(scroll.NormalizedPosition().y, 0.5f);
  Pass(0.1f);
  EXPECT_FLOAT_EQ(bar.Value(), 0.5f);
}

TEST_F(ListsTest, KeepsAMovingObjectOnWholePixels) {
  SceneObject& eye = SceneObject::Create("Eye");
  eye.tag = "MainCamera";
  auto& camera = eye.Add<Camera>();
  camera.orthographic = true;
  // This is half the height of the view, so 720 units fill the 720 pixels.
  camera.orthographicSize = 360;  // one unit is a pixel
  SceneObject& marker = SceneObject::Create("marker");
  marker.Add<PixelPerfect>();
  world.Frame();
  std::string places;
  for (int i = 0; i < 4; ++i) {
    marker.SetPosition(marker.Position() + Vec3{0.5f, 0, 0});
    world.Frame();
    places += std::to_string(ToInt(marker.Position().x));
  }
  // Half a pixel is added four times, which makes 0.5, 1, 1.5 and 2, seen as 0, 1, 1 and 2. If the
  // fraction were dropped after each frame, the marker would never leave 0.
  EXPECT_EQ(places, "0112");
}

TEST_F(ListsTest, GlidesToTheSectionOfATab) {
  auto& scroll = Make("scroll", {}, {400, 100}).Object().Add<ScrollView>();
  scroll.horizontal = true;
  scroll.vertical = false;
  AnchoredRect& content = Make("content", {}, {1200, 100}, scroll.Object());
  content.SetAnchors({0, 0.5f}, {0, 0.5f});
  content.pivot = {0, 0.5f};
  scroll.content = &content;
  auto& tabs = scroll.Object().Add<UIScrollWithTabs>();
  auto& group = canvas->Add<ToggleBaseGroup>();
  std::vector<Ref<ToggleBase>> toggles;
  std::vector<Ref<AnchoredRect>> sections;
  for (int i = 0; i < 3; ++i) {
    toggles.push_back(Make("tab", {}, {1, 1}).Object().Add<UICommonToggle>());
    toggles[i]->SetGroup(group);
    sections.push_back(
        Make("section", {-400 + 400.0f * static_cast<float>(i), 0}, {400, 100}, content.Object()));
  }
  group.SetToggles(toggles);
  tabs.SetTabs(group, toggles, sections);
  world.Frame();
  toggles[2]->HandlePointerClick();
  Pass(3);
  // The content is 1200 wide in a view of 400, so the third section is shown when scrolled to the
  // end. Its centre then lies at the middle of the screen, 640, with some room for the end of the
  // glide.
  EXPECT_NEAR(sections[2]->ScreenRect().Center().x, 640, 12);
  EXPECT_TRUE(scroll.horizontal);
  // Scrolled by hand, the nearest section's tab lights up without an event.
  scroll.SetNormalizedPosition(Axis::Horizontal, 0.1f);
  Pass(0.1f);
  // The content can travel 800 units, so 0.1 is a shift of 80. That is less than half a section,
  // and the first one remains the nearest.
  EXPECT_TRUE(toggles[0]->IsOn());
  EXPECT_FALSE(toggles[2]->IsOn());
}

TEST_F(ListsTest, GivesAFastColumnOnlyWhatItsElementsSay) {
  auto& column = Make("column", {}, {200, 500}).Object().Add<UIFast::UIVerticalLayout>();
  column.expandWidth = true;
  AnchoredRect& plain = Make("plain", {}, {50, 50}, column.Object());
  AnchoredRect& row = Make("row", {}, {50, 50}, column.Object());
  row.Object().Add<LayoutElement>().preferred = {80, 30};
  world.Frame();
  // `plain` has no LayoutElement and so shrinks to nothing, whatever its own size. `row` is
  // stretched from its preferred 80 to the column's 200, because expandWidth is on, but keeps its
  // preferred height of 30.
  EXPECT_EQ(plain.Size(), (Vec2{0, 0}));
  EXPECT_EQ(row.Size(), (Vec2{200, 30}));
  column.controlHeight = false;
  world.Frame();
  EXPECT_EQ(row.ScreenRect().Top(), column.Get<AnchoredRect>()->ScreenRect().Top());  // `plain` takes no room
}

TEST_F(ListsTest, HandsTheCellsOfAnEndlessListAround) {
  SceneObject::Create("Pool").Add<SceneObjectPool>().Init();
  auto& scroll = Make("scroll", {}, {100, 300}).Object().Add<ScrollView>();
  AnchoredRect& content = Make("content", {}, {100, 0}, scroll.Object());
  content.SetAnchors({0.5f, 1}, {0.5f, 1});
  content.pivot = {0.5f, 1};
  scroll.content = &content;
  auto& list = scroll.Object().Add<LoopScrollList>();
  auto& cell = Make("cell", {}, {100, 50}).Object().Add<ScrollIndexHeightCallback>();
  cell.Object().SetActive(false);
  list.cell = cell;
  list.provider = canvas->Add<LoopScrollHeightDataDemoProvider>();
  list.totalCount = 500;
  auto cells = [&] { return content.Object().GetAllInChildren<LoopScrollItem>().size(); };
  Pass(0.1f);
  // The heights repeat after five cells: 100, 150, 50, 80 and 10, together 390. Five hundred cells
  // are a hundred such rounds. The full height is there although only a few cells exist.
  EXPECT_EQ(content.Size().y, 100 * 390);
  // 100 + 150 + 50 fill the 300 of the view exactly. At the bottom 10 + 80 + 50 + 150 make only
  // 290, so a fifth cell has to fill the last 10.
  EXPECT_EQ(cells(), 3u);  // 100, 150 and 50 high
  scroll.SetNormalizedPosition(Axis::Vertical, 0);
  Pass(0.1f);
  EXPECT_EQ(cells(), 5u);  // 80, 10, 50, 150 and the end of another
}

// --- small helpers of lists and layouts ---

TEST_F(SheetTest, ScrollViewsGoWhereTheirHelpersSendThem) {
  Show(
      R"(  scroll name=reset at=left size=300,300 +UIScrollRectReset resetType=All verticalNormalizedPosition=1
    box name=row h=100 wide x9
  scroll name=end at=center size=300,300 +UIScrollrectAutoScroll scrollRect=. typeScroll=ScrollDown
    box name=row h=100 wide x9
  scroll name=animated at=right size=300,300
    +UIScrollrectAnimation scrollRect=. animationCurveY=[[0,0],[0.2,1],[0.4,0.5]]
    box name=row h=100 wide x9
)");
  const auto position = [this](const char* name) { return On<ScrollView>(name).NormalizedPosition().y; };
  EXPECT_FLOAT_EQ(position("reset"), 1);
  // Both lists are moved away from their goal and then switched off and on. Becoming active again
  // is what sends the first to its top, 1, and the second to its bottom, 0.
  for (const char* name : {"reset", "end"}) {
    On<ScrollView>(name).SetNormalizedPosition(Axis::Vertical, 0.3f);
    for (const bool active : {false, true}) At(name)->SetActive(active);
  }
  Frames(2);
  EXPECT_FLOAT_EQ(position("reset"), 1);
  EXPECT_FLOAT_EQ(position("end"), 0);
  // The path leads to the first row, so the list that has just gone to its end must come back to
  // the top.
  On<UIScrollrectAutoScroll>("end").ScrollToPermanent(On<AnchoredRect>("end/content/row"));
  Frames(2);
  EXPECT_NEAR(position("end"), 1, 0.1f);

  On<UIScrollrectAnimation>("animated").Animate();
  Pass(0.2f);
  // The curve counts downwards from the top: its 1 at 0.2 seconds is a position near 0, and its
  // last value, 0.5, leaves the list half-way.
  EXPECT_LT(position("animated"), 0.2f);
  Pass(0.5f);
  EXPECT_NEAR(position("animated"), 0.5f, 0.1f);
}

TEST_F(SheetTest, AScrollDownButtonFlashesOnlyWhileItCanBeUsed) {
  Show("  button name=down at=bottom +CanvasGroup +Animator +ScrollDownButton button=.\n");
  auto& down = On<ScrollDownButton>("down");
  down.Hide();
  EXPECT_EQ(On<CanvasGroup>("down").alpha, 0);
  EXPECT_FALSE(On<Button>("down").interactable);
  // Flashing also undoes Hide: the button becomes visible and usable again, not merely animated.
  down.SetFlashing(true);
  EXPECT_EQ(On<CanvasGroup>("down").alpha, 1);
  EXPECT_TRUE(On<Button>("down").interactable);
  EXPECT_TRUE(On<Animator>("down").GetBool("Flashing"));
}

TEST_F(SheetTest, SizesFollowTheirTargetsTextsAndTheDisplay) {
  SceneObject& eye = SceneObject::Create("Eye");
  eye.tag = "MainCamera";
  eye.Add<Camera>();
  Show(R"(  box name=model at=left size=200,80
  box name=follower at=center size=10,10 +UIContentSizeFitter targetTransform=../model horizontal=true offset=20,10
  text "Some words" name=words at=right size=10,40 nowrap +FitRectToText
  image name=scaled at=top size=100 +UIFast::ImageFast +AspectToScale startAspect=0.8888889
  box name=sized at=bottom size=10,10 +AspectToSize rectTransform=. startSize=90 startAspect=0.8888889 testAspect=0.8888889
  box name=padded at=topLeft size=400,40 row +HorizontalLayoutDynamicPadding LeftOffset=10,50 RightOffset=0,0
  box name=cells at=topRight size=1000,300 grid gap=0 +UIGridLayoutCellSizeFitter minSize=200 maxSize=300
    box +LayoutElement
  box name=room at=left move=0,-200 size=300,100
    box name=grown at=center size=100,80 +ScaleToParent
)");
  // The target's 200 by 80 plus the offset of 20 by 10.
  EXPECT_EQ(On<AnchoredRect>("follower").Size(), (Vec2{220, 90}));
  EXPECT_GT(On<AnchoredRect>("words").Size().x, 100);
  // The starting aspect is 8:9 and the display is 16:9, twice as wide, so the scale doubles. The
  // same factor turns the start size of 90 into 180 below.
  EXPECT_NEAR(At("scaled")->LocalScale().x, 2, 0.01f);
  EXPECT_NEAR(On<AnchoredRect>("sized").Size().x, 180, 0.1f);
  // The box of 100 by 80 could grow threefold in width but only by 1.25 in height within 300 by
  // 100, and the smaller factor counts.
  EXPECT_EQ(At("room/grown")->LocalScale().x, 1.25f);
  EXPECT_EQ(On<HorizontalLayout>("padded").padding.left, 31);  // 16:9 lies half-way
  // Four columns of 250 fill the width of 1000 and keep within the limits of 200 and 300.
  EXPECT_EQ(On<GridLayout>("cells").cellSize.x, 250);
}

// Its colours are the other way round than those of the other toggles.
TEST_F(SheetTest, ASimpleToggleTakesItsNormalColourWhileItIsOn) {
  Show(
      R"(  box name=toggle plate at=center +SimpleToggle image=. label=label normalColor=#FF0000 toggleColor=#00FF00
    text "Sound" name=label
)");
  // SetIsOn repaints only when the state changes, so the loop takes both states in turn. The image
  // and the label must show the same colour each time.
  for (const auto& [on, color] : {std::pair(true, Color{1, 0, 0, 1}), {false, {0, 1, 0, 1}}}) {
    On<SimpleToggle>("toggle").SetIsOn(on);
    EXPECT_EQ(On<Image>("toggle").color, color);
    EXPECT_EQ(On<Label>("toggle/label").color, color);
  }
}

TEST_F(SheetTest, AnOptionIsChosenByLettingGoOverIt) {
  Show(R"(  dropdown name=choice at=center
    part list
      part item +UIDropdownItem dropdown=../..
        part label @caption
)");
  auto& choice = On<Dropdown>("choice");
  choice.SetOptions({{"One", {}}, {"Two", {}}});
  choice.Open();
  Frames(1);
  const Ref<SceneObject> entry = At("choice/list/Item 1");
  // The entry is selected first, as if the pointer lay over it. Letting go then chooses it and
  // closes the list. Entries are numbered from 0, so "Item 1" is "Two".
  Pointers::Select(*entry);
  PointerEvent event;
  entry->Get<UIDropdownItem>()->OnPointerUp(event);
  EXPECT_EQ(choice.Value(), 1);
  EXPECT_FALSE(choice.IsOpen());
}

TEST_F(SheetTest, AFingerScrollsTheListOrTakesTheItem) {
  Show(R"(  scroll row name=list at=center size=600,300
    image name=item plate size=200 x6 +DragAndDropItem +DragAndDropItemInScrollRect scrollRect=../..
)");
  auto& item = On<DragAndDropItemInScrollRect>("list/content/item");
  // The list scrolls sideways. A step of {20, 5} runs along it and is left to the scrolling, while
  // {5, 20} runs across it, so a copy of the item is dragged and the list is switched off until
  // the drag ends.
  for (const auto& [step, drags] : {std::pair(Vec2{20, 5}, false), {Vec2{5, 20}, true}}) {
    PointerEvent event;
    event.delta = step;
    item.OnBeginDrag(event);
    EXPECT_EQ(bool(item.Get<DragAndDropItem>()->DraggedCopy()), drags);
    EXPECT_EQ(On<ScrollView>("list").IsEnabled(), !drags);
    item.OnEndDrag(event);
    EXPECT_TRUE(On<ScrollView>("list").IsEnabled());
  }
}

}  // namespace
}  // namespace zr
