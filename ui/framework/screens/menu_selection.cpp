#include "ui/framework/screens/menu_selection.h"

#include "ui/framework/screens/screens_by_name.h"

namespace zr {

std::shared_ptr<ActiveGameEvent> MenuSelection::OpenEvent() const {
  const bool isOpen = ScreensByName::Highest({"EventDetailsScreen", "CampaignRaceInfoPopUp",
                                              "LeagueScreenV4"}) == "EventDetailsScreen";
  return isOpen ? gameEvent : nullptr;
}

}  // namespace zr
