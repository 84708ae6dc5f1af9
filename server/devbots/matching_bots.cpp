/*
 * Runs race searches against the game server over and over and counts how they end. Search makes
 * one round: it listens for the pushed result, sends the request, waits frame by frame and adds
 * the outcome to the statistic it was given. One bot repeats this a set number of times, the other
 * through the hours of the clock, with reports and reconnects in between. The handlers, Search and
 * both loops share _outcome and _searchStart, so two searches of one bot must not overlap.
 */
#include "server/devbots/matching_bots.h"

#include <algorithm>

#include "platform/core/application.h"
#include "platform/core/time.h"
#include "schema/types/matchmaking.h"
#include "server/calls/matchmaking_calls.h"

namespace zr {

template struct Registered<ClientBotTestMatching>;
template struct Registered<ClientBotOverwatchMatching>;

// Sums the times and not the averages, so a day's average weighs by searches: 2 successes in 10
// sec and 1 in 20 sec give 30 / 3 = 10 sec.
void MatchingStatistic::Add(const MatchingStatistic& other) {
  successes += other.successes;
  failures += other.failures;
  notResponded += other.notResponded;
  total += other.total;
  totalTime += other.totalTime;
}

std::string MatchingStatistic::Text() const {
  // The average is taken over the successes alone, 12.6 sec for 3 of them being 4.2; without a
  // success it is 0, which also avoids the division by zero.
  return Format("matching {0}/{3} time: {4} sec (success {0}, failed: {1}, not response: {2}, total: {3})",
                successes, failures, notResponded, total, successes ? totalTime / successes : 0.0);
}

void MatchingBot::DescribeMatching(FieldTable& table) {
  DescribeBot(table);
  table.Field("timeoutBetweenMatching", &MatchingBot::timeoutBetweenMatching)
      .Field("timeoutWaitMatching", &MatchingBot::timeoutWaitMatching);
}

// The statistic is held by reference across frames, so it has to outlive the routine; the callers
// pass their own members.
Routine MatchingBot::Search(MatchingStatistic& statistic) {
  statistic.total++;
  // Has to be reset before the wait, or the outcome of the search before would end the loop below
  // at once.
  _outcome = Outcome::Waiting;
  _searchStart = Time::RealNow();
  // Listens before the request goes out, so that a quick result isn't missed.
  NetworkServiceManager::onRaceSearchResult.Add(this, &MatchingBot::OnMatchingResult);
  server::StartMatching(schema::TTeamGroupMode::random)
      .OnResult(this,
                [this](const schema::TStartMatchingResponse& reply) {
                  // A ticket is not yet a result: the outcome stays Waiting until the push
                  // arrives.
                  Log("=> Start search matching: {0}", *reply.ticketId);
                })
      .OnError(this, [this](const std::exception& error) {
        _outcome = Outcome::Failure;
        LogFailure("=> Error start matching, code: {0}, {1}", error);
      });
  while (_outcome == Outcome::Waiting && Time::RealNow() - _searchStart < timeoutWaitMatching)
    co_await NextFrame();
  // A result that comes after the time is up no longer reaches the bot, so it can't turn a counted
  // NoResponse into something else.
  NetworkServiceManager::onRaceSearchResult.Remove(this, &MatchingBot::OnMatchingResult);
  double passed = Time::RealNow() - _searchStart;
  if (_outcome == Outcome::Success) {
    statistic.successes++;
    statistic.totalTime += passed;
  } else if (_outcome == Outcome::Failure) {
    statistic.failures++;
  } else {
    _outcome = Outcome::NoResponse;
    statistic.notResponded++;
    Log("=> Not response result matching {0} sec!", passed);
    // Nothing waits for this answer; it is logged whenever it comes, and the routine goes on.
    server::CancelMatching()
        .OnResult(this,
                  [this](const schema::TStopRaceSearchResponse& reply) {
                    Log("=> Cancel matching, result {0}, is canceled: {1}", *reply.result,
                        *reply.isCancelled);
                  })
        .OnError(this, [this](const std::exception& error) {
          LogFailure("=> Error cancel matching, code: {0}, {1}", error);
        });
  }
}

// The pattern gets the code as {0} and the message as {1}. An error that is no refusal by the
// server has the code "none" and its own text.
void MatchingBot::LogFailure(std::string_view pattern, const std::exception& error) {
  const schema::TRpcException* refusal = RefusalOf(error);
  Log(pattern, refusal ? ToText(*refusal->errorCode) : "none",
      refusal ? *refusal->errorMessage : error.what());
}

// Whatever the server sends other than completed counts as a failure. Search notices the new
// outcome when it next resumes.
void MatchingBot::OnMatchingResult(schema::TStartRaceSearchResponse& result) {
  bool completed = result.searchResult == schema::TRaceSearchResult::completed;
  _outcome = completed ? Outcome::Success : Outcome::Failure;
  if (completed)
    Log("=> Result start matching! Ticket id: {0}, time: {1} sec", *result.ticketId,
        Time::RealNow() - _searchStart);
  else
    Log("=> Result matching faild! Ticket id: {0}, result: {1}", *result.ticketId, *result.searchResult);
}

void ClientBotTestMatching::Describe(FieldTable& table) {
  DescribeMatching(table);
  table.Field("countMatchingTest", &ClientBotTestMatching::countMatchingTest);
}

Routine ClientBotTestMatching::Test() {
  _statistic = {};
  Log("===>>> Start test matching {0}...", countMatchingTest);
  // Search raises the total whatever comes of it, so failed and unanswered searches use up the
  // count too.
  while (_statistic.total < countMatchingTest) {
    // The pause follows a success; after a failure or a timeout the next search starts at once.
    // The first one starts without a pause, as the outcome is still Waiting.
    if (_outcome == Outcome::Success) {
      Log("=> Wait next {0}/{1} matching, time {2}...", _statistic.total + 1, countMatchingTest,
          timeoutBetweenMatching);
      co_await RealSeconds(timeoutBetweenMatching);
    }
    co_await Search(_statistic);
    Log("===>>> Result {0}", _statistic.Text());
  }
  Log("===>>> Finish test success {0}/{1}.", _statistic.successes, countMatchingTest);
}

void ClientBotOverwatchMatching::Describe(FieldTable& table) {
  DescribeMatching(table);
  table.Field("timeoutReconnect", &ClientBotOverwatchMatching::timeoutReconnect)
      .Field("timeoutBetweenReconnect", &ClientBotOverwatchMatching::timeoutBetweenReconnect);
}

void ClientBotOverwatchMatching::StartTest() {
  NetworkServiceManager::onRaceSearchTimerUpdate.Add(
      this, [this](int seconds) { Log("====>>>>Estimated wait time: {0}", seconds); });
  StartRoutine(Watch());
}

void ClientBotOverwatchMatching::OnCreateGroupSuccess() {
  Log("===>>> Create group success");
  // The old Watch must end first, or two of them would write to the same outcome and counts. The
  // new one begins its hour from zero, while _day keeps the hours already finished.
  StopAllRoutines();
  StartRoutine(Watch());
}

void ClientBotOverwatchMatching::OnError() {
  Log("===>>> Create group error");
  Application::quitRequested = true;
}

void ClientBotOverwatchMatching::OnDestroyed() {
  Report(Format("Shutdown client bot version {0}, server: {1} ({2}), platform: {3}", Application::version,
                ServerName(), gameServerVersion, *NetworkServiceManager::GetClientInfo().platform));
}

std::string ClientBotOverwatchMatching::ReportText(std::string_view what,
                                                   const MatchingStatistic& statistic) const {
  return Format("{0}{1} version: {2}#{3}", what, statistic.Text(), ServerName(), gameServerVersion);
}

// One hour of the clock after the other.
Routine ClientBotOverwatchMatching::Watch() {
  using std::chrono::floor;
  _timeReconnect = Time::RealNow();
  for (;;) {
    auto now = std::chrono::system_clock::now();
    // Started at 14:20, the first stretch lasts 2400 sec, until 15:00. The clock is read anew for
    // each stretch, so a search that runs past the hour shortens the next one and the delays don't
    // add up.
    auto end = floor<std::chrono::hours>(now) + std::chrono::hours(1);
    co_await WatchFor(std::chrono::duration<double>(end - now).count());
    _day.Add(_hour);
    std::string hour = ReportText("=> Result hour ", _hour);
    // An hour without a failure stays out of the chat.
    if (_hour.failures + _hour.notResponded > 0)
      Report(hour);
    else
      Log("{0}", hour);
    // Days are those of UTC. From 23:10 the end is 00:00 of the next day, so the daily report
    // follows; from 22:10 both fall on the same day and the count goes on.
    if (floor<std::chrono::days>(end) == floor<std::chrono::days>(now)) continue;
    Report(ReportText("=> Result daily ", _day));
    _day = {};
  }
}

Routine ClientBotOverwatchMatching::WatchFor(double seconds) {
  Log("Starting hour matching for {0} sec", seconds);
  _hour = {};
  _failuresInSequence = 0;
  // The end is checked between searches, so one that has begun is finished and counted in this
  // hour.
  for (double end = Time::RealNow() + seconds; Time::RealNow() < end;) {
    Log("Test [{0}]", _hour.total + 1);
    double start = Time::RealNow();
    co_await Search(_hour);
    _failuresInSequence = _outcome == Outcome::Success ? 0 : _failuresInSequence + 1;
    // After a success the pause runs from the end of the search, otherwise from its start. With
    // the default times a search unanswered for 30 sec is followed by 30 sec of pause, a
    // successful one by 60.
    double next = (_outcome == Outcome::Success ? Time::RealNow() : start) + timeoutBetweenMatching;
    // The difference is negative when the search took longer than the interval, as with a wait of
    // 2 sec and an interval of 1.
    co_await RealSeconds(float(std::max(0.0, next - Time::RealNow())));
    std::string result = ReportText("Result ", _hour);
    // The third and later failures in a row are just logged, until a success or a new hour sets
    // the count back to 0.
    if (_failuresInSequence == 2)  // once for each series
      Report(result);
    else
      Log("{0}", result);
    co_await CheckoutReconnect();
  }
}

// From time to time the whole way from the connection on is tried.
Routine ClientBotOverwatchMatching::CheckoutReconnect() {
  if (Time::RealNow() - _timeReconnect <= timeoutReconnect) co_return;
  Log("Disconnecting...");
  NetworkServiceManager::Instance()->Disconnect(false);
  co_await RealSeconds(timeoutBetweenReconnect);
  // Taken after the pause, so the time offline doesn't count: with the defaults at least 360 sec
  // lie between two disconnects.
  _timeReconnect = Time::RealNow();
  Log("Connecting...");
  NetworkServiceManager::Instance()->Connect();
}

}  // namespace zr
