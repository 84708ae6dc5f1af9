/*
 * Keeps the on and off state of toggles, shows it in several styles, and switches between tabs. A
 * click on a toggle first settles the state of its whole group and then raises OnToggle, from
 * which the group works out the index for OnSelected. Changes made from code go through SetIsOn,
 * which repaints but raises no event. The tabs are separate from this: UITabs remembers the
 * current tab and moves the active look and content from one to the next.
 */
#include "ui/framework/lists/toggles.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "ui/framework/popups/notifications.h"

namespace zr {

template struct Registered<ToggleBaseGroup>;
template struct Registered<SimpleToggle>;
template struct Registered<UICommonToggle>;
template struct Registered<UIGeneralToggle>;
template struct Registered<UIToggleAnimation>;
template struct Registered<UITab>;
template struct Registered<UITabs>;

// --- ToggleBase and its group ---

void ToggleBase::SetIsOn(bool on) {
  // An unchanged state isn't repainted, so animation triggers don't fire again for nothing.
  if (_isOn == on) return;
  _isOn = on;
  UpdateView();
}

void ToggleBase::HandlePointerClick() {
  if (_group) {
    // The state is set before the group is told, so Select finds this toggle already on and leaves
    // its painting to the end of the click. The others are off by the time OnToggle is raised, and
    // OnToggled relies on that to find the right index. In a group a second click can't switch the
    // toggle off.
    _isOn = true;
    _group->Select(this);
  } else {
    _isOn = !_isOn;
  }
  OnToggle.SafetyInvoke(_isOn, ToggleData);
  UpdateView();
}

void ToggleBaseGroup::Describe(FieldTable& table) {
  table.Field("toggles", &ToggleBaseGroup::_toggles, "none");
}

void ToggleBaseGroup::OnStarted() { Listen(); }

void ToggleBaseGroup::SetToggles(std::vector<Ref<ToggleBase>> toggles) {
  // This drops all listeners of the old toggles, including those that others have added, so
  // outside listeners must be added after this call.
  for (const Ref<ToggleBase>& toggle : _toggles)
    if (toggle) toggle->OnToggle.RemoveAll();
  _toggles = std::move(toggles);
  Listen();
}

void ToggleBaseGroup::Listen() {
  for (const Ref<ToggleBase>& toggle : _toggles) {
    if (!toggle) continue;
    // Runs from OnStarted as well as from SetToggles. Removing first keeps the group from being
    // added twice and telling of one click twice.
    toggle->OnToggle.Remove(this, &ToggleBaseGroup::OnToggled);
    toggle->OnToggle.Add(this, &ToggleBaseGroup::OnToggled);
  }
}

void ToggleBaseGroup::OnToggled(bool on, const std::any& data) {
  if (!on) return;
  // The index is that of the first toggle that is on, not directly that of the sender. Empty
  // entries are passed over but still count: with {none, on} the result is 1.
  auto first =
      std::find_if(_toggles.begin(), _toggles.end(), [](auto& toggle) { return toggle && toggle->IsOn(); });
  OnSelected.SafetyInvoke(first == _toggles.end() ? 0 : static_cast<int>(first - _toggles.begin()), data);
}

void ToggleBaseGroup::Select(int index) {
  // An index outside the range, such as -1, matches nothing and switches all of them off.
  for (size_t i = 0; i < _toggles.size(); ++i)
    if (_toggles[i]) _toggles[i]->SetIsOn(static_cast<int>(i) == index);
}

void ToggleBaseGroup::Select(Ref<ToggleBase> toggle) {
  for (const Ref<ToggleBase>& each : _toggles)
    if (each) each->SetIsOn(each == toggle);
}

// --- looks ---

void SimpleToggle::Describe(FieldTable& table) {
  ToggleBase::Describe(table);
  table.Field("image", &SimpleToggle::_image, "here");
  table.Field("label", &SimpleToggle::_label);
  table.Field("normalColor", &SimpleToggle::_normalColor);
  table.Field("toggleColor", &SimpleToggle::_toggleColor);
}

// The image and the label are both required here, unlike the optional parts of the other looks.
void SimpleToggle::UpdateView() { _image->color = _label->color = IsOn() ? _normalColor : _toggleColor; }

void UICommonToggle::Describe(FieldTable& table) {
  ToggleBase::Describe(table);
  table.Field("showObjects", &UICommonToggle::_showObjects, "none");
  table.Field("hideObjects", &UICommonToggle::_hideObjects, "none");
  table.Field("label", &UICommonToggle::_label);
  table.Field("normalColor", &UICommonToggle::_normalColor);
  table.Field("toggleColor", &UICommonToggle::_toggleColor);
  table.Field("notification", &UICommonToggle::_notification, "badge");
  table.Field("showNotification", &UICommonToggle::_showNotification);
}

void UICommonToggle::UpdateView() {
  if (_label) _label->color = IsOn() ? _toggleColor : _normalColor;
  SetActiveSafe(_notification, _showNotification);
  SetActiveSafe(_showObjects, IsOn());
  SetActiveSafe(_hideObjects, !IsOn());
}

void UICommonToggle::ShowNotification(bool show) {
  _showNotification = show;
  UpdateView();
}

void UIGeneralToggle::Describe(FieldTable& table) {
  ToggleBase::Describe(table);
  table.Field("background", &UIGeneralToggle::_background, "here");
  table.Field("icon", &UIGeneralToggle::_icon);
  table.Field("frame", &UIGeneralToggle::_frame);
  table.Field("text", &UIGeneralToggle::_text);
  table.Field("backgroundIsOnColor", &UIGeneralToggle::_backgroundIsOnColor);
  table.Field("backgroundIsOffColor", &UIGeneralToggle::_backgroundIsOffColor);
  table.Field("contentIsOnColor", &UIGeneralToggle::_contentIsOnColor);
  table.Field("contentIsOffColor", &UIGeneralToggle::_contentIsOffColor);
  table.Field("frameIsOnColor", &UIGeneralToggle::_frameIsOnColor);
  table.Field("frameIsOffColor", &UIGeneralToggle::_frameIsOffColor);
  table.Field("animator", &UIGeneralToggle::_animator, "none");
  table.Field("notification", &UIGeneralToggle::_notification, "badge");
  table.Field("notificationLayer", &UIGeneralToggle::_notificationLayer, "none");
  table.Field("title", &UIGeneralToggle::_title);
  table.Field("showNotification", &UIGeneralToggle::_showNotification);
}

void UIGeneralToggle::UpdateView() {
  const bool on = IsOn();
  if (_background) _background->color = on ? _backgroundIsOnColor : _backgroundIsOffColor;
  if (_icon) _icon->color = on ? _contentIsOnColor : _contentIsOffColor;
  if (_text) _text->color = on ? _contentIsOnColor : _contentIsOffColor;
  if (_frame) _frame->color = on ? _frameIsOnColor : _frameIsOffColor;
  SetActiveSafe(_notification, _showNotification);
  // The trigger is set on every repaint, not only on a change of state.
  if (_animator) _animator->SetTrigger(on ? "Pressed" : "Normal");
}

void UIGeneralToggle::ShowNotification(bool shown, bool free) {
  _showNotification = shown;
  // Doesn't go through UpdateView, so the animation isn't started again. A shown notification sets
  // exactly one of the layer's two flags, chosen by `free`, and a hidden one sets neither.
  if (_notificationLayer)
    _notificationLayer->Repaint(shown && !free, shown && free, 0);
  else
    SetActiveSafe(_notification, shown);
}

void UIGeneralToggle::SetTitle(const std::string& prefix, std::string title) {
  // The title is kept as given and translated only for display, separately from the prefix.
  _title = std::move(title);
  if (_text) _text->text = Localize(prefix) + Localize(_title);
}

// --- UIToggleAnimation ---

void UIToggleAnimation::OnCreated() {
  _animator = Get<Animator>();
  _toggle = Get<Toggle>();
  _toggle->onValueChanged.Add(this, [this](bool) { Repaint(false); });
  // The toggle's own transition is switched off so that the animator alone decides the look.
  _toggle->transition = Selectable::Transition::None;
}

void UIToggleAnimation::OnStarted() {
  _inited = true;
  Repaint(true);
}

void UIToggleAnimation::OnEnabled() {
  // The first enabling comes before OnStarted and is skipped. Later ones repaint by force, even
  // though the value is the same.
  if (_inited) Repaint(true);
}

void UIToggleAnimation::Repaint(bool force) {
  if (!force && _toggle->IsOn() == _prevValue) return;
  _prevValue = _toggle->IsOn();
  // Being disabled outranks the value: a toggle that is on but not interactable still gets
  // "Disabled".
  _animator->SetTrigger(!_toggle->interactable ? "Disabled" : _prevValue ? "Highlighted" : "Normal");
}

void UIToggleAnimation::OnPointerDown(PointerEvent&) {
  if (_toggle->interactable && !_toggle->IsOn()) _animator->SetTrigger("Pressed");
}

void UIToggleAnimation::OnPointerExit(PointerEvent&) {
  // Takes back the pressed look when the pointer leaves without a click. A toggle that is on never
  // got that look and is left alone.
  if (_toggle->interactable && !_toggle->IsOn()) _animator->SetTrigger("Normal");
}

void UIToggleAnimation::SetInteractable(bool interactable) {
  _toggle->interactable = interactable;
  Repaint(true);
}

// --- tabs ---

void UITab::Describe(FieldTable& table) {
  table.Field("button", &UITab::_button, "tab");
  table.Field("animator", &UITab::_animator, "none");
  table.Field("active", &UITab::_active);
  table.Field("inactive", &UITab::_inactive);
  table.Field("content", &UITab::_content, "none");
}

void UITab::AddOnClick(const Living* owner, std::function<void(UITab&)> action) {
  _button->onClick.Add(owner, [this, action = std::move(action)] { action(*this); });
}

void UITab::SetActive(bool active) {
  SetActiveSafe(_active, active);
  SetActiveSafe(_inactive, !active);
  SetActiveSafe(_content, active);
}

void UITab::SwitchTrigger(std::string_view off, std::string_view on) {
  if (!_animator) return;
  // A trigger waits until the animator uses it. After a quick change the opposite one could still
  // be waiting and play late, so it is cleared first.
  _animator->ResetTrigger(off);
  _animator->SetTrigger(on);
}

void UITab::ResetAnim() {
  if (!_animator) return;
  _animator->ResetTrigger("active");
  _animator->ResetTrigger("inactive");
}

void UITab::OnDestroyed() {
  // The click handlers hold a plain pointer to this tab, so they must not outlive it.
  if (_button) _button->onClick.RemoveAll();
}

void UITabs::Describe(FieldTable& table) {
  table.Field("tabs", &UITabs::_tabs);
  table.Field("tabsParent", &UITabs::_tabsParent, "here");
}

void UITabs::OnCreated() {
  for (const Ref<UITab>& tab : _tabs) tab->AddOnClick(this, [this](UITab& clicked) { SelectTab(clicked); });
  // The first tab only counts as current here and isn't painted. Clicking it therefore does
  // nothing until another has been selected, unless resetAll is given.
  if (!_currentTab && !_tabs.empty()) _currentTab = _tabs.front();
}

void UITabs::SetActive(bool active) { SetActiveSafe(_tabsParent, active); }

void UITabs::Reset() {
  if (!_tabs.empty()) SelectTab(_tabs.front());
}

void UITabs::SetTab(Ref<UITab> tab, bool active) {
  if (tab) tab->SetActive(active);
}

void UITabs::SelectTab(Ref<UITab> tab, bool resetAll) {
  // No tab means the current one, which together with resetAll paints the present choice afresh.
  if (!tab) tab = _currentTab;
  if (!tab || (tab == _currentTab && !resetAll)) return;
  for (const Ref<UITab>& other : _tabs)
    if (other != tab) SetTab(other, false);
  // The leaving animation belongs to the old tab, so it has to start before _currentTab is
  // replaced. With resetAll it is left out.
  if (!resetAll && _currentTab) _currentTab->SetInActiveAnim();
  _currentTab = tab;
  tab->SetActive(true);
  tab->SetActiveAnim();
}

}  // namespace zr
