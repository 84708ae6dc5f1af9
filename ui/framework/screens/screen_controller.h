#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "ui/framework/screens/screen_flow_keeper.h"

namespace zr {

class BaseScreen;
class Camera;

// Owns every screen of the game: makes each from its template when it is first needed, at most one of a kind, and runs
// the stack on which they lie. Only the top takes touches. Popups leave what is below them visible, other screens hide
// it. A name identifies a screen: its template's resource, its object and what a pop looks for are called the same.
//
// Screens may push and pop from inside any of their notifications.
class ScreenController : public Living {
 public:
  using OnComplete = std::function<void()>;
  static ScreenController& Instance();

  Notification<> onScreenStackChanged;  // a push or pop has begun
  Notification<Ref<BaseScreen>> beforeScreenActivated;
  Notification<> onScreenStackChangedAndRepainted;  // it has ended

  // --- looking up; `checkLazy` makes the screen when there is none yet ---
  Ref<BaseScreen> GetScreenByName(std::string_view name, bool checkLazy = true);
  Ref<BaseScreen> GetScreen(const TypeInfo& type, bool checkLazy = true);
  template <class T>
  Ref<T> GetScreen(bool checkLazy = true) {
    return dynamic_cast<T*>(GetScreen(TypeOf<T>(), checkLazy).Get());
  }
  Ref<BaseScreen> TryGetScreen(const TypeInfo& type) const;
  // Of the template; empty when there is none.
  static std::string TryGetScreenNameByType(const TypeInfo& type);
  Ref<BaseScreen> CreateScreen(std::string_view name);
  Ref<BaseScreen> CreateScreen(Ref<SceneObject> screenTemplate);
  // Lays a screen on the stack, hidden, for a later pop to find.
  void PrewarmScreen(const TypeInfo& type);
  void PrewarmScreen(std::string_view name);
  void ClearResourceRef(std::string_view className);  // forgets the screen's template
  template <class T>
  void ClearResourceRef() {
    ClearResourceRef(TypeOf<T>().name);
  }

  // --- the stack ---
  int ActiveScreenCount() const { return _flow.ActiveScreenCount(); }
  const std::vector<Ref<BaseScreen>>& ActiveScreens() const { return _flow.ActiveScreens(); }  // bottom first
  Ref<BaseScreen> Top() const { return _flow.Top(); }
  Ref<BaseScreen> UnderTop() const { return _flow.UnderTop(); }
  const ScreenTransitionData& TransitionData() const { return _flow.TransitionData(); }
  bool IsTop(const TypeInfo& type) const { return _flow.IsTop(type); }
  bool IsAnyTop(const std::vector<const TypeInfo*>& types) const { return _flow.IsAnyTop(types); }
  template <class T>
  // Also a class derived from T.
  bool IsTop() const {
    return _flow.IsTop<T>();
  }
  template <class T>
  bool IsPreviousByOrder() const {
    return _flow.IsPreviousByOrder<T>();
  }
  bool ScreenInStack(const TypeInfo& type) const { return _flow.IsActive(type); }
  template <class T>
  bool ScreenInStack() const {
    return ScreenInStack(TypeOf<T>());
  }
  static bool ScreenIsActive(Ref<BaseScreen> screen);
  template <class T>
  bool ScreenIsActive() {
    return ScreenIsActive(TryGetScreen(TypeOf<T>()));
  }

  // --- opening ---
  static bool CanPushScreen(Ref<BaseScreen> screen);  // not while it repaints
  Ref<BaseScreen> PushScreen(Ref<BaseScreen> screen);
  Ref<BaseScreen> PushScreen(std::string_view name) { return PushScreen(GetScreenByName(name)); }
  template <class T>
  Ref<T> PushScreen() {
    Ref<T> screen = GetScreen<T>();
    if (screen) PushScreen(Ref<BaseScreen>(screen));
    return screen;
  }
  // Shows the screen once its repaint has ended; the wait popup bridges more than half a second. `lateActivation`
  // keeps its object inactive until then. A repaint that fails takes the screen off the stack again.
  static Ref<BaseScreen> PushScreenAsync(Ref<BaseScreen> screen, OnComplete onComplete = {},
                                         bool lateActivation = false, bool withoutWaitPopup = false);
  static Ref<BaseScreen> PushScreenAsync(const TypeInfo& type, OnComplete onComplete = {},
                                         bool lateActivation = false, bool withoutWaitPopup = false);
  template <class T>
  static Ref<T> PushScreenAsync(OnComplete onComplete = {}, bool lateActivation = false,
                                bool withoutWaitPopup = false) {
    return dynamic_cast<T*>(
        PushScreenAsync(TypeOf<T>(), std::move(onComplete), lateActivation, withoutWaitPopup).Get());
  }
  // The same with another way to repaint, and for a screen that may lie on the stack twice. `repaint` calls one of what it
  // gets: the first after success.
  using RepaintDriver = std::function<void(OnComplete, std::function<void(const std::exception&)>)>;
  Ref<BaseScreen> PushScreenAsync(Ref<BaseScreen> screen, const RepaintDriver& repaint, bool lateActivation);
  // Replaces everything above the bottom screen.
  void SelectScreen(Ref<BaseScreen> screen);
  void SelectScreen(std::string_view name) { SelectScreen(GetScreenByName(name)); }
  // Through the scene in which the screen is at home; `onLoaded` is called once it is on top.
  static void OpenThroughDeepLink(const TypeInfo& type, OnComplete onLoaded = {});

  // --- closing ---
  // Never the bottom screen. `async` repaints the new top before it hides the popped ones.
  void PopScreen(int depth = 1, bool async = false, OnComplete onComplete = {});
  template <class T>
  void PopScreenTo(OnComplete onComplete = {}) {
    if (Ref<T> target = GetScreen<T>()) Pop(target->Name(), false, std::move(onComplete));
  }
  void PopScreenTo(std::string name) { Pop(std::move(name), false, {}); }
  // Off the stack without a pop's notifications.
  void DeactivateScreen(std::string_view name);
  template <class T>
  void RemoveScreenFromStack() {
    if (Ref<T> screen = GetScreen<T>()) DeactivateScreen(screen->Name());
  }
  void DestroyScreen(Ref<BaseScreen> screen);
  template <class T>
  void DestroyScreen() {
    DestroyScreen(TryGetScreen(TypeOf<T>()));
  }
  static void BackScreen();  // the device's back key, or the bar's button

  void HideAllScreens();
  void ClearStackScreens();
  void UnloadAllScreens();
  void UnloadAllScreensAndResources();

  // --- surroundings ---
  static Ref<Camera> UICamera() { return Instance()._camera; }
  static void FixTrashHold();  // how far a finger moves before it drags
  static void PerformScreenChecks(const SceneObject& screenTemplate);

 private:
  ScreenController();
  SceneObject& Root();
  void SetActive(Ref<BaseScreen> screen, bool active, bool backNavigation = false);
  void BeginPush(Ref<BaseScreen> screen);
  void EndPush(Ref<BaseScreen> screen, bool success);
  void RemoveFailed(Ref<BaseScreen> screen);
  void EndChange();
  void Pop(std::string target, bool async, OnComplete onComplete);
  Routine PopRoutine(std::string target, bool async);
  void OnChangeLanguage();

  ScreenFlowKeeper _flow;
  std::map<const TypeInfo*, Ref<BaseScreen>> _loadedScreens;
  std::map<std::string, Ref<BaseScreen>, std::less<>> _loadedScreensByName;
  std::map<std::string, Ref<SceneObject>, std::less<>> _loadedResources;  // templates
  Ref<SceneObject> _parent;
  Ref<Camera> _camera;
  int64_t _lastFrameWithShowScreen = -1;
};

}  // namespace zr
