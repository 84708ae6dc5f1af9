/*
 * Carries a finished league race to its reward screen through a chain of server answers. Send
 * subscribes to the league status and starts the first request; OnUpdateLeagueStatus repeats it
 * while lost reports are due and then fetches the mail, which opens the reward screen.
 * RaceEndReport is completed at the end of the tutorial and mail ways, but not after a failed
 * fetch, where onFailed takes over.
 */
#include "ui/screens/league_results/standings/league_race_report.h"

#include "foundation/time/late_callback.h"
#include "meta/leagues/league_manager.h"
#include "meta/mail/inbox_manager.h"
#include "meta/modes/mode_race.h"
#include "meta/modes/unanswered_reports.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/core/log.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/mail.h"
#include "schema/types/mail_calls.h"
#include "server/profile/profile.h"
#include "services/upward/race_end_report.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/league_results/reward/league_reward_screen.h"

namespace zr {

void LeagueRaceReport::Send() {
  WaitPopupScreen::Open(false);
  // Subscribing comes before the request, so that its answer cannot be missed.
  LeagueManager::onUpdateLeagueStatus.Add(this, &LeagueRaceReport::OnUpdateLeagueStatus);
  LeagueManager& leagues = *LeagueManager::Instance();
  leagues.IsOfflineRace() ? leagues.EndOfflineRace() : leagues.UpdateStatus();
}

void LeagueRaceReport::Cancel() {
  LeagueManager::onUpdateLeagueStatus.Remove(this, &LeagueRaceReport::OnUpdateLeagueStatus);
}

void LeagueRaceReport::OnUpdateLeagueStatus(const schema::TLeagueStatusResponse&) {
  if (UnansweredReports& reports = UnansweredReports::Current(); !_areReportsAnswered && reports.AreDue()) {
    // The subscription stays on, so the repeated status lands here again; once the flag is set,
    // the chain moves on.
    reports.Send(LateCallback<bool>(this, [this](bool areAnswered) { _areReportsAnswered = areAnswered; }));
    return LeagueManager::Instance()->UpdateStatus();
  }
  // A later status update must not open the reward a second time.
  Cancel();
  if (showTutorialReward && TutorialProcessor::Utils::IsFirstLeagueRace()) {
    showTutorialReward();
    WaitPopupScreen::Hide();
    return Upward<RaceEndReport>::Get().Complete();
  }
  InboxManager::Utils::GetOnlineRaceReward()
      .OnResult(this, &LeagueRaceReport::OnMailReceived)
      .OnError(this, [this](const std::exception& error) { OnMailReceiveError(error); });
}

// The profile comes first, because the reward screen reads the slots of the boxes.
void LeagueRaceReport::OnMailReceived(const schema::TUnreadMailResponse& response) {
  // The last race reward in the list wins; with none, the reward screen is opened with null.
  std::shared_ptr<schema::Mail> reward;
  for (const std::shared_ptr<schema::Mail>& mail : response.mails)
    if (mail->type == schema::MailType::OnlineRaceReward) reward = mail;
  if (response.serverProfile) Profile::Instance()->SetServerProfileFromServer(response.serverProfile);
  LeaguesRewardScreen_V2::Open(reward);
  Upward<RaceEndReport>::Get().Complete();
}

void LeagueRaceReport::OnMailReceiveError(const std::exception& error) const {
  LogError("Can't get mail. Result is {0}", FailureReason(error));
  WaitPopupScreen::Hide();
  if (onFailed) onFailed();
}

}  // namespace zr
