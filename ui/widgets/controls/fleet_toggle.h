#pragma once

#include "ui/framework/lists/toggles.h"

namespace zr {

// A tab with a picture for each state and a mark for news: the layout ui/controls/fleet_toggle. Any part may be missing.
class FleetToggle : public ToggleBase {
 public:
  Ref<Label> GetLabel() const { return _label; }
  void ShowNotification(bool show);

  void UpdateView() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _image, _hideImage;  // while on, while off
  Ref<Label> _label;
  Color _normalColor, _toggleColor;  // while off, while on
  Ref<SceneObject> _notification;

  bool _showNotification = false;
};

}  // namespace zr
