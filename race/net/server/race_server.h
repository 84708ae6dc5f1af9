#pragma once

#include <functional>
#include <set>
#include <string>

#include "platform/scene/object.h"
#include "server/rules/race_assignment.h"

namespace zr {

// Runs one assigned race as a dedicated race server: opens the port, lines the reserved players up with bots, loads the
// race, and reports that it is ready and then each player's result. The AI drives for a player who is late or has left.
class RaceServer : public Component {
 public:
  struct Settings {
    RaceAssignment assignment;  // without reservations anybody may join
    int port = 0;               // 0: any free one
    int ports = 1;              // from that one on, of which it takes the first free one
    std::function<void(const RaceServerReport&)> report;
    float waitForPlayers = 20;  // seconds from being ready until it gives up because nobody has connected
    float waitForLoading = 60;  // the same while those who have connected load the race
  };

  // In a world that has loaded no scene yet. Run its frames with the length of a physics step: then all who finish in
  // one step have the same time, and nobody else.
  static RaceServer& Start(Settings settings);

  bool IsReady() const { return _isReady; }
  bool IsOver() const { return _isOver; }                  // the race is over, nobody came, or it has failed
  const std::string& Failure() const { return _failure; }  // empty unless it could not run the race

 private:
  Routine Run();
  void Open();
  void LineUp() const;
  void ReportResults();
  void Report(RaceServerReport report) const;

  Settings _settings;
  std::set<std::string> _arrived, _reported;  // player ids
  bool _isReady = false, _isOver = false;
  std::string _failure;
};

}  // namespace zr
