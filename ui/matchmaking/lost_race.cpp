#include "ui/matchmaking/lost_race.h"

#include "foundation/localization/localization.h"
#include "foundation/scenes/scene_name.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/unbiased_time.h"
#include "meta/mail/inbox_manager.h"
#include "platform/content/storage.h"
#include "platform/scene/world.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "schema/types/leagues.h"
#include "schema/types/mail.h"
#include "schema/types/mail_calls.h"
#include "schema/types/profile.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/popups/message_box.h"
#include "ui/matchmaking/garage_news.h"

namespace zr {

static constexpr std::string_view toldRacePreference = "toldLeagueRace";

LostRace::LostRace() {
  RaceEndController::onRaceStart.Add(
      this, [this] { _isAwaited &= RaceEndController::CurrentMode() != schema::TRaceMode::League; });
  World::Current().onSceneLoaded.Add(this, [this](Scene& scene, LoadMode) {
    if (scene.Name() != GetName(SceneName::Start)) return;
    _isAwaited = true;
    _earliestReport = 0;
    _notice.Stop();
    _reward.reset();
  });
  NetworkServiceManager::onNewMail.Add(this, [this](schema::Mail& mail) {
    // The result page tells the place, and leads to the reward. The player may as well close the game there.
    if (mail.type == schema::MailType::OnlineRaceReward && Race::Instance() && Race::IsLeague() &&
        PlayerContext::Player().isRaceEnded)
      Preferences::Set(toldRacePreference, *mail.id);
    LookForReport();
  });
}

void LostRace::IgnoreEarlierReports() { _earliestReport = UnbiasedTime::ToUnixSeconds(); }

void LostRace::LookForReport() {
  if (!_isAwaited || Race::Instance()) return;
  InboxManager::Utils::GetOnlineRaceReward().OnResult(this, [this](const schema::TUnreadMailResponse& reply) {
    // Those of earlier races may still be unread. This one's comes as new mail when the others have finished.
    if (reply.mails.empty() || reply.mails->back()->createdAt < _earliestReport) return;
    // A race that the player has driven since was his last one, and has taken the place of a box that found no slot.
    if (*reply.mails->back()->createdAt < *Profile::Server().league->lastRaceTimestamp)
      return InboxManager::Utils::ValidateOnlineRaceReward([] {});
    if (!std::exchange(_isAwaited, false)) return;
    // Otherwise the garage claims the reward after the next race. Whoever closes the game before he has collected it is told
    // the place only once.
    const auto tell = [this, report = reply.mails->back()] {
      const auto showReward = [this] { _reward.emplace().Send(); };
      if (Preferences::GetText(toldRacePreference) == *report->id) return showReward();
      Preferences::Set(toldRacePreference, *report->id);
      const std::string place(report->content->begin(), report->content->end());
      MessageBox::Open({"Your race is over",
                        Format(Localize("Your last league race counts as place {0} for trophies."), place)},
                       showReward);
    };
    _notice = CoroutineStarter::StartCoroutine(TellInGarage(tell));
  });
}

}  // namespace zr
