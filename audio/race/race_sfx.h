#pragma once

#include <array>
#include <string>

#include "platform/scene/routine.h"
#include "sound/sound_event.h"

namespace zr {

// Ends the race's music at the finish, and plays the short tune of its result.
class RaceSfx : public Component {
 public:
  SoundEvent winSound{"hud_race_win_crowd"};
  std::string winSoundTrigger = "game_win", drawSoundTrigger = "game_draw", lostSoundTrigger = "game_loose";

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnRaceFinish();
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

}  // namespace zr
