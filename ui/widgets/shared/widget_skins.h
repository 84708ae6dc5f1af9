#pragma once

#include <vector>

#include "schema/enumerations/common.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/widgets/widget_collection.h"

namespace zr {

class WidgetSkins : public SharedWidget {
 public:
  const IWidgetSettings& GetSettingsFor(const BaseScreen& screen) const override {
    return screen.GetWidgetsSetting().SkinsSettings;
  }
  static void Describe(FieldTable& table);

 private:
  std::vector<Part> Parts(const BaseScreen& screen) const override {
    return {{GetSettingsFor(screen).IsVisible(), _skinsPanelHolder}};
  }

  Ref<SceneObject> _skinsPanelHolder;
};

// A row of a model's skins that unfolds from a button. It needs a slot for each skin.
class WidgetSkinsController : public Component {
 public:
  Notification<int> onChangeSkin;  // the index of the toggle that was tapped

  void Repaint(schema::CarBaseId baseId);
  void SetActive(bool isOpen);
  void Open() { SetActive(true); }
  void Back() { SetActive(false); }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _togglesHolder;
  Ref<Button> _openButton, _backButton;
  std::vector<Ref<ToggleBase>> _skinToggles;
  std::vector<Ref<Image>> _skinIcons, _locks;
  std::shared_ptr<Sprite> _defaultSkin;  // for a skin without a picture
};

}  // namespace zr
