/*
 * Shows the tooltips of touched elements and remembers which items' tooltips have been seen. The
 * element whose tooltip is open is kept in the world state, shared by all elements, so opening one
 * first hides the last. A release on an element opens its tooltip, and the frame update closes it
 * when a later touch ends. The view inside the tooltip holds the item's texts and can ask the
 * element above it to open without a touch. Seen ids go to the local saves in lower case.
 */
#include "ui/framework/popups/tooltips.h"

#include <algorithm>

#include "foundation/localization/label_localizator.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/saves/local_saves.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/canvas.h"
#include "platform/core/world_state.h"
#include "platform/input/input.h"
#include "ui/framework/screens/screen_controller.h"

namespace zr {

template struct Registered<UITooltip>;
template struct Registered<CommonTooltipView>;

namespace {

struct OpenedTouchTooltip {
  Ref<UITooltip> element;
};

Ref<UITooltip>& OpenedTooltip() { return WorldState<OpenedTouchTooltip>().element; }

// Boxes, for one, have no description: their tooltip would be an empty plate.
bool IsEmptyItemTooltip(const SceneObject& tooltip) {
  // A tooltip without this view is never taken for empty. One with the view but no labels is,
  // since all_of is true for nothing.
  return tooltip.Get<CommonTooltipView>() &&
         std::ranges::all_of(tooltip.GetAllInChildren<Label>(true),
                             [](const Ref<Label>& label) { return label->text.empty(); });
}

}  // namespace

void UITooltip::Describe(FieldTable& table) { table.Field("tooltip", &UITooltip::tooltip); }

void UITooltip::SetupCanvas() {
  // The more screens are active, the higher the canvas is sorted.
  if (Ref<Canvas> canvas = tooltip->Get<Canvas>())
    canvas->sortingOrder = ScreenController::Instance().ActiveScreenCount();
}

void UITooltip::Reopen() {
  if (!tooltip) return;
  HideLast();
  SetupCanvas();
  tooltip->SetActive(true);
  OpenedTooltip() = this;
  // The touch that opened the tooltip may still count as ended when OnFrame runs; without this it
  // would close at once.
  _skipFrame = true;
}

void UITooltip::HideLast() {
  if (OpenedTooltip()) SetActiveSafe(OpenedTooltip()->tooltip, false);
  OpenedTooltip() = {};
}

void UITooltip::AutoOpenTooltip() {
  if (Ref<CommonTooltipView> view = tooltip ? tooltip->Get<CommonTooltipView>() : Ref<CommonTooltipView>())
    view->AutoOpenTooltip();
}

void UITooltip::SaveShownTooltip() {
  if (Ref<CommonTooltipView> view = tooltip ? tooltip->Get<CommonTooltipView>() : Ref<CommonTooltipView>())
    view->SaveShownTooltip();
}

void UITooltip::OnPointerUp(PointerEvent& event) {
  if (event.dragging) return;  // the finger scrolls the list that the element is in
  if (OpenedTooltip().Get() == this) {
    // Let go outside the tooltip, for example on the element again, the touch is skipped by
    // OnFrame and the tooltip stays. Let go on the tooltip, the flag is false and OnFrame hides
    // it.
    _skipFrame = !event.hit || !event.hit->IsChildOf(*tooltip);
    return;
  }
  if (tooltip && IsEmptyItemTooltip(*tooltip)) return;
  Reopen();
  SaveShownTooltip();
}

void UITooltip::OnFrame() {
  if (OpenedTooltip().Get() != this) return;
  // The exchange clears the flag, so it spares the tooltip for one frame.
  if (std::exchange(_skipFrame, false)) return;
  const auto& touches = Input::Touches();
  if (std::any_of(touches.begin(), touches.end(),
                  [](const Touch& touch) { return touch.phase == Touch::Phase::Ended; }))
    HideLast();
}

void UITooltip::OnEnabled() {
  if (OpenedTooltip().Get() != this) SetActiveSafe(tooltip, false);
}

void UITooltip::OnDisabled() { SetActiveSafe(tooltip, false); }

bool AutoOpenTooltipsManager::IsTooltipShown(std::string_view itemId) {
  const auto& shown = LocalSaves::Saves().openedTooltipsList;
  return std::find(shown.begin(), shown.end(), ToLower(itemId)) != shown.end();
}

void AutoOpenTooltipsManager::SetTooltipShownForResource(std::string_view itemId) {
  // The check keeps an id from being listed twice, whatever its letter case.
  if (!IsTooltipShown(itemId)) LocalSaves::Saves().openedTooltipsList.push_back(ToLower(itemId));
  LocalSaves::Save();
}

void CommonTooltipView::Describe(FieldTable& table) {
  table.Field("titleLabel", &CommonTooltipView::_titleLabel, "title");
  table.Field("descLabel", &CommonTooltipView::_descLabel);
  table.Field("autoOpen", &CommonTooltipView::_autoOpen);
}

void CommonTooltipView::Set(const std::string& title, const std::string& description) {
  _titleLabel->text = title;
  _descLabel->text = description;
}

void CommonTooltipView::SetResourceInfo(const std::string& itemId, int count) {
  // Set first, because AutoOpenTooltip below depends on it.
  _itemId = itemId;
  auto texts = GameplaySettings::AdditionalLocalized().GetDropItemNameWithDescription(itemId, count);
  // An item without texts leaves both labels empty, which keeps a touch from opening the tooltip.
  Set(texts ? texts->name : "", texts ? texts->description : "");
  for (const Ref<Label>& label : {_titleLabel, _descLabel}) SetAsLocalizated(label);
  if (_autoOpen) AutoOpenTooltip();
}

void CommonTooltipView::AutoOpenTooltip() {
  // Without an item the request is kept for SetResourceInfo to repeat. With one it is used up
  // here, whether or not the tooltip then opens.
  _autoOpen = _itemId.empty();
  if (_autoOpen || AutoOpenTooltipsManager::IsTooltipShown(_itemId)) return;
  Ref<UITooltip> tooltip = Object().GetInParents<UITooltip>(true);
  if (!tooltip) return;
  tooltip->Object().SetActive(true);
  // With a parent still inactive nothing would be seen, so the item isn't marked as shown and may
  // open later.
  if (!tooltip->Object().IsActiveInHierarchy()) return;
  tooltip->Reopen();
  SaveShownTooltip();
}

void CommonTooltipView::SaveShownTooltip() {
  if (_itemId.empty()) return;
  CoroutineStarter::InvokeAfterDelay(this, 0.25f, [this] {
    if (Object().IsActiveInHierarchy()) AutoOpenTooltipsManager::SetTooltipShownForResource(_itemId);
  });
}

}  // namespace zr
