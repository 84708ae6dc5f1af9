/*
 * Opens a tooltip by copying a template, filling the copy's labels and images from the values
 * stored under their object names, and destroying it after the given time. The open tooltip is
 * kept in world state rather than in a trigger, so opening one closes that of any other trigger.
 */
#include "ui/widgets/car_upgrade/tooltip_trigger.h"

#include "foundation/localization/localization.h"
#include "platform/canvas/text/label.h"
#include "platform/core/world_state.h"

namespace zr {

template struct Registered<TooltipTrigger>;

namespace {

struct OpenTriggeredTooltip {
  Ref<SceneObject> object;
};

}  // namespace

void TooltipTrigger::Popup(float seconds, SceneObject& anchor) {
  HideAll();
  const Ref<SceneObject> tooltip = Copy(Resources::LoadTemplate(tooltipTemplate), anchor);
  // With its pivot on the bottom edge, the tooltip extends upwards from its position.
  tooltip->Get<AnchoredRect>()->pivot.y = 0;
  for (const Ref<Label>& label : tooltip->GetAllInChildren<Label>(true))
    if (const auto text = _texts.find(label->Name()); text != _texts.end())
      label->text = Localize(text->second);
  for (const Ref<Image>& image : tooltip->GetAllInChildren<Image>(true))
    if (const auto sprite = _images.find(image->Name()); sprite != _images.end())
      image->sprite = sprite->second;
  WorldState<OpenTriggeredTooltip>().object = tooltip;
  Destroy(tooltip, seconds);
}

void TooltipTrigger::HideAll() {
  // The reference is false when nothing was opened or the timer has already destroyed the tooltip.
  if (const Ref<SceneObject> open = WorldState<OpenTriggeredTooltip>().object) DestroyNow(open);
}

void TooltipTrigger::Describe(FieldTable& table) {
  table.Field("tooltipTemplate", &TooltipTrigger::tooltipTemplate);
  table.Field("secondsAfterTap", &TooltipTrigger::secondsAfterTap);
}

}  // namespace zr
