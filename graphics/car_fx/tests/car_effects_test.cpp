/*
 * Plays races with dressed cars and checks that their effects start, overlap, end and let go of
 * what they made. CarEffectsTest starts the race and reaches the player's car, its effect data and
 * the material of its body. Tests set effects off through their managers, let frames pass with
 * RunUntil or Wait, and then look at the data or the scene. PhotographedRace goes further: it
 * freezes the race, draws it and compares pictures with and without a car.
 */
#include "foundation/time/slomo_manager.h"
#include "graphics/cameras/car_camera_cut_remover.h"
#include "graphics/cameras/car_camera_main.h"
#include "graphics/car_factory/car_templates.h"
#include "graphics/car_fx/driving/car_wheels_friction_vfx.h"
#include "graphics/car_fx/driving/countdown_vfx_controller.h"
#include "graphics/car_fx/hits/car_sparks_controller.h"
#include "graphics/car_fx/registry/car_vfx_manager.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "graphics/car_fx/registry/vfx_settings.h"
#include "graphics/track_fx/behaviours/countdown_vfx_settings.h"
#include "graphics/track_fx/skidmarks/skidmark_renderer.h"
#include "graphics/track_fx/zones/vfx_road_surface_manager.h"
#include "graphics/track_fx/zones/vfx_volumes.h"
#include "graphics/track_fx/zones/vfx_zones.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/drawing/textures/texture.h"
#include "platform/particles/particle_system.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/effects/active_camera.h"
#include "race/gameplay/effects/vfx_particles_controller.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/tests/session_test.h"

namespace zr {

namespace {

class CarEffectsTest : public SessionTest {
 protected:
  // Dressing comes before the start. A race started without it has no effect manager and no effect
  // data, as the first test shows.
  void StartDressed() {
    CarTemplates::DressUndrawnCars();
    Start("race_cup");
  }

  // On the grid, where the cars do nothing by themselves.
  void Wait(float seconds) { Frames(RoundToInt(seconds / static_cast<float>(frameSeconds))); }

  static CarController& Car() { return *PlayerContext::Car(); }
  static VfxData& Data() { return VfxData::Of(Car()); }
  static MeshRenderer& BodyOf(const CarController& car) {
    return *car.Object().Find("geometry/carbody/body")->Get<MeshRenderer>();
  }
  // Looks at the first material of the body alone and takes it for the whole car.
  static bool Shows(const char* keyword) { return BodyOf(Car()).MaterialAt(0)->HasKeyword(keyword); }
};

TEST_F(CarEffectsTest, AnUndrawnRaceLoadsNoneAndItsCallsAreHarmless) {
  Start("race_cup");
  RunUntil(2);
  EXPECT_FALSE(CarVfxManager::Instance() || SkidmarkRenderer::Instance() || world.FindAny<VfxData>(true));
  // The effect can be reached even though there is no manager instance; activating it must then
  // leave no pooled effect in the world.
  CarVfxManager::BottomSparkEffect().Activate(Car(), 0, true);
  EXPECT_FALSE(world.FindAny<CarPoolVfx>(true));
}

// The checks fall at 0.8, 1.6, 2.4 and 3.2 seconds. Effects that are activated again at 0.8 must
// count from there and not from their first start.
TEST_F(CarEffectsTest, TimedEffectsEndWhenTheyShould) {
  StartDressed();
  CarVfxManager::BoostEffect().SetFailed(Car());
  EXPECT_EQ(Data().boostVfx.size(), 2u);
  CarVfxManager::NitroCollectEffect().Activate(Car());
  CarVfxManager::SpeedUpZoneEffect().Activate(Car());
  CarVfxManager::AbilityLightningEffect().ActivateBolt(Car());
  CarVfxManager::DriftEffect().Show(Car(), true, false);
  Wait(0.8f);
  EXPECT_TRUE(Data().boostVfx.empty());
  CarVfxManager::NitroCollectEffect().Activate(Car());
  CarVfxManager::SpeedUpZoneEffect().Activate(Car());
  // A failed boost alone is gone after 0.8 seconds, as just checked. The real boost that follows
  // it at once must still be there after the same time.
  CarVfxManager::BoostEffect().SetFailed(Car());
  CarVfxManager::BoostEffect().Activate(Car());
  Wait(0.8f);
  EXPECT_FALSE(Data().boostVfx.empty());
  EXPECT_TRUE(Data().speedUpZoneVfx.rearEffect);
  EXPECT_FALSE(CarVfxManager::AbilityLightningEffect().HaveBoltVfx(Car()));
  Wait(0.8f);
  // At 2.4 seconds the second nitro effect is 1.6 seconds old and must be alive. The first would
  // be 2.4 seconds old, an age at which the last check wants the second one gone, so this fails if
  // a new activation does not extend the effect.
  EXPECT_TRUE(Data().nitroCollect && !Data().overDriftVfx.empty());
  EXPECT_FALSE(Data().speedUpZoneVfx.frontEffect || Data().speedUpZoneVfx.rearEffect);
  Wait(0.8f);
  EXPECT_FALSE(Data().nitroCollect || !Data().overDriftVfx.empty());

  CarVfxManager::SpeedUpZoneEffect().Activate(Car());
  // Damage must end the zone effect at once: no frame passes before the check.
  Car().Destructible()->onGetDamage.SafetyInvoke(*Car().GetCollidable());
  EXPECT_FALSE(Data().speedUpZoneVfx.frontEffect);
}

TEST_F(CarEffectsTest, ShaderEffectsSwitchTheirKeywordsAndAFadedCarComesBack) {
  StartDressed();
  CarVfxManager::ShieldEffect().SetActive(Car(), true);
  CarVfxManager::AbilityGhostModeEffect().SetActive(Car(), true, 0.5f);
  CarVfxManager::BoostEffect().Activate(Car());
  VFXSettings::PlayFadeOutFor(Car());
  // All three keywords must be on in one material together, so no effect may switch off another's
  // when it starts.
  EXPECT_TRUE(Shows("CAR_SHIELD") && Shows("CAR_GHOST") && Shows("CAR_DISOLVE"));
  EXPECT_FALSE(Data().boostVfx.empty());
  // Long enough for the ghost of 0.5 seconds to end and for the fade to hide the body.
  Wait(1.2f);
  CarVfxManager::BoostEffect().Activate(Car());  // its driver goes on, unseen
  EXPECT_TRUE(Data().boostVfx.empty());
  EXPECT_TRUE(Shows("CAR_SHIELD"));
  EXPECT_FALSE(Shows("CAR_GHOST") || Shows("CAR_DISOLVE") || BodyOf(Car()).IsEnabled());

  // Announces the car as newly set up, which must lift the faded state; the dissolve then brings
  // the body back into view.
  CarController::onCompleteInitialization.SafetyInvoke(Car());
  CarVfxManager::DisolveEffect().Start(Car());
  Wait(1.2f);
  EXPECT_TRUE(BodyOf(Car()).IsEnabled());
  // The default block size is 0, which must give a zero vector and not a division by zero.
  EXPECT_EQ(CarGhostSettings().Directionality(), Vec2());
}

TEST_F(CarEffectsTest, TheLaunchSpitsFlamesSmokesAndEnds) {
  StartDressed();
  RunUntil(-1);
  // The overrev is reported by hand, so the flames do not depend on how the car's driver handles
  // the launch.
  Car().Get<CountdownVFXController>()->OnRpmUpdate(LaunchZone::Overrev, true);
  EXPECT_TRUE(Data().overrevExhaust.at(0)->highFxRoot->IsActive());
  RunUntil(0.5f);
  EXPECT_EQ(Data().wheelSmoke.size(), 2u);
  RunUntil(3.5f);
  // The controller must remove itself after the launch, and the smoke and the exhaust effects must
  // go with it.
  EXPECT_FALSE(Car().Get<CountdownVFXController>());
  EXPECT_TRUE(Data().wheelSmoke.empty() && Data().overrevExhaust.empty());
  EXPECT_TRUE(Resources::Load<CountdownVFXSettings>("effects/cars/countdown")->ExhaustEffectPrefab());
}

TEST_F(CarEffectsTest, ACarTakesTheSmokeOfItsLaunchAndItsSparksAlong) {
  StartDressed();
  RunUntil(0.5f);
  ASSERT_FALSE(Data().wheelSmoke.empty());
  Car().Get<CarSparksController>()->StartContinuousCollision(true, Wall::SurfaceType::Metal);
  ASSERT_TRUE(Car().Object().GetInChildren<CarSparksParticles>());
  VFXSettings::PlayFadeOutFor(Car());  // an opponent who has finished, when the player leaves
  ASSERT_TRUE(Shows("CAR_DISOLVE"));
  // Nothing is checked after this. The test is that a car can be destroyed while smoke, sparks and
  // a dissolve are running, and the assertions above make sure that they are.
  DestroyNow(Car().Object());
}

TEST_F(CarEffectsTest, AWallStreamFollowsTheSurfaceAndDamageShedsDebris) {
  StartDressed();
  RunUntil(-2);
  CarSparksController& sparks = *Car().Get<CarSparksController>();
  using enum Wall::SurfaceType;
  // Bushes give no stream, so the stream of the surface before must stop there, and metal must
  // bring a new one afterwards.
  for (const auto& [surface, name] : {std::pair{Metal, "Metal sparks"},
                                      {Concrete, "Concrete sparks"},
                                      {Bushes, ""},
                                      {Metal, "Metal sparks"}}) {
    sparks.StartContinuousCollision(true, surface);
    const auto streams = Car().Object().GetAllInChildren<CarSparksParticles>();
    // Two streams at once also count as an empty name, so an old stream that lingers beside the
    // new one fails the check for metal or concrete.
    EXPECT_EQ(streams.size() == 1 ? streams[0]->Name() : "", name);
  }
  sparks.EndContinuousCollision();
  Wait(0.6f);
  // Damage of 0 must make no sparks, while 0.1 below must throw exactly three chips.
  sparks.AddDamageSparks(0, {}, {});
  EXPECT_FALSE(Car().Object().GetInChildren<CarSparksParticles>());
  sparks.AddDamageSparks(0.1f, Car().Object().Position(), {});
  Frames(1);
  EXPECT_EQ(Car().Object().Find("Spark burst/chips")->Get<ParticleSystem>()->ParticleCount(), 3);
  // A point 30 metres behind the player's car counts as out of sight.
  EXPECT_FALSE(
      CarSparksController::IsVisibleForPlayer(Car().Object().Position() - Car().Object().Forward() * 30));
}

TEST_F(CarEffectsTest, ALongSlideGoesOnInASecondMarkAndBothFade) {
  StartDressed();
  RunUntil(-2.9f);
  const SkidmarkRenderer& renderer = *SkidmarkRenderer::Instance();
  const auto pen = SkidmarkRenderer::CreateDrawer();
  // The peak is kept because a mark may fade before the slide is over.
  size_t mostMarks = 0;
  for (int i = 0; i < 125; ++i) {
    // The pen moves 10 centimetres a frame, which makes 12.4 metres over the 125 points. That must
    // be too long for one mark but not for two.
    pen->Draw(Car().Object().Position() + Car().Object().Forward() * (0.1f * static_cast<float>(i)),
              Vec3::Up(), 0.015f, 0.3f);
    Frames(1);
    mostMarks = std::max(mostMarks, renderer.MarkCount());
  }
  SkidmarkRenderer::ReleaseDrawer(pen);
  EXPECT_EQ(mostMarks, 2u);
  Wait(0.2f);
  EXPECT_EQ(renderer.MarkCount(), 0u);

  RunUntil(1.5f);
  // Marks may be there already, so only the increase is checked: at least one more for each of the
  // four wheels.
  const size_t before = renderer.MarkCount();
  for (int i = 0; i < 5; ++i) {
    CarWheelsFrictionVfx::GetByRootGameObject(Car().Object())->RequestEffect({1, 1, 1, 1});
    Frames(1);
  }
  EXPECT_GE(renderer.MarkCount(), before + 4);
}

TEST_F(CarEffectsTest, LooseGroundGivesAWheelItsEffectUntilTheCarIsSpawnedAgain) {
  StartDressed();
  VFXRoadSurfaceManager& ground = *VFXRoadSurfaceManager::Instance();
  Car().State().physics.wheels[2].roadSurfaceType = RoadSurfaceType::Sand;
  // Called by hand right after the surface is set, so that no frame of the race can overwrite the
  // wheel's surface first.
  ground.OnFrame();
  const Ref<SceneObject> dust = Car().Object().Find("Sand");
  ASSERT_TRUE(dust);
  ground.OnCarSpawn(Car(), false);
  // The object is still used after the spawn: it must be switched off and taken from under the
  // car, not destroyed.
  EXPECT_FALSE(dust->IsActive() || dust->IsChildOf(Car().Object()));
}

TEST_F(CarEffectsTest, ZonesWetTheLensAndTheLastExitCounts) {
  StartDressed();
  RunUntil(1.5f);
  const SceneObject& drops = *ActiveRenderingCamera()->Object().Find("Lens/water");
  // The exits are 0.8 seconds apart. At the second check the first exit is 1.6 seconds old and the
  // last 0.8, yet the drops must be there; 0.6 seconds later, 1.4 after the last exit, they must
  // be gone. So the time has to count from the last exit.
  for (int visit = 0; visit < 2; ++visit) {
    VFXZoneEvents::onEnter.SafetyInvoke(Car(), VFXZoneType::Water);
    VFXZoneEvents::onExit.SafetyInvoke(Car(), VFXZoneType::Water);
    Wait(0.8f);
    EXPECT_TRUE(drops.IsActive());
  }
  Wait(0.6f);
  EXPECT_FALSE(drops.IsActive());

  SceneObject& puddle = *Copy(Resources::LoadTemplate("track/zones/puddle"));
  // Lies 12 metres ahead in the car's path, so that the car reaches it by driving within the 2
  // seconds allowed below.
  puddle.SetPose(Car().Object().Position() + Car().Object().Forward() * 12, Car().Object().Rotation());
  EXPECT_TRUE(FramesUntil([&] { return drops.IsActive() && !Data().customVfx.empty(); }, 2));
  EXPECT_EQ(OverrideCarDestructVfxVolume::Check(puddle.Position()),
            CarExplosionEffect::ExplosionType::UnderWater);

  const SceneObject& hydrant = *Copy(Resources::LoadTemplate("race/props/hydrant"));
  Frames(1);
  hydrant.GetInChildren<DestructibleObstacle>()->Break(Car());
  EXPECT_TRUE(hydrant.Find("fountain")->IsActive());
}

TEST_F(CarEffectsTest, ATriggerVolumeCoolsDown) {
  StartDressed();
  SceneObject& zone = *Copy(Resources::LoadTemplate("track/zones/fallen_leaves"));
  // Far below the track no car can drive into the zone, so it is entered only by the calls below.
  zone.SetPosition({0, -100, 0});
  Frames(1);
  // The waits add up, so the entries come at 0, 3 and 13 seconds. At 3 the birds of the first
  // entry must have ended and the second entry must not start them again.
  for (const auto& [seconds, fires] : {std::pair{0.0f, true}, {3.0f, false}, {10.0f, true}}) {
    Wait(seconds);
    // The player may be without a car for a moment after the long wait, and the next line needs
    // one.
    ASSERT_TRUE(FramesUntil([] { return static_cast<bool>(PlayerContext::Car()); }, 10));
    zone.Get<VfxTriggerVolume>()->OnTriggerEnter(*Car().Physics().CarCollider());
    EXPECT_EQ(zone.Find("birds")->IsActive(), fires) << seconds;
  }
}

TEST_F(CarEffectsTest, AnOpponentIsHiddenWhileItsRoofIsRightBelowTheChaseCamera) {
  StartDressed();
  RunUntil(1.5f);
  const CarController& opponent = *Opponents().front()->currentCarController;
  const MeshRenderer& body = BodyOf(opponent);
  const float roof = body.mesh->LocalBounds().Max().y;
  // Half a metre above the roof hides the car. A full metre above it, or 6 metres behind at roof
  // height, must not.
  for (const auto& [place, isShown] :
       {std::pair{Vec3{0, roof + 0.5f, 0}, false}, {Vec3{0, roof + 1, 0}, true}, {Vec3{0, roof, -6}, true}}) {
    ActiveRenderingCamera()->Object().SetPosition(body.Object().Position() +
                                                  body.Object().Rotation() * place);
    // Called directly, since a whole frame would let the chase camera move away from the place
    // just set.
    opponent.Get<CarCameraCutRemover>()->OnLateFrame();
    EXPECT_EQ(body.IsEnabled(), isShown);
  }
}

// A race that stops for pictures of its cars.
class PhotographedRace : public CarEffectsTest {
 protected:
  // Runs even when an assertion ends the test early, so the device does not stay open for the next
  // one.
  ~PhotographedRace() override { Device::Close(); }

  static void StopAndDraw() {
    Device::Open({.width = 128, .height = 64, .window = false, .title = ""});
    // The two pictures are compared pixel by pixel, so anything that moved between them would
    // count as part of the car.
    SloMoManager::Instance()->Pause(Flow(), true);
    // Otherwise the chase camera would overwrite the poses that the tests give it.
    ActiveRenderingCamera()->Get<CarCamera>()->SetEnabled(false);
  }
  static void LookAt(const CarController& car) {
    const Vec3 aside = car.Object().Rotation() * Vec3{4.5f, 2, 4.5f};
    ActiveRenderingCamera()->Object().SetPose(car.Object().Position() + aside, Quat::LookAlong(-aside));
  }
  // How much of the picture changes when its body, glass and wheels are left out.
  float ShareOfPicture(const CarController& car) {
    Frames(2);
    const std::shared_ptr<Texture> with = Device::ReadScreen();
    SceneObject& body = *car.Object().Find("geometry/carbody");
    body.SetActive(false);
    Frames(2);
    const std::shared_ptr<Texture> without = Device::ReadScreen();
    body.SetActive(true);
    int changed = 0;
    // Each differing pixel adds 1. At 128 by 64 there are 8192 pixels, so a share of 0.015 is
    // about 123 of them.
    for (size_t i = 0; i < with->pixels.size(); ++i) changed += with->pixels[i] != without->pixels[i];
    return static_cast<float>(changed) / static_cast<float>(with->pixels.size());
  }
};

TEST_F(PhotographedRace, FiftyWrecksLeaveNothingBehindAndEveryCarInSight) {
  StartDressed();
  RunUntil(1);
  const auto allDrive = [] {
    return std::ranges::all_of(Opponents(), [](const ParticipantPtr& bot) {
      return bot->currentCarController && !VfxData::IsSpent(*bot->currentCarController);
    });
  };
  // A pass takes only opponents that have a car which is not spent, and a wreck counts once the
  // car has become spent. The frames between the passes give the others time to return.
  for (size_t wrecks = 0; wrecks < 50;) {
    for (const ParticipantPtr& bot : Opponents())
      if (const Ref<CarController> car = bot->currentCarController; car && !VfxData::IsSpent(*car)) {
        CarVfxManager::BoostEffect().Activate(*car);
        CarVfxManager::AbilityMineEffect().ActivateExplosion(*car);
        car->Destructible()->ActivateShield(false);
        car->DestroyCar();
        wrecks += VfxData::IsSpent(*car);
      }
    Frames(5);
    // If the race ended, no new cars might come and the loop would never reach 50.
    ASSERT_TRUE(RaceEndController::IsRaceActive()) << wrecks;
  }
  ASSERT_TRUE(FramesUntil(allDrive, 10));
  // From here on nobody wrecks another one, not even when a shield ends.
  for (const CarController* car : CarController::Instances()) car->Destructible()->SetEnabled(false);
  EXPECT_TRUE(FramesUntil([this] { return !world.FindAny<ExplodeCarParts>(false); }, 10));
  Wait(1.5f);  // the last ones dissolve into view
  // The effects must not stay attached to a car that is driving again.
  for (const CarController* car : CarController::Instances())
    EXPECT_FALSE(car->Object().Find("Mine explosion") || car->Object().Find("Explosion"));

  StopAndDraw();
  for (const ParticipantPtr& bot : Opponents()) {
    LookAt(*bot->currentCarController);
    EXPECT_GT(ShareOfPicture(*bot->currentCarController), 0.015f) << bot->id;
  }
}

TEST_F(PhotographedRace, AnOpponentRightBehindDoesNotFillThePicture) {
  // The highest car that a new player meets, alone with his own, which keeps straight on. So the camera always stands in
  // the same place.
  const RaceEventPtr race = Definition("race_cup");
  // The race's definition must be changed before the start, which sets up the opponents from it.
  race->opponentsLimit = 1;
  race->opponentBotSettings.matchByPlayer = false;
  race->opponentBotSettings.predefinedOpponents = {{.model = schema::CarModel::Boxbolter}};
  StartDressed();
  Player().hasAutopilot = false;
  // The autopilot is switched off after the start, so the car's input has to be set up again.
  Car().SetupInput();
  RunUntil(3);
  const SceneObject& own = Car().Object();
  StopAndDraw();
  for (const float metres : {4.8f, 6.0f, 7.0f, 8.0f, 9.0f, 10.0f}) {
    CarController& opponent = *Opponents().front()->currentCarController;
    opponent.Object().SetPose(own.Position() - own.Forward() * metres, own.Rotation());
    // 0.12 of the 8192 pixels is about 983. A car that is hidden altogether changes none and
    // passes too.
    EXPECT_LT(ShareOfPicture(opponent), 0.12f) << metres;
  }
}

}  // namespace

}  // namespace zr
