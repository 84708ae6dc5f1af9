#pragma once

#include <optional>
#include <string>

#include "foundation/settings/race_stats_type.h"
#include "foundation/upward.h"

namespace zr {

// The local player's race, as the profile and the server calls report it.
class RaceFacts {
 public:
  struct Result {
    bool isWinner = false, isMvp = false;
  };

  class Absent;
  virtual ~RaceFacts() = default;

  virtual bool IsLeague() const = 0;
  virtual std::string PlayerId() const = 0;
  virtual std::optional<Result> PlayerResult() const = 0;  // none until it is settled
  virtual int GetCountByAllCars(const std::string& playerId, RaceStatsType type) const = 0;
};

class RaceFacts::Absent : public RaceFacts {
  bool IsLeague() const override { return false; }
  std::string PlayerId() const override { return {}; }
  std::optional<Result> PlayerResult() const override { return {}; }
  int GetCountByAllCars(const std::string&, RaceStatsType) const override { return 0; }
};

}  // namespace zr
