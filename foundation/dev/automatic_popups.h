#pragma once

#include <string>
#include <string_view>

#include "platform/core/world_state.h"

namespace zr {

// Whether offers, news and announcements open by themselves, as they do for a player. Tests, scripts and the gallery go
// through the menus by named taps, so they leave this off; new content is then unlocked without its announcement.
//
// Between two races only one new thing may ask for the player's attention: a lesson, an announcement or an offer. It
// takes the turn under its name, with which its later steps go on. Whatever else is due waits for the next race.
struct AutomaticPopups {
  bool areOn = false;
  std::string turn;  // who has it; empty: nobody

  static bool AreOn() { return WorldState<AutomaticPopups>().areOn; }
  static void SetOn(bool on) { WorldState<AutomaticPopups>() = {.areOn = on}; }

  static bool MayTakeTurn(std::string_view name) {
    const auto& popups = WorldState<AutomaticPopups>();
    return !popups.areOn || popups.turn.empty() || popups.turn == name;
  }
  static void TakeTurn(std::string_view name) { WorldState<AutomaticPopups>().turn = name; }
  // For what only opens by itself: also false while that is off.
  static bool TryTakeTurn(std::string_view name) {
    const bool isOurs = AreOn() && MayTakeTurn(name);
    if (isOurs) TakeTurn(name);
    return isOurs;
  }
  static void OnRaceStarted() { WorldState<AutomaticPopups>().turn.clear(); }
};

}  // namespace zr
