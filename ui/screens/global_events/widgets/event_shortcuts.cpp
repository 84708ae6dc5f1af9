/*
 * Gives two ways into the running global event. The banner opens the Bonuses tab and looks on each
 * frame whether an event is active and current, showing or hiding its parts accordingly. The other
 * component hooks onto the button of its own object and opens the active event's hub.
 */
#include "ui/screens/global_events/widgets/event_shortcuts.h"

#include "foundation/objects/object_extensions.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "platform/controls/button.h"
#include "ui/screens/global_events/hub/global_event_screen.h"

namespace zr {

template struct Registered<UIGlobalEventBannerButton>;
template struct Registered<UIOpenGlobalEventHUBButton>;

void UIGlobalEventBannerButton::OpenGlobalShop() { GlobalEventScreen::ShowTab(EventTab::Bonuses); }

void UIGlobalEventBannerButton::OnCreated() {
  button->onClick.Add(this, &UIGlobalEventBannerButton::OpenGlobalShop);
}

// Switches the parts and not the banner's own object, whose OnFrame must keep running to bring
// them back when an event starts.
void UIGlobalEventBannerButton::Repaint() {
  const bool isShown = bool(GlobalEventManager::GlobalEvents().FirstActiveAndCurrentEvent());
  SetActiveSafe(content, isShown);
  SetActiveSafe(background, isShown);
}

void UIGlobalEventBannerButton::Describe(FieldTable& table) {
  table.Field("content", &UIGlobalEventBannerButton::content);
  table.Field("button", &UIGlobalEventBannerButton::button);
  table.Field("background", &UIGlobalEventBannerButton::background);
}

void UIOpenGlobalEventHUBButton::OnBackClick() { GlobalEventManager::GlobalEvents().OpenActiveEventHUB(); }

void UIOpenGlobalEventHUBButton::OnCreated() {
  // Looked up on the own object instead of being a described field, so a Button has to sit beside
  // this component.
  _button = Get<Button>();
  _button->onClick.Add(this, &UIOpenGlobalEventHUBButton::OnBackClick);
}

}  // namespace zr
