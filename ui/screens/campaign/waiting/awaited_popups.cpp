// Weak stand-ins that let the program link until the race entry popups bring the real bodies.
#include "ui/screens/race_entry/before_race_popup.h"
#include "ui/screens/race_entry/conversion_popup.h"
#include "ui/screens/race_entry/fuel_popup.h"

namespace zr {

[[gnu::weak]] void BeforeRacePopup::CheckCampaignRace(const ActiveCampaignRace&, Action onRace) { onRace(); }
[[gnu::weak]] void BeforeRacePopup::CheckLeagueRace(Action onRace) { onRace(); }
[[gnu::weak]] void ConversionPopup::Open(std::shared_ptr<OwnedCar>, int, std::string, UvpConversionTypes,
                                         OnConverted) {}
[[gnu::weak]] void FuelPopup::Open(bool) {}
[[gnu::weak]] void FuelPopup::OpenFromResultScreen(std::function<void()>, int) {}

}  // namespace zr
