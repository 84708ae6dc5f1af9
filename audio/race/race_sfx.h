#pragma once

#include <array>
#include <string>

#include "platform/scene/routine.h"
#include "sound/sound_event.h"

namespace zr {

// Ends the race's music at the finish, and plays the short tune of the result when that shows.
class RaceSfx : public Component {
 public:
  SoundEvent winSound{"hud_race_win_crowd"};
  std::string winSoundTrigger = "game_win", drawSoundTrigger = "game_draw", lostSoundTrigger = "game_loose";

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnResultShown();
  Routine PostResult();
};

// The beeps of the countdown.
class CountdownSfx : public Component {
 public:
  void OnCreated() override;

 private:
  // By the seconds that are left.
  std::array<SoundEvent, 4> _beeps{SoundEvent("hud_countdown_go"), SoundEvent("hud_countdown_1"),
                                   SoundEvent("hud_countdown_2"), SoundEvent("hud_countdown_3")};
};

// Counts down the last seconds before each knock-out, and marks it, until the player's own race is over.
class KnockoutSfx : public Component {
 public:
  static constexpr int firstCountedSecond = 5;

  SoundEvent lastSeconds{"hud_knockout_countdown"}, knockout{"hud_knockout"};

  void OnCreated() override;  // removes itself on the race server
  void OnStarted() override;
  void OnFrame() override;

 private:
  int _secondsLeft = 0;
};

}  // namespace zr
