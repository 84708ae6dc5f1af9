#pragma once

#include <type_traits>
#include <vector>

#include "ui/framework/widgets/widget_collection.h"

namespace zr {

// A shared widget that is nothing but its parts: the children with the names of the flags in its settings. What they show
// belongs to the screens that want them.
template <auto settings>
class WidgetOfParts : public SharedWidget {
 public:
  const IWidgetSettings& GetSettingsFor(const BaseScreen& screen) const override {
    return screen.GetWidgetsSetting().*settings;
  }

 private:
  std::vector<Part> Parts(const BaseScreen& screen) const override {
    const auto& wants = screen.GetWidgetsSetting().*settings;
    const char* start = reinterpret_cast<const char*>(&wants);
    std::vector<Part> parts;
    for (const FieldInfo& flag : TypeOf<std::remove_cvref_t<decltype(wants)>>().fields)
      parts.push_back({*reinterpret_cast<const bool*>(start + flag.offset), Object().Find(flag.name)});
    return parts;
  }
};

class WidgetEmotions : public WidgetOfParts<&WidgetsSetting::emotionsSettings> {};
class WidgetHUDTopInfo : public WidgetOfParts<&WidgetsSetting::HUDTopInfoSettings> {};
class WidgetRaceProgress : public WidgetOfParts<&WidgetsSetting::raceTimeSetting> {};
class WidgetTrapFX : public WidgetOfParts<&WidgetsSetting::trapsSettings> {};
class WidgetRadarFixedArrows : public WidgetOfParts<&WidgetsSetting::radarFixedArrowsSetting> {};

// Has a single flag, which shows it as a whole.
class WidgetCampaignInfo : public WidgetOfParts<&WidgetsSetting::widgetCampaignInfoSettings> {
  bool HasParts() const override { return false; }
};

}  // namespace zr
