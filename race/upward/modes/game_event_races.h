#pragma once

#include <functional>
#include <memory>

#include "foundation/upward.h"

namespace zr {

namespace schema {
struct TGameEventPrefab;
}

// The game event whose race is being played.
class GameEventRaces {
 public:
  class Absent;
  virtual ~GameEventRaces() = default;

  virtual bool IsAnyGoalReached() const = 0;
  virtual std::shared_ptr<const schema::TGameEventPrefab> CurrentEventPrefab() const = 0;  // null without one
  virtual void EndEventRace(std::function<void()> onDone) = 0;  // reports it to the game server
};

class GameEventRaces::Absent : public GameEventRaces {
  bool IsAnyGoalReached() const override { return false; }
  std::shared_ptr<const schema::TGameEventPrefab> CurrentEventPrefab() const override { return {}; }
  void EndEventRace(std::function<void()> onDone) override { onDone(); }
};

}  // namespace zr
