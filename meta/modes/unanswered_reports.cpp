/*
 * Keeps the report of a finished race on disk until it is settled, and sends it again if its first
 * sender got no answer. The list _kept mirrors the file, and _unsent is the part of it that may go
 * out. Send takes a report out of _unsent while its call runs; then it either goes back through
 * SendLater or leaves both lists through Settle. A sync or a loaded scene sets this off, though
 * only in the garage.
 */
#include "meta/modes/unanswered_reports.h"

#include <concepts>
#include <limits>
#include <optional>
#include <tuple>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/game_server_link.h"
#include "meta/modes/mode_race.h"
#include "meta/modes/race_report.h"
#include "meta/tutorial/tutorial_manager.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "schema/records.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/events_calls.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/matchmaking.h"
#include "server/calls/race_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/facade/server_call.h"
#include "server/facade/unknown_account.h"
#include "server/upward/campaign_state.h"
#include "services/upward/task_toasts.h"

namespace zr {
namespace {

constexpr std::string_view reportsFile = "race_reports.bin";

const schema::Bytes& CurrentAccount() { return NetworkServiceManager::Instance()->Account().ProfileId(); }

// A missing file and an unreadable one both give an empty list. The unreadable one stays on disk
// until the next Save replaces or removes it.
schema::RaceReports ReadReports() {
  const std::optional<std::string> bytes = DataFiles::Read(reportsFile);
  if (!bytes) return {};
  try {
    return schema::Decode<schema::RaceReports>(*bytes);
  } catch (const std::exception& error) {
    LogWarning("{0} can't be read: {1}", reportsFile, error.what());
    return {};
  }
}

// Its result page is gone, so the player sees here what the race has brought. A league's reward comes with a letter, which
// tells the place, too.
template <class Reply>
void TakeLateReply(const Reply& reply) {
  if (!IsCounted(reply)) return UnansweredReports::TellOfLateRace(false);
  // The replies differ by mode, so what one carries is asked at compile time. A TDummyStruct
  // carries nothing: no message and no sync follow it.
  if constexpr (requires { reply.campaignProgress; })
    Upward<CampaignState>::Get().SetProgress(reply.campaignProgress);  // names what the race has opened
  if constexpr (!std::same_as<Reply, schema::TDummyStruct>) {
    UnansweredReports::TellOfLateRace(true);  // ahead of the tasks that the race has completed
    if (const auto half = ServerHalfOf(reply)) SetServerHalf(half);
    // The modes still show their state from before. A lesson would begin anew, so they wait for its end.
    CoroutineStarter::WaitForCondition([] { return !TutorialManager::IsRunning(); },
                                       [] { NetworkServiceManager::Instance()->Sync(); },
                                       std::numeric_limits<float>::infinity());
  }
}

using OnEnd = std::function<void(const std::exception* failure)>;  // null when the race has been counted

// False when the report was made for another call.
template <class Method>
bool SendBy(const Method& method, const schema::RaceReport& report, const Living* owner, const OnEnd& onEnd) {
  if (report.method != int32_t(NumberOf(method))) return false;
  const std::string request(report.request->begin(), report.request->end());
  method(schema::Decode<typename Method::Request>(request))
      .OnResult(owner,
                [onEnd](const typename Method::Response& reply) {
                  // A refusal by code arrives here too and also ends with null: TakeLateReply has
                  // told the player by then, and the report is settled.
                  TakeLateReply(reply);
                  onEnd(nullptr);
                })
      .OnError(owner, [onEnd](const std::exception& error) { onEnd(&error); });
  return true;
}

// False for one that another version of the game has written, and that this one can't read.
bool SendAgain(const schema::RaceReport& report, const Living* owner, const OnEnd& onEnd) try {
  // The fold stops at the first method whose number matches, so one report makes one call at most.
  // No match gives false.
  return std::apply([&](const auto&... methods) { return (SendBy(methods, report, owner, onEnd) || ...); },
                    raceReports);
} catch (const std::exception& error) {
  LogWarning("The report of a race can't be read: {0}", error.what());
  return false;
}

}  // namespace

UnansweredReports& UnansweredReports::Current() { return WorldState<UnansweredReports>(); }

// Nobody in this run waits for the answers to earlier reports, so they start out unsent. _unsent
// is built from _kept, which must therefore be declared first.
UnansweredReports::UnansweredReports() : _kept(ReadReports()), _unsent(*_kept.reports) {
  GameServerLink::onSyncSuccess.Add(this, &UnansweredReports::SendInGarage);
  LoadingSceneManager::onSceneFullyComplete.Add(this, &UnansweredReports::SendInGarage);
}

// The report doesn't enter _unsent, because the caller sends it himself. The returned pointer is
// its identity: Settle and SendLater compare pointers, not contents.
UnansweredReports::Report UnansweredReports::Keep(schema::TRpcMethod method, const std::string& request) {
  const auto report = std::make_shared<schema::RaceReport>(
      schema::RaceReport{.account = CurrentAccount(),
                         .method = int32_t(method),
                         .request = schema::Bytes(request.begin(), request.end())});
  _kept.reports.Edit().push_back(report);
  Save();
  return report;
}

void UnansweredReports::Settle(const Report& report) {
  std::erase(_unsent, report);
  if (std::erase(_kept.reports.Edit(), report) > 0) Save();
}

// The check keeps a report that was settled in the meantime from coming back.
void UnansweredReports::SendLater(const Report& report) {
  if (Contains(*_kept.reports, report)) AddOnce(_unsent, report);
}

void UnansweredReports::Save() const {
  if (_kept.reports.empty())
    DataFiles::Remove(reportsFile);
  else if (!DataFiles::Write(reportsFile, schema::Encode(_kept)))
    LogError("{0} can't be written", reportsFile);
}

std::vector<UnansweredReports::Report> UnansweredReports::Due() const {
  std::vector<Report> due = _unsent;
  std::erase_if(due, [](const Report& report) { return report->account != CurrentAccount(); });
  return due;
}

// With nothing due onEnd isn't called, so a caller who waits for it has to ask AreDue first.
void UnansweredReports::Send(const std::function<void(bool)>& onEnd) {
  struct Outcome {
    size_t awaited;
    bool areAnswered = true;
  };
  const std::vector<Report> due = Due();
  // The full count is set before the first send because an unreadable report ends at once: with
  // three due it goes from 3 to 2, and onEnd still waits for the others.
  const auto outcome = std::make_shared<Outcome>(due.size());
  for (const Report& report : due) {
    // Out of the list while its call runs, so that a sync or a scene change in between doesn't
    // send it twice.
    std::erase(_unsent, report);
    const auto end = [=, this](const std::exception* failure) {
      if (failure && MayStillCount(*failure)) {
        SendLater(report);
        // One call that got no answer makes areAnswered false for the whole round. A refusal by
        // the server counts as an answer, even though its report is due again.
        outcome->areAnswered &= RefusalOf(*failure) != nullptr;
      } else {
        Settle(report);
        if (failure) TellOfLateRace(false);
      }
      if (--outcome->awaited == 0 && onEnd) onEnd(outcome->areAnswered);
    };
    // Nothing was sent, so no handler will call end. Calling it here drops the report without a
    // message and counts it down.
    if (!SendAgain(*report, this, end)) end(nullptr);
  }
}

// Only there the player sees what a race has brought, such as a new level.
void UnansweredReports::SendInGarage() {
  const std::string garage = GetName(SceneName::Garage_new);  // the seasons have theirs
  if (!World::Current().ActiveScene().Name().starts_with(garage)) return;
  // Goes over a copy, since Settle removes from _kept.
  for (const Report& report : std::vector(*_kept.reports))
    if (!IsAccountOfDevice(report->account)) Settle(report);  // it was erased
  Send();
}

void UnansweredReports::TellOfLateRace(bool counts) {
  Upward<TaskToasts>::Get().ShowNews(
      Localize(counts ? "Your last race has been counted." : "Your last race came too late to count."));
}

}  // namespace zr
