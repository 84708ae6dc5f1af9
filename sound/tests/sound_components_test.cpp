/*
 * Checks the components that derive sound from the scene: pitch from motion, clicks from changing
 * labels and bars, loops from scrolling, and also the mixer, the pooled sources and the streams.
 * Each test builds its objects in code or from templates, changes one input, runs some frames and
 * reads the result from the component, the engine or a recording of the output. The frames matter,
 * since the components react as frames pass and not at the assignment itself.
 */
#include <algorithm>

#include "foundation/time/slomo_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/scroll_view.h"
#include "platform/sound/audio_source.h"
#include "sound/audio_fade.h"
#include "sound/audio_manager_main.h"
#include "sound/components/control_sounds.h"
#include "sound/components/sfx_doppler.h"
#include "sound/components/sound_event_mono.h"
#include "sound/sfx/audio_source_pools.h"
#include "sound/sfx/sfx_manager.h"
#include "sound/tests/sound_fixture.h"

namespace zr {
namespace {

// Puts the control under a root with a Canvas; both objects get an AnchoredRect before the
// component that may need it.
template <class T>
T& AddToNewCanvas() {
  SceneObject& root = SceneObject::Create("Canvas");
  root.Add<AnchoredRect>(), root.Add<Canvas>();
  SceneObject& object = SceneObject::Create("Control", root);
  object.Add<AnchoredRect>();
  return object.Add<T>();
}

TEST_F(SoundTest, DopplerPitchFollowsMotionButNotAJump) {
  SceneObject& car = SceneObject::Create("Car");
  car.SetPosition({0, 0, 50});
  const SFXDoppler& doppler = car.Add<SFXDoppler>();
  const auto pitchAfter = [&](float metres) {
    car.SetPosition(car.Position() + Vec3(0, 0, metres));
    // The comma runs the frame first, so the pitch returned is the one after the move.
    return Frames(1, 0.1), doppler.DopplerPitch();
  };
  EXPECT_EQ(pitchAfter(0), 1);
  // 3.433 in 0.1 s is a speed of 34.33. Going down in z from 50 raises the pitch, and the same
  // step back, further below, lowers it to 0.891.
  EXPECT_NEAR(pitchAfter(-3.433f), 1.133f, 0.001f);
  // 500 in 0.1 s would be a speed of 5000, which counts as a jump: the pitch keeps its last value.
  EXPECT_NEAR(pitchAfter(500), 1.133f, 0.001f);
  EXPECT_NEAR(pitchAfter(3.433f), 0.891f, 0.001f);
}

TEST_F(SoundTest, ALabelSoundsByItsFirstNumberAndABarWhileItMoves) {
  Label& label = AddToNewCanvas<Label>();
  // The 10 in the tag is not the label's number. In the first row the size goes up to 90 while the
  // number falls from 50 to 45, and the fall must win.
  label.text = "<size=10>50</size>";
  SoundEventUIText& falling = label.Object().Add<SoundEventUIText>();
  falling.eventUI = SoundEventUIText::TypeEvent::OnDigitalDown;
  falling.soundEvent.SetEventName("ui_back");
  for (const auto& [text, plays] : {std::pair{"<size=90>45</size>", true},
                                    {"1,300", true},
                                    {"1,250", false},
                                    {"x -0.5", true},
                                    {"none", false},
                                    {"-7", false},
                                    {"8", false}}) {
    // Ends the sound of the row before, so IsPlaying tells about this row alone.
    falling.soundEvent.Stop();
    label.text = text;
    Frames(2);
    EXPECT_EQ(falling.soundEvent.IsPlaying(), plays) << text;
  }

  Image& image = AddToNewCanvas<Image>();
  image.type = Image::Type::Filled;
  const SoundEvent& fill = image.Object().Add<SoundEventUIBar>().soundEvent;
  Frames(10);
  // A single change is not yet heard as movement; the second one, a frame later, is. Seven frames
  // at rest then end the sound.
  image.fillAmount = 0.1f, Frames(1);
  EXPECT_FALSE(fill.IsPlaying());
  image.fillAmount = 0.2f, Frames(1);
  EXPECT_TRUE(fill.IsPlaying());
  Frames(7);
  EXPECT_FALSE(fill.IsPlaying());
}

TEST_F(SoundTest, TheMixerFallsSilentWhileTimeStandsStill) {
  AudioManagerMain& manager = *Copy(Resources::LoadTemplate<AudioManagerMain>("sounds/audio_manager"));
  // Runs ten frames before reading, so that a change can take effect.
  const auto level = [&] { return Frames(10), manager.audioMixer->Volume("Ambience"); };
  const float usual = level();
  manager.SetSnapshotType(AudioSnapShotType::CrashCamera, 0);
  const float crash = level();
  EXPECT_LT(crash, usual);
  SloMoManager::onSetTimeScale.SafetyInvoke(0);
  EXPECT_EQ(level(), 0);
  SloMoManager::onSetTimeScale.SafetyInvoke(1);
  // The exact level of the crash snapshot returns, not the usual one: standing time silences the
  // mixer without forgetting the snapshot.
  EXPECT_EQ(level(), crash);
  manager.SetVolume("Ambience", 0.5f);
  // The volume works on top of the snapshot and is not a plain factor, as 0.5 leaves a tenth of
  // the level. GetVolume still returns the 0.5 that was set.
  EXPECT_FLOAT_EQ(level(), crash / 10);
  EXPECT_FLOAT_EQ(manager.GetVolume("Ambience"), 0.5f);
}

TEST_F(SoundTest, APooledSourceFadesAndComesBackWhenItHasStopped) {
  SFXManager& manager = StartSingleton<SFXManager>("singletons/sound_effects");
  AudioSource& source = manager.audioSourcesPool->GetSource();
  EXPECT_EQ(source.Name(), "1");
  source.clip = Resources::Load<SoundData>("sounds/made/wind");
  source.loop = true;
  manager.SourcesOf(SFXType::Firework).push_back(source);
  manager.StartRoutine(AudioFade::FadeIn(source, 0.2f));
  Frames(24);
  EXPECT_NEAR(source.volume, 0.5f, 0.03f);
  Frames(30);
  // A value other than full volume, to show that the fade gives back what it found and not a fixed
  // level.
  source.volume = 0.6f;
  manager.StartRoutine(AudioFade::FadeOut(source, 0.2f));
  Frames(13);
  EXPECT_EQ(source.volume, 0.6f);
  // Once faded out, the source has lost its clip, its active state and its place in the effect's
  // list, and the pool hands out the same source again.
  EXPECT_FALSE(source.Object().IsActive() || source.clip);
  EXPECT_TRUE(manager.SourcesOf(SFXType::Firework).empty());
  EXPECT_EQ(&manager.audioSourcesPool->GetSource(), &source);
}

TEST_F(SoundTest, AMovingObjectAndAScrollViewHandOnTheirSpeed) {
  SceneObject& train = SceneObject::Create("Train");
  const SoundParamVelocity& speed = train.Add<SoundParamVelocity>();
  ScrollView& view = AddToNewCanvas<ScrollView>();
  view.content = SceneObject::Create("Content", view.Object()).Add<AnchoredRect>();
  view.Object().Add<SoundEventUIScrollRect>();
  Frames(2);
  // The view is at rest, so its loop must not sound yet.
  EXPECT_FALSE(Heard("menu_scroll_loop"));
  train.SetPosition({0, 0, 1});
  view.velocity = {0, 900};
  Frames(1);
  // One unit within one frame, at 0.02 s a frame, makes 50 a second.
  EXPECT_FLOAT_EQ(speed.Velocity(), 50);
  EXPECT_GT(Heard("menu_scroll_loop").value().volume, 0);
  // The velocity is still set, so it is the disabling that must silence the loop.
  view.SetEnabled(false);
  Frames(1);
  EXPECT_FALSE(Heard("menu_scroll_loop"));
}

TEST_F(SoundTest, ASourceWithoutAMixerFollowsTheVolumeTheMuteAndTheListenersPause) {
  Sounds::OpenRecorder();
  AudioSource& source = SceneObject::Create("Bar").Add<AudioSource>();
  source.clip = Resources::Load<SoundData>("sounds/made/fill");
  // A looping clip can't fall silent by ending, so silence below has only the tested cause.
  source.loop = true;
  source.Play();
  const auto isAudible = [&] {
    // The first ten frames let the change settle and their recording is thrown away; only the five
    // after it are judged.
    Frames(10), Sounds::TakeRecording(), Frames(5);
    return std::ranges::max(Sounds::TakeRecording().samples) > 100;
  };
  EXPECT_TRUE(isAudible());
  AudioSource::SetListenerPaused(true);
  EXPECT_FALSE(isAudible());
  // Each cause is lifted again before the next one is tried, so that they don't hide each other.
  AudioSource::SetListenerPaused(false);
  EXPECT_TRUE(isAudible());
  SoundManager::SetIsMute(true);
  EXPECT_FALSE(isAudible());
  SoundManager::SetIsMute(false);
  // A source without a mixer goes by the UI volume.
  SoundManager::SetVolume(SoundManager::SoundType::UI, 0);
  EXPECT_FALSE(isAudible());
  Sounds::Close();
}

TEST_F(SoundTest, AStreamLoopsWithoutAGap) {
  const auto music = Resources::Load<SoundData>("sounds/made/music_race");
  // The looped read is longer than start by 2 * encodedFrames samples, so its last 2000 samples
  // lie beyond the joint. They must equal the first 2000; a single sample too many or too few
  // would shift them.
  std::vector<int16_t> start(2000), joint(2 * music->encodedFrames + start.size());
  SoundStream(music, 0, false, 2).Read(start);
  ASSERT_EQ(SoundStream(music, 0, true, 2).Read(joint), joint.size());
  EXPECT_TRUE(std::ranges::equal(start, std::span(joint).last(start.size())));
  // 24 bars of 4 beats are 96 beats, which at 152 a minute last about 37.895 s.
  EXPECT_NEAR(music->Seconds(), 24 * 4 * 60 / 152.0f, 0.001f);  // whole bars
}

}  // namespace
}  // namespace zr
