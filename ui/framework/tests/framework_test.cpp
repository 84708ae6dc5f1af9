/*
 * Exercises what screens have in common: icons, toasts, badges, menus, touch blocking, shared
 * widgets, looks and loading. The fixture gives its tests a canvas that can be touched; Make puts
 * a bare component on it, and Build makes one from the component's own field table. Tests then let
 * frames or time pass and compare objects, counters and the log. The last two do without that
 * canvas: one loads pictures from a server it starts itself, the other only turns addresses into
 * file names.
 */
#include <atomic>
#include <chrono>
#include <thread>

#include "foundation/saves/local_saves.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/layout.h"
#include "platform/content/field_io.h"
#include "platform/content/storage.h"
#include "platform/core/time.h"
#include "platform/network/web_server.h"
#include "ui/examples/sheet.h"
#include "ui/framework/loading/asset_bundle_loader.h"
#include "ui/framework/loading/cached_web_texture.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/prefab_state_verifier.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/loading/ui_shader_state.h"
#include "ui/framework/popups/context_menu.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/framework/popups/web_view_screen.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/button_effects.h"
#include "ui/framework/screens/input_blocking.h"
#include "ui/framework/templates/template_builder.h"
#include "ui/framework/widgets/base_widget.h"
#include "ui/framework/widgets/widgets_of_parts.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

struct FrameworkTest : ScreenTest {
  FrameworkTest() {
    canvas = SceneObject::Create("Canvas");
    canvas->Add<AnchoredRect>();
    canvas->Add<Canvas>();
    canvas->Add<Raycaster>();
  }
  template <class T>
  T& Make(const char* name, Vec2 position = {}, Vec2 size = {100, 100}, Ref<SceneObject> parent = {}) {
    // Without a parent the object goes on the canvas, and without a position to its centre, which
    // is why tests tap at {640, 360}.
    SceneObject& object = SceneObject::Create(name, parent ? parent : canvas);
    auto& rect = object.Add<AnchoredRect>();
    rect.anchoredPosition = position;
    rect.sizeDelta = size;
    return object.Add<T>();
  }
  // A component on the tree that its own field table gives.
  template <class T>
  T& Build() {
    // Both statics exist once for each T, so the maker is added only at the first Build of a type.
    // It can't capture anything, hence the static pointer, which must be set before the template
    // is loaded. Paths other than "tests/" and the type's name are left to others.
    static const TypeInfo* type;
    type = &TypeOf<T>();
    static const bool added = Resources::AddTemplateMaker([](std::string_view path) -> std::optional<Json> {
      if (path != std::string("tests/") + std::string(type->name)) return std::nullopt;
      return TemplateBuilder::BuildView(*type);
    });
    EXPECT_TRUE(added);
    return *Copy(Resources::LoadTemplate("tests/" + std::string(type->name)), canvas)->template Get<T>();
  }
  Ref<SceneObject> canvas;
};

TEST_F(FrameworkTest, FindsIconsAndKeepsWhatTheLoadingScreenShows) {
  // There are no icons before Init, only null.
  EXPECT_EQ(IconManager::GetCarClassIcon("Sport"), nullptr);
  SceneObject::Create("Icons").Add<IconManager>().Init();
  EXPECT_NE(IconManager::GetCarClassIcon("Sport"), nullptr);
  // An unknown goal gets the picture of "None" rather than nothing.
  EXPECT_EQ(IconManager::GetCampaignGoalIcon("Unheard"), IconManager::GetCampaignGoalIcon("None"));
  EXPECT_EQ(IconManager::GetCampaignGoalMiniIcon("Unheard"), IconManager::GetCampaignGoalMiniIcon("None"));
  int called = 0;
  IconManager::GetCarClassIconAsync("Sport", [&](const Icon& icon) { called += icon ? 1 : 0; });
  EXPECT_EQ(called, 1);  // at once: it is in memory
  IconManager::GetLeagueIconAsync("Gold", [&](const Icon& icon) { called += icon ? 1 : 0; });
  auto owner = std::make_unique<Living>();
  // The owner is gone before the picture arrives, so this callback must not run; otherwise the
  // count would end at 3 instead of 2.
  IconManager::GetLeagueIconAsync("Silver", {owner.get(), [&](const Icon&) { ++called; }});
  owner.reset();
  EXPECT_EQ(called, 1);
  Pass(0.1f);
  EXPECT_EQ(called, 2);

  // The last picture asked for an image wins, however late the others come.
  Ref<Image> image = Make<Image>("image");
  IconManager::GetHelmetIconAsync("first", image);
  IconManager::GetHelmetIconAsync("second", image);
  EXPECT_FALSE(image->IsEnabled());  // it would be a white square
  Pass(0.1f);
  EXPECT_TRUE(image->IsEnabled());
  EXPECT_EQ(image->sprite, IconManager::GetHelmetIcon("second"));

  // Weak pointers, so that the test itself keeps no picture alive. The first clearing takes the
  // class badge, the second the loading picture as well, and the goal's icon outlives both.
  std::weak_ptr<Sprite> back = IconManager::GetLoadingBack("city"),
                        badge = IconManager::GetCarClassIcon("Sport"),
                        goal = IconManager::GetCampaignGoalIcon("TimeTrial");
  IconManager::ClearAllButLoadingIcons();
  EXPECT_TRUE(!back.expired() && !goal.expired() && badge.expired());
  IconManager::ClearLoadingIcons();
  EXPECT_TRUE(back.expired() && !goal.expired());
}

// The id "a" comes twice, the second time without an icon. If the last one counted, the entry
// would be empty.
TEST_F(FrameworkTest, TheFirstTextureOfAnIdCounts) {
  IconIdMatche icons;
  FieldReader("test").Read(
      Json::Parse(R"({"iconsById": [{"id": "a", "icon": "ui/hud/art/star"}, {"id": "b"}, {"id": "a"}]})"),
      icons);
  // Builds the dictionary from the list, so it has to follow the reading.
  icons.OnRestored();
  EXPECT_EQ(icons.IconByIdDictionary.size(), 2u);
  EXPECT_TRUE(icons.IconByIdDictionary["a"]);
}

TEST_F(FrameworkTest, PicksCurrencyPicturesByAmount) {
  const std::vector<int>& steps = GameplaySettings::CurrencySettings().GetRequiredAmountIcon("gear");
  ASSERT_GE(steps.size(), 2u);
  // An amount gets the picture of the highest step it reaches. With steps of 10 and 50, for
  // example, 50 gives "1", 49 gives "0" and 9 gives no digit at all.
  const std::pair<int, std::string> cases[] = {{steps[1], "1"}, {steps[1] - 1, "0"}, {steps[0] - 1, ""}};
  for (auto& [amount, digits] : cases)
    EXPECT_EQ(IconManager::GetCurrencyIconId("GEAR", amount), "Vaziruru/icn_vaziruru_" + digits);
  EXPECT_EQ(IconManager::GetCurrencyIconId("Tier3Parts", 1), "Special_Tiers/tier3parts");
  EXPECT_EQ(IconManager::GetCurrencyIconId("nothing", 1), "");
}

TEST_F(FrameworkTest, WritesAmountsWithIcons) {
  EXPECT_EQ(UIFontSprite::CurrencyString("coin", 12345),
            "<sprite=\"Atlas_for_tags\" name=\"gold_currency\"> <font=\"Oswald Bold SDF\">12345</font>");
  // This part has no picture, so only the blank and the number are left.
  EXPECT_EQ(UIFontSprite::UpgradePartString("Racing", 5), " <font=\"Oswald Bold SDF\">5</font>");
  EXPECT_EQ(UIFontSprite::GetResourceSpriteTag("sportlimited"),
            "<sprite=\"Atlas_for_tags\" name=\"class_sport\" color=\"#B75CFE\">");
  EXPECT_EQ(ProgressText::GetProgressText(10, 10, "races"),
            "<color=#E7329D>10</color><color=#E7329D>/10 </color><color=#FFFFFF>races</color>");
  Ref<Label> label = Make<Label>("label");
  UIColor::SetColor(label, "#FF000080");
  // Too short to be a colour: the label keeps the one set before, whose alpha 80 is hexadecimal
  // for 128, and the log gets a line.
  UIColor::SetColor(label, "#FF00");
  EXPECT_EQ(label->color, (Color{1, 0, 0, 128 / 255.0f}));
  EXPECT_EQ(log.TakeAll(), std::vector<std::string>{"String was not converted"});
}

TEST_F(FrameworkTest, OpensOnlyWebAddressesFromTexts) {
  for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "https://example.org"}) {
    // Looked at before each try, so it also proves that the address before it opened nothing. Only
    // the last one may open the view, and the other two are logged.
    EXPECT_FALSE(WebViewScreen::InStack());
    UILink::OpenWebView(address);
  }
  EXPECT_TRUE(WebViewScreen::InStack());
  EXPECT_EQ(log.Take("Not a web address"), 2);
}

TEST_F(FrameworkTest, ShowsOneBadgeAndOneToast) {
  auto& badges = Build<NotificationLayerView>();
  auto shown = [&] {
    std::string names;
    for (const char* field : {"notificationNew", "notificationFree", "notificationRegular"})
      if (Find(std::string("NotificationLayerView.") + field)->IsActive()) names += field;
    return names;
  };
  // All three badges have a reason to show, and the free one wins.
  badges.Repaint(true, true, 5);
  EXPECT_EQ(shown(), "notificationFree");
  badges.Repaint(false, false, 0);
  EXPECT_EQ(shown(), "");
  Ref<SceneObject> count = Find("NotificationLayerView.notificationRegularCount");
  // A single item shows no number, and a large count such as 150 stops at 99.
  badges.Repaint(false, false, 1);
  EXPECT_FALSE(count->IsActive());
  badges.Repaint(false, false, 150);
  EXPECT_EQ(count->Get<Label>()->text, "99");

  auto& service = Build<NotificationService>();
  auto texts = [&] {
    std::string all;
    for (const Ref<ToastNotification>& toast : world.FindAll<ToastNotification>())
      all += toast->Object().GetInChildren<Label>()->text;
    return all;
  };
  service.Init();
  service.ShowMessage("one");
  service.ShowMessage("two");
  // The message "two" is dropped because a toast is already up, while news waits for its turn. The
  // same news asked for twice is shown once, which the empty frames further down confirm.
  for (int tap = 0; tap < 2; ++tap) service.ShowNews("prize");
  EXPECT_EQ(texts(), "one");
  EXPECT_TRUE(FramesUntil([&] { return texts() == "prize"; }));
  EXPECT_TRUE(FramesUntil([&] { return texts().empty(); }));
  Frames(3);  // in which the next one would come
  EXPECT_EQ(texts(), "");
  // With no toast left, a message shows at once again.
  service.ShowMessage("three");
  EXPECT_EQ(texts(), "three");
}

TEST_F(FrameworkTest, GreysAndGivesBackColours) {
  Ref<Label> label = Make<Label>("label");
  label->color = {1, 0, 0, 0.5f};
  Ref<Image> image = Make<Image>("image");
  UIGrayscaleController controller;
  controller.AddGroup("locked", {image}, {label}, nullptr, 0.8f, true);
  controller.SetGrayscale("locked", true);
  // Pure red turns into its brightness, 0.299, in each channel, and the alpha stays. The strength
  // of 0.8 isn't used for labels, only for the image's material, or some red would be left over.
  EXPECT_EQ(label->color, (Color{0.299f, 0.299f, 0.299f, 0.5f}));
  EXPECT_FLOAT_EQ(image->material->GetNumber("_Grayscale"), 0.8f);
  controller.SetGrayscale("locked", false);
  EXPECT_EQ(label->color, (Color{1, 0, 0, 0.5f}));
  // An unknown group has nothing to switch, and the call just has to return.
  controller.SetGrayscale("unknown", true);
}

TEST_F(FrameworkTest, ReportsWhatATemplateSwitched) {
  SceneObject& root = SceneObject::Create("root");
  SceneObject& child = SceneObject::Create("child", root);
  auto& verifier = root.Add<PrefabStateVerifier>();
  verifier.SaveState();
  EXPECT_EQ(verifier.ValidateState().report, "\n");
  child.SetActive(false);
  // The report spells the path from the object up to the root and names the state that was saved.
  EXPECT_EQ(verifier.ValidateState().report, "(child->root) state must be (True)\n\n");
  verifier.FixState(false);
  EXPECT_TRUE(child.IsActive());
  // The saved state knows objects by name, so a renamed child can't be put right and a new
  // snapshot is called for.
  child.name = "other";
  PrefabStateVerifier::Verdict verdict = verifier.ValidateState();
  EXPECT_TRUE(!verdict.isValid && verdict.needNewSnapshot);
}

TEST_F(FrameworkTest, OpensAMenuWhereThereIsRoom) {
  auto& menu = Build<UIContextMenu>();
  // In the lower half there is room above the target: the menu opens there and its arrow points
  // down. Moved up to 200, the same target gets the menu below it and the arrow that points up.
  Ref<AnchoredRect> target = Make<AnchoredRect>("target", {0, -200}, {200, 50}).Object().Get<AnchoredRect>();
  std::string chosen;
  auto open = [&] {
    menu.Setup({{"kick", UIContextMenu::Item::ButtonStyle::Blue, "Kick"}}, target,
               [&](auto& name) { chosen += name; });
  };
  open();
  Pass(0.1f);
  EXPECT_TRUE(Find("UIContextMenu.downArrow")->IsActive());
  Rect button = menu.Object().GetInChildren<Button>()
                    ? world.FindAll<Button>().back()->Get<AnchoredRect>()->ScreenRect()
                    : Rect();
  EXPECT_GT(button.y, target->ScreenRect().Top());
  Tap(button.Center());
  EXPECT_EQ(chosen, "kick");
  EXPECT_FALSE(menu.Object().IsActive());
  target->anchoredPosition.y = 200;
  open();
  EXPECT_TRUE(Find("UIContextMenu.upArrow")->IsActive());
  // A change of screens closes the menu without a choice, so the text collected stays at one
  // "kick".
  Stack().onScreenStackChanged.SafetyInvoke();
  EXPECT_FALSE(menu.Object().IsActive());
  EXPECT_EQ(chosen, "kick");
}

TEST_F(FrameworkTest, DelaysAClickForItsEffect) {
  auto& button = Make<Image>("button").Object().Add<ButtonWithVFX>();
  int clicks = 0;
  button.onClick.Add(&button, [&] { ++clicks; });
  Tap({640, 360});
  Pass(0.1f);
  // The first click is still waiting for its effect, so this tap must not add another: there is
  // one click after the delay, not two.
  Tap({640, 360});
  EXPECT_EQ(clicks, 0);
  Pass(0.3f);
  EXPECT_EQ(clicks, 1);
  Tap({640, 360});
  // Switching the button off drops the click that is waiting, and switching it on again doesn't
  // bring it back.
  button.Object().SetActive(false);
  button.Object().SetActive(true);
  Pass(0.3f);
  EXPECT_EQ(clicks, 1);
}

TEST_F(FrameworkTest, BlocksTouchesAboveItsSiblings) {
  // Made before the button and so behind it: the first tap goes to the button. Blocking has to
  // bring it to the front, where it catches the second tap. One touch in the end also shows that
  // it missed the first.
  auto& blocker = Make<EmptyGraphic>("blocker").Object().Add<UIBlockInput>();
  auto& button = Make<Image>("button").Object().Add<Button>();
  int clicks = 0, touches = 0;
  button.onClick.Add(&button, [&] { ++clicks; });
  blocker.onTouch = [&] { ++touches; };
  Tap({640, 360});
  blocker.SetIsBlocked(true);
  world.Frame();
  Tap({640, 360});
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(touches, 1);
}

// --- shared widgets ---

TEST_F(FrameworkTest, MovesSharedWidgetsToTheScreenThatWantsThem) {
  auto& info = Make<WidgetHUDTopInfo>("info");
  const SceneObject& coins = SceneObject::Create("coins", info.Object());
  const SceneObject& speedometer = SceneObject::Create("speedometer", info.Object());
  auto& collection = canvas->Add<WidgetCollection>();
  // The collection has to know the widget before LateInit.
  collection.hudTopInfo = info;
  collection.LateInit();
  const Ref<BaseScreen> screen = OpenSheet();
  EXPECT_NE(info.Object().Parent(), Ref<SceneObject>(screen->Object()));
  info.Setup(screen, true);
  EXPECT_EQ(info.Object().Parent(), Ref<SceneObject>(screen->Object()));
  // The widget has moved to the screen but stays hidden, as the screen's settings ask for none of
  // its parts yet.
  EXPECT_FALSE(info.Object().IsActive());
  // The settings are only handed out as const, so the test changes them in place; the widget takes
  // notice at the next repaint of the stack.
  const_cast<WidgetsSetting&>(screen->GetWidgetsSetting()).HUDTopInfoSettings.coins = true;
  Stack().onScreenStackChangedAndRepainted.SafetyInvoke();
  EXPECT_TRUE(info.Object().IsActive());
  EXPECT_TRUE(coins.IsActive());
  EXPECT_FALSE(speedometer.IsActive());
  EXPECT_EQ(screen->TryGetWidget<WidgetHUDTopInfo>().Get(), &info);
  MessageBox::Open("a popup that wants none");
  // A popup without wishes of its own leaves the widget to the screen below.
  EXPECT_TRUE(info.Object().IsActive());
  Stack().DestroyScreen(screen);
  world.Frame();
  ASSERT_FALSE(screen);
  // The widget must leave the screen before that is destroyed, or it would go with it. Back on the
  // canvas it is hidden until another screen wants it.
  EXPECT_EQ(info.Object().Parent(), canvas);
  EXPECT_FALSE(info.Object().IsActive());
}

// The smallest widget that can be watched: the helper counts its updates in the model and the view
// keeps the count it was last painted with, so `shown` tells how many updates reached the view.
struct ClockModel : WidgetViewModel {
  int ticks = 0;
};
struct ClockHelper : WidgetViewModelHelper<ClockModel> {
  void UpdateModel(ClockModel& model) override { ++model.ticks; }
};
struct ClockView : WidgetViewOf<ClockModel> {
  void Repaint(const ClockModel& model) override { shown = model.ticks; }
  int shown = 0;
};
struct ClockWidget : BaseAutoUpdateWidget<ClockModel, ClockHelper, ClockView> {
  void Setup() override { ++setups; }
  int setups = 0;
};

TEST_F(FrameworkTest, RepaintsAWidgetWhenShownAndEverySecond) {
  SceneObject& object = SceneObject::Create("clock");
  // Inactive while it is put together, so that the widget doesn't start before it has its view.
  object.SetActive(false);
  auto& view = object.Add<ClockView>();
  auto& widget = object.Add<ClockWidget>();
  widget.SetView(view);
  object.SetActive(true);
  EXPECT_EQ(view.shown, 1);
  // Game time stands still, yet the widget goes on by real seconds: one repaint when shown and
  // three in 3.1 seconds make 4. Showing it again adds the fifth, without another Setup.
  Time::SetScale(0);
  Pass(3.1f);
  EXPECT_EQ(view.shown, 4);
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_EQ(view.shown, 5);
  EXPECT_EQ(widget.setups, 1);
}

TEST_F(FrameworkTest, CallsBackOnceTheStackHasSettled) {
  int called = 0;
  ScreenStackObserver observer([&] { ++called; }, 0.2f);
  observer.Enable();
  // Enabling twice must still give a single call.
  observer.Enable();
  // Each change starts the wait of 0.2 seconds anew. Changes 0.1 apart therefore keep it from
  // running out, though 0.3 pass in all; the call comes only after the quiet that follows.
  for (int i = 0; i < 3; ++i) {
    Stack().onScreenStackChanged.SafetyInvoke();
    Pass(0.1f);
  }
  EXPECT_EQ(called, 0);
  Pass(0.2f);
  EXPECT_EQ(called, 1);
}

TEST_F(FrameworkTest, SwitchesLooksAndSharesTheirMaterials) {
  using Controller = UIShaderStateController;
  Ref<Image> images[] = {Make<Image>("a"), Make<Image>("b")};
  Controller* controllers[2];
  for (int i = 0; i < 2; ++i) {
    controllers[i] = &images[i]->Object().Add<Controller>();
    Controller::ImagesState locked;
    locked.Images = {images[i]};
    locked.FloatValues = {{"_GrayscaleAmount", 1}};
    // The colour differs but belongs to the image, not to the material. With equal shader values
    // both images can share one material and so be told apart only by colour.
    locked.color = {static_cast<float>(i), 0, 0, 1};
    controllers[i]->Groups = {{"card", {{"locked", {locked}, {}}}}};
    EXPECT_TRUE(controllers[i]->ApplyState("card", "locked"));
  }
  EXPECT_EQ(images[0]->material, images[1]->material);
  EXPECT_NE(images[0]->color, images[1]->color);
  // A missing state and a missing group both fail, each with a message of its own.
  EXPECT_FALSE(controllers[0]->ApplyState("card", "owned"));
  EXPECT_FALSE(controllers[0]->ApplyState("cards", "locked"));
  EXPECT_EQ(log.TakeAll(), (std::vector<std::string>{"Group state with name owned not found",
                                                     "Group with name cards not found"}));
}

TEST_F(FrameworkTest, LoadsTheBundlesThatAreRequired) {
  DataFiles::Write("AssetBundles/city", "bytes");
  DataFiles::Write("AssetBundles/cars", "bytes");
  auto& loader = canvas->Add<AssetBundleLoader>();
  // Loading ahead makes nobody wait; Require then waits until both bundles are there.
  loader.Prefetch({"cars"});
  auto loading = loader.Require({"city", "cars"});
  EXPECT_TRUE(loading->KeepWaiting());
  Pass(0.1f);
  EXPECT_FALSE(loading->KeepWaiting());
  EXPECT_EQ(loader.Bundles().size(), 2u);
  // Already loaded, so there is no wait. The new list replaces the old one, and "city" is let go.
  EXPECT_FALSE(loader.Require({"cars"})->KeepWaiting());
  EXPECT_EQ(loader.Bundles().size(), 1u);
  // A name that can't be loaded leaves an error, but the loader still gets done, so that whoever
  // waits for it can go on.
  loader.Require({"../secret", "city"});
  Pass(0.1f);
  EXPECT_TRUE(loader.IsDone());
  EXPECT_FALSE(loader.Error().empty());
  EXPECT_GT(log.Take("'../secret' load error"), 0);
}

TEST_F(FrameworkTest, HasToastsFromTheStart) {
  Ref<NotificationService> service =
      Copy(Resources::LoadTemplate("singletons/notifications"))->Get<NotificationService>();
  // Uses the template of the singleton itself instead of one built from the field table. Its toast
  // is fully visible after one second and gone after three.
  service->Init();
  service->ShowMessage("Race locked");
  Pass(1);
  ASSERT_TRUE(world.FindAny<ToastNotification>());
  EXPECT_EQ(world.FindAny<ToastNotification>()->Get<CanvasGroup>()->alpha, 1);
  Pass(2);
  EXPECT_FALSE(world.FindAny<ToastNotification>());
}

// --- pictures from the web ---

TEST_F(ScreenTest, KeepsPicturesFromTheWeb) {
  // Atomic, since the server may answer on another thread than the test's.
  std::atomic<int> requests = 0;
  const std::string png = Texture(3, 2).EncodePng();
  WebServer server({}, {.onRequest = [&](const HttpRequest& request) {
                     ++requests;
                     return request.url == "/a/picture.png" ? HttpResponse{.body = png}
                                                            : HttpResponse{.status = 404};
                   }});
  auto load = [&](const char* path) {
    std::optional<CachedWebTexture::Result> result;
    CachedWebTexture::LoadFrom(Format("http://127.0.0.1:{0}{1}", server.Port(), path),
                               [&](auto& loaded) { result = loaded; });
    // The answer takes real time, so each frame is followed by a short sleep. After 500 rounds,
    // about a second, the wait ends with an empty result.
    for (int i = 0; i < 500 && !result; ++i) {
      world.Frame();
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return result.value_or(CachedWebTexture::Result());
  };
  EXPECT_EQ(load("/a/picture.png").texture->Width(), 3);
  const int before = requests;
  EXPECT_EQ(load("/a/picture.png").texture->Width(), 3);
  // The second load was served without asking the server again.
  EXPECT_EQ(requests, before);
  EXPECT_EQ(load("/missing.png").error, "The server answered 404");
  EXPECT_GT(log.Take("missing.png: The server answered 404"), 0);
}

TEST(CacheFile, StaysInsideTheCache) {
  // The host, the query and the fragment are left out, so the first two addresses share a file;
  // "%31" is read as "1" and the double slash counts as one. Dots are decoded before the path is
  // judged: one that leads upwards gives no name, and neither does an address without a path.
  const std::pair<const char*, const char*> cases[] = {
      {"https://a.example/news/1.png?size=2", "cachedWebTextures/news/1.png"},
      {"http://b.example//news/%31.png#x", "cachedWebTextures/news/1.png"},
      {"http://a.example/x/%2e%2e/%2E%2E/../secrets", ""},
      {"http://a.example", ""}};
  for (auto& [url, file] : cases) EXPECT_EQ(CacheFileFor(url), file) << url;
}

}  // namespace
}  // namespace zr
