/*
 * Loads a tier's emblem by its name into the image, and starts no load for an empty name.
 */
#include "ui/screens/campaign/tiers/ui_campaign_complexity_label.h"

#include "ui/framework/loading/icon_manager.h"

namespace zr {

template struct Registered<UICampaignComplexityLabel>;

void UICampaignComplexityLabel::SetIcon(const std::string& iconName) {
  if (!iconName.empty()) IconManager::GetCampaignSectionAsync(iconName, _image);
}

void UICampaignComplexityLabel::Describe(FieldTable& table) {
  table.Field("image", &UICampaignComplexityLabel::_image);
}

}  // namespace zr
