/*
 * Checks the sounds of races, menus and ambience in two ways. RaceSoundsTest records the mixed
 * output and measures how strong certain frequencies are in it, which shows pitch and loudness.
 * The other tests look at which events or sources are active while simulated frames go by. Most of
 * them start a race, bring about a situation and then wait, with a limit, for a sound to begin or
 * end.
 */
#include <complex>
#include <numbers>
#include <set>

#include "audio/cars/car_controller_sound.h"
#include "audio/cars/car_engine_sound_manager.h"
#include "audio/track/ambient_sounds_manager.h"
#include "foundation/time/slomo_manager.h"
#include "graphics/scenery/roadside.h"
#include "platform/sound/sound.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/state/car_inputs.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/session/events/race_events_mediator.h"
#include "race/tests/session_test.h"
#include "schema/records.h"
#include "schema/types/economy.h"
#include "server/profile/profile.h"
#include "sound/components/sfx_doppler.h"
#include "sound/sfx/audio_source_pools.h"
#include "sound/tests/sound_fixture.h"
#include "testing/event_calendar.h"

namespace zr {
namespace {

using SoundType = SoundManager::SoundType;

// How strong one frequency is in a stereo recording.
double StrengthAt(const SoundData& sound, double hz) {
  // The samples of left and right alternate, so there are half as many frames as samples. Both
  // channels are added together, and the sum is one term of a Fourier transform at the given
  // frequency.
  const size_t frames = sound.samples.size() / 2;
  std::complex<double> sum;
  for (size_t i = 0; i < frames; i++) {
    // The window fades the piece in and out. Hard edges would spread a tone's strength over its
    // neighbouring frequencies.
    const double window = std::sin(std::numbers::pi * static_cast<double>(i) / static_cast<double>(frames));
    sum += window * (sound.samples[2 * i] + sound.samples[2 * i + 1]) *
           std::polar(1.0, 2 * std::numbers::pi * hz * static_cast<double>(i) / sound.rate);
  }
  // Dividing by the length makes recordings of different lengths comparable.
  return std::abs(sum) / static_cast<double>(frames);
}

double StrongestHz(const SoundData& sound, double lowest, double highest) {
  std::pair<double, double> best;
  // Each probe lies one percent above the last, so 850 to 1150 Hz takes 31 of them. Pairs compare
  // by strength first, and the frequency only breaks ties; complete silence therefore gives the
  // highest probe.
  for (double hz = lowest; hz < highest; hz *= 1.01) best = std::max(best, {StrengthAt(sound, hz), hz});
  return best.second;
}

// Races whose sound is mixed into memory.
class RaceSoundsTest : public SessionTest {
 protected:
  RaceSoundsTest() { Sounds::OpenRecorder(); }
  // This runs before the base class's destructor, so the recorder closes while the session still
  // exists.
  ~RaceSoundsTest() override { Sounds::Close(); }

  static void HearOnly(SoundType heard) {
    // One kind is left at full volume and the others are muted, so that they can't disturb the
    // measured frequencies.
    for (SoundType type : {SoundType::Music, SoundType::Sfx, SoundType::CarEngine, SoundType::UI})
      SoundManager::SetVolume(type, type == heard ? 1 : 0);
  }
  SoundData Record(int frames) {
    // Discards what was recorded so far, so that the result covers only the frames asked for.
    Sounds::TakeRecording();
    Frames(frames);
    return Sounds::TakeRecording();
  }
};

TEST_F(RaceSoundsTest, TheEnginesPitchFollowsTheRevsAndDropsAtEachChangeUp) {
  Start("race_cup");
  HearOnly(SoundType::CarEngine);
  const Ref<CarEngineSoundManager> engine =
      PlayerContext::Car()->Object().GetInChildren<CarEngineSoundManager>();
  // The other cars' engines belong to the same kind of sound, so the volume can't keep them out of
  // the recording.
  for (const Ref<CarEngineSoundManager>& other : world.FindAll<CarEngineSoundManager>())
    other->SetEnabled(other == engine);
  const std::map<std::string, double> bangsPerRevolution = {
      {"CarEngineMuscle", 2}, {"CarEngineSport", 3}, {"CarEngineSupersport", 4}, {"CarEngineTruck", 4 / 3.0}};
  // The pitch is the number of bangs per second. An engine with 2 bangs per revolution at 3000 rpm
  // gives 2 / 60 * 3000 = 100 Hz. An event missing from the table makes at() throw, rather than
  // letting the test go on with a wrong pitch.
  const double hzPerRpm = bangsPerRevolution.at(engine->engineSound.EventName()) / 60;
  RunUntil(0.3f);
  PlayerContext::Car()->Destructible()->SetUndamageable(true);  // a wreck is silent

  int changesUp = 0;
  double lastHz = 0;
  // The time limit ends the loop if the car never gets through three changes; the check after the
  // loop then fails.
  for (int gear = engine->CurrentGear(); changesUp < 3 && RaceEndController::RaceTime() < 20;) {
    const int gearBefore = engine->CurrentGear();
    constexpr int frames = 4;
    double meanRpm = 0;
    Sounds::TakeRecording();
    // The revs change during the piece, so their mean over the same four frames is compared with
    // its pitch.
    for (int frame = 0; frame < frames; frame++) {
      Frames(1);
      meanRpm += engine->CurrentRpm() / frames;
    }
    const SoundData piece = Sounds::TakeRecording();
    // A piece that spans a change holds two pitches and is dropped. The variable gear still has
    // the gear of the last measured piece, so the next piece reveals the change.
    if (engine->CurrentGear() != gearBefore) continue;
    const double expected = hzPerRpm * meanRpm;
    // The band stays within an octave on both sides. For an expected 100 Hz it runs from 70 to
    // 140, which leaves out tones at half and double the pitch.
    const double hz = StrongestHz(piece, expected * 0.7, expected * 1.4);
    EXPECT_NEAR(hz / expected, 1, 0.12) << RaceEndController::RaceTime();
    // With 1 stored and 2 just measured this is a change up, and the pitch must have dropped by
    // more than a tenth. A change down is stored as well but not counted.
    if (gearBefore > std::exchange(gear, gearBefore)) {
      EXPECT_LT(hz, lastHz * 0.9);
      changesUp++;
    }
    lastHz = hz;
  }
  EXPECT_EQ(changesUp, 3);
}

TEST_F(RaceSoundsTest, ADriftScreechesAndAPauseIsSilent) {
  Start("race_cup");
  HearOnly(SoundType::Sfx);
  // The first 15 frames give the sound time to start or fade before 10 more are measured. The
  // strongest tone of the band is taken because the exact pitch of the screech isn't fixed.
  const auto screech = [&] {
    Frames(15);
    const SoundData sound = Record(10);
    return StrengthAt(sound, StrongestHz(sound, 850, 1150));
  };
  const double before = screech();
  // The event is raised directly, so the car needn't really drift and its driving stays the same
  // between the measurements.
  RaceEventsMediator::Instance()->onStartDrift.SafetyInvoke(*PlayerContext::Car());
  const double drifting = screech();
  EXPECT_GT(drifting, 5 * before);
  SloMoManager::Instance()->Pause(Flow(), true);
  EXPECT_LT(screech(), 1);
  SloMoManager::Instance()->Pause(Flow(), false);
  RaceEventsMediator::Instance()->onStopDrift.SafetyInvoke(*PlayerContext::Car());
  EXPECT_LT(screech(), drifting / 5);
}

TEST_F(RaceSoundsTest, ACarThatPassesTheListenerFallsInPitch) {
  Start("race_cup");
  RunUntil(0);
  const Ref<CarController> car = Opponents().front()->currentCarController;
  const Ref<SFXDoppler> doppler = car->Object().GetInChildren<SFXDoppler>();
  SceneObject& listener = *SFXDoppler::Listener();
  // Otherwise the listener would go on following the camera and leave the place set on the next
  // line.
  listener.Get<ListenerFollowsCamera>()->SetEnabled(false);
  listener.SetPosition(car->Object().Position() + car->Object().Forward() * 50 + Vec3(0, 4, 0));
  // The distance is measured along the car's heading and is negative while the car approaches:
  // about -50 at first, 0 alongside and 20 once it has passed. The limit of 1000 frames ends the
  // wait if the car never gets there.
  const auto pitchAt = [&](float metresPast) {
    // Frames that don't fall on the physics steps, as on a real display.
    for (int i = 0; i < 1000 &&
                    Dot(car->Object().Position() - listener.Position(), car->Object().Forward()) < metresPast;
         i++) {
      const float before = doppler->DopplerPitch();
      Frames(1, 1 / 60.0);
      // The pitch has to glide, so a jump between two frames fails even if both ends are right.
      EXPECT_NEAR(doppler->DopplerPitch(), before, 0.04f);
    }
    return doppler->DopplerPitch();
  };
  EXPECT_GT(pitchAt(-20), 1.04f);
  EXPECT_LT(pitchAt(20), 0.96f);
}

TEST_F(SessionTest, AnEngineCanRevThroughItsGearsOnACarThatStands) {
  Start("race_cup");
  const Ref<CarEngineSoundManager> engine =
      PlayerContext::Car()->Object().GetInChildren<CarEngineSoundManager>();
  const auto bench = std::make_shared<CarControllerSoundFake>();
  bench->values.isStarted = true;
  // The keys and slopes describe a straight line from 0 to 200, so halfway it gives 100. The
  // engine sees this speed instead of the real one.
  bench->currentSpeedKmhCurve = Curve({{0, 0, 200, 200}, {1, 200, 200, 200}});
  engine->SetupCarControllerDecorator(bench);
  EXPECT_TRUE(FramesUntil([&] { return engine->CurrentGear() >= 2; }, 2.5));
  // Shows that the gears came from the fake, since the car itself has not moved off.
  EXPECT_LT(PlayerContext::Car()->CurrentSpeedKmh(), 1);
}

TEST_F(SessionTest, NitroRoarsWhileItBurnsAlsoAfterARespawn) {
  Start("race_cup");
  RunUntil(0.5f);
  // The second pass runs on the car that came with the respawn, whose sounds have to be set up
  // afresh.
  for (int life = 0; life < 2; life++) {
    const Ref<CarController> car = PlayerContext::Car();
    // Keeps a crash from ending the nitro early; it is lifted again before the car is destroyed on
    // purpose.
    car->Destructible()->SetUndamageable(true);
    car->AddBoostCharge(1);
    Frames(2);
    car->BoostManager().Apply(1);
    EXPECT_TRUE(FramesUntil([] { return Heard("p_nitro_activation").has_value(); }, 2)) << life;
    // The car may vanish during the wait, so the reference is tested before it is used.
    ASSERT_TRUE(FramesUntil([&] { return !car || !car->BoostManager().IsActive(); }));
    Frames(2);
    EXPECT_FALSE(Heard("p_nitro_activation"));

    car->Destructible()->SetUndamageable(false);
    car->DestroyCar();
    ASSERT_TRUE(FramesUntil([] { return PlayerContext::Car() && !PlayerContext::Car()->IsDestroy(); }, 5));
  }
}

TEST_F(SessionTest, AWreckNeitherBurnsNitroNorChargesItsDrift) {
  Start("race_cup");
  RunUntil(3);
  const Ref<CarController> car = PlayerContext::Car();
  car->Destructible()->SetUndamageable(true);
  car->AddBoostCharge(3);
  // Both loops have to be heard in the same frame, or their absence after the wreck would prove
  // nothing. The input is given anew on each check, and the nitro is lit again whenever it has
  // burnt out.
  ASSERT_TRUE(FramesUntil(
      [&] {
        car->ClientInput().onSwipeDown = true;
        if (!car->BoostManager().IsActive()) car->BoostManager().Apply(1);
        return Heard("p_car_charge") && Heard("p_nitro_activation");
      },
      15));
  car->Destructible()->SetUndamageable(false);
  car->DestroyCar();
  Frames(10);
  EXPECT_FALSE(Heard("p_car_charge"));
  EXPECT_FALSE(Heard("p_nitro_activation"));
}

TEST_F(SessionTest, ATunnelEchoesTheCarInside) {
  Start("race_cup");
  RunUntil(1);
  SceneObject& tunnel = *Copy(Resources::LoadTemplate("cities/common/tunnel_zone"));
  // Enlarged and centred on the car, the zone surrounds it at once, and the car then drives out of
  // it by itself.
  tunnel.SetLocalScale({60, 60, 60});
  tunnel.SetPosition(PlayerContext::Car()->Object().Position());
  EXPECT_TRUE(FramesUntil([] { return Heard("p_car_tunnel").has_value(); }, 1));
  EXPECT_TRUE(FramesUntil([] { return !Heard("p_car_tunnel"); }, 8));
}

TEST_F(SessionTest, TheBirdsOfAParkSingOnWhereItsNextZoneBegins) {
  Start("race_cup");
  std::vector<Ref<SceneObject>> zones;
  for (int i = 0; i < 2; i++) {
    zones.push_back(Copy(Resources::LoadTemplate("cities/common/park_zone")));
    zones.back()->SetLocalScale({60, 60, 60});
    // Both zones surround the car, the second entered five frames after the first, so they
    // overlap.
    zones.back()->SetPosition(PlayerContext::Car()->Object().Position());
    Frames(5);
  }
  const auto sings = [] {
    return AmbientSoundsManager::Instance()->ActiveSource(AmbientSoundType::Park) != nullptr;
  };
  for (const Ref<SceneObject>& zone : zones) {
    EXPECT_TRUE(sings());
    // Moving a zone far up takes the car out of it without destroying it. At the start of the
    // second pass only the second zone is left, and the birds must still sing.
    zone->SetPosition({0, 5000, 0});
    Frames(5);
  }
  EXPECT_FALSE(sings());
}

TEST_F(SessionTest, ARaceIsHeardFromCountdownToResultAndLeavesNoLoopBehind) {
  Roadside::BuildAlsoUndrawn();  // the zones of parks and bridges belong to the scenery
  const RaceEventPtr race = Definition("race_cup");
  race->withoutStatists = false;
  Start(race);
  std::set<std::string> heard;
  bool hadAmbience = false;
  ASSERT_TRUE(FramesUntil(
      [&] {
        // Names are gathered on every check, because a short sound would be missed by looking only
        // at the end.
        for (const AudioEngine::Sounding& sound : AudioEngine::AllSounding()) heard.insert(sound.name);
        hadAmbience |= AmbientSoundsManager::Instance()->ActiveSource(AmbientSoundType::Park) != nullptr;
        // The race's outcome isn't fixed, so any of the three results ends the wait.
        return heard.contains("game_win") || heard.contains("game_loose") || heard.contains("game_draw");
      },
      120));
  for (const char* name : {"music_track_new_york", "hud_countdown_3", "hud_countdown_go",
                           "p_car_wheel_surface", "p_car_bridge", "o_car_landing", "o_coin", "o_statist_car"})
    EXPECT_TRUE(heard.contains(name)) << name << " in " << testing::PrintToString(heard);
  EXPECT_TRUE(hadAmbience);

  LoadingSceneManager::StartLoading(SceneName::Garage_new);
  ASSERT_TRUE(ReachesGarage());
  // Gives sounds that are fading out time to end before the loops are looked for.
  Frames(50);
  bool hasMenuTheme = false;
  for (const AudioEngine::Sounding& sound : AudioEngine::AllSounding()) {
    const bool isMenuTheme =
        sound.name.starts_with("music_menu");  // without a game server, today's season has its own
    // Sounds that end by themselves may still be heard; a loop other than the menu's theme would
    // play on for good.
    EXPECT_TRUE(!sound.isLoop || isMenuTheme) << sound.name;
    hasMenuTheme |= isMenuTheme;
  }
  EXPECT_TRUE(hasMenuTheme);
  EXPECT_TRUE(AmbientSoundsManager::Instance()->audioSourcesPool->ActiveSources().empty());
  // The exact comparison also fails if a bank of the race is still loaded.
  EXPECT_EQ(AudioEngine::LoadedBanks(), (std::vector<std::string>{"interface", "menu", "music"}));
}

TEST_F(SessionTest, AKnockOutIsHeardToCome) {
  Start("last_standing");
  // The knock-out falls at about 14 seconds and the count begins five seconds before it, at 9. The
  // checks at 8.8 and 9.1 enclose that moment.
  RunUntil(8.8f);
  EXPECT_FALSE(Heard("hud_knockout_countdown"));
  RunUntil(9.1f);
  EXPECT_TRUE(Heard("hud_knockout_countdown"));
  RunUntil(14.1f);
  EXPECT_TRUE(Heard("hud_knockout"));
}

TEST_F(WorldTest, CoinsRingWhenABalanceChangesAndAGainDrownsALoss) {
  StartGame();
  // Edits a copy and hands it in as if the server had sent it, so the change takes the same way as
  // a real one.
  const auto change = [](int64_t amount) {
    const auto changed = schema::Copy(Profile::Server());
    changed->fund.Edit().values.Edit()[schema::TCashType::Coin] += amount;
    Profile::Instance()->SetServerProfileFromServer(changed);
  };
  // Leaves time for the first balances to be noted; a change before that would have nothing to be
  // compared with.
  Frames(100);
  // The loss comes first on purpose: it must wait for the end of the frame and then give way to
  // the later gain.
  change(-1), change(5), Frames(2);
  EXPECT_TRUE(Heard("menu_add_coins") && !Heard("menu_remove_coins"));
  // The gain has to ring out first, since it would hide the next loss as well.
  Frames(100);
  change(-1), Frames(2);
  EXPECT_TRUE(!Heard("menu_add_coins") && Heard("menu_remove_coins"));
}

TEST_F(WorldTest, TheMenuThemeFollowsTheSeason) {
  // Set before the game starts, so that the menu already finds the winter season when it chooses
  // its theme.
  const EventCalendar calendar{EventCalendar::winterStarts};
  StartMidGame();
  EXPECT_TRUE(FramesUntil([] { return Heard("music_menu_newyear").has_value(); }, 5));
  EXPECT_FALSE(Heard("music_menu"));
}

TEST_F(SoundTest, AmbienceAlternatesItsClipsAndReturnsEverySource) {
  AmbientSoundsManager& ambience = StartSingleton<AmbientSoundsManager>("singletons/ambient_sounds");
  const auto clip = [&] { return ambience.ActiveSource(AmbientSoundType::City)->clip; };
  ambience.Play(AmbientSoundType::City);
  ambience.Play(AmbientSoundType::City);  // as from a second zone
  for (int change = 0; change < 3; change++) {
    // Holding the old clip keeps its memory from being reused, so a different pointer really means
    // a different clip.
    const std::shared_ptr<SoundData> before = clip();
    ASSERT_TRUE(FramesUntil([&] { return clip() != before; }, 12));
  }
  // After the last change the outgoing clip's source gets time to go back to the pool, which
  // leaves one.
  Frames(50);
  EXPECT_EQ(ambience.audioSourcesPool->ActiveSources().size(), 1u);
  // One Stop has to end the ambience although Play was called twice.
  ambience.Stop(AmbientSoundType::City);
  Frames(12);
  EXPECT_TRUE(ambience.audioSourcesPool->ActiveSources().empty());
}

}  // namespace
}  // namespace zr
