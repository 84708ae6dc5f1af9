/*
 * Checks named sounds, the banks and music that global events choose, the volumes with mute, and
 * the music manager against a running engine. Sounds are started through the public classes,
 * frames are run, and the outcome is read from what the engine has sounding, from recordings or
 * from the log. Where an error is expected, the test takes its message from the log. Several tests
 * hinge on the number of frames, which must fall between the end of one sound and the end of
 * another.
 */
#include "sound/sound_event.h"

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/content/storage.h"
#include "platform/core/application.h"
#include "platform/sound/sound.h"
#include "platform/sound/sound_data.h"
#include "sound/music_manager.h"
#include "sound/music_settings.h"
#include "sound/sound_banks.h"
#include "sound/sound_event_names.h"
#include "sound/tests/sound_fixture.h"
#include "sound/upward/global_event_sounds.h"

namespace zr {
namespace {

using SoundType = SoundManager::SoundType;

struct WinterEvent : Living, GlobalEventSounds {
  // Places this object behind Upward<GlobalEventSounds>, so the code under test finds it without
  // being given it.
  WinterEvent() { Upward<GlobalEventSounds>::Offer(this); }
  std::string TrySwitchSound(const std::string& name) const override {
    return name == "ui_transition_default" ? name + "_newyear" : name;
  }
  std::vector<schema::UniqueEvent> ActiveEvents() const override {
    // SEMA has no entry in the settings below, so a lookup that gave up after the first event
    // would find nothing.
    return {schema::UniqueEvent::SEMA, event};
  }
  std::optional<schema::UniqueEvent> FirstVisibleEvent() const override { return event; }
  schema::UniqueEvent GetCurrentRaceGlobalEvent() const override { return event; }

  static constexpr schema::UniqueEvent event = schema::UniqueEvent::NewYear2019;
};

TEST_F(SoundTest, EveryListedEventThatIsUsedHasASoundThatPlays) {
  // The count must match exactly: giving one of these names a sound, or listing another name
  // without one, fails the test until this number is changed.
  constexpr int unused = 25;  // names that neither code nor content plays
  AudioEngine::LoadBank("race"), AudioEngine::LoadBank("music");
  size_t starts = 0;
  for (std::string_view name : soundEventNames)
    if (name.starts_with("PLAY_"))
      starts += AudioEngine::PostEvent(name, SoundManager::SharedSoundObject()) != 0;
  EXPECT_EQ(log.Take("No loaded sound bank has the event"), unused);
  // A very short frame, so that not even a brief sound has ended before the count.
  Frames(1, 0.001);
  EXPECT_EQ(AudioEngine::AllSounding().size(), starts);
}

TEST_F(SoundTest, AnEventHasOneInstanceAndLearnsOfItsEnd) {
  SoundEvent coins("menu_add_coins"), unknown("no_such_sound");
  coins.Play();
  Frames(30);
  coins.Play();
  Frames(20);  // the first would have ended by now
  // The end of the first instance must not clear the id of the second, which has run for just 20
  // frames.
  EXPECT_TRUE(coins.IsPlaying());
  EXPECT_EQ(AudioEngine::AllSounding().size(), 1u);
  coins.SetRTPC("age", std::nanf(""));
  EXPECT_TRUE(log.Take("paramVal == NaN!"));
  Frames(25);
  EXPECT_FALSE(coins.IsPlaying());
  coins.Pause();
  EXPECT_TRUE(log.Take("menu_add_coins is not playing now!"));
  // The missing event is logged once and leaves the sound idle, not waiting for an end that never
  // comes.
  unknown.Play();
  EXPECT_EQ(log.Take("No loaded sound bank has the event"), 1);
  EXPECT_FALSE(unknown.IsPlaying());
}

TEST_F(SoundTest, ALoopEndsWithItsOwnerOrItsObjectButAOneShotRingsOn) {
  SceneObject& object = SceneObject::Create("Popup");
  // The temporary SoundEvent is gone at the end of the statement. This one-shot plays on; the loop
  // in the next line ends with its owner.
  SoundEvent("menu_add_coins").Play(object);
  SoundEvent("menu_bar_fill").Play();
  SoundEvent loop("menu_car_offer_loop");
  loop.Play(object);
  Frames(1);
  DestroyNow(object);
  Frames(5);
  EXPECT_TRUE(Heard("menu_add_coins"));
  // Only menu_add_coins is left: one loop ended with its SoundEvent, the other with the object it
  // played on.
  EXPECT_EQ(AudioEngine::AllSounding().size(), 1u);
  // The engine reported the end, although loop itself was never told to stop.
  EXPECT_FALSE(loop.IsPlaying());
}

TEST_F(SoundTest, ALoopFadesOutAlsoWithoutAStopEvent) {
  Sounds::OpenRecorder();
  SoundEvent showroom("menu_car_offer_loop");  // fades out in 0.4 s
  showroom.Play();
  Frames(50);
  showroom.ForceStop();
  // Throws away what was recorded earlier, so the peak comes from the given frames alone.
  const auto loudest = [this](int frames) {
    Sounds::TakeRecording(), Frames(frames);
    return std::ranges::max(Sounds::TakeRecording().samples);
  };
  Frames(5);
  // Frames 6 to 10 after the stop are still within the fade, which shows that the loop isn't cut
  // off. Frames 31 to 35 lie past its end.
  EXPECT_GT(loudest(5), 100);
  Frames(20);
  EXPECT_LT(loudest(5), 10);
  Sounds::Close();
}

TEST_F(SoundTest, AGlobalEventChoosesNamesBanksAndMusic) {
  SoundEvent transition("ui_transition_default");
  {
    WinterEvent winter;
    transition.Play();
    SoundbanksSettings banks;
    banks.menuSoundbanks = {"menu"};
    banks.globalEventSoundbanks = {{WinterEvent::event, {"bells"}, {"sleighs"}}};
    EXPECT_EQ(banks.GetSoundBanks(false), (std::vector<std::string>{"menu", "bells"}));
    // The base list for races is empty, so the event's bank stands alone, and its menu bank must
    // not slip in.
    EXPECT_EQ(banks.GetSoundBanks(true), std::vector<std::string>{"sleighs"});
    MusicSettingsAsset music;
    music.globalEventMusics = {{WinterEvent::event, MusicTrack("music_menu_newyear"), MusicTrack()}};
    // Loading uses the event's menu track. The event's race track is empty, so the race falls back
    // to the default.
    EXPECT_EQ(music.GetMusicTrack(MusicType::LoadingTheme), &music.globalEventMusics[0].menuMusic);
    EXPECT_EQ(music.GetMusicTrack(MusicType::RaceTheme), &music.defaultRaceMusic);
  }
  // The event is over by now, but the name was switched at the first play and stays so.
  transition.Play();
  EXPECT_TRUE(Heard("ui_transition_default_newyear"));
}

TEST_F(SoundTest, VolumesAreRememberedAndMuteHoldsWhileAnOwnerLives) {
  EXPECT_FLOAT_EQ(SoundManager::GetVolume(SoundType::CarEngine), 0.7f);
  SoundManager::SetSavedSoundVolume(0);
  // Takes the whole manager away, since this is its own object. The new one must read the saved 0,
  // while the music, for which nothing was saved, starts at its default.
  DestroyNow(SoundManager::SharedSoundObject());
  StartSingleton<SoundManager>("singletons/sound");
  EXPECT_EQ(SoundManager::GetVolume(SoundType::UI), 0);
  EXPECT_FLOAT_EQ(SoundManager::GetVolume(SoundType::Music), 0.7f);

  SoundEvent loop("menu_bar_fill");
  loop.Play();
  const auto isAudible = [&] { return Frames(2), Heard("menu_bar_fill")->volume > 0; };
  EXPECT_FALSE(isAudible());
  SoundManager::SetVolume(SoundType::UI, 1);
  EXPECT_TRUE(isAudible());
  SceneObject &video = SceneObject::Create("Video"), &intro = SceneObject::Create("Intro");
  // Two owners ask and one withdraws, so intro alone still keeps the game silent.
  SoundManager::SetMute(true, video), SoundManager::SetMute(true, intro), SoundManager::SetMute(false, video);
  EXPECT_FALSE(isAudible());
  // No one calls SetMute(false) for intro; the manager notices its death within the frames that
  // isAudible runs.
  DestroyNow(intro);
  EXPECT_TRUE(isAudible());
  Application::onFocusChanged.SafetyInvoke(false);
  EXPECT_TRUE(Sounds::IsPaused());
  SoundEvent("menu_small_popup_appear").Play();
  Frames(2);
  EXPECT_FALSE(Heard("menu_small_popup_appear"));  // or it would be heard on the return
}

TEST_F(SoundTest, TheMenuThemeWaitsOutARaceAndAStoppedTrackNeverStartsLate) {
  MusicManager& manager = StartSingleton<MusicManager>("singletons/music");
  MusicManager::Switch(MusicType::LoadingTheme);
  // With no menu theme started before, the loading theme is silent here.
  EXPECT_FALSE(Heard("music_menu"));
  MusicManager::Switch(MusicType::MenuTheme);
  const PlayingId menu = Heard("music_menu").value().id;
  MusicManager::Switch(MusicType::RaceTheme);
  Frames(50);
  EXPECT_TRUE(Heard("music_track_new_york") && !Heard("music_menu"));
  MusicManager::Switch(MusicType::LoadingTheme);
  // The same playing id shows that the theme was held during the race and goes on, and was not
  // started anew.
  EXPECT_EQ(Heard("music_menu").value().id, menu);

  manager.musicSettings->defaultRaceMusic.soundBank = "race";
  manager.musicSettings->defaultRaceMusic.track.SetEventName("P_car_drift");
  MusicManager::Switch(MusicType::RaceTheme);
  // Stopped straight after the switch. The 100 frames leave time for a delayed start, which must
  // not happen.
  MusicManager::StopMusic();
  Frames(100);
  EXPECT_TRUE(AudioEngine::AllSounding().empty());
  MusicManager::RestartMusic();
  Frames(70);
  // After a restart the track is still silent at 70 frames and sounds by 80, so the 100 frames
  // above were long enough to catch a late start.
  EXPECT_FALSE(Heard("p_car_drift"));
  Frames(10);
  EXPECT_TRUE(Heard("p_car_drift"));
  EXPECT_EQ(AudioEngine::LoadedBanks(), (std::vector<std::string>{"interface", "menu", "race"}));
}

}  // namespace
}  // namespace zr
