#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class BaseScreen;

// Where the player came from.
struct ScreenTransitionData {
  Ref<BaseScreen> previous;
  bool IsPrevious(const TypeInfo& type) const;
};

// The books of the screen stack: order, what a push will hide, sorting orders, and where a pop leads. It notifies
// nobody. A screen may stand on the stack more than once.
class ScreenFlowKeeper {
 public:
  int ActiveScreenCount() const { return static_cast<int>(_activeScreens.size()); }
  const std::vector<Ref<BaseScreen>>& ActiveScreens() const { return _activeScreens; }  // bottom first
  Ref<BaseScreen> Top() const;
  Ref<BaseScreen> UnderTop() const;
  const ScreenTransitionData& TransitionData() const { return _transitionData; }

  void AddActiveScreen(Ref<BaseScreen> screen) { _activeScreens.push_back(screen); }
  void RemoveActiveScreen(Ref<BaseScreen> screen);  // its first occurrence, and its mark
  void RemoveTop() { _activeScreens.pop_back(); }
  void ClearActiveScreens();

  // The marks: what is hidden when the push completes.
  const std::vector<Ref<BaseScreen>>& GetScreensToDeactivate() const { return _screensToDeactivate; }
  void RemoveScreenToDeactivate(Ref<BaseScreen> screen) { std::erase(_screensToDeactivate, screen); }
  void ClearScreensToDeactivate() { _screensToDeactivate.clear(); }

  void OnPushScreen(Ref<BaseScreen> screen);
  void UpdatePreviousByFlowAndCacheCurrent(Ref<BaseScreen> previous);
  // Copies of the top below it go with it; the bottom screen always stays.
  Ref<BaseScreen> GetActiveScreenByDepth(int depth) const;
  Ref<BaseScreen> GetActiveScreenByName(std::string_view name) const;

  bool IsTop(const TypeInfo& type) const;
  bool IsAnyTop(const std::vector<const TypeInfo*>& types) const;
  bool IsActive(const TypeInfo& type) const;
  template <class T>
  bool IsTop() const {
    return dynamic_cast<const T*>(Top().Get()) != nullptr;
  }
  template <class T>
  bool IsPreviousByOrder() const {
    return dynamic_cast<const T*>(UnderTop().Get()) != nullptr;
  }
  std::vector<Ref<SceneObject>> GetActiveScreenActiveGameObjects() const;

 private:
  ScreenTransitionData _transitionData;
  Ref<BaseScreen> _cachedTop;
  std::vector<Ref<BaseScreen>> _activeScreens, _screensToDeactivate;
};

// Calls back once, some seconds after the last of a burst of stack changes.
class ScreenStackObserver : public Living {
 public:
  ScreenStackObserver(std::function<void()> callback, float delay)
      : _onCallback(std::move(callback)), _delay(delay) {}
  ~ScreenStackObserver() override { Disable(); }

  void SetAction(std::function<void()> callback, float delay);
  void Enable(bool callChangeStack = false);
  void Disable();
  void CancelPending() { _pending.Stop(); }

 private:
  void OnChange();
  std::function<void()> _onCallback;
  float _delay;  // seconds
  Routine _pending;
};

// Names for logs and analytics; empty without a screen or without tabs.
struct ScreenExtentions {
  static std::string GetName(Ref<BaseScreen> screen);
  static std::string GetTabName(Ref<BaseScreen> screen);
};

// Marks the object under which all screens stand, and keeps the camera there at one unit a pixel.
class ScreenRootAttacher : public Component {
 public:
  static void Describe(FieldTable&) {}
  void OnEnabled() override { OnFrame(); }
  void OnFrame() override;
};

}  // namespace zr
