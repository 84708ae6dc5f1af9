#pragma once

#include <string>
#include <vector>

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "race/car/state/car_state.h"
#include "ui/framework/widgets/widget_collection.h"

namespace zr {

class UISynergyInfoItem;

// The first popup of its kind that comes to life is the one that the static operations show. Without one they do
// nothing.
template <class T>
class RegisteredInfoPopup : public Component {
 public:
  static inline Notification<> onClose;

  static bool IsActive() { return _instance && _instance->IsActiveAndEnabled(); }
  void Init() {
    if (!_instance) _instance = static_cast<T*>(this);
  }

  void OnCreated() override { Init(); }
  void OnDisabled() override { onClose.SafetyInvoke(); }

 protected:
  static inline Ref<T> _instance;
};

// Lists the synergies of the current fleet. The first touch that begins after it has appeared closes it.
class WidgetSynergy : public RegisteredInfoPopup<WidgetSynergy> {
 public:
  static void Show();
  static void Hide();

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _closBtn;
  Ref<UISynergyInfoItem> _synergyItem;  // a template

  std::vector<Ref<UISynergyInfoItem>> _items;
  bool _checkInput = false;
};

// Explains a car's ability. Any touch fades it out.
class WidgetAbility : public RegisteredInfoPopup<WidgetAbility> {
 public:
  struct Data {
    CarAbilityType type = CarAbilityType::None;
    Color color;
    // Text keys. The last one has the duration as {0}.
    std::string name, instantHeader, instantDescription, continuousHeader, continuousDescription;
    static void Describe(FieldTable& table);
  };

  static void Show(CarAbilityType ability, float durationSeconds, float cooldownSeconds);
  static void Hide();

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void Repaint(CarAbilityType ability, float duration, float cooldown);

  Ref<Image> _icon;
  Ref<Label> _name, _instantHeader, _instantDescription, _continuousHeader, _continuousDescription, _cooldown;
  Ref<SceneObject> _content;  // the animation "OFF" hides it at its end
  Ref<Animator> _anim;
  std::string _durationTxt = "Cooldown: {0} s";  // a text key
  std::vector<Data> _settings;

  bool _show = false;
};

// Carries the popup on its own object to the screens that want it, hidden until it is asked for.
template <class Popup, auto settings>
class InfoPopupWidget : public SharedWidget {
 public:
  const IWidgetSettings& GetSettingsFor(const BaseScreen& screen) const override {
    return screen.GetWidgetsSetting().*settings;
  }
  void Setup(Ref<BaseScreen> screen) override {
    Get<Popup>()->Init();
    Object().SetActive(false);
    if (screen && GetSettingsFor(*screen).IsVisible()) AttachTo(*screen);
  }

 private:
  std::vector<Part> Parts(const BaseScreen&) const override { return {}; }
};

class WidgetSynergyPopup : public InfoPopupWidget<WidgetSynergy, &WidgetsSetting::synergyWidgetSettings> {};
class WidgetAbilityPopup : public InfoPopupWidget<WidgetAbility, &WidgetsSetting::widgetAbilitySettings> {};

}  // namespace zr
