// Drives real races and saves pictures of what a player sees in them. tools/effect_sheet starts it.
#include <cstdio>
#include <fstream>
#include <map>

#include "foundation/settings/gameplay_settings.h"
#include "foundation/time/slomo_manager.h"
#include "graphics/cameras/car_camera_main.h"
#include "graphics/car_fx/hits/car_sparks_particles.h"
#include "platform/canvas/canvas.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/textures/texture.h"
#include "platform/physics/physics.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/gameplay/dev/ability_show.h"
#include "race/gameplay/effects/active_camera.h"
#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/scene/race_trial.h"
#include "race/session/spawning/car_spawn_point.h"
#include "race/upward/looks/car_dents.h"
#include "rendering/quality/quality_profile.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

using schema::CarBaseId;

// Plays one chapter. A public method loads a scene into _world, moves it on in fixed steps with
// Run and the Until methods, and saves numbered pictures at chosen moments. Start replaces the
// world, so a reference to an object, such as one from Find or Car, must not be kept across it.
class EffectSheet {
 public:
  explicit EffectSheet(std::string pictures) : _pictures(std::move(pictures)) {}

  void TeamRace() {
    Start("Beijing_Palace_race_cup_MP", CarBaseId::Slugward_V01);
    // Times below zero lie before the start. They must rise, because the race can't go back: a
    // time that has passed would be saved at once, at the wrong moment.
    for (const auto& [time, name] : {std::pair{-8.6f, "team intro"},
                                     {-7.2f, "team intro"},
                                     {-5.6f, "team intro"},
                                     {-4.4f, "team intro"},
                                     {-1.2f, "countdown"},
                                     {0.5f, "launch"}}) {
      UntilRaceTime(time);
      Save(name);
    }
    UntilRaceTime(12);
    Save("snow");
  }

  void RainyRace() {
    Start("London_River_race_cup", CarBaseId::Gillrider_V01);
    for (const float time : {-8.0f, -6.0f, -4.6f}) {
      UntilRaceTime(time);
      Save("fly-around");
    }
    UntilRaceTime(8);
    Save("rain");
    DriveTo(Find("Puddle"), 3);
    Save("puddle");
    // The same drive through the puddle, 0.35 seconds later.
    Save("wet lens", 0.35f);
    DriveTo(Find("Fallen leaves"), 5);
    Save("leaves");
  }

  void SunnyRace() {
    Start("NY_Park_race_cup", CarBaseId::Slugward_V03);
    UntilRaceTime(3);
    // Leaves the drift released, so the next picture shows what follows from it.
    HoldDrift(1.5f, "drift");
    Save("drift boost", 0.4f);
    // The charge is added outright, so the nitro doesn't depend on what the drift has earned.
    Car().AddBoostCharge(3);
    Car().BoostManager().Apply(1);
    Save("nitro", 0.7f);
    // Stops a metre before the object, so that the pictures after it catch the car as it goes
    // over.
    DriveTo(Find("Big jump"), -1);
    Save("jump in slow motion", 0.35f);
    Save("jump in slow motion", 0.5f);
    Until([] { return !Car().IsInTheAir(); });
    Save("landing", 0.06f);
    ScrapeWall();
    const SceneObject& hydrant = Find("Hydrant");
    // The parent is taken before the hydrant breaks, so the photograph doesn't rely on the broken
    // object. The hydrant must have a parent, as the pointer is followed unchecked.
    const SceneObject& place = *hydrant.Parent();
    // Three metres short of the hydrant, which is then broken by the direct call and not by a
    // collision.
    DriveTo(hydrant, -3);
    hydrant.Get<DestructibleObstacle>()->Break(Car());
    Run(0.6f);
    Photograph("fountain", place, {0, 2, -10});
  }

  void Wrecks() {
    Start("Tokyo_Neon_race_cup", CarBaseId::AnteluxGT_V02);
    UntilRaceTime(3);
    DriveTo(Find("Shield"), 0);
    Save("shield", 0.5f);
    Takedown();
    // The shield was picked up for the picture above and should have no part in the crash.
    Car().Destructible()->ActivateShield(false);
    Car().DestroyCar();
    Save("crash camera", 0.35f);
    Save("crash camera", 0.5f);
    // The player may have no car for a while between the wreck and the respawn, so the pointer is
    // tested before Car() follows it.
    Until([] { return PlayerContext::Car() && !Car().IsDestroy() && Car().Destructible()->IsAlive(); });
    Save("respawn", 0.2f);
    Run(1);
    // The car passes the finish by itself after this. The pictures come 0.1, 0.9 and 1.7 seconds
    // after the drive ends.
    DriveTo(_world->FindAny<RaceEndCollider>()->Object(), -12);
    Save("finish", 0.1f);
    Save("finish", 0.8f);
    Save("finish", 0.8f);
  }

  void Paints() {
    const std::map<const char*, CarBaseId> cars{{"metallic paint", CarBaseId::Slugward_V01},
                                                {"matte paint", CarBaseId::Slugward_V03},
                                                {"clear coat", CarBaseId::Slugward_V04}};
    for (const auto& [name, car] : cars) {
      // The car is chosen when a race starts, so another paint needs another race.
      Start("Tokyo_Bay_race_cup", car);
      UntilRaceTime(4);
      Photograph(name, Car().Object(), {3.4f, 1.3f, 3.9f});
    }
    // The last race of the loop is still loaded, so these pictures need no Start of their own.
    Photograph("rims and glass", Car().Object(), {2.6f, 0.7f, 1.2f});
    const CarVisualDamageSettings::Entry& dent = GameplaySettings::CarVisualDamage().aiHitCar.victim;
    // The hits are given in the car's own axes and turned into the world's for AddDamage. They
    // differ only in z, so they lie one behind the other on the same side.
    for (const Vec3& hit : {Vec3{0.9f, 0.7f, 1.6f}, Vec3{0.9f, 0.7f, 0.3f}})
      Upward<CarDents>::Get().AddDamage(Car(), Car().Object().Position() + Car().Object().Rotation() * hit,
                                        dent.type, dent.area, dent.damage, dent.wholeDamage);
    Photograph("dents", Car().Object(), {3.2f, 1.2f, 2.6f});
  }

  void Abilities() {
    _world = std::make_unique<World>(World::Settings{.drawing = true});
    _world->LoadScene("Tracks_tests");
    // The show must exist before its list of acts can be cut down to the four wanted here.
    Until([this] { return static_cast<bool>(_world->FindAny<AbilityShow>()); });
    AbilityShow& show = *_world->FindAny<AbilityShow>();
    std::erase_if(show.acts, [](const AbilityShow::Act& act) {
      return act.title != "Lightning" && act.title != "Mines" && act.title != "Ghost" &&
             act.title != "Tuning aids";
    });
    for (size_t act = 0; act < show.acts.size(); ++act) {
      // `shown` is fixed when the lambda is made, so the wait ends as soon as one more act has
      // begun.
      Until([&, shown = show.ActsShown()] { return show.ActsShown() > shown; });
      // ActsShown counts the current act too and goes on when the list starts again. With four
      // acts, both 1 and 5 give index 0. The title thus fits what is on the screen, even if the
      // show is ahead of this loop.
      const std::string& title =
          show.acts[(static_cast<size_t>(show.ActsShown()) - 1) % show.acts.size()].title;
      Run(show.stuntStart);
      // Each wait starts from the previous picture, so they fall about 0.4, 1.2, 2.1, 2.25 and 2.4
      // seconds after the stunt begins.
      for (const float after : {0.4f, 0.8f, 0.9f, 0.15f, 0.15f}) Save(title, after);
    }
  }

 private:
  // A fixed step makes the moments of the pictures independent of how fast the machine draws.
  static constexpr float frameSeconds = 1 / 30.0f;
  static constexpr float quickFrame = 0.1f;  // seconds, while nobody looks

  // May be called only while the player has a car.
  static CarController& Car() { return *PlayerContext::Car(); }

  void Start(const std::string& race, CarBaseId car) {
    // Destroys the old world first. The assignment below alone would build the new one while the
    // old one still lived.
    _world = nullptr;
    _world = std::make_unique<World>(World::Settings{.drawing = true});
    // The request has to be there before the scene that begins the game is loaded, and the profile
    // needs its car before the race puts cars on the road.
    RaceTrial::Request(race, true);
    _world->LoadScene("Init");
    Until([] { return static_cast<bool>(Profile::Instance()); });
    Profile::Instance()->DebugSetCar(car, 1, 1);
    // Returns before the start, so that a chapter can still show the intro.
    Until([] { return Race::IsOn() && PlayerContext::Car() && RaceEndController::RaceTime() < 0; });
    ZRQualitySettings::Profile{.resolutionMultiplier = 1, .useObstacles = true, .useVfx = true}.Apply();
  }

  // Rounds to whole frames: 0.5 seconds are 15 frames, 0.06 are 2, and 0 draws none. The steps go
  // on while the game is slowed or paused.
  void Run(float realSeconds) {
    for (int frame = RoundToInt(realSeconds / frameSeconds); frame > 0; --frame) _world->Frame(frameSeconds);
  }

  // Tests the condition before each frame, so one that already holds draws nothing. A race that
  // gets stuck ends in an exception, which main reports, and the remaining chapters aren't played.
  void Until(const std::function<bool()>& condition, float seconds = frameSeconds) {
    constexpr double patience = 120;  // seconds
    for (const double end = Time::RealNow() + patience; !condition(); _world->Frame(seconds))
      if (Time::RealNow() > end) throw std::runtime_error("the race doesn't go on as staged");
  }
  void UntilRaceTime(float seconds) {
    constexpr float settling = 2;  // seconds in which particles take their usual places
    // For a race time of 12 it goes in steps of 0.1 seconds up to 10, and in thirtieths from there
    // on.
    Until([=] { return RaceEndController::RaceTime() >= seconds - settling; }, quickFrame);
    Until([=] { return RaceEndController::RaceTime() >= seconds; });
  }

  // Runs on first and then takes the picture. The number rises before it is used, so a chapter
  // starts with 01, and pictures with the same name don't overwrite each other.
  void Save(std::string_view name, float afterSeconds = 0) {
    Run(afterSeconds);
    std::ofstream(Format("{0} {1:00} {2}.png", _pictures, ++_count, name), std::ios::binary)
        << Device::ReadScreen()->EncodePng();
  }

  // Takes the first collider that has the name itself or whose parent has it. The result is the
  // collider's object even when it was the parent's name that matched.
  const SceneObject& Find(std::string_view name) const {
    for (const Ref<Collider>& box : _world->FindAll<Collider>())
      if (box->Name() == name || (box->Object().Parent() && box->Object().Parent()->name == name))
        return box->Object();
    throw std::runtime_error(Format("this race has no {0}", name));
  }

  // Brings the player's car up to the object, and drives on until it is so many metres past it.
  void DriveTo(const SceneObject& target, float past) {
    constexpr float runUp = 45, speed = 42;  // metres, m/s
    constexpr float glancing = 0.95f;        // metres by which it keeps off the wall beside the object
    const Vec3 forward = target.Forward(), right = target.Right();
    // Respawn points lie in the road's middle.
    const Ref<CarSpawnPoint> middle = CarSpawnPoint::GetSpawnPoint(target.Position(), 40, -1);
    // Signed distance from the object to the middle of the road along its right side. If the
    // middle is 3 metres to the right, the car aims 0.95 to the right of the object; if it is 0.4,
    // it aims at the middle. Without a respawn point near, it aims at the object.
    const float toMiddle = middle ? Dot(middle->Object().Position() - target.Position(), right) : 0;
    const Vec3 place = target.Position() + right * Clamp(toMiddle, -glancing, glancing);
    Race::ResetClientCar(PlayerContext::Player(), place - forward * runUp + Vec3::Up() * 0.5f,
                         Quat::LookAlong(forward));
    // Set after the reset, so that the car starts its run-up at full speed. The 45 metres take a
    // little over a second.
    Car().State().physics.forwardSpeed = speed;
    Car().Destructible()->SetUndamageable(true);
    // Clears the player's input at each update, so the car holds its line. Other cars keep theirs.
    const auto straight = CarController::onUpdateAI.Add(&Car(), [](CarController& car, float) {
      if (car.IsPlayer()) car.ClientInput().Clear();
    });
    // Gives the reset a few frames to take effect before the position is tested.
    Run(0.1f);
    // The distance is measured along the object's forward direction and is negative before it, so
    // a `past` of -12 stops 12 metres short. Losing the car also ends the wait, which is why the
    // pointer is tested again below.
    Until([&] { return !PlayerContext::Car() || Dot(Car().Object().Position() - place, forward) > past; });
    CarController::onUpdateAI.Remove(straight);
    if (PlayerContext::Car()) Car().Destructible()->SetUndamageable(false);
  }

  void HoldDrift(float seconds, const char* name) {
    // Sets the input anew at each update, so that nothing else can end the drift before both
    // pictures are taken.
    const auto hold = CarController::onUpdateAI.Add(&Car(), [](CarController& car, float) {
      if (!car.IsPlayer()) return;
      car.ClientInput().onSwipeDown = true;
      car.ClientInput().onRelease = false;
    });
    Save(name, seconds / 2);
    Save(name, seconds / 2);
    CarController::onUpdateAI.Remove(hold);
    // The callback is gone by now, so this release stays and lets the drift end.
    Car().ClientInput().onRelease = true;
  }

  void ScrapeWall() {
    const auto aside = CarController::onUpdateAI.Add(&Car(), [](CarController& car, float) {
      if (car.IsPlayer()) car.ClientInput().strafeValue = 60;
    });
    // Waits for the sparks themselves, as the time to reach a wall depends on where the car is.
    // Either kind will do, so the wall may be of metal or concrete.
    Until([] {
      return std::ranges::any_of(
          Car().Object().GetAllInChildren<CarSparksParticles>(), [](const Ref<CarSparksParticles>& sparks) {
            return sparks->Name() == "Metal sparks" || sparks->Name() == "Concrete sparks";
          });
    });
    Save("wall sparks", 0.07f);
    Save("wall sparks", 0.14f);
    // Only after both pictures, since the car must be pressed against the wall while they are
    // taken.
    CarController::onUpdateAI.Remove(aside);
  }

  // The opponent ahead is wrecked before the player's eyes.
  void Takedown() {
    // The race needs at least one opponent, as front() isn't guarded.
    const ParticipantPtr& bot = Race::Instance()->Opponents().front();
    Race::ResetClientCar(*bot, Car().Object().Position() + Car().Object().Forward() * 16 + Vec3::Up() * 0.5f,
                         Car().Object().Rotation());
    // With the same heading and speed, the opponent stays about 16 metres ahead until it is
    // wrecked.
    bot->currentCarController->State().physics.forwardSpeed = Car().State().physics.forwardSpeed;
    Run(0.4f);
    bot->currentCarController->Destructible()->ActivateShield(false);
    bot->currentCarController->DestroyCar();
    Save("explosion", 0.15f);
    Save("explosion", 0.3f);
  }

  // From a place beside the object, in its own axes, while the time stands still.
  void Photograph(const char* name, const SceneObject& subject, const Vec3& from) {
    constexpr float eyeLevel = 0.55f;  // metres above the object's origin
    SloMoManager::Instance()->Pause(*SloMoManager::Instance(), true);
    const Ref<CarCamera> chase = ActiveRenderingCamera()->Get<CarCamera>();
    // The chase camera would otherwise move the eye away from the pose given below.
    chase->SetEnabled(false);
    std::vector<Ref<Canvas>> hidden;
    // Only canvases that are on now are remembered, so those that were off before stay off
    // afterwards.
    for (const Ref<Canvas>& canvas : _world->FindAll<Canvas>())
      if (canvas->IsEnabled()) hidden.push_back(canvas);
    for (const Ref<Canvas>& canvas : hidden) canvas->SetEnabled(false);
    SceneObject& eye = ActiveRenderingCamera()->Object();
    // `from` is turned with the subject, so the same numbers show the same side of a car wherever
    // it stands. The eye then looks at a point slightly above the subject's origin.
    const Vec3 target = subject.Position() + subject.Up() * eyeLevel,
               place = subject.Position() + subject.Rotation() * from;
    eye.SetPose(place, Quat::LookAlong(target - place));
    Run(0.4f);
    Save(name);
    for (const Ref<Canvas>& canvas : hidden) canvas->SetEnabled(true);
    chase->SetEnabled(true);
    SloMoManager::Instance()->Pause(*SloMoManager::Instance(), false);
  }

  std::string _pictures;  // how the names of their files begin
  int _count = 0;
  std::unique_ptr<World> _world;
};

// The name picks a chapter on the command line and also begins its files' names. Without a choice
// they are played in this order.
constexpr std::pair<std::string_view, void (EffectSheet::*)()> chapters[] = {
    {"team", &EffectSheet::TeamRace}, {"rain", &EffectSheet::RainyRace},
    {"sun", &EffectSheet::SunnyRace}, {"wrecks", &EffectSheet::Wrecks},
    {"paints", &EffectSheet::Paints}, {"abilities", &EffectSheet::Abilities}};

}  // namespace
}  // namespace zr

int main(int count, char** arguments) try {
  if (count < 2) throw std::invalid_argument("usage: effect_sheet FOLDER [CHAPTER]");
  zr::Device::Open({800, 450, false, ""});
  // The third argument is read only if it was given. Comparing it with a string_view compares the
  // text and not the pointers.
  for (const auto& [name, play] : zr::chapters)
    if (count < 3 || name == arguments[2]) {
      // A new sheet for each chapter starts the numbers at 01 again. Its world is destroyed at the
      // end of the block, before the next chapter and before the device closes.
      zr::EffectSheet sheet(zr::Format("{0}/{1}", arguments[1], name));
      (sheet.*play)();
    }
  zr::Device::Close();
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
