#pragma once

#include <vector>

#include "server/devbots/client_bot.h"

namespace zr {

struct MatchingStatistic {
  int successes = 0, failures = 0, notResponded = 0, total = 0;
  double totalTime = 0;  // seconds of the successful searches

  void Add(const MatchingStatistic& other);
  // "matching 3/5 time: 4.2 sec (success 3, failed: 1, not response: 1, total: 5)"
  std::string Text() const;
};

// A bot that lets the game server look for races.
class MatchingBot : public ClientBot {
 public:
  float timeoutBetweenMatching = 60;  // seconds
  float timeoutWaitMatching = 30;     // seconds until a search is given up

 protected:
  enum class Outcome { Waiting, Success, Failure, NoResponse };

  // One search to its end, counted in the statistic.
  Routine Search(MatchingStatistic& statistic);
  Outcome _outcome = Outcome::Waiting;  // of the latest search

  static void DescribeMatching(FieldTable& table);

 private:
  void OnMatchingResult(schema::TStartRaceSearchResponse& result);
  void LogFailure(std::string_view pattern, const std::exception& error);  // with its code and message

  double _searchStart = 0;  // real time
};

// Makes a number of searches one after the other.
class ClientBotTestMatching : public MatchingBot {
 public:
  int countMatchingTest = 40;

  static void Describe(FieldTable& table);

 protected:
  void StartTest() override { StartRoutine(Test()); }

 private:
  Routine Test();
  MatchingStatistic _statistic;
};

// Watches over the search for races all day, with a report for every hour and every day.
class ClientBotOverwatchMatching : public MatchingBot {
 public:
  float timeoutReconnect = 300;        // seconds between two new connections
  float timeoutBetweenReconnect = 60;  // seconds without one

  // For whoever lets the bot watch from inside a group: the answers to forming it.
  void OnCreateGroupSuccess();
  void OnError();

  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 protected:
  void StartTest() override;

 private:
  Routine Watch();
  Routine WatchFor(double seconds);
  Routine CheckoutReconnect();
  std::string ReportText(std::string_view what, const MatchingStatistic& statistic) const;

  MatchingStatistic _hour, _day;
  int _failuresInSequence = 0;
  double _timeReconnect = 0;  // real time
};

}  // namespace zr
