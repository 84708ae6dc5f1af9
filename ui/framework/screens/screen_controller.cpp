#include "ui/framework/screens/screen_controller.h"

#include <algorithm>
#include <ranges>

#include "foundation/localization/localization.h"
#include "foundation/scenes/deep_link_manager.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/screen_stack.h"
#include "meta/modes/start_request.h"
#include "platform/canvas/pointer.h"
#include "platform/canvas/sprites/texture_atlas.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/input/input.h"
#include "platform/scene/frame.h"
#include "platform/scene/routine_runner.h"
#include "platform/scene/world.h"
#include "race/session/scene/race.h"
#include "rendering/post/post_processor.h"
#include "server/upward/wait_popup.h"
#include "sound/components/sound_event_mono.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/resources_manager.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/sounds/screen_sounds.h"
#include "ui/framework/templates/screen_manifest.h"
#include "ui/framework/widgets/widget_collection.h"

namespace zr {

template struct Registered<ScreenRootAttacher>;

namespace {

constexpr float waitPopupDelay = 0.5f;  // seconds

// What a screen or a listener does wrong ends there: the stack goes on.
template <class Action>
void Tell(Ref<BaseScreen> screen, std::string_view what, Action action) {
  try {
    action();
  } catch (const std::exception& error) {
    LogError("{0}, {1}: {2}", ScreenExtentions::GetName(screen), what, error.what());
  }
}

// The repaint runs on the shared host, which outlives screens: no further step once the screen is gone. That goes for
// the routines that it awaits too, such as those of its views, so they are stepped here. A screen that has taken its time
// isn't shown before its lists are full, whose cards come in the frame after the first layout.
Routine RepaintWhileAlive(Ref<BaseScreen> screen) {
  constexpr int layoutFrames = 2;
  const int64_t start = Time::Frame();
  std::vector<Routine> steps{screen->RepaintAsync()};
  while (screen && !steps.empty()) {
    const std::optional<Wait> wait = steps.back().Advance();
    if (!wait)
      steps.pop_back();
    else if (Routine awaited = RoutineRunner::NewlyAwaited(*wait))
      steps.push_back(std::move(awaited));
    else
      co_await *wait;
  }
  if (Time::Frame() == start) co_return;
  for (int frame = 0; frame < layoutFrames; frame++) co_await NextFrame();
}

// A repaint may wait for an answer that only its screen would have heard. Once that is gone, nobody waits any more.
Routine GiveUpWithout(Ref<BaseScreen> screen, Routine repaint, std::function<void()> giveUp) {
  while (screen && repaint.IsRunning()) co_await NextFrame();
  if (!repaint.IsRunning()) co_return;
  repaint.Stop();
  giveUp();
}

void LogFailedRepaint(Ref<BaseScreen> screen, const std::exception& error) {
  // Unloaded meanwhile, it had nothing left to paint.
  if (screen) LogError("Repaint of {0}: {1}", screen->Name(), error.what());
}

// A screen that still paints itself leaves the one before it in sight, also below popups such as that of the wait.
bool ShowsScreenBefore(const ScreenFlowKeeper& flow) {
  for (const Ref<BaseScreen>& screen : std::views::reverse(flow.ActiveScreens())) {
    if (screen && screen->IsRepaint()) return true;
    if (screen && !screen->IsPopUp()) return false;
  }
  return false;
}

void DestroyObjectOf(Ref<BaseScreen> screen) {
  if (Ref<WidgetCollection> widgets = screen->GetWidgetCollection()) widgets->TakeBackFrom(screen->Object());
  Destroy(Ref<SceneObject>(screen->Object()));
}

// What scene loads, deep links and the meta-game ask of the stack. They know screens by their class names.
class StackForScenes : public Living, public ScreenStack, public WaitPopup {
 public:
  bool Exists() const override { return true; }
  bool IsInStack(std::string_view className) const override {
    const TypeInfo* type = FindType(className);
    return type && ScreenController::Instance().ScreenInStack(*type);
  }
  Routine AnimationBeforeHideOfTop() override {
    if (auto* animated = dynamic_cast<IScreenWithAnimation*>(ScreenController::Instance().Top().Get()))
      co_await animated->AnimationBeforeHide();
  }
  bool IsPopupOnTop() const override {
    const Ref<BaseScreen> top = ScreenController::Instance().Top();
    return top && top->IsPopUp();
  }
  void PushScreenAsync(std::string_view className) override { PushScreen(className, {}); }
  std::function<void()> TimeoutAware(float delaySeconds) override {
    return [guard = WaitPopupScreen::TimeoutAware([](auto) {}, delaySeconds)] { guard->Done(); };
  }

  void UnloadAllScreens() override { ScreenController::Instance().UnloadAllScreens(); }
  void UnloadAllScreensAndResources() override {
    IconManager::ClearAllButLoadingIcons();
    ScreenController::Instance().UnloadAllScreensAndResources();
    TextureAtlas::Instance().Clear();
  }
  void ClearStackScreens() override { ScreenController::Instance().ClearStackScreens(); }
  void PrewarmScreen(std::string_view className) override {
    // A way may lead through a screen that this build of the game lacks.
    if (const auto* row = ScreenManifest::Instance().FindByType(className); row && !row->Screen()) return;
    if (Ref<BaseScreen> screen = Find(className)) ScreenController::Instance().PrewarmScreen(screen->Name());
  }
  void PushScreen(std::string_view className, const std::any& context) override {
    Ref<BaseScreen> screen = Find(className);
    if (!screen) return;
    BaseScreen::SetContextObject(context);
    ScreenController::PushScreenAsync(screen);
  }

 private:
  static Ref<BaseScreen> Find(std::string_view className) {
    const ScreenManifest::Row* row = ScreenManifest::Instance().FindByType(className);
    if (!row) LogError("Screen type {0} does not exist!", className);
    return row ? ScreenController::Instance().GetScreenByName(row->name) : Ref<BaseScreen>();
  }
};

const bool stackAnswersInEveryWorld = JoinFrame(FramePhase::WorldStart, [](World&) {
  Upward<ScreenStack>::Offer(&WorldState<StackForScenes>());
  Upward<WaitPopup>::Offer(&WorldState<StackForScenes>());
});

}  // namespace

ScreenController& ScreenController::Instance() {
  auto& place = WorldState<std::unique_ptr<ScreenController>>();
  if (!place) place.reset(new ScreenController);
  return *place;
}

ScreenController::ScreenController() {
  LocaleContainer::onChangeLanguage.Add(this, [this](Lang) { OnChangeLanguage(); });
}

SceneObject& ScreenController::Root() {
  if (!_parent) {
    Ref<SceneObject> root = ResourcesManager::LoadTemplate("ScreenControllerRoot");
    _parent = root ? Copy(root) : Ref<SceneObject>(SceneObject::Create("ScreenControllerRoot"));
    _parent->name = "ScreenControllerRoot";
    _camera = _parent->ChildCount() > 0 ? _parent->Child(0).Get<Camera>() : Ref<Camera>();
    _parent->SurviveSceneLoads();
    World::Current().onActiveSceneChanged.Add(this, [](Scene&) { FixTrashHold(); });
    FixTrashHold();
  }
  return *_parent;
}

void ScreenController::FixTrashHold() {
  constexpr int usual = 10;
  float needed = Screen::Dpi() * usual / 135;
  LogInfo("Set pixel Drag Threshold, default: {0}, need: {1}, dpi: {2}", usual, needed, Screen::Dpi());
  Pointers::SetDragThreshold(std::max(usual, ToInt(needed)));
}

// --- looking up ---

std::string ScreenController::TryGetScreenNameByType(const TypeInfo& type) {
  const ScreenManifest::Row* row = ScreenManifest::Instance().FindByType(type.name);
  return row ? row->name : std::string();
}

Ref<BaseScreen> ScreenController::TryGetScreen(const TypeInfo& type) const {
  auto found = _loadedScreens.find(&type);
  return found == _loadedScreens.end() ? Ref<BaseScreen>() : found->second;
}

Ref<BaseScreen> ScreenController::GetScreenByName(std::string_view name, bool checkLazy) {
  if (auto found = _loadedScreensByName.find(name); found != _loadedScreensByName.end() && found->second)
    return found->second;
  if (!checkLazy) return {};
  Ref<BaseScreen> screen = CreateScreen(name);
  if (!screen) LogError("Can't find screen with name {0}", name);
  return screen;
}

Ref<BaseScreen> ScreenController::GetScreen(const TypeInfo& type, bool checkLazy) {
  if (Ref<BaseScreen> screen = TryGetScreen(type)) return screen;
  if (!checkLazy) return {};
  std::string name = TryGetScreenNameByType(type);
  if (name.empty()) {
    LogError("Can't find screen with type {0}", type.name);
    return {};
  }
  return GetScreenByName(name);
}

Ref<BaseScreen> ScreenController::CreateScreen(std::string_view name) {
  Ref<SceneObject>& screenTemplate = _loadedResources[std::string(name)];
  if (!screenTemplate) screenTemplate = ResourcesManager::LoadTemplate(name);
  if (!screenTemplate) return {};
  PerformScreenChecks(*screenTemplate);
  return CreateScreen(screenTemplate);
}

Ref<BaseScreen> ScreenController::CreateScreen(Ref<SceneObject> screenTemplate) {
  if (!screenTemplate) return {};
  // Inactive before it is copied: its components must not wake up before the first show.
  screenTemplate->SetActive(false);
  Ref<SceneObject> object = Copy(screenTemplate, Root());
  Ref<BaseScreen> screen = object->Get<BaseScreen>();
  if (!screen) {
    LogError("The template '{0}' has no screen component", screenTemplate->name);
    Destroy(object);
    return {};
  }
  object->name = screenTemplate->name;
  object->SetLocalPose({}, {});
  _loadedScreens[&screen->Type()] = screen;
  _loadedScreensByName[object->name] = screen;
  SetActive(screen, false);
  AddControlSounds(*object);
  screen->OnCreate();
  return screen;
}

void ScreenController::PerformScreenChecks(const SceneObject& screenTemplate) {
  if (!Race::Instance()) return;
  if (screenTemplate.tag == "GarageOnlyScreen")
    LogError("GarageOnlyScreen '{0}' is used in race", screenTemplate.name);
  else if (screenTemplate.tag != "RaceScreen")
    LogError("'{0}' is used in race and not marked as RaceScreen", screenTemplate.name);
}

void ScreenController::PrewarmScreen(const TypeInfo& type) {
  std::string name = TryGetScreenNameByType(type);
  if (name.empty())
    LogError("Screen type {0} does not exist!", type.name);
  else
    PrewarmScreen(name);
}

void ScreenController::PrewarmScreen(std::string_view name) {
  Ref<BaseScreen> screen = GetScreenByName(name);
  if (!screen) return;
  _flow.AddActiveScreen(screen);
  SetActive(screen, false);
}

void ScreenController::ClearResourceRef(std::string_view className) {
  if (const ScreenManifest::Row* row = ScreenManifest::Instance().FindByType(className))
    _loadedResources.erase(row->name);
}

bool ScreenController::ScreenIsActive(Ref<BaseScreen> screen) {
  return screen && screen->Object().IsActive();
}

// --- opening ---

void ScreenController::SetActive(Ref<BaseScreen> screen, bool active, bool backNavigation) {
  if (!screen) {
    LogError("IScreen is NULL");
    return;
  }
  if (!active) {
    Tell(screen, "OnHide", [&] { screen->OnHide(); });
    if (screen) screen->Object().SetActive(false);
    return;
  }
  Tell(screen, "beforeScreenActivated", [&] { beforeScreenActivated.SafetyInvoke(screen); });
  if (!screen) return;
  // Of screens that open together, one above the other, only the last is heard.
  if (const Ref<BaseScreen> covered = UnderTop(); covered && screen == Top() &&
                                                  _lastFrameWithShowScreen == Time::Frame() &&
                                                  screen->Get<SoundEventMono>())
    if (const Ref<SoundEventMono> opening = covered->Get<SoundEventMono>()) opening->sound.Stop();
  screen->Object().SetActive(true);
  if (screen) Tell(screen, "OnShow", [&] { screen->OnShow(backNavigation); });
  if (screen && _lastFrameWithShowScreen != Time::Frame()) screen->PlayOnShowSFX();
  _lastFrameWithShowScreen = Time::Frame();
}

bool ScreenController::CanPushScreen(Ref<BaseScreen> screen) { return screen && !screen->IsRepaint(); }

void ScreenController::BeginPush(Ref<BaseScreen> screen) {
  // Marked first: whoever is told below may ask for the same screen.
  screen->SetIsRepaint(true);
  screen->SetEnableCanvas(false);
  if (Ref<BaseScreen> top = Top()) Tell(top, "OnLostFocus", [&] { top->OnLostFocus(); });
  _flow.OnPushScreen(screen);
  Tell(screen, "onScreenStackChanged", [&] { onScreenStackChanged.SafetyInvoke(); });
}

void ScreenController::EndPush(Ref<BaseScreen> screen, bool success) {
  if (screen) {
    screen->SetIsRepaint(false);
    screen->SetEnableCanvas(true);
  }
  const auto& stack = _flow.ActiveScreens();
  auto isStacked = [&](const Ref<BaseScreen>& entry) {
    return entry && std::find(stack.begin(), stack.end(), entry) != stack.end();
  };
  if (isStacked(screen)) {
    // One after the other from the keeper's list: hiding one may push or pop others.
    while (!ShowsScreenBefore(_flow) && !_flow.GetScreensToDeactivate().empty()) {
      Ref<BaseScreen> hidden = _flow.GetScreensToDeactivate().front();
      _flow.RemoveScreenToDeactivate(hidden);
      if (hidden && hidden != Top() && hidden->Object().IsActive() && !hidden->IsPermanent())
        SetActive(hidden, false);
    }
  } else {
    // Closed from inside its own show notification: what lies below has been shown again and stays.
    _flow.ClearScreensToDeactivate();
  }
  if (screen && screen == Top()) screen->SetAcceptInput(true);
  if (success && isStacked(screen)) Tell(screen, "OnPush", [&] { screen->OnPush(); });
  EndChange();
}

void ScreenController::EndChange() {
  // The second click of a double click must not press whatever the new screen has at that place.
  Input::DropEarlyPresses();
  if (PostProcessor::Instance() && !ShowsScreenBefore(_flow))
    PostProcessor::Instance()->Context().sceneRenderingEnabled = true;
  Tell(Top(), "onScreenStackChangedAndRepainted", [&] { onScreenStackChangedAndRepainted.SafetyInvoke(); });
}

Ref<BaseScreen> ScreenController::PushScreen(Ref<BaseScreen> screen) {
  if (!CanPushScreen(screen)) return screen;
  BeginPush(screen);
  SetActive(screen, true);
  EndPush(screen, true);
  return screen;
}

Ref<BaseScreen> ScreenController::PushScreenAsync(const TypeInfo& type, OnComplete onComplete,
                                                  bool lateActivation, bool withoutWaitPopup) {
  std::string name = TryGetScreenNameByType(type);
  if (name.empty()) {
    LogError("Screen type {0} does not exist!", type.name);
    return {};
  }
  return PushScreenAsync(Instance().GetScreenByName(name), std::move(onComplete), lateActivation,
                         withoutWaitPopup);
}

Ref<BaseScreen> ScreenController::PushScreenAsync(Ref<BaseScreen> screen, OnComplete onComplete,
                                                  bool lateActivation, bool withoutWaitPopup) {
  // Asked before anything changes: a refused push leaves the stack as it is.
  if (!CanPushScreen(screen)) return screen;
  Instance().DeactivateScreen(screen->Name());
  auto repaint = [=](OnComplete completed, std::function<void(const std::exception&)> failed) {
    auto run = [=](std::shared_ptr<WaitPopupScreen::Timeout> timeout) {
      auto done = [timeout] {
        if (timeout) timeout->Done();
      };
      Routine running = CoroutineStarter::StartCoroutine(CoroutineStarter::ThrowingCoroutine(
          RepaintWhileAlive(screen),
          [=](const std::exception& error) {
            failed(error);
            done();
          },
          [=] {
            completed();
            // An unloaded screen lives until the frame ends. Whoever looked for it would get a new one, which has painted nothing.
            if (screen && onComplete && Instance().GetScreenByName(screen->Name(), false) == screen)
              Tell(screen, "onComplete", onComplete);
            done();
          }));
      CoroutineStarter::StartCoroutine(GiveUpWithout(screen, running, [=] {
        completed();
        done();
      }));
    };
    if (withoutWaitPopup)
      run(nullptr);
    else
      WaitPopupScreen::TimeoutAware(run, waitPopupDelay);
  };
  return Instance().PushScreenAsync(screen, repaint, lateActivation);
}

Ref<BaseScreen> ScreenController::PushScreenAsync(Ref<BaseScreen> screen, const RepaintDriver& repaint,
                                                  bool lateActivation) {
  if (!CanPushScreen(screen)) return screen;
  BeginPush(screen);
  if (!lateActivation) SetActive(screen, true);
  if (!screen) return {};
  repaint(
      [this, screen, lateActivation] {
        // It may have been closed or unloaded meanwhile.
        if (screen && lateActivation && _flow.GetActiveScreenByName(screen->Name())) SetActive(screen, true);
        EndPush(screen, true);
      },
      [this, screen](const std::exception& error) {
        LogFailedRepaint(screen, error);
        EndPush(screen, false);
        RemoveFailed(screen);
      });
  return screen;
}

void ScreenController::RemoveFailed(Ref<BaseScreen> screen) {
  if (!screen || !_flow.GetActiveScreenByName(screen->Name())) return;
  // The bottom screen stays, however it looks: without it the player would have nothing left to tap.
  if (screen == _flow.ActiveScreens().front()) return;
  if (screen == Top())
    PopScreen();
  else  // below the wait popup, whose end then shows the screen that was there before
    DeactivateScreen(screen->Name());
}

void ScreenController::SelectScreen(Ref<BaseScreen> screen) {
  if (!screen) return;
  PopScreen(ActiveScreenCount());
  PushScreen(screen);
}

void ScreenController::OpenThroughDeepLink(const TypeInfo& type, OnComplete onLoaded) {
  // In the garage the screen opens within the call. A link that is dropped because of another must not hear of that one.
  if (onLoaded && !DeepLinkManager::IsLoading())
    DeepLinkManager::onScreenLoaded.AddForever(std::move(onLoaded));
  DeepLinkManager::OpenScreenAndScene(type.name);
}

// --- closing ---

void ScreenController::PopScreen(int depth, bool async, OnComplete onComplete) {
  Ref<BaseScreen> target = _flow.GetActiveScreenByDepth(depth);
  Pop(target ? target->Name() : std::string(), async, std::move(onComplete));
}

void ScreenController::Pop(std::string target, bool async, OnComplete onComplete) {
  CoroutineStarter::StartCoroutine(PopRoutine(std::move(target), async), std::move(onComplete));
}

Routine ScreenController::PopRoutine(std::string target, bool async) {
  std::vector<Ref<BaseScreen>> popped;
  while (ActiveScreenCount() > 0) {
    Ref<BaseScreen> top = Top();
    if (top && top->Name() == target) break;
    _flow.RemoveTop();
    if (!top) continue;
    top->SetAcceptInput(false);
    popped.push_back(top);
  }
  if (popped.empty()) co_return;
  _flow.UpdatePreviousByFlowAndCacheCurrent(popped.back());
  Tell(Top(), "onScreenStackChanged", [&] { onScreenStackChanged.SafetyInvoke(); });

  Ref<BaseScreen> newTop = Top();
  const bool wasVisible = newTop && newTop->Object().IsActiveInHierarchy() && newTop->EnableCanvas();
  if (newTop) {
    _flow.RemoveScreenToDeactivate(newTop);
    SetActive(newTop, true, true);
  }
  if (async && newTop) {
    newTop->SetIsRepaint(true);
    newTop->SetEnableCanvas(wasVisible);  // below a popup it would blink
    Routine repaint = CoroutineStarter::ThrowingCoroutine(
        RepaintWhileAlive(newTop),
        [newTop](const std::exception& error) { LogFailedRepaint(newTop, error); });
    co_await repaint;
    if (newTop) {
      newTop->SetEnableCanvas(true);
      newTop->SetIsRepaint(false);
    }
  }
  // Pushed again in the meantime: it stays.
  std::erase(popped, Top());
  for (const Ref<BaseScreen>& screen : popped) {
    if (!screen) continue;
    if (screen->Object().IsActive()) Tell(screen, "OnLostFocus", [&] { screen->OnLostFocus(); });
    if (screen) SetActive(screen, false);
    if (screen) Tell(screen, "OnPop", [&] { screen->OnPop(); });
    if (screen && screen->DestroyOnClosed()) DestroyScreen(screen);
  }
  if (newTop && newTop == Top()) {
    newTop->SetAcceptInput(true);
    Tell(newTop, "OnBecameTopAfterPop", [&] { newTop->OnBecameTopAfterPop(); });
  }
  EndChange();
}

void ScreenController::DeactivateScreen(std::string_view name) {
  Ref<BaseScreen> screen = _flow.GetActiveScreenByName(name);
  if (!screen) return;
  SetActive(screen, false);
  _flow.RemoveActiveScreen(screen);
}

void ScreenController::DestroyScreen(Ref<BaseScreen> screen) {
  if (!screen) return;
  DeactivateScreen(screen->Name());
  if (!screen) return;
  std::erase_if(_loadedScreens, [&](auto& entry) { return entry.second == screen; });
  std::erase_if(_loadedScreensByName, [&](auto& entry) { return entry.second == screen; });
  DestroyObjectOf(screen);
}

// A screen that still paints itself is not to be seen yet: whoever presses the key then means the one behind it.
void ScreenController::BackScreen() {
  if (WaitPopupScreen::IsActive()) StartRequest::Current().GiveUp();
  Ref<BaseScreen> top = Instance().Top();
  if (!top || top->IsRepaint() || !top->GetWidgetCollection()) return;
  if (IBackAction* bar = top->GetWidgetCollection()->BackAction()) bar->Back();
}

void ScreenController::HideAllScreens() {
  for (const Ref<SceneObject>& object : _flow.GetActiveScreenActiveGameObjects())
    if (object) object->SetActive(false);
}

void ScreenController::ClearStackScreens() {
  HideAllScreens();
  const std::vector<Ref<BaseScreen>> cleared = _flow.ActiveScreens();
  _flow.ClearActiveScreens();
  for (const Ref<BaseScreen>& screen : cleared)
    if (screen) Tell(screen, "OnPop", [&] { screen->OnPop(); });
}

void ScreenController::UnloadAllScreens() {
  for (auto& [name, screen] : std::map<std::string, Ref<BaseScreen>, std::less<>>(_loadedScreensByName))
    if (screen) DestroyObjectOf(screen);
  _flow.ClearActiveScreens();
  _loadedScreens.clear();
  _loadedScreensByName.clear();
}

void ScreenController::UnloadAllScreensAndResources() {
  UnloadAllScreens();
  _loadedResources.clear();
}

void ScreenController::OnChangeLanguage() {
  // All off, then all on: what wakes up reads its texts anew.
  std::vector<Ref<SceneObject>> visible = _flow.GetActiveScreenActiveGameObjects();
  for (bool active : {false, true})
    for (const Ref<SceneObject>& object : visible)
      if (object) object->SetActive(active);
}

}  // namespace zr
