/*
 * Opens the popup that lists the ways to earn a resource and checks its entries: where their
 * buttons lead, when the leagues are offered and what the campaign's entry says. The entries are
 * found by the type names of their widgets in the top screen, so renaming a widget class means
 * changing the table here as well.
 */
#include <map>

#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

using WaysToEarn = ScreenTest;

// The daily deals are left out, because the server draws them at random.
TEST_F(WaysToEarn, EachEntryLeadsToItsScreen) {
  std::map<std::string_view, const char*> screenByWidget{
      {"EarnResourceCampaignWidget", "CampaignRaceInfoPopUp"},
      {"EarnResourceDailyChallengeWidget", "DailyChallengeScreen"},
      {"EarnResourceWeeklyChallengeWidget", "WeeklyChallengeScreen"},
      {"EarnResourceLeaguesWidget", "LeagueScreenV4"},
      {"EarnResourceCareerWidget", "CollectionsMainScreen"},
      {"EarnResourceLootboxWidget", "ShopScreenWithTabs"}};
  // Follows at most one entry that is still in the table and tells whether it found one. It
  // returns straight after the click, because the popup's widgets were listed before another
  // screen opened. The entry is erased only after the check, which still reads its screen and
  // name.
  const auto followAnEntry = [&] {
    for (const Ref<Component>& widget : Stack().Top()->Object().GetAllInChildren<Component>()) {
      const auto entry = screenByWidget.find(widget->Type().name);
      const Ref<Button> go = widget->Object().GetInChildren<Button>();
      if (entry == screenByWidget.end() || !go) continue;
      go->Click();
      EXPECT_TRUE(FramesUntil([&] { return ScreensByName::IsActive(entry->second); }, 10)) << entry->first;
      screenByWidget.erase(entry);
      Pass(1);
      return true;
    }
    return false;
  };

  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  // The popup is opened anew after each entry followed, and once more to find that none is left:
  // three entries mean four openings. The loop ends because each success shrinks the table. No
  // single resource has to offer all the entries, so three are tried.
  for (const char* resource : {"Gear#999999", "MuscleBasic#999", "ToolCommon#999"}) do {
      ScreensByName::PopTo("GarageScreen");
      Pass(1);
      WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::WaysToGet, {resource});
      Pass(1);
    } while (followAnEntry());
  // What is still in the table was offered for none of the resources.
  for (const auto& [widget, screen] : screenByWidget) ADD_FAILURE() << widget << " was never offered.";
}

TEST_F(WaysToEarn, NamesTheLeaguesOnlyForWhatTheBoxesOfThePlayersLeagueHold) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  // The widget is looked up in both cases and only its visibility is compared, so it has to exist
  // even when the leagues aren't offered.
  for (const auto& [resource, isOffered] : {std::pair{"MuscleBasic#9", false}, {"MuscleSpecial#9", true}}) {
    WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::WaysToGet, {resource});
    Pass(1);
    EXPECT_EQ(Find("WaysToEarnResourceView.earnResourceLeaguesWidget")->IsActiveInHierarchy(), isOffered)
        << resource;
    ScreensByName::PopTo("GarageScreen");
    Pass(1);
  }
}

TEST_F(WaysToEarn, NamesTheLastWonRaceOnceAllHaveBeenPlayed) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::WaysToGet, {"MuscleBasic#9"});
  Pass(1);
  EXPECT_EQ(Find("EarnResourceCampaignView.description")->Get<Label>()->text,
            "Chapter 1: win the main race 1.6");
}

}  // namespace
}  // namespace zr
