/*
 * Chooses the track for a kind of music and plays it together with its sound bank. Selection
 * prefers a running global event, then the scene's own track, then a default. Playing runs as a
 * coroutine, because the old bank has to stay loaded while its music fades. The loaded bank's name
 * and that coroutine are shared by all tracks through the world state.
 */
#include "sound/music_settings.h"

#include <algorithm>
#include <utility>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/sound/audio_engine.h"
#include "sound/music_manager.h"
#include "sound/upward/global_event_sounds.h"

namespace zr {
namespace {

struct MusicBankState {
  std::string currentBank;
  Routine playRoutine;
};

}  // namespace

void MusicTrack::Play() {
  MusicBankState& state = WorldState<MusicBankState>();
  state.playRoutine.Stop();
  state.playRoutine = CoroutineStarter::StartCoroutine(LoadBankAndPlay());
}

Routine MusicTrack::LoadBankAndPlay() {
  std::string& currentBank = WorldState<MusicBankState>().currentBank;
  bool hasLoaded = false;
  if (currentBank != soundBank) {
    if (!currentBank.empty()) {
      // The name changes only after this wait. If the routine is cancelled meanwhile, currentBank
      // still names the bank that is loaded, and the next Play compares against the right one.
      co_await RealSeconds(timeoutUnloadSoundBank);
      AudioEngine::UnloadBank(currentBank);
    }
    currentBank = soundBank;
    hasLoaded = !soundBank.empty();
    if (hasLoaded) AudioEngine::LoadBank(soundBank);
  }
  // A freshly loaded bank always means a new start. Otherwise a track that still reports itself as
  // playing is resumed if it was paused by Stop, or left alone without pauseResume.
  if (hasLoaded || !track.IsPlaying())
    track.Play();
  else if (pauseResume)
    track.Resume();
}

void MusicTrack::Stop() {
  WorldState<MusicBankState>().playRoutine.Stop();  // or music that waits for its bank would still begin
  if (!track.IsPlaying()) return;
  if (pauseResume)
    track.Pause();
  else
    track.Stop();
}

void MusicTrack::UnloadCurrentSoundBank() {
  MusicBankState& state = WorldState<MusicBankState>();
  state.playRoutine.Stop();
  // Clearing the name makes the next Play load its bank again, even if it is the same one.
  AudioEngine::UnloadBank(std::exchange(state.currentBank, {}));
}

void MusicTrack::Describe(FieldTable& table) {
  table.Field("track", &MusicTrack::track).Field("pauseResume", &MusicTrack::pauseResume);
  table.Field("soundBank", &MusicTrack::soundBank);
}

MusicTrack* MusicSettingsAsset::GetMusicTrack(MusicType type) {
  // Loading screens share the menu's music, so going from one to the other yields the same track
  // and doesn't interrupt it.
  const MusicType kind = type == MusicType::LoadingTheme ? MusicType::MenuTheme : type;
  if (MusicTrack* seasonal = GetMusicTrackGlobalEvent(kind)) return seasonal;
  if (kind == MusicType::MenuTheme) return &menuMusic;
  if (kind == MusicType::RaceTheme) {
    const auto entry = std::ranges::find(raceMusics, LoadingSceneManager::LastSceneName(), &RaceMusic::scene);
    // The pointer leads into the vector, as do those for global events, so these lists must not be
    // resized while a track from them is current.
    return entry == raceMusics.end() ? &defaultRaceMusic : &entry->music;
  }
  LogError("Can't find music: musicType={0}", kind);
  return nullptr;
}

MusicTrack* MusicSettingsAsset::GetMusicTrackGlobalEvent(MusicType type) {
  for (schema::UniqueEvent event : Upward<GlobalEventSounds>::Get().EventsFor(type == MusicType::RaceTheme)) {
    const auto entry = std::ranges::find(globalEventMusics, event, &GlobalEventMusic::globalEvent);
    // The first event with a non-empty track of this kind wins. One that has only menu music is
    // passed over for a race, and the search goes on.
    if (entry == globalEventMusics.end()) continue;
    if (type == MusicType::MenuTheme && !entry->menuMusic.IsEmpty()) return &entry->menuMusic;
    if (type == MusicType::RaceTheme && !entry->raceMusic.IsEmpty()) return &entry->raceMusic;
  }
  return nullptr;
}

void MusicSettingsAsset::RaceMusic::Describe(FieldTable& table) {
  table.Field("scene", &RaceMusic::scene).Field("music", &RaceMusic::music);
}

void MusicSettingsAsset::GlobalEventMusic::Describe(FieldTable& table) {
  table.Field("globalEvent", &GlobalEventMusic::globalEvent);
  table.Field("menuMusic", &GlobalEventMusic::menuMusic).Field("raceMusic", &GlobalEventMusic::raceMusic);
}

void MusicSettingsAsset::Describe(FieldTable& table) {
  table.Field("menuMusic", &MusicSettingsAsset::menuMusic);
  table.Field("defaultRaceMusic", &MusicSettingsAsset::defaultRaceMusic);
  table.Field("raceMusics", &MusicSettingsAsset::raceMusics);
  table.Field("globalEventMusics", &MusicSettingsAsset::globalEventMusics);
}
template struct Registered<MusicSettingsAsset>;

}  // namespace zr
