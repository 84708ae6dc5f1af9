/*
 * Colours a car's trail and particles for its team and fades them by where the car stands in the
 * view. OnCreated stores the authored colours, Init derives the starting colours for one car from
 * them, and OnFrame scales the alpha of those through a filter. Init must run before frames have
 * an effect, and again after the object was disabled, since that drops the car.
 */
#include "graphics/car_fx/driving/car_trails.h"

#include "foundation/scenes/destroy_for_server.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "platform/particles/trail_renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"
#include "race/upward/looks/race_cameras.h"

namespace zr {

template struct Registered<CarTrailsController>;
template struct Registered<CarTrailController>;

// CarTrailController inherits this, so a single trail also switches itself off where there is no
// race.
void CarTrailsController::OnStarted() {
  if (!Race::Instance()) Object().SetActive(false);
}

void CarTrailController::OnCreated() {
  if (DestroyForServer(*this)) return;
  if (!_particles) _particles = Get<ParticleSystem>();
  if (!_trail) _trail = Get<TrailRenderer>();
  // The authored colours must be read before Init overwrites them in the renderer.
  if (_trail) _trailColorGradientInitial = _trail->colorGradient;
  if (_particles) _particleStartColorAuthored = _particles->startColor.color;
}

void CarTrailController::Init(CarController& car) {
  _car = car;
  const int team = _useTeamColors && car.Player() ? car.Player()->team : 0;
  // Teams other than 1 and 2, a car without a player and a trail without team colours keep the
  // authored colours.
  const Color* teamColor = team == 1 ? &_teamBlueColor : team == 2 ? &_teamOrangeColor : nullptr;
  _particleStartColorInitial = teamColor ? *teamColor : _particleStartColorAuthored;
  if (_trail) {
    // Restored first, so that no colour of an earlier team remains. The team then replaces the
    // colour keys, while the alpha keys keep their authored shape.
    _trail->colorGradient = _trailColorGradientInitial;
    if (teamColor)
      for (GradientColorKey& key : _trail->colorGradient.colorKeys) key.color = *teamColor;
  }
  Apply(1);
}

void CarTrailController::OnFrame() {
  constexpr float hiddenWithin = 3, fadesOver = 10;  // degrees from the middle of the view
  const Ref<SceneObject> camera = Upward<RaceCameras>::Get().CurrentCameraObject();
  if (!_car || !camera) return;
  const float angle = Angle(camera->Forward(), _car->Object().Position() - camera->Position());
  // Gives 0 up to 3 degrees, 0.5 at 8 and 1 from 13 on. The filter then smooths the change over
  // time.
  _alphaFilt.desired = Clamp01((angle - hiddenWithin) / fadesOver);
  _alphaFilt.Apply(Time::Delta());
  Apply(_alphaFilt.current);
}

// Scales the stored alpha and not the current one, since a product taken anew each frame would
// shrink towards zero. A key stored as 0.8 shows 0.4 at alpha 0.5, however often this runs.
void CarTrailController::Apply(float alpha) const {
  if (_trail)
    for (size_t i = 0; i < _trail->colorGradient.alphaKeys.size(); ++i)
      _trail->colorGradient.alphaKeys[i].alpha = _trailColorGradientInitial.alphaKeys[i].alpha * alpha;
  Color color = _particleStartColorInitial;
  color.a *= alpha;
  if (_particles) _particles->startColor = color;
}

void CarTrailController::Describe(FieldTable& table) {
  using T = CarTrailController;
  table.Field("particles", &T::_particles);
  table.Field("trail", &T::_trail);
  table.Field("useTeamColors", &T::_useTeamColors);
  table.Field("teamBlueColor", &T::_teamBlueColor);
  table.Field("teamOrangeColor", &T::_teamOrangeColor);
}

}  // namespace zr
