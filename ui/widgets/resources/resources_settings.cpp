/*
 * Ties the five lookup lists to their keys in the settings; the lists named for a colour hold
 * sprites as well, in the same entries.
 */
#include "ui/widgets/resources/resources_settings.h"

namespace zr {

template struct Registered<UIResourcesSettings>;

void UIResourcesSettings::Describe(FieldTable& table) {
  table.Field("materialColor", &UIResourcesSettings::_materialColor);
  table.Field("classSprite", &UIResourcesSettings::_classSprite);
  table.Field("blueprintColor", &UIResourcesSettings::_blueprintColor);
  table.Field("tierSprite", &UIResourcesSettings::_tierSprite);
  table.Field("toolColor", &UIResourcesSettings::_toolColor);
}

}  // namespace zr
