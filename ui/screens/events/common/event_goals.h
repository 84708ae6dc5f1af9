#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/events/game_event_goals.h"

namespace zr {

namespace schema {
struct TGameEventRaceGoal;
}
class ActiveGameEvent;
class Graphic;
class Label;

// What the screens of game events ask about an event's goals and tier.
struct EventGoals {
  using Record = schema::TGameEventRaceGoal;
  using Records = std::vector<std::shared_ptr<Record>>;

  static std::string FirstReward(const Record& goal);  // empty without any
  // What the player gets when he reaches the goal the next time.
  static std::string NextReward(const Record& goal, const ActiveGameEvent& event);
  static void LogNoRewards(const Record& goal);
  // The goals that get a card. One that lacks a reward by mistake is logged and left out.
  static Records WithCards(const ActiveGameEvent& event);
  static const ActiveGameEventGoal* Active(const ActiveGameEvent& event, const Record& goal);  // may be null
  static bool IsComplete(const ActiveGameEvent& event, const Record& goal);  // it has paid as often as it can

  // Whether the player's place in a championship is among those that are rewarded one by one.
  static bool HasSpecificPlace(const ActiveGameEvent& event);

  // Shows "T3" in the tier's colour. False when the event's first limitation names no tier.
  static bool PaintTier(const ActiveGameEvent& event, Graphic& plate, Label& label);
  static std::string TicketsText(bool isEnough, const std::string& amount);  // red when there are too few
};

}  // namespace zr
