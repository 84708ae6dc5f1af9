#include "graphics/car_look/car_outline.h"

#include "graphics/car_look/car_visual.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<CarOutlineSettings>;
template struct Registered<CarOutline>;

void CarOutline::OnStarted() {
  _hasStarted = true;
  CarController::onCompleteInitialization.Add(this, &CarOutline::OnCompleteInitialization);
  Initialize();
}

void CarOutline::OnEnabled() {
  if (_hasStarted) Initialize();
}

// The pool switches a car on before it gets its next driver, who may be the player or of the other team.
void CarOutline::OnCompleteInitialization(CarController& car) {
  if (&car.Object() != &Object() || !IsActiveAndEnabled()) return;
  OnDisabled();
  Initialize();
}

void CarOutline::Initialize() {
  if (_initialized || !RaceEndController::IsMultiplayer() || !RaceEndController::IsTeamRace() || !settings)
    return;
  const Ref<Participant> driver = Get<CarController>()->Player();
  if (!driver || PlayerContext::IsPlayer(*driver)) return;
  _carVisual = Get<CarVisual>();
  const Ref<MeshRenderer> body =
      _carVisual ? _carVisual->carPaint->Object().GetInChildren<MeshRenderer>() : Ref<MeshRenderer>();
  if (driver->team == 0 || !body) return SetEnabled(false);

  if (!_carPaintMeshRenderer) Build(*body);
  // A pooled car may have changed teams since its outline was built.
  for (const std::shared_ptr<Material>& material : _carPaintMeshRenderer->materials)
    material->Set(Snid::Inst().outlineColor, driver->team == 1 ? settings->blueTeam : settings->orangeTeam);
  _carPaintMeshRenderer->Object().SetActive(true);
  _carVisual->carPaint->SetOutlineMaterial(_carPaintMeshRenderer->MaterialAt(0));
  _initialized = true;
}

// The copies of the body's materials bring its finishes and the noise of its dents along.
void CarOutline::Build(MeshRenderer& body) {
  MeshRenderer& outline = SceneObject::Create("Outline", body.Object()).Add<MeshRenderer>();
  outline.mesh = body.mesh;
  outline.detail = body.detail;  // both must turn coarse at the same distance
  outline.castsShadow = false;
  for (size_t i = 0; i < body.MaterialCount(); ++i) {
    Material& material = *outline.materials.emplace_back(body.MaterialAt(i)->Clone());
    material.shader = Shader::Find("CarPaintOutline");
    material.cull = Material::Cull::Front;
    material.order = 0;
    material.Set("_Thickness", settings->thickness);
  }
  _carPaintMeshRenderer = outline;
}

void CarOutline::OnDisabled() {
  if (_carPaintMeshRenderer) _carPaintMeshRenderer->Object().SetActive(false);
  if (_carVisual && _carVisual->carPaint) _carVisual->carPaint->SetOutlineMaterial(nullptr);
  // This also hides an outline of the wheels.
  if (_carVisual && _carVisual->carWheels) _carVisual->carWheels->SetOutlineMaterial(nullptr, nullptr, {});
  _initialized = false;
}

void CarOutline::OnDestroyed() {
  if (_carPaintMeshRenderer) Destroy(Ref(_carPaintMeshRenderer->Object()));
}

void CarOutlineSettings::Describe(FieldTable& table) {
  using T = CarOutlineSettings;
  table.Field("thickness", &T::thickness).Field("blueTeam", &T::blueTeam).Field("orangeTeam", &T::orangeTeam);
}

}  // namespace zr
