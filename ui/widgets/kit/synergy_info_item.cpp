/*
 * Fills a panel that describes one synergy type, with icon and texts from the settings and numbers
 * from the profile. The panel's Repaint finds the settings entry, asks for the icon, which arrives
 * by callback, and then hands the tiers to ProcessTierInfo. That makes a fixed set of tier items
 * from a prototype on first use and afterwards only shows, hides and refills them.
 */
#include "ui/widgets/kit/synergy_info_item.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "platform/core/log.h"
#include "schema/car_tier_helper.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"

namespace zr {

void UISynergyInfoTierItem::Repaint(schema::CarTier tier, float value, schema::SynergyType type,
                                    bool haveNext) {
  _txtTier->text = schema::CarTierHelper::GetShortTierNotation(tier);
  _txtValue->text = GetValue(value, type, haveNext);
}

void UISynergyInfoItem::Repaint(schema::SynergyType type) {
  // Searches backwards so that the last entry of a type wins: with entries X, Y, X and type X it
  // takes the third. The result is a reverse iterator, hence the comparison with rend().
  const auto settings = std::ranges::find(_settings.rbegin(), _settings.rend(), type, &Data::type);
  if (settings == _settings.rend()) return LogError("cannot find synergy ui settings!");
  const Color color = settings->color;
  const auto showValue = [&](Label& label, float value) {
    label.text = GetValue(value, type);
    label.color = color;
  };

  // The callback may run after this call has returned, so it holds its own copy of the colour. The
  // icon is optional and is checked there, just before it is used.
  IconManager::GetCarSynergyIconAsync(ToText(type), OnIcon(this, [this, color](const Icon& icon) {
                                        if (!_icon) return;
                                        _icon->sprite = icon;
                                        _icon->color = color;
                                      }));
  const SynergyProcessor& synergy = Profile::Instance()->Synergy();
  _iconDuration->text = GetValue(synergy.GetTypeSynergy(type), type);
  _header->text = Localize(settings->name);
  _header->color = color;
  _description->text = Localize(settings->description);

  const auto details = synergy.GetDetailedSynergyData(type);
  // Everything below reads the details, so what does not need them is set above.
  if (!details) return;
  showValue(*_baseValue, synergy.GetTypeSynergy(type));
  _levelContainer->SetActive(details->levelBonus != 0);
  _level->text = std::to_string(details->level);
  showValue(*_levelValue, details->levelBonus);
  _tierContainer->SetActive(details->tierBonus != 0);
  _tier->text = schema::CarTierHelper::GetShortTierNotation(details->tier);
  showValue(*_tierValue, details->tierBonus);
  ProcessTierInfo(details->baseValuesOverTiers, type);
}

void UISynergyInfoItem::ProcessTierInfo(const std::vector<std::pair<schema::CarTier, float>>& values,
                                        schema::SynergyType type) {
  // Each copy goes to the same sibling index and pushes the earlier ones along, so the last one
  // made stands first. Inserting at the front of the vector keeps the same order there: copies 1,
  // 2, 3 end as 3, 2, 1 in both.
  if (_tierItems.empty()) {
    constexpr int placeInRow = 2;  // after the row's caption and base value
    for (int i = 0; i < Fleet::maxFleetSize; i++) {
      const Ref<UISynergyInfoTierItem> item = Copy(_tierItemPrototype, _tierItemPrototype->Object().Parent());
      item->Object().SetSiblingIndex(placeInRow);
      _tierItems.insert(_tierItems.begin(), item);
    }
    _tierItemPrototype->Object().SetActive(false);
  }
  // Values beyond the number of items are dropped, and items beyond the values are hidden. With
  // two values, item 0 compares 1 < 2 and gets a separator, item 1 compares 2 < 2 and gets none.
  const size_t shown = std::min(_tierItems.size(), values.size());
  for (size_t i = 0; i < _tierItems.size(); i++) {
    _tierItems[i]->Object().SetActive(i < shown);
    if (i < shown) _tierItems[i]->Repaint(values[i].first, values[i].second, type, i + 1 < shown);
  }
}

void UISynergyInfoTierItem::Describe(FieldTable& table) {
  table.Field("txtTier", &UISynergyInfoTierItem::_txtTier);
  table.Field("txtValue", &UISynergyInfoTierItem::_txtValue);
}
template struct Registered<UISynergyInfoTierItem>;

void UISynergyInfoItem::Data::Describe(FieldTable& table) {
  table.Field("type", &Data::type);
  table.Field("name", &Data::name);
  table.Field("description", &Data::description);
  table.Field("color", &Data::color);
}

void UISynergyInfoItem::Describe(FieldTable& table) {
  table.Field("icon", &UISynergyInfoItem::_icon);
  table.Field("iconDuration", &UISynergyInfoItem::_iconDuration);
  table.Field("header", &UISynergyInfoItem::_header);
  table.Field("description", &UISynergyInfoItem::_description);
  table.Field("baseValue", &UISynergyInfoItem::_baseValue);
  table.Field("tierItemPrototype", &UISynergyInfoItem::_tierItemPrototype);
  table.Field("levelContainer", &UISynergyInfoItem::_levelContainer);
  table.Field("level", &UISynergyInfoItem::_level);
  table.Field("levelValue", &UISynergyInfoItem::_levelValue);
  table.Field("tierContainer", &UISynergyInfoItem::_tierContainer);
  table.Field("tier", &UISynergyInfoItem::_tier);
  table.Field("tierValue", &UISynergyInfoItem::_tierValue);
  table.Field("settings", &UISynergyInfoItem::_settings);
}
template struct Registered<UISynergyInfoItem>;

}  // namespace zr
