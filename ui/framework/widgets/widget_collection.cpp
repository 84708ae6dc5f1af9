/*
 * Moves one set of shared widgets from screen to screen instead of giving each screen its own.
 * Whenever the stack has changed and repainted, the top screen receives the collection, and its
 * settings decide which widgets are attached to it and shown. TakeBackFrom returns the widgets to
 * the collection's own object, which has to happen before their screen is destroyed, or they would
 * go with it.
 */
#include "ui/framework/widgets/widget_collection.h"

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/rectangle.h"
#include "ui/framework/sounds/screen_sounds.h"

namespace zr {

template struct Registered<WidgetCollection>;

void SharedWidget::AttachTo(BaseScreen& screen) {
  Object().SetParent(screen.Object(), false);  // last child: drawn above the screen's content
}

// A widget with parts shows if at least one wanted part exists; one without parts follows the
// screen's settings. A hidden widget stays under its old parent unless force is set, and no screen
// at all just hides it.
void SharedWidget::Setup(Ref<BaseScreen> screen, bool force) {
  bool show = false;
  if (screen) {
    for (const Part& part : Parts(*screen)) {
      SetActiveSafe(part.object, part.wanted);
      show = show || (part.wanted && part.object);
    }
    if (!HasParts()) show = GetSettingsFor(*screen).IsVisible();
  }
  if (screen && (show || force)) AttachTo(*screen);
  Object().SetActive(show);
}

// A widget added here also has to be listed in AllWidgets, or it is never attached, hidden or
// taken back.
void WidgetCollection::Describe(FieldTable& table) {
  table.Field("topInfo", &WidgetCollection::topInfo);
  table.Field("carParameters", &WidgetCollection::carParameters);
  table.Field("carSkins", &WidgetCollection::carSkins);
  table.Field("emotions", &WidgetCollection::emotions);
  table.Field("hudTopInfo", &WidgetCollection::hudTopInfo);
  table.Field("raceTime", &WidgetCollection::raceTime);
  table.Field("radar", &WidgetCollection::radar);
  table.Field("traps", &WidgetCollection::traps);
  table.Field("radarFixedArrows", &WidgetCollection::radarFixedArrows);
  table.Field("navigation", &WidgetCollection::navigation);
  table.Field("campaignInfo", &WidgetCollection::campaignInfo);
  table.Field("synergyPopup", &WidgetCollection::synergyPopup);
  table.Field("abilityPopup", &WidgetCollection::abilityPopup);
}

// Leaves out empty references and objects without an IWidget, so callers can use each entry
// unchecked.
std::vector<Ref<Component>> WidgetCollection::AllWidgets() const {
  std::vector<Ref<Component>> widgets;
  // The radar is not one of them: it shows itself.
  for (const Ref<Component>& widget :
       {topInfo, carParameters, carSkins, emotions, hudTopInfo, raceTime, traps, radarFixedArrows, navigation,
        campaignInfo, synergyPopup, abilityPopup})
    // A template's reference names the object, and finds whatever component comes first on it.
    if (auto* shared = dynamic_cast<Component*>(widget ? widget->Get<IWidget>().Get() : nullptr))
      widgets.push_back(shared);
  return widgets;
}

// Null when there is no top bar or nothing in it handles going back.
IBackAction* WidgetCollection::BackAction() {
  Ref<IBackAction> bar = topInfo ? topInfo->Object().GetInChildren<IBackAction>(true) : Ref<IBackAction>();
  return bar.Get();
}

void WidgetCollection::LateInit() {
  // Comes first, because OnStackChanged may move widgets out from under this object.
  AddControlSounds(Object());
  Object().SetActive(true);
  // The top screen may have opened before this object listened, so the first setup is made by
  // hand.
  OnStackChanged();
}

void WidgetCollection::OnEnabled() {
  ScreenController::Instance().onScreenStackChangedAndRepainted.Add(this, &WidgetCollection::OnStackChanged);
}

void WidgetCollection::OnDisabled() {
  ScreenController::Instance().onScreenStackChangedAndRepainted.Remove(this,
                                                                       &WidgetCollection::OnStackChanged);
}

void WidgetCollection::OnStackChanged() {
  Ref<BaseScreen> top = ScreenController::Instance().Top();
  if (!top) return;
  top->SetWidgetCollection(this);
  SetupWidgets(top);
}

void WidgetCollection::TakeBackFrom(SceneObject& screen) {
  for (const Ref<Component>& widget : AllWidgets()) {
    // Only direct children count; widgets that already moved to another screen stay there.
    if (widget->Object().Parent().Get() != &screen) continue;
    widget->Object().SetActive(false);
    widget->Object().SetParent(Object(), false);
  }
}

void WidgetCollection::SetupWidgets(Ref<BaseScreen> screen) {
  for (const Ref<Component>& component : AllWidgets()) {
    auto& widget = dynamic_cast<IWidget&>(*component);
    // A popup takes just the widgets its settings show, and the others stay with the screen below.
    // A full screen sets up each one, which also hides those it doesn't want. Without a screen all
    // are hidden.
    if (!screen || !screen->IsPopUp() || widget.GetSettingsFor(*screen).IsVisible()) widget.Setup(screen);
  }
}

}  // namespace zr
