#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/application.h"
#include "schema/enumerations/common.h"
#include "schema/types/tasks.h"
#include "server/rules/claimed_bonuses.h"

// What a race server and the service that has started it tell each other, each as one line of JSON: the assignment on
// the race server's standard input, and its reports on its standard output. After the assignment the service writes the id of
// each player whose game it has lost, a line each.
namespace zr {

struct RaceAssignment {
  struct Reservation {
    std::string playerSessionId;  // the secret with which the player gets in
    std::string playerId;
    std::string name, iconId;
    int team = 1;  // 1 or 2; only team races heed it
    schema::CarBaseId car = schema::CarBaseId::None;
    int level = 1, stars = 0, cups = 0;
    std::vector<ClaimedBonus> bonuses;  // of the player's collections, for this car
    int bonusesRankGain = 0;
  };

  std::string raceCodeName;
  std::string secret;  // of this race; every report repeats it
  std::vector<Reservation> reservations;

  std::string Write() const;
  static RaceAssignment Read(std::string_view line);  // throws for a damaged one
};

struct RaceServerReport {
  // Sent as soon as it is known, and only for a player who has come.
  struct Result {
    std::string playerId;
    int position = 0, score = 0;
    bool isWinner = false, isMvp = false;
    schema::TRaceTasksResult tasks;
  };

  std::string secret;
  int readyOnPort = 0;  // in the report that players can come
  std::string arrived;  // the id of a player who has just taken over his car for the first time
  std::optional<Result> result;
  std::string version = std::string(Application::version);  // of the program that writes the report

  std::string Write() const;
  static std::optional<RaceServerReport> Read(std::string_view line);  // none for any other output
};

}  // namespace zr
