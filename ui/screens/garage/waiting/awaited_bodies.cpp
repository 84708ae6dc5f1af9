// Weak stand-ins that let the program link until the campaign, league and race entry screens bring the real bodies.
#include "platform/canvas/graphic.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/campaign/tiers/ui_campaign_complexity_label.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/race_entry/conversion_popup.h"

namespace zr {

template struct Registered<UICampaignComplexityLabel>;

// A weak body yields to an ordinary definition of the same function in the link, without a
// duplicate symbol error. While these bodies are in use, the campaign row's button opens nothing
// and the count stays 0.
[[gnu::weak]] int CampaignMainScreen::GetNotificationsCount() { return 0; }
[[gnu::weak]] void CampaignMainScreen::Open() {}
[[gnu::weak]] void CampaignMainScreen::Open(const std::shared_ptr<ActiveCampaignRace>&) {}
[[gnu::weak]] void CampaignMainScreen::OpenChapter(const std::string&) {}
[[gnu::weak]] void CampaignMainScreen::OpenRace(const std::string&, bool) {}
[[gnu::weak]] bool CampaignRaceInfoPopUp::WaitForCarSelect() { return false; }
// The callback is dropped without being called, so steps that a caller puts into it don't run.
[[gnu::weak]] void ConversionPopup::Open(std::shared_ptr<OwnedCar>, int, std::string, UvpConversionTypes,
                                         OnConverted) {}
[[gnu::weak]] void LeagueModeScreen::Open() {}
[[gnu::weak]] void UICampaignComplexityLabel::SetIcon(const std::string&) {}
// Unlike the others this body does work: it hands the image field to the table.
[[gnu::weak]] void UICampaignComplexityLabel::Describe(FieldTable& table) {
  table.Field("image", &UICampaignComplexityLabel::_image);
}

}  // namespace zr
