/*
 * Holds, for one screen, the flags that say which parts of each shared widget it wants. Each
 * settings struct passes itself to WidgetParts as T, which gives it an IsVisible that works from
 * its field table instead of from handwritten code. WidgetsSetting gathers one struct for each
 * widget, and a widget picks its own through a pointer to that member.
 */
#pragma once

#include "platform/content/fields.h"

namespace zr {

// Which parts of a shared widget a screen wants.
class IWidgetSettings {
 public:
  virtual ~IWidgetSettings() = default;
  virtual bool IsVisible() const = 0;
};

// The fields of T are one flag for each part.
template <class T>
struct WidgetParts : IWidgetSettings {
  // True as soon as one listed flag is true. With topInfo false and backButton true, the loop
  // passes the first and returns at the second, without looking at customPanel. The cast to T
  // comes before the cast to bytes because the offsets count from the start of T.
  bool IsVisible() const override {
    for (const FieldInfo& field : TypeOf<T>().fields)
      if (*reinterpret_cast<const bool*>(reinterpret_cast<const char*>(static_cast<const T*>(this)) +
                                         field.offset))
        return true;
    // All flags are false, or the table is empty: the screen wants nothing of this widget.
    return false;
  }
};

// All flags start as false, here and in the structs below, so a screen gets only those parts that
// it switches on. A new flag needs its line in Describe as well, or IsVisible will not see it.
struct TopInfoWidgetSettings : WidgetParts<TopInfoWidgetSettings> {
  bool topInfo = false, backButton = false, customPanel = false;
  static void Describe(FieldTable& table);
};
struct CarParametersWidgetSettings : WidgetParts<CarParametersWidgetSettings> {
  bool ParametersPanel = false;
  static void Describe(FieldTable& table);
};
struct SkinsWidgetSettings : WidgetParts<SkinsWidgetSettings> {
  bool SkinsPanel = false;
  static void Describe(FieldTable& table);
};
struct EmotionsWidgetSetting : WidgetParts<EmotionsWidgetSetting> {
  bool vertical = false, horizontal = false;
  static void Describe(FieldTable& table);
};
struct HUDTopInfoWidgetSetting : WidgetParts<HUDTopInfoWidgetSetting> {
  bool switchCar = false, coins = false, nitroBar = false, speedometer = false;
  static void Describe(FieldTable& table);
};
struct RaceProgressWidgetSetting : WidgetParts<RaceProgressWidgetSetting> {
  bool time = false, lap = false;
  static void Describe(FieldTable& table);
};
struct TrapsWidgetSetting : WidgetParts<TrapsWidgetSetting> {
  bool damage = false, ice = false, fire = false;
  static void Describe(FieldTable& table);
};
struct RadarFixedArrowsWidgetSetting : WidgetParts<RadarFixedArrowsWidgetSetting> {
  bool root = false;
  static void Describe(FieldTable& table);
};
struct NavigationWidgetSetting : WidgetParts<NavigationWidgetSetting> {
  bool bottomNavigation = false, resultRaceNavigation = false;
  static void Describe(FieldTable& table);
};
struct WidgetCampaignInfoSettings : WidgetParts<WidgetCampaignInfoSettings> {
  bool enable = false;
  static void Describe(FieldTable& table);
};
struct SynergyWidgetSettings : WidgetParts<SynergyWidgetSettings> {
  bool Show = false;
  static void Describe(FieldTable& table);
};
struct WidgetAbilitySettings : WidgetParts<WidgetAbilitySettings> {
  bool Show = false;
  static void Describe(FieldTable& table);
};

// What a screen wants of each shared widget.
struct WidgetsSetting {
  // The widgets made from WidgetOfParts name their member here as a template argument, so renaming
  // or retyping one of those changes the widget's class too.
  TopInfoWidgetSettings TopInfoSettings;
  CarParametersWidgetSettings CarParametersSettings;
  SkinsWidgetSettings SkinsSettings;
  EmotionsWidgetSetting emotionsSettings;
  HUDTopInfoWidgetSetting HUDTopInfoSettings;
  RaceProgressWidgetSetting raceTimeSetting;
  TrapsWidgetSetting trapsSettings;
  RadarFixedArrowsWidgetSetting radarFixedArrowsSetting;
  NavigationWidgetSetting navigationWidgetSetting;
  WidgetCampaignInfoSettings widgetCampaignInfoSettings;
  SynergyWidgetSettings synergyWidgetSettings;
  WidgetAbilitySettings widgetAbilitySettings;

  static void Describe(FieldTable& table);
};

}  // namespace zr
