/*
 * Turns the events of a race into its result tune, countdown beeps and knock-out warnings. The
 * three components share no state. The result passes from onShown through OnResultShown to a
 * routine that may wait some frames for a team's result. The countdown only answers events, while
 * the knock-out sounds combine an event with a clock that is read each frame.
 */
#include "audio/race/race_sfx.h"

#include <cmath>
#include <utility>

#include "foundation/scenes/destroy_for_server.h"
#include "platform/core/log.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/flow/race_result.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/player_context.h"
#include "sound/music_manager.h"
#include "sound/sound_manager.h"

namespace zr {

// The result shows while the player's car still rolls out, or some time after that. Its later screens have no tune.
void RaceSfx::OnStarted() {
  RaceEndController::onRaceFinish.Add(this, [] { MusicManager::StopMusic(); });
  RaceResult::onShown.Add(this, &RaceSfx::OnResultShown);
}

void RaceSfx::OnResultShown() {
  // Unsubscribing first makes the tune play once, even if the result is shown again.
  RaceResult::onShown.Remove(this, &RaceSfx::OnResultShown);
  constexpr float audibleVolume = 0.01f;
  // With the effects turned down below one percent the routine isn't even started, but the music
  // stops in either case.
  if (SoundManager::GetVolume(SoundManager::SoundType::Sfx) >= audibleVolume) StartRoutine(PostResult());
  MusicManager::StopMusic();
}

Routine RaceSfx::PostResult() {
  // In a league's team race, the winner is often known only after the player's own finish.
  while (RaceEndController::CurrentMode() == schema::TRaceMode::League && RaceEndController::IsTeamRace() &&
         !RaceEndUtils::IsWinningTeamKnown())
    co_await NextFrame();

  using Result = RaceEndController::Result;
  // Read only after the wait, when a league team's result can be known.
  const Result result = RaceEndController::Instance()->GetRaceResult();
  switch (result) {
    // A win is the only result with two sounds, the trigger and the crowd.
    case Result::Win: SoundManager::PostTrigger(winSoundTrigger); co_return winSound.Play();
    case Result::Lost: co_return SoundManager::PostTrigger(lostSoundTrigger);
    case Result::Draw: co_return SoundManager::PostTrigger(drawSoundTrigger);
  }
  LogError("Unsupport result {0}!", result);
}

void RaceSfx::Describe(FieldTable& table) {
  table.Field("winSound", &RaceSfx::winSound).Field("winSoundTrigger", &RaceSfx::winSoundTrigger);
  table.Field("drawSoundTrigger", &RaceSfx::drawSoundTrigger)
      .Field("lostSoundTrigger", &RaceSfx::lostSoundTrigger);
}
template struct Registered<RaceSfx>;

void CountdownSfx::OnCreated() {
  RaceEndController::onCountdownChanged.Add(this, [this](int seconds) {
    // The seconds left are the index, so 3 plays hud_countdown_3. Values above 3 have no beep and
    // are skipped, and so is 0, because the first entry is kept for the start of the race.
    if (seconds > 0 && seconds < std::ssize(_beeps)) _beeps[static_cast<size_t>(seconds)].Play();
  });
  RaceEndController::onRaceStart.Add(this, [this] { _beeps.front().Play(); });
}
template struct Registered<CountdownSfx>;

void KnockoutSfx::OnCreated() { DestroyForServer(*this); }

void KnockoutSfx::OnStarted() {
  // The winner leaves the race in the same way.
  LastStandingModeManager::Instance()->onExpulseParticipant.Add(this, [this](Participant&) {
    if (!PlayerContext::Player().isRaceEnded && LastStandingModeManager::Instance()->ActivePlayersCount() > 1)
      knockout.Play();
  });
}

void KnockoutSfx::OnFrame() {
  const int left = ToInt(std::ceil(LastStandingModeManager::Instance()->TimeToExpulsion()));
  // Only a step down by exactly one second counts. When the time left goes from 5.02 to 4.98, the
  // rounded value goes from 6 to 5 and the beep plays. A clock that stays within its second or is
  // set back to a higher value stays silent. The exchange stands outside the condition below so
  // that the last value is stored on every frame.
  const bool isNext = left == std::exchange(_secondsLeft, left) - 1;
  if (isNext && left > 0 && left <= firstCountedSecond && !PlayerContext::Player().isRaceEnded)
    lastSeconds.Play();
}
template struct Registered<KnockoutSfx>;

}  // namespace zr
