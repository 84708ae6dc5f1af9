/*
 * Lists the flags of the shared widgets' settings by name and member. WidgetParts::IsVisible walks
 * such a list to learn whether one flag is true, and WidgetOfParts::Parts also uses each name to
 * find the child object that the flag switches. For those widgets a name here is therefore tied to
 * an object in the scene, and a flag that is not listed counts for neither.
 */
#include "ui/framework/widgets/widgets_setting.h"

namespace zr {

// List only bool members in the tables of the flag structs: IsVisible reads the bytes at each
// listed offset as a bool, whatever the field's real type.
void TopInfoWidgetSettings::Describe(FieldTable& table) {
  table.Field("topInfo", &TopInfoWidgetSettings::topInfo);
  table.Field("backButton", &TopInfoWidgetSettings::backButton);
  table.Field("customPanel", &TopInfoWidgetSettings::customPanel);
}

void CarParametersWidgetSettings::Describe(FieldTable& table) {
  table.Field("ParametersPanel", &CarParametersWidgetSettings::ParametersPanel);
}

void SkinsWidgetSettings::Describe(FieldTable& table) {
  table.Field("SkinsPanel", &SkinsWidgetSettings::SkinsPanel);
}

// WidgetEmotions looks up its children under exactly these two names, so renaming one means
// renaming the child object too.
void EmotionsWidgetSetting::Describe(FieldTable& table) {
  table.Field("vertical", &EmotionsWidgetSetting::vertical);
  table.Field("horizontal", &EmotionsWidgetSetting::horizontal);
}

void HUDTopInfoWidgetSetting::Describe(FieldTable& table) {
  table.Field("switchCar", &HUDTopInfoWidgetSetting::switchCar);
  table.Field("coins", &HUDTopInfoWidgetSetting::coins);
  table.Field("nitroBar", &HUDTopInfoWidgetSetting::nitroBar);
  table.Field("speedometer", &HUDTopInfoWidgetSetting::speedometer);
}

void RaceProgressWidgetSetting::Describe(FieldTable& table) {
  table.Field("time", &RaceProgressWidgetSetting::time);
  table.Field("lap", &RaceProgressWidgetSetting::lap);
}

void TrapsWidgetSetting::Describe(FieldTable& table) {
  table.Field("damage", &TrapsWidgetSetting::damage);
  table.Field("ice", &TrapsWidgetSetting::ice);
  table.Field("fire", &TrapsWidgetSetting::fire);
}

void RadarFixedArrowsWidgetSetting::Describe(FieldTable& table) {
  table.Field("root", &RadarFixedArrowsWidgetSetting::root);
}

void NavigationWidgetSetting::Describe(FieldTable& table) {
  table.Field("bottomNavigation", &NavigationWidgetSetting::bottomNavigation);
  table.Field("resultRaceNavigation", &NavigationWidgetSetting::resultRaceNavigation);
}

// WidgetCampaignInfo says that it has no parts, so this flag is not matched to a child: through
// IsVisible it decides about the whole widget.
void WidgetCampaignInfoSettings::Describe(FieldTable& table) {
  table.Field("enable", &WidgetCampaignInfoSettings::enable);
}

void SynergyWidgetSettings::Describe(FieldTable& table) { table.Field("Show", &SynergyWidgetSettings::Show); }

void WidgetAbilitySettings::Describe(FieldTable& table) { table.Field("Show", &WidgetAbilitySettings::Show); }

// These fields are whole structs, not flags. That is fine here because WidgetsSetting does not
// derive from WidgetParts, so no IsVisible reads them as bools.
void WidgetsSetting::Describe(FieldTable& table) {
  table.Field("TopInfoSettings", &WidgetsSetting::TopInfoSettings);
  table.Field("CarParametersSettings", &WidgetsSetting::CarParametersSettings);
  table.Field("SkinsSettings", &WidgetsSetting::SkinsSettings);
  table.Field("emotionsSettings", &WidgetsSetting::emotionsSettings);
  table.Field("HUDTopInfoSettings", &WidgetsSetting::HUDTopInfoSettings);
  table.Field("raceTimeSetting", &WidgetsSetting::raceTimeSetting);
  table.Field("trapsSettings", &WidgetsSetting::trapsSettings);
  table.Field("radarFixedArrowsSetting", &WidgetsSetting::radarFixedArrowsSetting);
  table.Field("navigationWidgetSetting", &WidgetsSetting::navigationWidgetSetting);
  table.Field("widgetCampaignInfoSettings", &WidgetsSetting::widgetCampaignInfoSettings);
  table.Field("synergyWidgetSettings", &WidgetsSetting::synergyWidgetSettings);
  table.Field("widgetAbilitySettings", &WidgetsSetting::widgetAbilitySettings);
}

}  // namespace zr
