#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/animation/animator.h"
#include "platform/scene/object.h"
#include "sound/sfx/sfx_type.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/framework/screens/screen_entity.h"
#include "ui/framework/widgets/widgets_setting.h"

namespace zr {

class AnchoredRect;
class Canvas;
class CanvasScaler;
class IWidget;
class Raycaster;
class WidgetCollection;

// The 3D set behind the screens of the garage scene.
enum class GarageState : uint8_t {
  Garage = 0,
  Race = 10,
  CarList = 20,
  Unpacking = 30,
  Customize = 40,
  UI = 50,
  Upgrade = 60,
  Map = 70,
  AR = 80,
  Lootbox = 90,
  OfferScene = 100,
  None = 255,
};
template <>
struct EnumRange<GarageState> {
  static constexpr int first = 0, last = 255;
};

// The record behind a screen: plain data, filled by its helper, read by its view.
class ScreenViewModel : public IScreenEntityViewModel {};

// A screen that shows tabs, and one that plays an animation before its scene is left.
class IMultiFrameScreen {
 public:
  virtual ~IMultiFrameScreen() = default;
  virtual std::string CurrentTabName() const = 0;
};
class IScreenWithAnimation {
 public:
  virtual ~IScreenWithAnimation() = default;
  virtual Routine AnimationBeforeHide() = 0;
};

// Every screen and popup. The stack (ScreenController) alone shows and hides it, and tells it what happens.
//
// A screen that shows data is made of four: the screen itself, which answers the player; its view, a component that
// holds the controls, with Init(callbacks) and Repaint(model); the view model; and a helper that fills the model. The
// screen's RepaintAsync waits a frame, so that the caller of OpenAsync can hand data over, and runs them in turn.
class BaseScreen : public Component, public IScreenEntity {
 public:
  static void Describe(FieldTable& table);

  // --- settings of the template ---
  bool IsPermanent() const { return _isPermanent; }  // never hidden by a screen pushed over it
  bool DestroyOnClosed() const { return _destroyOnClosed; }
  bool IsPopUp() const { return _isPopUp; }  // leaves the screens below it visible
  bool IsVisibleScene3D() const { return isVisibleScene3D; }
  // Keeps its width on displays narrower than 16:9.
  bool IsUseCanvasScaler() const { return _useCanvasScaler; }
  const zr::WidgetsSetting& GetWidgetsSetting() const { return widgetsSetting; }
  SFXType onShowSfxType = SFXType::MenuTransition;  // only stored: screens sound through their components
  bool changeBackground = true;
  GarageState background = GarageState::None;  // asked of the garage before the screen is activated

  // --- state, kept by the stack ---
  const std::string& CachedName() const { return _cachedName; }
  bool IsRepaint() const { return _isRepaint; }
  void SetIsRepaint(bool value) { _isRepaint = value; }
  int SortingOrder() const;
  void SetSortingOrder(int order);
  bool EnableCanvas() const;  // false: it is laid out, so that it can measure itself, but not seen
  void SetEnableCanvas(bool on);
  bool AcceptInput() const;  // false without a raycaster
  void SetAcceptInput(bool accept);

  // --- notifications ---
  virtual void OnCreate();
  virtual void HandleBackPressed(std::function<void()> onComplete) = 0;
  virtual void OnHide() {}
  virtual void OnLostFocus() {}
  virtual void OnPop() {}
  virtual void OnBecameTopAfterPop() {}
  virtual void OnPush() {}
  virtual void OnShow(bool /*backNavigation*/) { OnShow(); }
  virtual void OnShow() {}
  void PlayOnShowSFX() {}

  // --- content ---
  virtual std::vector<IScreenEntity*> GetChildScreenEntities() { return {}; }
  virtual IScreenEntityViewModel* GetViewModel() { return viewModel.get(); }
  template <class T>
  T* GetViewModel() {
    return dynamic_cast<T*>(GetViewModel());
  }
  Routine RepaintAsync() override;
  // Drops the repaint that runs and starts anew. Subscribed to whatever should refresh the screen.
  void StartRepaintAsync();
  SceneObject& EntityObject() const override { return Object(); }

  // --- surroundings ---
  void UpdateCanvasScaler(bool force = false);
  Ref<AnchoredRect> WidgetParent() const;
  Ref<zr::WidgetCollection> GetWidgetCollection() const { return _widgetCollection; }
  void SetWidgetCollection(Ref<zr::WidgetCollection> collection) { _widgetCollection = collection; }
  void DeactivateWidgets();
  // The first T on a shared widget or its active children.
  template <class T>
  Ref<T> TryGetWidget() const {
    for (const Ref<SceneObject>& widget : SharedWidgets())
      if (Ref<T> found = widget->GetInChildren<T>()) return found;
    return {};
  }
  // What a deep link hands over: one slot for all screens.
  static const std::any& ContextObject();
  static void SetContextObject(std::any context);

 protected:
  std::unique_ptr<ScreenViewModel> viewModel;

 private:
  std::vector<Ref<SceneObject>> SharedWidgets() const;

  bool _isPermanent = false, _destroyOnClosed = false, _isPopUp = false, _useCanvasScaler = false;
  bool isVisibleScene3D = true;
  zr::WidgetsSetting widgetsSetting;

  std::string _cachedName;
  bool _isRepaint = false;
  Ref<zr::WidgetCollection> _widgetCollection;
};

// Gives each screen class its own open and close operations: class MessageBox : public SimpleScreen<MessageBox>.
template <class T>
class SimpleScreen : public BaseScreen {
 public:
  using OnComplete = std::function<void()>;

  static Ref<T> Open() { return ScreenController::Instance().PushScreen<T>(); }
  static void Show() { Open(); }
  // Returns at once, when only the first step of the repaint has run.
  static Ref<T> OpenAsync(OnComplete onComplete = {}, bool lateActivation = false,
                          bool withoutWaitPopup = false) {
    return ScreenController::PushScreenAsync<T>(std::move(onComplete), lateActivation, withoutWaitPopup);
  }
  static void Hide() { Close(false); }
  // A screen that isn't on top leaves the stack without further ado.
  static void Close(bool async = false, OnComplete onComplete = {}) {
    ScreenController& controller = ScreenController::Instance();
    if (controller.IsTop<T>()) {
      controller.PopScreen(1, async, std::move(onComplete));
    } else {
      controller.RemoveScreenFromStack<T>();
      if (onComplete) onComplete();
    }
  }
  static bool IsActive() { return ScreenController::Instance().ScreenIsActive<T>(); }
  static bool InStack() { return ScreenController::Instance().ScreenInStack<T>(); }
  static const TypeInfo& ScreenType() { return TypeOf<T>(); }
  static void ShowThroughDeepLink() { ScreenController::OpenThroughDeepLink(TypeOf<T>()); }

  void HandleBackPressed(OnComplete onComplete) override { Close(true, std::move(onComplete)); }

  // Sets the trigger, takes no input meanwhile, then calls back. Without an animator it calls back at once.
  Routine AnimationBeforeClose(Ref<Animator> animator, std::string trigger, float seconds,
                               OnComplete onComplete) {
    if (animator) {
      SetAcceptInput(false);
      animator->SetTrigger(trigger);
      co_await Seconds(seconds);
      SetAcceptInput(true);
    }
    if (onComplete) onComplete();
  }
};

// A screen that deep links open with a context of its own.
template <class T, class TContext>
class SimpleScreenWithContext : public SimpleScreen<T> {
 public:
  virtual void SetDeepLinkContext(const TContext&) {}

  static void ShowThroughDeepLink(TContext context) {
    ScreenController::OpenThroughDeepLink(TypeOf<T>(), [context = std::move(context)] {
      if (auto screen = dynamic_cast<SimpleScreenWithContext*>(ScreenController::Instance().Top().Get()))
        screen->SetDeepLinkContext(context);
    });
  }
};

}  // namespace zr
