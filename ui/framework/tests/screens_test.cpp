/*
 * Checks the screen stack in a running scene: the order in which screens are told of pushes and
 * pops, what stays visible, and how asynchronous repaints, the wait popup, message boxes and
 * questions behave. Test screens append what they are told to one shared string, which a test
 * compares with the expected sequence and empties by reading it. Tests then run frames for a
 * chosen time, so that a check falls before or after the end of a repaint or the delay of the wait
 * popup. Screens are made before the steps under test, because making one clears the shared
 * string.
 */
#include "foundation/localization/localization.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/content/field_io.h"
#include "platform/controls/button.h"
#include "platform/core/time.h"
#include "ui/examples/sheet.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/popups/warning_popup.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

std::string heard;

// Tells what the stack tells it, and can do something in its show notification.
struct Teller : BaseScreen {
  static void Describe(FieldTable& table) { BaseScreen::Describe(table); }
  void Tell(const char* what) { heard += Name() + "." + what + " "; }
  void HandleBackPressed(std::function<void()>) override { ScreenController::Instance().PopScreen(); }
  void OnShow(bool back) override {
    Tell(back ? "back" : "show");
    // The callback is taken out before it runs, so it fires for one show only, even if it pushes
    // or pops screens and this one is shown again.
    if (onShow) std::exchange(onShow, nullptr)();
  }
  void OnHide() override { Tell("hide"); }
  void OnLostFocus() override { Tell("lost"); }
  void OnPop() override { Tell("pop"); }
  void OnPush() override { Tell("push"); }
  void OnBecameTopAfterPop() override { Tell("top"); }
  Routine RepaintAsync() override {
    co_await PaintView();
    Tell("painted");
  }
  Routine PaintView() {
    // Turns empty when the screen is destroyed, so the routine can notice that after a wait
    // without touching its own members.
    const Ref<Teller> self(this);
    // Fixed before the first wait: a later change of repaintSeconds affects the next repaint, not
    // this one.
    const double end = Time::Now() + repaintSeconds;
    // At least one frame passes even when repaintSeconds is 0.
    do co_await NextFrame();
    while (self && Time::Now() < end);
    if (!self) {
      // Name() would need the live screen, so this goes straight into the shared string.
      heard += "painted by a ghost ";
      co_return;
    }
    // Leaves through RepaintAsync as well, so a failed repaint never tells "painted".
    if (fails) throw std::runtime_error("no data");
  }
  std::function<void()> onShow;
  float repaintSeconds = 0;
  bool fails = false;
};
struct OtherTeller : Teller {};  // one instance of each type
struct ThirdTeller : Teller {};

struct StackTest : ScreenTest {
  // Builds a template object, reads the popup setting into it and lets the stack create the real
  // screen from it. The template is destroyed afterwards; callers get the stack's instance. Each
  // call needs its own type, or two names would stand for one screen type.
  template <class T>
  Teller& Make(const char* name, bool popup = false) {
    SceneObject& object = SceneObject::Create(name);
    object.Add<AnchoredRect>();
    object.Add<Canvas>();
    object.Add<Raycaster>();
    auto& screen = object.Add<T>();
    Json settings;
    settings.Set("isPopUp", popup);
    FieldReader(name).Read(TypeOf<T>(), settings, &screen);
    auto& made = dynamic_cast<Teller&>(*Stack().CreateScreen(Ref<SceneObject>(object)));
    DestroyNow(Ref<SceneObject>(object));
    // Drops whatever was told during creation, so a test starts with an empty string.
    heard.clear();
    return made;
  }
  // Reading empties the string, so each check covers only what came after the previous one.
  std::string Heard() { return std::exchange(heard, ""); }
  // Names the screens found in the scene, with an exclamation mark after each that accepts input:
  // "A B! " means that A is visible but only B can be used.
  std::string Shown() {
    std::string names;
    for (const Ref<Teller>& screen : world.FindAll<Teller>())
      names += screen->Name() + (screen->AcceptInput() ? "! " : " ");
    return names;
  }
};

// Both clicks fall into one slow frame, and the new screen has a button at the same place.
TEST_F(StackTest, ADoubleClickPressesNothingInTheScreenThatItOpens) {
  Teller &a = Make<Teller>("A"), &b = Make<OtherTeller>("B");
  const auto addButton = [](Teller& screen) -> Button& {
    SceneObject& object = SceneObject::Create("button", Ref<SceneObject>(screen.Object()));
    object.Add<AnchoredRect>();
    object.Add<Image>();
    return object.Add<Button>();
  };
  int pressed = 0;
  addButton(a).onClick.Add(&a, [&] { Stack().PushScreen(Ref<BaseScreen>(b)); });
  addButton(b).onClick.Add(&b, [&] { ++pressed; });
  Stack().PushScreen(Ref<BaseScreen>(a));
  Pass(1);
  // All four touch events are queued before a frame runs, so the second click is already waiting
  // when the first one opens B.
  for (int click = 0; click < 2; ++click)
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended})
      Input::PushTouch(0, phase, {640, 360});
  Pass(1);
  EXPECT_TRUE(Stack().Top() == Ref<BaseScreen>(b));
  EXPECT_EQ(pressed, 0);
  // Shows that B's button does lie under that point, so the zero above comes from the dropped
  // click and not from a missed button.
  Tap({640, 360});
  EXPECT_EQ(pressed, 1);
}

TEST_F(StackTest, ShowsHidesAndTellsInOrder) {
  Teller &a = Make<Teller>("A"), &b = Make<OtherTeller>("B", true), &c = Make<ThirdTeller>("C");
  std::string changes;
  Stack().onScreenStackChanged.Add(&a, [&] { changes += "changed "; });
  Stack().beforeScreenActivated.Add(&a, [&](Ref<BaseScreen> screen) { changes += screen->Name() + " "; });
  Stack().onScreenStackChangedAndRepainted.Add(&a, [&] { changes += "done "; });
  Stack().PushScreen(Ref<BaseScreen>(a));
  Stack().PushScreen(Ref<BaseScreen>(b));
  // A is lost but not hidden, because B is a popup. The full screen C below hides both of them,
  // and only after it was itself shown.
  EXPECT_EQ(Heard(), "A.show A.push A.lost B.show B.push ");
  EXPECT_EQ(Shown(), "A B! ");
  Stack().PushScreen(Ref<BaseScreen>(c));
  EXPECT_EQ(Heard(), "B.lost C.show A.hide B.hide C.push ");
  // The third screen on the stack gets order 2, as counting starts at 0.
  EXPECT_EQ(c.SortingOrder(), 2);
  changes.clear();
  Stack().PopScreen();
  // The screen that is returned to is shown before the old one goes, and hears that it is on top
  // only at the very end. A is not told anything: it stays hidden below the popup B.
  EXPECT_EQ(Heard(), "B.back C.lost C.hide C.pop B.top ");
  EXPECT_EQ(changes, "changed B done ");
  EXPECT_EQ(Stack().TransitionData().previous, Ref<BaseScreen>(c));
  EXPECT_EQ(Shown(), "B! ");

  // A language change wakes up what is visible.
  Stack().PopScreen();
  Heard();
  Stack().PopScreen();  // the bottom screen stays
  EXPECT_EQ(Heard(), "");
  // Only A may come on again, not the hidden B and C, and it gets no show or hide notification for
  // it.
  LocaleContainer::onChangeLanguage.SafetyInvoke(Lang::ENG);
  EXPECT_EQ(Shown(), "A! ");
  EXPECT_EQ(Heard(), "");
}

// Works on a keeper of its own, without the stack. Depth counts down from the top: with A, B, C,
// depth 1 is B and depth 2 is A, and a depth beyond the bottom gives the bottom screen.
TEST_F(StackTest, FindsWhereAPopLeads) {
  Teller &a = Make<Teller>("A"), &b = Make<OtherTeller>("B"), &c = Make<ThirdTeller>("C");
  ScreenFlowKeeper keeper;
  for (Teller* screen : {&a, &b, &c}) keeper.AddActiveScreen(screen);
  EXPECT_EQ(keeper.GetActiveScreenByDepth(1)->Name(), "B");
  EXPECT_EQ(keeper.GetActiveScreenByDepth(2)->Name(), "A");
  EXPECT_EQ(keeper.GetActiveScreenByDepth(9)->Name(), "A");
  keeper.RemoveActiveScreen(Ref<BaseScreen>(c));
  // B is already the top entry here. Pushing it again must not make a pop lead from B to B, so
  // depth 1 still gives A.
  keeper.OnPushScreen(Ref<BaseScreen>(b));
  for (int depth : {1, 2, 3}) EXPECT_EQ(keeper.GetActiveScreenByDepth(depth)->Name(), "A");
  EXPECT_EQ(b.SortingOrder(), 2);
  EXPECT_EQ(keeper.GetScreensToDeactivate(), std::vector<Ref<BaseScreen>>{a});
}

TEST_F(StackTest, StaysUsableWhenScreensOpenAndCloseInsideTheirShow) {
  Teller &a = Make<Teller>("A"), &b = Make<OtherTeller>("B"), &c = Make<ThirdTeller>("C", true);
  Stack().PushScreen(Ref<BaseScreen>(a));
  // The pop runs inside the push of B, before that push has finished, and must still end with A
  // usable.
  b.onShow = [&] { Stack().PopScreen(); };
  Stack().PushScreen(Ref<BaseScreen>(b));
  EXPECT_EQ(Shown(), "A! ");
  b.onShow = [&] { Stack().PushScreen(Ref<BaseScreen>(c)); };
  Stack().PushScreen(Ref<BaseScreen>(b));
  EXPECT_EQ(Shown(), "B C! ");
  // B is shown again here, but its callback was used up by the first show, so C does not come
  // back.
  Stack().PopScreen();
  EXPECT_EQ(Shown(), "B! ");
  Stack().PopScreen();
  EXPECT_EQ(Shown(), "A! ");
}

TEST_F(StackTest, RepaintsBeforeItShows) {
  Teller &a = Make<Teller>("A"), &b = Make<OtherTeller>("B");
  Stack().PushScreen(Ref<BaseScreen>(a));
  Heard();
  int completed = 0;
  b.repaintSeconds = 0.3f;
  ScreenController::PushScreenAsync(Ref<BaseScreen>(b), [&] { ++completed; });
  // B is on the stack and has been told of its show, but its canvas stays off until the repaint
  // ends.
  EXPECT_FALSE(b.EnableCanvas());
  // Asked for again while it repaints, nothing changes.
  ScreenController::PushScreenAsync(Ref<BaseScreen>(b));
  EXPECT_EQ(Stack().ActiveScreenCount(), 2);
  Pass(0.4f);
  // A is hidden only after B has painted, so there is no moment with neither in sight.
  EXPECT_EQ(Heard(), "A.lost B.show B.painted A.hide B.push ");
  EXPECT_TRUE(b.EnableCanvas());
  EXPECT_EQ(completed, 1);

  // A slow one brings the wait popup after half a second, which leaves the screen before it in sight.
  Stack().PopScreen();
  // Longer than the half second: at 0.4 there is no wait popup yet, at 0.6 it is there, and at 1.2
  // the repaint is over and it has gone.
  b.repaintSeconds = 1;
  ScreenController::PushScreenAsync(Ref<BaseScreen>(b));
  Pass(0.4f);
  EXPECT_FALSE(WaitPopupScreen::InStack());
  Pass(0.2f);
  EXPECT_TRUE(WaitPopupScreen::InStack());
  EXPECT_TRUE(a.Object().IsActive());
  Pass(0.6f);
  EXPECT_FALSE(WaitPopupScreen::InStack());
  EXPECT_EQ(Shown(), "B! ");
}

TEST_F(StackTest, KeepsWhatAPopupLeftVisibleWhileItRepaints) {
  Teller &a = Make<Teller>("A"), &popup = Make<OtherTeller>("B", true), &screen = Make<ThirdTeller>("C");
  Stack().PushScreen(Ref<BaseScreen>(a));
  a.repaintSeconds = 0.3f;
  for (Teller* above : {&popup, &screen}) {
    Stack().PushScreen(Ref<BaseScreen>(*above));
    // With true, A repaints before the pop completes, and the screen above stays active until
    // then.
    Stack().PopScreen(1, true);
    Pass(0.1f);
    // A was still visible below the popup, so its canvas stays on. Below the full screen it was
    // hidden, and stays off until it has painted: off at 0.1, on by 0.5 with a repaint of 0.3.
    EXPECT_EQ(a.EnableCanvas(), above == &popup);
    EXPECT_TRUE(above->Object().IsActive());
    Pass(0.4f);
    EXPECT_TRUE(a.EnableCanvas());
    EXPECT_FALSE(above->Object().IsActive());
  }
}

TEST_F(StackTest, TakesAScreenAwayWhoseRepaintFails) {
  Teller &a = Make<Teller>("A"), &b = Make<OtherTeller>("B");
  Stack().PushScreen(Ref<BaseScreen>(a));
  b.fails = true;
  for (float seconds : {0.1f, 1.0f}) {  // before and after the wait popup came
    b.repaintSeconds = seconds;
    bool completed = false;
    ScreenController::PushScreenAsync(Ref<BaseScreen>(b), [&] { completed = true; });
    // Ends at 0.3 in the first round, before the wait popup's half second, and at 1.2 in the
    // second, after it.
    Pass(seconds + 0.2f);
    EXPECT_EQ(Shown(), "A! ");
    EXPECT_EQ(Stack().ActiveScreenCount(), 1);
    EXPECT_FALSE(completed);
  }
  // Taking the messages also empties the log, so the counts further down start from zero.
  EXPECT_EQ(log.TakeAll(), std::vector<std::string>(2, "Repaint of B: no data"));

  // Nor does the screen below hang where its repaint fails on the way back, or what it does when it is told.
  b.fails = false;
  ScreenController::PushScreenAsync(Ref<BaseScreen>(b));
  Pass(1.5f);
  a.fails = true;
  // Two separate failures on the way back, one in the repaint and one in the show callback. Each
  // is logged, and A still ends up visible and usable.
  a.onShow = [] { throw std::runtime_error("no friends"); };
  Stack().PopScreen(1, true);
  Pass(0.1f);
  EXPECT_EQ(Shown(), "A! ");
  EXPECT_TRUE(a.EnableCanvas());
  EXPECT_EQ(log.TakeAll().size(), 2u);

  // The bottom screen stays even so: it may be all that the player has.
  Stack().ClearStackScreens();
  b.fails = true;
  for (float seconds : {0.1f, 1.0f}) {
    b.repaintSeconds = seconds;
    ScreenController::PushScreenAsync(Ref<BaseScreen>(b));
    Pass(seconds + 0.2f);
    EXPECT_EQ(Shown(), "B! ");
  }
  EXPECT_EQ(log.TakeAll().size(), 2u);
  b.fails = false;

  // Nor does one that is unloaded meanwhile leave anything behind.
  b.repaintSeconds = 1000;
  ScreenController::PushScreenAsync(Ref<BaseScreen>(b));
  Stack().UnloadAllScreens();
  Pass(2);
  EXPECT_FALSE(WaitPopupScreen::InStack());
  EXPECT_EQ(Shown(), "");
  // The string was not emptied during this test, so this covers all of it: no repaint may be
  // resumed once its screen is gone.
  EXPECT_EQ(heard.find("ghost"), heard.npos);
}

// What was to follow the opening would look for the screen, and get a new one.
TEST_F(StackTest, AScreenThatIsUnloadedAsItsRepaintEndsIsNotReportedAsOpen) {
  // A repaint with repaintSeconds 0 waits one frame, so these counts unload the screen before,
  // around and after its end.
  for (const int frames : {0, 1, 2, 3}) {
    bool isOpen = false;
    ScreenController::PushScreenAsync(Ref<BaseScreen>(Make<Teller>("A")), [&] { isOpen = true; });
    for (int frame = 0; frame < frames; ++frame) world.Frame(frameSeconds);
    // The callback may have run before the unloading, but not because of it or later.
    const bool wasOpen = isOpen;
    Stack().UnloadAllScreens();
    Pass(0.2f);
    EXPECT_EQ(isOpen, wasOpen) << frames;
  }
}

// The bottom screen can't be closed: popups need one below them.
struct PopupTest : ScreenTest {
  PopupTest() { OpenSheet(); }
};

TEST_F(PopupTest, TellsThePlayerSomethingOnce) {
  std::string closed;
  MessageBox::Open({"", "first"}, [&] { closed += "first "; });
  // Replaces the first message before a frame has run. The first callback is dropped without being
  // called, as the expected text shows.
  MessageBox::Open({"Title", "second", "Fine", MessageBox::ButtonStyle::Blue}, [&] { closed += "second "; });
  Notification<>& onClose = ScreenController::Instance().GetScreen<MessageBox>()->onClose;
  onClose.AddForever([&] { closed += "also "; });
  // Adding returns what Remove needs to take out just this handler.
  onClose.Remove(onClose.AddForever([&] { closed += "never "; }));
  world.Frame();
  EXPECT_FALSE(Find("MessageBox.okBtn_pink")->IsActive());
  EXPECT_EQ(Find("MessageBox.descLabel")->Get<Label>()->text, "second");
  Tap({20, 20});  // beside the box
  EXPECT_FALSE(MessageBox::IsActive());
  Pass(0.1f);
  EXPECT_EQ(closed, "second also ");

  // Opened again in the frame in which it closed, it tells of each closing in its time.
  MessageBox::Open({"", "third"}, [&] { closed += "third "; });
  MessageBox::Close();
  MessageBox::Open({"", "fourth"}, [&] { closed += "fourth "; });
  Pass(0.1f);
  // "fourth" is missing because that box is still open. "also" is not repeated either: a handler
  // on onClose serves one closing.
  EXPECT_EQ(closed, "second also third ");
}

TEST_F(PopupTest, AsksThePlayerAndAlwaysGetsAnAnswer) {
  std::string answers;
  auto open = [&](const char* ok, const char* cancel) {
    WarningPopup::AskPlayer({"Title", "Sure?", ok, cancel}).Then([&](bool yes) {
      answers += yes ? "yes " : "no ";
    });
  };
  auto ask = [&](const char* ok, const char* cancel) {
    open(ok, cancel);
    Pass(0.5f);
  };
  ask("Yes", "No");
  Click("WarningPopup.okBtn");
  ask("Yes", "No");
  Click("WarningPopup.cancelBtn");
  // With one of the two texts empty, the single button is used, and its answer follows from which
  // text was given: only a cancel text means no, only an ok text means yes.
  ask("", "Only no");
  Click("WarningPopup.singleOkBtn");
  ask("Only yes", "");
  Click("WarningPopup.singleOkBtn");
  EXPECT_EQ(answers, "yes no no yes ");
  // Replacing an open question answers it with no, and so does going back, hence two more "no".
  ask("Yes", "No");
  ask("Yes", "No");                      // the first question is gone
  Stack().Top()->HandleBackPressed({});  // and so is the second
  Pass(0.1f);
  EXPECT_EQ(answers, "yes no no yes no no ");

  // An answer may lead to the next question. That goes with its scene.
  WarningPopup::Open({"", "Sure?", "Yes", ""}, [&] { open("Yes", "No"); });
  world.Frame();
  LocaleContainer::onChangeLanguage.SafetyInvoke(Lang::ENG);  // switches it off and on
  Click("WarningPopup.singleOkBtn");
  Pass(0.1f);
  EXPECT_TRUE(WarningPopup::IsActive());
  answers.clear();
  // Unloading also counts as an answer, so whoever waits for the question is not left hanging.
  Stack().UnloadAllScreens();
  world.Frame();
  EXPECT_EQ(answers, "no ");
}

TEST_F(PopupTest, BridgesLongWaitsOnly) {
  std::shared_ptr<WaitPopupScreen::Timeout> waiting;
  auto wait = [&](float delay) {
    WaitPopupScreen::TimeoutAware([&](auto timeout) { waiting = timeout; }, delay);
  };
  wait(0.5f);
  Pass(0.3f);
  // Done at 0.3, before the delay of 0.5, so the popup must not appear at 0.8 either.
  waiting->Done();
  Pass(0.5f);
  EXPECT_FALSE(WaitPopupScreen::IsActive());
  wait(0.5f);
  Pass(0.6f);
  Stack().Top()->HandleBackPressed({});  // what is on its way can't be left
  EXPECT_TRUE(WaitPopupScreen::IsActive());
  waiting->Done();
  // A second Done must do no harm.
  waiting->Done();
  EXPECT_FALSE(WaitPopupScreen::IsActive());
}

}  // namespace
}  // namespace zr
