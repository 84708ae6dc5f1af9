/*
 * Runs two popups through static Show and Hide, which act on the one instance registered for each
 * type. The synergy list fills itself whenever its object is enabled. The ability popup is filled
 * by Show and moved by two animator triggers, and its object goes off only after the fade-out has
 * hidden the content. Both look at the touches in OnFrame to close themselves.
 */
#include "ui/widgets/shared/info_popups.h"

#include <algorithm>

#include "platform/core/log.h"
#include "platform/input/input.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/synergy_info_item.h"

namespace zr {

template struct Registered<WidgetSynergy>;
template struct Registered<WidgetAbility>;
template struct Registered<WidgetSynergyPopup>;
template struct Registered<WidgetAbilityPopup>;

void WidgetSynergy::Show() {
  if (!_instance) return;
  // The touch that opened the popup may still be down. OnFrame sets this flag once no finger is
  // left, and only a touch after that closes the list.
  _instance->_checkInput = false;
  _instance->Object().SetActive(true);
}

void WidgetSynergy::Hide() { SetActiveSafe(_instance, false); }

void WidgetSynergy::OnCreated() {
  // This override replaces the base's OnCreated, so the instance has to be registered here.
  Init();
  _closBtn->onClick.Add(this, &WidgetSynergy::Hide);
}

void WidgetSynergy::OnEnabled() {
  // Rows are made once, enough for the largest fleet, and used again at each opening.
  if (_items.empty())
    _items = InstantiateGroup(_synergyItem, Fleet::maxFleetSize, _synergyItem->Object().Parent(), true);
  SetActiveSafe(_synergyItem, false);
  auto synergies = Profile::Instance()->Synergy().GetFleetSynergy();
  // Has to come before rows and synergies are paired by index, or a synergy with a value of 0
  // would take up a row.
  std::erase_if(synergies, [](const auto& synergy) { return synergy.second == 0; });
  for (size_t i = 0; i < _items.size(); ++i) {
    SetActiveSafe(_items[i], i < synergies.size());
    if (i < synergies.size()) _items[i]->Repaint(synergies[i].first);
  }
}

void WidgetSynergy::OnFrame() {
  if (Input::Touches().empty())
    _checkInput = true;
  else if (_checkInput)
    Hide();
}

void WidgetSynergy::Describe(FieldTable& table) {
  table.Field("closBtn", &WidgetSynergy::_closBtn);
  table.Field("synergyItem", &WidgetSynergy::_synergyItem);
}

void WidgetAbility::Show(CarAbilityType ability, float durationSeconds, float cooldownSeconds) {
  if (!_instance) return;
  _instance->Object().SetActive(true);
  _instance->Repaint(ability, durationSeconds, cooldownSeconds);
  // A trigger stays set until the animator uses it, so an "OFF" left from an earlier Hide could
  // fade the popup out at once.
  _instance->_anim->ResetTrigger("OFF");
  _instance->_anim->SetTrigger("ON");
  _instance->_show = true;
}

void WidgetAbility::Hide() {
  // The exchange reads and clears the flag together. OnFrame calls this on every frame of a touch,
  // yet the fade-out is triggered once.
  if (!_instance || !std::exchange(_instance->_show, false)) return;
  _instance->_anim->ResetTrigger("ON");
  _instance->_anim->SetTrigger("OFF");
}

void WidgetAbility::OnFrame() {
  // During the fade-out the content is still active, so the object stays on to play it. While
  // _show is set, content that the animation has not yet revealed does not end the popup.
  if (!_show && !_content->IsActive()) Object().SetActive(false);
  if (!Input::Touches().empty()) Hide();
}

void WidgetAbility::Repaint(CarAbilityType ability, float duration, float cooldown) {
  const auto data = std::ranges::find(_settings, ability, &Data::type);
  if (data == _settings.end()) return LogError("unknown ability");
  IconManager::GetAbilityIconAsync(ToText(ability), IconInto(_icon));
  _icon->color = _name->color = _cooldown->color = data->color;
  _name->text = Localize(data->name);
  _instantHeader->text = Localize(data->instantHeader);
  _instantDescription->text = Localize(data->instantDescription);
  _continuousHeader->text = Localize(data->continuousHeader);
  // The inner Format writes the duration with one decimal in the ability's colour, then opens that
  // colour again, so the translated text right after {0} is coloured too. The FF after the hex
  // digits means full opacity.
  _continuousDescription->text =
      Format(Localize(data->continuousDescription),
             Format("<color=#{0}FF>{1:N1}</color><color=#{0}FF>", ToHexRGB(data->color), duration));
  _cooldown->text = Format(Localize(_durationTxt), Format("{0:N1}", cooldown));
}

void WidgetAbility::Data::Describe(FieldTable& table) {
  table.Field("type", &Data::type);
  table.Field("color", &Data::color);
  table.Field("name", &Data::name);
  table.Field("instantHeader", &Data::instantHeader);
  table.Field("instantDescription", &Data::instantDescription);
  table.Field("continuousHeader", &Data::continuousHeader);
  table.Field("continuousDescription", &Data::continuousDescription);
}

void WidgetAbility::Describe(FieldTable& table) {
  table.Field("icon", &WidgetAbility::_icon);
  table.Field("name", &WidgetAbility::_name);
  table.Field("instantHeader", &WidgetAbility::_instantHeader);
  table.Field("instantDescription", &WidgetAbility::_instantDescription);
  table.Field("continuousHeader", &WidgetAbility::_continuousHeader);
  table.Field("continuousDescription", &WidgetAbility::_continuousDescription);
  table.Field("cooldown", &WidgetAbility::_cooldown);
  table.Field("content", &WidgetAbility::_content);
  table.Field("anim", &WidgetAbility::_anim);
  table.Field("durationTxt", &WidgetAbility::_durationTxt);
  table.Field("settings", &WidgetAbility::_settings);
}

}  // namespace zr
