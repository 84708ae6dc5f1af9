// Stages the cameras and effects of a real race one after the other, and saves a picture of each in FOLDER.
// tools/effect_sheet starts it.
#include <cstdio>
#include <fstream>

#include "graphics/car_fx/registry/car_vfx_manager.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/drawing/device.h"
#include "platform/drawing/textures/texture.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_trial.h"
#include "race/upward/looks/car_sparks.h"

namespace zr {
namespace {

class EffectSheet {
 public:
  EffectSheet(std::string folder, const std::string& race) : _folder(std::move(folder)) {
    RaceTrial::Request(race, true);
    _world.LoadScene("Init");
    Until([] { return Race::IsOn() && PlayerContext::Car() && RaceEndController::RaceTime() < 0; });
  }

  void Start() {
    for (const auto& [time, name] : {std::pair{-8.5f, "intro"},
                                     {-7.6f, "intro"},
                                     {-6.4f, "intro"},
                                     {-5.0f, "intro"},
                                     {-0.7f, "countdown"},
                                     {0.6f, "launch"}}) {
      Until([time] { return RaceEndController::RaceTime() >= time; });
      Save(name);
    }
    Run(2.6f);
    CarVfxManager::CountdownEffect().SetExhaustActive(Car(), true, OverrevExhaustEffect::Intensity::High);
    Save("exhaust", 0.3f);
    CarVfxManager::CountdownEffect().SetExhaustActive(Car(), false, {});
  }

  void Driving() {
    Car().AddBoostCharge(3);
    Car().BoostManager().Apply(1);
    Save("nitro", 1.2f);
    const auto holdDrift = CarController::onUpdateAI.Add(&Car(), [](CarController& car, float) {
      if (!car.IsPlayer()) return;
      car.ClientInput().onSwipeDown = true;
      car.ClientInput().onRelease = false;
    });
    Save("drift", 0.6f);
    Save("drift bonus", 1.2f);
    CarController::onUpdateAI.Remove(holdDrift);
    Car().ClientInput().onRelease = true;
    Save("drift boost", 0.5f);
    CarSparks& sparks = Upward<CarSparks>::Get();
    sparks.StartContinuousCollision(Car(), false, Wall::SurfaceType::Metal);
    Save("wall sparks", 0.4f);
    sparks.EndContinuousCollision(Car());
    Run(0.5f);
    for (int wheel = 0; wheel < 4; ++wheel) sparks.ShowBottomSpark(Car(), wheel, true);
    Save("landing", 0.15f);
    sparks.AddDamageSparks(Car(), 0.5f, Car().Object().Position() + Car().Object().Right(), {});
    Car().Destructible()->DoDamage(0.05f);
    Save("hit", 0.1f);
  }

  void PowerUps() {
    CarVfxManager::SpeedUpZoneEffect().Activate(Car());
    Save("speed-up zone", 0.4f);
    CarVfxManager::ShieldEffect().SetActive(Car(), true);
    Save("shield", 0.7f);
    CarVfxManager::ShieldEffect().SetActive(Car(), false);
    CarVfxManager::AbilityGhostModeEffect().SetActive(Car(), true, 0.8f);
    Save("ghost", 0.4f);
    Run(0.5f);
    CarVfxManager::AbilityLightningEffect().ActivateBolt(Car());
    Save("lightning", 0.15f);
  }

  void Wreck() {
    Car().DestroyCar();
    Save("crash", 0.7f);
    Until([] { return PlayerContext::Car() && !Car().IsDestroy() && Car().Destructible()->IsAlive(); });
    Save("respawn", 0.2f);
    Run(1);
    SceneObject& ahead = SceneObject::Create("ahead");
    ahead.SetPosition(Car().Object().Position() + Car().Object().Forward() * 9);
    CarVfxManager::CarExplosionEffect().ApplyOnDestruct(ahead, ahead,
                                                        CarExplosionEffect::ExplosionType::Default);
    Save("explosion", 0.25f);
  }

  void Finish() {
    constexpr float longFrame = 0.3f;  // seconds; nobody looks at these
    const auto hasFinished = [] { return PlayerContext::Player().isRaceEnded; };
    Until([&] { return hasFinished() || (PlayerContext::Car() && Car().IsInTheAir()); }, longFrame);
    if (!hasFinished()) Save("jump", 0.3f);
    Until(hasFinished, longFrame);
    Save("finish", 1);
  }

 private:
  static constexpr float frameSeconds = 1 / 25.0f;

  static CarController& Car() { return *PlayerContext::Car(); }

  void Run(float realSeconds) {
    for (int frame = RoundToInt(realSeconds / frameSeconds); frame > 0; --frame) _world.Frame(frameSeconds);
  }

  void Until(const std::function<bool()>& condition, float seconds = frameSeconds) {
    constexpr double patience = 150;  // seconds
    for (const double end = Time::RealNow() + patience; !condition(); _world.Frame(seconds))
      if (Time::RealNow() > end) throw std::runtime_error("the race doesn't go on as staged");
  }

  void Save(const char* name, float afterSeconds = 0) {
    Run(afterSeconds);
    std::ofstream(Format("{0}/{1:00} {2}.png", _folder, ++_count, name), std::ios::binary)
        << Device::ReadScreen()->EncodePng();
  }

  std::string _folder;
  int _count = 0;
  World _world{{.drawing = true}};
};

}  // namespace
}  // namespace zr

int main(int count, char** arguments) try {
  if (count != 3) throw std::invalid_argument("usage: effect_sheet FOLDER RACE");
  zr::Device::Open({640, 360, false, ""});
  {
    zr::EffectSheet sheet(arguments[1], arguments[2]);
    sheet.Start();
    sheet.Driving();
    sheet.PowerUps();
    sheet.Wreck();
    sheet.Finish();
  }
  zr::Device::Close();
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
