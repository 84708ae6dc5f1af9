#pragma once

#include <string>
#include <string_view>

#include "platform/canvas/pointer.h"
#include "platform/canvas/text/label.h"

namespace zr {

// An element that opens its tooltip when it is let go. The next touch that ends anywhere else, also on the tooltip itself,
// closes it; only one is open.
class UITooltip : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  static void Describe(FieldTable& table);

  void Reopen();
  static void HideLast();
  void AutoOpenTooltip();
  void SaveShownTooltip();

  void OnPointerDown(PointerEvent&) override {}
  void OnPointerUp(PointerEvent& event) override;
  void OnFrame() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void SetupCanvas();
  Ref<SceneObject> tooltip;  // may be missing
  bool _skipFrame = false;   // the touch that ends now doesn't close it
};

// Which items' tooltips have opened by themselves: each does so once on a device. Ids in any letter case.
struct AutoOpenTooltipsManager {
  static bool IsTooltipShown(std::string_view itemId);
  static void SetTooltipShownForResource(std::string_view itemId);
};

// What a tooltip says: a title and a description, usually of a reward item.
class CommonTooltipView : public Component {
 public:
  static void Describe(FieldTable& table);

  void Set(const std::string& title, const std::string& description);
  void SetResourceInfo(const std::string& itemId, int count = 1);
  // Opens the tooltip above if its item's has never opened; without an item yet, as soon as it gets one.
  void AutoOpenTooltip();
  // After a quarter of a second: closed faster, it opens again next time.
  void SaveShownTooltip();

 private:
  Ref<Label> _titleLabel, _descLabel;
  std::string _itemId;
  bool _autoOpen = false;
};

}  // namespace zr
