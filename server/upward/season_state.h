/*
 * Passes two signals on to whatever implements the seasons: a request to fetch their state and a
 * pushed update. Absent ignores both, so callers need no check.
 */
#pragma once

#include "foundation/upward.h"

namespace zr::schema {
struct TSeasonProgressUpdateEvent;
}

namespace zr {

// What synchronisations and pushes tell the seasons.
class SeasonState {
 public:
  class Absent;
  virtual ~SeasonState() = default;

  virtual void GetStateFromServer() = 0;
  virtual void OnUpdateEvent(const schema::TSeasonProgressUpdateEvent& event) = 0;
};

class SeasonState::Absent : public SeasonState {
  void GetStateFromServer() override {}
  void OnUpdateEvent(const schema::TSeasonProgressUpdateEvent&) override {}
};

}  // namespace zr
