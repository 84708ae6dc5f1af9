#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/settings/race_kinds.h"
#include "foundation/upward.h"
#include "schema/containers.h"
#include "schema/types/common.h"

// What the server connection and the profile ask of the race and of the collections.

namespace zr {

// The race that is on, as server calls report it.
class RaceFactsPartner {
 public:
  struct Result {
    bool isWinner = false, isMvp = false;
  };
  virtual ~RaceFactsPartner() = default;

  virtual bool IsRaceActive() const { return false; }
  virtual bool IsLeague() const { return false; }
  virtual std::string PlayerId() const { return {}; }
  virtual std::optional<Result> PlayerResult() const { return {}; }  // none until it is settled
  virtual int GetCountByAllCars(std::string_view /*playerId*/, RaceStatsType) const { return 0; }
};

}  // namespace zr
