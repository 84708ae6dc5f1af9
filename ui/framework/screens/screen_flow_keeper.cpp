/*
 * Keeps the list of open screens and works out what a push or pop means for it. OnPushScreen
 * blocks input below, marks what is to be hidden, adds the screen and renumbers the sorting
 * orders; the marks are only recorded here, and hiding is left to whoever reads them. The other
 * classes delay a callback until stack changes settle, fit the root camera to the display and
 * supply names.
 */
#include "ui/framework/screens/screen_flow_keeper.h"

#include <algorithm>

#include "foundation/time/coroutine_starter.h"
#include "platform/drawing/camera.h"
#include "platform/input/input.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

namespace {

// Compares type records by address, so a derived class does not match, unlike in the IsTop
// template, which casts.
bool IsExactly(Ref<BaseScreen> screen, const TypeInfo& type) { return screen && &screen->Type() == &type; }

}  // namespace

bool ScreenTransitionData::IsPrevious(const TypeInfo& type) const { return IsExactly(previous, type); }

Ref<BaseScreen> ScreenFlowKeeper::Top() const {
  return _activeScreens.empty() ? Ref<BaseScreen>() : _activeScreens.back();
}

Ref<BaseScreen> ScreenFlowKeeper::UnderTop() const {
  return _activeScreens.size() < 2 ? Ref<BaseScreen>() : _activeScreens[_activeScreens.size() - 2];
}

void ScreenFlowKeeper::RemoveActiveScreen(Ref<BaseScreen> screen) {
  auto first = std::find(_activeScreens.begin(), _activeScreens.end(), screen);
  if (first != _activeScreens.end()) _activeScreens.erase(first);
  std::erase(_screensToDeactivate, screen);
}

void ScreenFlowKeeper::ClearActiveScreens() {
  _activeScreens.clear();
  _screensToDeactivate.clear();
}

void ScreenFlowKeeper::OnPushScreen(Ref<BaseScreen> screen) {
  // Those that died with their scene would only stand in the way.
  std::erase_if(_activeScreens, [](auto& entry) { return !entry; });
  for (const Ref<BaseScreen>& entry : _activeScreens) entry->SetAcceptInput(false);
  // A screen marked by an earlier push and now pushed again must not be hidden when this push
  // completes.
  std::erase(_screensToDeactivate, screen);
  // A popup adds no marks. Pushing a full screen C onto A, B marks both, and existing marks are
  // not doubled.
  if (!screen->IsPopUp())
    for (const Ref<BaseScreen>& entry : _activeScreens)
      if (entry != screen && std::find(_screensToDeactivate.begin(), _screensToDeactivate.end(), entry) ==
                                 _screensToDeactivate.end())
        _screensToDeactivate.push_back(entry);
  AddActiveScreen(screen);
  // Where a screen lies here twice the upper place wins: in A, B, A the first gets 0, then 2.
  for (size_t i = 0; i < _activeScreens.size(); ++i) _activeScreens[i]->SetSortingOrder(static_cast<int>(i));
  // _cachedTop still holds the top from before this push, which thus becomes the previous screen.
  UpdatePreviousByFlowAndCacheCurrent(_cachedTop);
}

void ScreenFlowKeeper::UpdatePreviousByFlowAndCacheCurrent(Ref<BaseScreen> previous) {
  _transitionData.previous = previous;
  _cachedTop = Top();
}

// Goes `depth` screens down, then skips further copies of the top by name. In A, B, D, D a depth
// of 1 starts at index 2, finds D again and returns B; a depth of 4 skips the loop and returns A.
Ref<BaseScreen> ScreenFlowKeeper::GetActiveScreenByDepth(int depth) const {
  if (_activeScreens.empty()) return {};
  int count = ActiveScreenCount();
  std::string top = ScreenExtentions::GetName(Top());
  for (int i = count - std::clamp(depth, 1, count) - 1; i >= 1; --i)
    if (_activeScreens[i] && _activeScreens[i]->Name() != top) return _activeScreens[i];
  return _activeScreens.front();
}

Ref<BaseScreen> ScreenFlowKeeper::GetActiveScreenByName(std::string_view name) const {
  for (const Ref<BaseScreen>& screen : _activeScreens)
    if (screen && screen->Name() == name) return screen;
  return {};
}

bool ScreenFlowKeeper::IsTop(const TypeInfo& type) const { return IsExactly(Top(), type); }

bool ScreenFlowKeeper::IsAnyTop(const std::vector<const TypeInfo*>& types) const {
  return std::any_of(types.begin(), types.end(), [this](const TypeInfo* type) { return IsTop(*type); });
}

bool ScreenFlowKeeper::IsActive(const TypeInfo& type) const {
  return std::any_of(_activeScreens.begin(), _activeScreens.end(),
                     [&](auto& screen) { return IsExactly(screen, type); });
}

std::vector<Ref<SceneObject>> ScreenFlowKeeper::GetActiveScreenActiveGameObjects() const {
  std::vector<Ref<SceneObject>> objects;
  for (const Ref<BaseScreen>& screen : _activeScreens)
    if (screen && screen->Object().IsActiveInHierarchy()) objects.push_back(screen->Object());
  return objects;
}

// A callback already waiting will run the new function, but still after the old delay.
void ScreenStackObserver::SetAction(std::function<void()> callback, float delay) {
  _onCallback = std::move(callback);
  _delay = delay;
}

void ScreenStackObserver::Enable(bool callChangeStack) {
  auto& changed = ScreenController::Instance().onScreenStackChanged;
  changed.Remove(this, &ScreenStackObserver::OnChange);
  changed.Add(this, &ScreenStackObserver::OnChange);
  if (callChangeStack) OnChange();
}

void ScreenStackObserver::Disable() {
  CancelPending();
  ScreenController::Instance().onScreenStackChanged.Remove(this, &ScreenStackObserver::OnChange);
}

void ScreenStackObserver::OnChange() {
  // Restarts the wait: with a delay of 0.5, changes at 0 and 0.3 seconds call back once, at 0.8.
  CancelPending();
  _pending = CoroutineStarter::InvokeAfterDelay(this, _delay, [this] {
    if (_onCallback) _onCallback();
  });
}

void ScreenRootAttacher::OnFrame() {
  // Orthographic size is half the visible height, so 1080 pixels need 540.
  if (Ref<Camera> camera = Object().GetInChildren<Camera>())
    camera->orthographicSize = static_cast<float>(Screen::Height()) / 2;
}

std::string ScreenExtentions::GetName(Ref<BaseScreen> screen) {
  return screen ? screen->CachedName() : std::string();
}

std::string ScreenExtentions::GetTabName(Ref<BaseScreen> screen) {
  auto tabs = dynamic_cast<const IMultiFrameScreen*>(screen.Get());
  return tabs ? tabs->CurrentTabName() : std::string();
}

}  // namespace zr
