/*
 * Shows the player's synergy effects in two places, a strip with a button and a details screen
 * that the button opens. Both go through RepaintEffects, which asks SynergyManager for the current
 * effects of the profile and gives each item its type, value and default colour. The items then
 * look up their own settings and level, so nothing is kept between repaints and a change in the
 * profile shows only after the next one.
 */
#include "ui/screens/collections/synergy/synergy_panel.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/settings/gameplay_settings.h"
#include "meta/synergy/synergy_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/collections/synergy/bonus_collections_screen.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<UISynergyPanelItem>;
template struct Registered<UISynergyPanel>;
template struct Registered<UISynergyDetailsItem>;
template struct Registered<BonusDetailsScreen>;

namespace {

constexpr const char* emptyMarker =
    "_empty";  // ends the names of the white icons, which are there to be tinted

void ShowEffectIcon(Ref<Image> image, schema::SynergyType type, const Color& color) {
  // The marker is added to the type's text to get the white icon, since tinting one that is
  // already coloured would mix the two colours.
  IconManager::GetCarSynergyIconAsync(ToText(type) + emptyMarker, image);
  image->color = color;
}

void ShowEffectLevel(Label& label, schema::SynergyType type, const Color& color) {
  // The level is asked for separately, because the value that the items receive is the strength of
  // the effect and not its level.
  label.text = std::to_string(SynergyManager::Instance()->GetAllEffectsLevel(Profile::Instance()->CarList(),
                                                                             Profile::Client(), type));
  label.color = color;
}

// Works for the items of the strip and of the details alike, as both have a Repaint with the same
// parameters.
template <class Item>
void RepaintEffects(const std::vector<Ref<Item>>& items, const Color& defaultColor) {
  const SynergyEffects effects =
      SynergyManager::Instance()->GetAllCurrentEffects(Profile::Instance()->CarList(), Profile::Client());
  // An item's position decides its type, so items in another order would show the wrong effects.
  // There must not be more items than effects; with fewer, the last effects are simply not shown.
  for (size_t i = 0; i < items.size(); i++)
    items[i]->Repaint(schema::SynergyType(i), effects.at(i), defaultColor);
}

}  // namespace

SynergySettings::Data SynergySettingsOf(schema::SynergyType type) {
  // Callers get a copy and needn't check for a missing entry, as they then receive default values.
  const auto* entry =
      FindEntry(GameplaySettings::SynergySettings().settings, &SynergySettings::Data::type, type);
  return entry ? *entry : SynergySettings::Data();
}

// --- the strip ---

void UISynergyPanelItem::Repaint(schema::SynergyType type, float value, const Color& defaultColor) {
  // An effect counts as present only above 0. At exactly 0 the item takes the default colour and
  // shows its disabled holder.
  const Color color = value > 0 ? SynergySettingsOf(type).color : defaultColor;
  for (const Ref<Image>& icon : _icons) ShowEffectIcon(icon, type, color);
  _enabledHolder->SetActive(value > 0);
  _disabledHolder->SetActive(value <= 0);
  for (const Ref<Label>& label : _labels) ShowEffectLevel(*label, type, color);
}

void UISynergyPanelItem::Describe(FieldTable& table) {
  using T = UISynergyPanelItem;
  table.Field("icons", &T::_icons).Field("enabledHolder", &T::_enabledHolder);
  table.Field("disabledHolder", &T::_disabledHolder).Field("labels", &T::_labels);
}

void UISynergyPanel::Repaint() {
  // Only the caption depends on the screen on top; the button opens the details in both cases.
  _btnLabel->text = Localize(ScreenController::Instance().IsTop<BonusCollectionsScreen>() ? _btnDetailsText
                                                                                          : _btnGetMoreText);
  _btn->interactable = true;
  UIHelper::SetAction(_btn, this, &OpenDetails);
  RepaintEffects(_items, _defaultColor);
  // A repaint switches the notification off, whatever the layout had set.
  _notification->SetActive(false);
}

Routine UISynergyPanel::RepaintWithDelay() {
  co_await NextFrame();
  Repaint();
}

void UISynergyPanel::OpenDetails() { BonusDetailsScreen::Show(); }

void UISynergyPanel::ShowCollections() {
  // The cast gives null when another screen, or none of this type, is on top, and the call then
  // does nothing.
  if (auto* screen = dynamic_cast<BonusCollectionsScreen*>(ScreenController::Instance().Top().Get()))
    screen->MoveToFirstCollection();
}

void UISynergyPanel::Describe(FieldTable& table) {
  using T = UISynergyPanel;
  table.Field("items", &T::_items).Field("btn", &T::_btn).Field("btnLabel", &T::_btnLabel);
  table.Field("btnGetMoreText", &T::_btnGetMoreText).Field("btnDetailsText", &T::_btnDetailsText);
  table.Field("defaultColor", &T::_defaultColor).Field("notification", &T::_notification);
  table.Field("btnShowText", &T::_btnShowText);
}

// --- the details ---

void UISynergyDetailsItem::Repaint(schema::SynergyType type, float value, const Color& defaultColor) {
  const SynergySettings::Data settings = SynergySettingsOf(type);
  // Only the icon and the level fall back to the default colour. The name and the values keep the
  // effect's own colour even when the player doesn't have it.
  const Color color = value > 0 ? settings.color : defaultColor;
  ShowEffectIcon(_icon, type, color);
  ShowEffectLevel(*_level, type, color);
  _name->text = Localize(settings.name);
  _name->color = settings.color;
  _description->text = Localize(settings.description);

  // For DriftPower a value of 0.05 becomes 5; other effects are shown unscaled.
  const float scale = type == schema::SynergyType::DriftPower ? 100 : 1;  // That one is shown in per cent.
  _currentValue->text = SetValue(_currentValueTxt, value * scale, settings);
  // The next value is the new total and not just the gain. The scale applies to the sum: 0.05 now
  // and a delta of 0.02 give 7 for DriftPower.
  _nextValue->text =
      SetValue(_boonusValueTxt, (SynergyManager::Instance()->GetDelta(type) + value) * scale, settings);
}

std::string UISynergyDetailsItem::SetValue(const std::string& caption, float value,
                                           const SynergySettings::Data& settings) {
  const std::string number = LocalizeNumber(Format("{0:N2}", value));
  // The caption stays outside the colour tag, so only the number and its unit take the effect's
  // colour.
  return Format("{0} <color=#{1}>{2} {3}</color>", Localize(caption), ToHexRGB(settings.color), number,
                number.ends_with('1') ? settings.unit : settings.unitMultiple);
}

void UISynergyDetailsItem::Describe(FieldTable& table) {
  using T = UISynergyDetailsItem;
  table.Field("icon", &T::_icon).Field("level", &T::_level).Field("currentValueTxt", &T::_currentValueTxt);
  table.Field("boonusValueTxt", &T::_boonusValueTxt).Field("name", &T::_name);
  table.Field("description", &T::_description).Field("currentValue", &T::_currentValue);
  table.Field("nextValue", &T::_nextValue);
}

void BonusDetailsScreen::OnShow() {
  // The close button and the area button share one action, so either of them closes the screen.
  UIHelper::SetAction(std::vector{_closeBtn, _areaBtn}, this, &Pop);
  // Done at each showing, so stages collected since the last one are included.
  RepaintEffects(_synergyItems, _defaultColor);
}

void BonusDetailsScreen::Describe(FieldTable& table) {
  using T = BonusDetailsScreen;
  // The base screen's own fields must be described too, or they would be missing from the table.
  BaseScreen::Describe(table);
  table.Field("closeBtn", &T::_closeBtn).Field("areaBtn", &T::_areaBtn);
  table.Field("defaultColor", &T::_defaultColor).Field("synergyItems", &T::_synergyItems);
}

}  // namespace zr
