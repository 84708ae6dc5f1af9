/*
 * Adds examples that open the unlock screen in different modes without anything having been
 * unlocked. All share one routine that takes the mode as its template parameter, and they are
 * added during static initialisation.
 */
#include "foundation/dev/automatic_popups.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/seasons/seasons_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/unlock/unlock_screen.h"

namespace zr {
namespace {

using UnlockMode = UnlockScreen::Mode;

template <UnlockMode mode>
Routine Announce() {
  const ActiveCampaignTier& tier = *CampaignManager::Instance()->Tiers().front();
  SeasonsManager::Instance()->SetSeasonIsSeen();  // or its popup may come in between
  AutomaticPopups::SetOn(true);
  // Every mode but the tier's gets the id of the second chapter, so the first tier needs at least
  // two.
  UnlockScreen::Open(mode, mode == UnlockMode::CampaignBlock ? tier.Id() : tier.Chapters()[1]->Id(), {});
  // Popups are on only around the opening, so that no others follow.
  AutomaticPopups::SetOn(false);
  co_await Seconds(1);
}

const bool unlockExamplesAdded = AddScreenExamples({
    {"UnlockScreen", "tier", Announce<UnlockMode::CampaignBlock>},
    {"UnlockScreen", "chapter", Announce<UnlockMode::CampaignChapter>},
    {"UnlockScreen", "league_slot", Announce<UnlockMode::LeagueSlot>},
    {"UnlockScreen", "challenge", Announce<UnlockMode::Challenge>},
    {"UnlockScreen", "leagues", Announce<UnlockMode::LeagueMode>},
    {"UnlockScreen", "weekly", Announce<UnlockMode::WeeklyChallenge>},
    {"UnlockScreen", "race_pass", Announce<UnlockMode::RacePass>},
});

}  // namespace
}  // namespace zr
