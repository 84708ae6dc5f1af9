/*
 * Reduces the player's picks to those that belong to the highest of the listed pages.
 */
#include "ui/framework/screens/menu_selection.h"

#include "ui/framework/screens/screens_by_name.h"

namespace zr {

MenuSelection MenuSelection::OfHighestPage() const {
  // The last two names have no branch below: when one of them is highest, the result stays empty
  // instead of showing picks from a page underneath.
  const std::string_view page =
      ScreensByName::Highest({"EventDetailsScreen", "CampaignRaceInfoPopUp", "DailyChallengeScreen",
                              "WeeklyChallengeScreen", "LeagueScreenV4"});
  MenuSelection picked;
  if (page == "EventDetailsScreen") picked.gameEvent = gameEvent;
  if (page == "CampaignRaceInfoPopUp") {
    picked.campaignChapter = campaignChapter;
    picked.campaignRace = campaignRace;
  }
  if (page == "DailyChallengeScreen") picked.dailyChallengeRace = dailyChallengeRace;
  return picked;
}

}  // namespace zr
