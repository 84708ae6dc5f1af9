#pragma once

#include <concepts>
#include <tuple>

#include "foundation/scenes/loading_scene_manager.h"
#include "meta/modes/mode_race.h"
#include "meta/modes/start_request.h"
#include "meta/modes/unanswered_reports.h"
#include "schema/records.h"
#include "server/calls/race_calls.h"

namespace zr {

// The calls that report a race. A report that got no answer is read from its file and sent again by one of these.
inline constexpr std::tuple raceReports(server::CampaignEndRace, server::DailyChallengeEndRace,
                                        server::WeeklyChallengeEndRace, server::EventRaceEnd,
                                        server::ChampionshipRaceEnd, server::OfflineLeagueRaceEnd);

// Reports a race that is over. `onReply` hears the answer to this attempt alone. The server takes each race once, and only
// until the next begins. A method that isn't among `raceReports` doesn't compile.
template <class Method, class Handler>
ServerCall<typename Method::Response> ReportRace(const Method& method, typename Method::Request request,
                                                 const Living* owner, Handler onReply) {
  if (!request.tasksResult) request.tasksResult = server::GetOwnTasksResult();  // the next scene forgets them
  StartRequest::Current().Withdraw();
  UnansweredReports& reports = UnansweredReports::Current();
  const UnansweredReports::Report report = reports.Keep(NumberOf(method), schema::Encode(request));
  return std::get<Method>(raceReports)(std::move(request))
      .OnResult(&reports,
                [=, &reports](const typename Method::Response& reply) {
                  reports.Settle(report);
                  // A lost connection has led to the garage, so nobody sees the result. The leagues have their letter.
                  if (!std::same_as<typename Method::Response, schema::TDummyStruct> &&
                      LoadingSceneManager::IsLoading())
                    UnansweredReports::TellOfLateRace(IsCounted(reply));
                })
      .OnResult(owner, std::move(onReply))
      .OnError(&reports, [=, &reports](const std::exception& error) {
        if (MayStillCount(error)) return reports.SendLater(report);
        reports.Settle(report);
        // Such as a race of an event that ended while the player paused for hours.
        UnansweredReports::TellOfLateRace(false);
      });
}

}  // namespace zr
