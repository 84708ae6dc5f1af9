/*
 * Draws a car's wheels with one renderer and two materials, for the fixed and the spinning parts,
 * which take a matrix for each wheel. OnCreated binds the wheels and fills the constants, OnStep
 * records a roll angle per step, and OnBeforeRender turns the smoothed angles into matrices. Those
 * pass through a scratch buffer that the cars of a world share, so it must be filled right before
 * it is handed to a material.
 */
#include "graphics/car_look/wheels/car_wheels.h"

#include <algorithm>
#include <numeric>

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/driving/car_wheels_friction_vfx.h"
#include "graphics/car_look/renderer_hiding.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "race/car/physics/car_physics.h"
#include "race/car/physics/car_wheel_physics.h"
#include "race/session/scene/race.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<CarWheels>;

namespace {

struct WheelScratch {
  CarPaintSettings::SetupScratch staticConstants{CarWheels::StaticDetailCount},
      dynamicConstants{CarWheels::DynamicDetailCount};
  std::array<Matrix, CarWheels::WheelCount> setup;
  Matrix spare;
};

void SetMatrixRow(Matrix& matrix, size_t row, const Vec4& values) {
  matrix.m[0][row] = values.x, matrix.m[1][row] = values.y, matrix.m[2][row] = values.z,
  matrix.m[3][row] = values.w;
}

}  // namespace

// Keeps the window continuous where the angle wraps: a jump of more than half of UpperLimit moves
// the older values by a full UpperLimit towards the new one. The newest slot is written last,
// because the shift and the loop leave a stale value there.
void CarWheels::RollAngleFilter::Push(float radians) {
  const float jump = radians - _valuesFixedUpdate.back();
  std::shift_left(_valuesFixedUpdate.begin(), _valuesFixedUpdate.end(), 1);
  if (std::fabs(jump) > UpperLimit / 2)
    for (float& value : _valuesFixedUpdate) value += Sign(jump) * UpperLimit;
  _valuesFixedUpdate.back() = radians;
}

// Averages the window without its newest value and slides that average on by the share of a step;
// at a share of 1 the newest value has fully replaced the oldest.
float CarWheels::RollAngleFilter::Extrapolate(float shareOfStep) const {
  const float older = std::accumulate(_valuesFixedUpdate.begin(), _valuesFixedUpdate.end() - 1, 0.0f);
  return (older + (_valuesFixedUpdate.back() - _valuesFixedUpdate.front()) * shareOfStep) * Weight;
}

void CarWheels::OnCreated() {
  Init();
  for (size_t i = 0; i < WheelCount; ++i) {
    _wheels[i] = _batchTransforms[i]->Get<CarWheelPhysics>();
    // Starting from the present angle keeps the mean from sweeping up from 0.
    _rollAngles[i] = RollAngleFilter(_wheels[i] ? _wheels[i]->RollAngle() : 0);
  }
  if (!Race::Instance() || !_wheels[0]) return;
  _frictionVfx = Object().Add<CarWheelsFrictionVfx>();
  _frictionVfx->Init(_wheels);
}

void CarWheels::Init() {
  _meshRenderer = Get<MeshRenderer>();
  _materials = {_meshRenderer->MaterialAt(0), _meshRenderer->MaterialAt(1)};
  FillConstants(_materials);
  if (_outlineMaterials.fixed && _outlineMaterials.spinning) FillConstants(_outlineMaterials);
}

void CarWheels::FillConstants(const Materials& materials) const {
  WheelScratch& scratch = WorldState<WheelScratch>();
  CarPaintSettings::FillMaterialProperties(materials.fixed, scratch.staticConstants, _carPaintSettingsStatic);
  CarPaintSettings::FillMaterialProperties(materials.spinning, scratch.dynamicConstants,
                                           _carPaintSettingsDynamic);
  std::array<Vec4, WheelCount> rests;
  for (size_t i = 0; i < WheelCount; ++i)
    rests[i] = {_restPositions[i].x, _restPositions[i].y, _restPositions[i].z, wheelToFlip[i] ? -1.0f : 1.0f};
  materials.fixed->SetArray("_WheelRest", rests);
  materials.spinning->SetArray("_WheelRest", rests);
}

void CarWheels::OnEnabled() {
  ShowWheels(true);
  if (_frictionVfx) _frictionVfx->Activate();
}

void CarWheels::OnDisabled() {
  if (_frictionVfx) _frictionVfx->Deactivate();
  // The outline has a renderer of its own, so it is switched off separately.
  ShowOutline(false);
}

void CarWheels::OnStep() {
  // One value per step keeps the window evenly spaced, as Extrapolate assumes.
  for (size_t i = 0; i < WheelCount; ++i)
    if (_wheels[i]) _rollAngles[i].Push(_wheels[i]->RollAngle());
}

void CarWheels::OnBeforeRender(Camera&) {
  auto& matrices = WorldState<WheelScratch>().setup;
  for (size_t i = 0; i < WheelCount; ++i) matrices[i] = _batchTransforms[i]->LocalToWorld();
  // The fixed materials get the matrices before the roll is multiplied in, since the loop below
  // overwrites the same buffer.
  SetBatchData(*_materials.fixed);
  if (_outlineMaterials.fixed) SetBatchData(*_outlineMaterials.fixed);

  // Slow motion changes the length of a step, so it is read in every frame.
  const auto shareOfStep = static_cast<float>((Time::Now() - Time::StepNow()) / Time::Step());
  for (size_t i = 0; i < WheelCount; ++i) {
    // The roll is applied on the right, about the wheel's own x axis. That axis points the other
    // way on a flipped wheel, so the angle changes its sign.
    const float degrees = _rollAngles[i].Extrapolate(shareOfStep) * degreesPerRadian;
    matrices[i] =
        matrices[i] * Matrix::Pose({}, Quat::AngleAxis(wheelToFlip[i] ? -degrees : degrees, Vec3::Right()));
  }
  SetBatchData(*_materials.spinning);
  if (_outlineMaterials.spinning) SetBatchData(*_outlineMaterials.spinning);
}

// The inverse takes a point from its place in the resting car into the wheel's own frame, and the
// transform takes it from there to where the wheel is now.
Matrix CarWheels::RestToWorld(size_t wheel) const {
  return _batchTransforms[wheel]->LocalToWorld() *
         Inverse(Matrix::Pose(_restPositions[wheel], Quat::Euler(0, wheelToFlip[wheel] ? 180 : 0, 0)));
}

void CarWheels::ShowWheels(bool show) {
  if (!_wheels[0] && Object().GetInParents<CarPhysics>(true)) LogWarning("car wheels missing");
  for (const Ref<CarWheelPhysics>& wheel : _wheels) SetActiveSafe(wheel, show);
  // This precedes ShowOutline, which reads whether the wheel renderer is enabled.
  SetHidden(*_meshRenderer, HideReason::Wrecked, !show);
  ShowOutline(show);
  if (show) return;
  // Matrices of zeros collapse the outline to a point for whatever still draws with these
  // materials.
  WorldState<WheelScratch>().setup.fill(Matrix{{}});
  for (const std::shared_ptr<Material>& material : {_outlineMaterials.fixed, _outlineMaterials.spinning})
    if (material) SetBatchData(*material);
}

void CarWheels::ShowOutline(bool show) const {
  if (_outlineMeshRenderer) _outlineMeshRenderer->SetEnabled(show && _meshRenderer->IsEnabled());
}

void CarWheels::SetOutlineMaterial(std::shared_ptr<Material> staticMaterial,
                                   std::shared_ptr<Material> dynamicMaterial, Ref<MeshRenderer> renderer) {
  _outlineMaterials = {std::move(staticMaterial), std::move(dynamicMaterial)};
  // The old renderer is switched off while it is still the one held here.
  if (_outlineMeshRenderer != renderer) ShowOutline(false);
  _outlineMeshRenderer = renderer;
  ShowOutline(true);
}

void CarWheels::SetWheelsOrientation(WheelsOrientation orientation) {
  constexpr float steering = 20, camber = 4;  // degrees
  const float side = orientation == WheelsOrientation::Right  ? 1
                     : orientation == WheelsOrientation::Left ? -1
                                                              : 0;
  // Wheel 0 is turned round by 180 degrees, so its camber takes the opposite sign: for Right the
  // yaws are -160 and 20, and the cambers 4 and -4.
  _batchTransforms[0]->SetLocalRotation(Quat::Euler(0, side * steering - 180, side * camber));
  _batchTransforms[1]->SetLocalRotation(Quat::Euler(0, side * steering, -side * camber));
}

void CarWheels::SetBatchData(Material& material) {
  material.SetArray(Snid::Inst().batchData, WorldState<WheelScratch>().setup);
}

void CarWheels::SetBatchData2(Material& material) {
  material.Set(Snid::Inst().batchMatrix, WorldState<WheelScratch>().spare);
}

void CarWheels::SetCustomData(size_t wheel, const Vec4& values) {
  // The bottom row of a pose is otherwise 0, 0, 0, 1, so it can carry four extra values. They last
  // until OnBeforeRender refills the buffer.
  SetMatrixRow(WorldState<WheelScratch>().setup.at(wheel), 3, values);
}

void CarWheels::SetCustomData2(size_t wheel, const Vec4& values) {
  SetMatrixRow(WorldState<WheelScratch>().spare, wheel, values);
}

void CarWheels::InitDeltaAngles() {
  constexpr float degreesPerRollSpeed = 1.8907608f;  // what one radian a second turns in a frame of 33 ms
  // At 10 radians a second and half the time scale this gives 10 * 1.89 * 0.5, about 9.45 degrees.
  for (size_t i = 0; i < WheelCount; ++i)
    if (_wheels[i]) _deltaAngles[i] = _wheels[i]->RollSpeed() * degreesPerRollSpeed * Time::Scale();
}

void CarWheels::CopyFrom(const CarWheels& source) {
  // Measurements come from the source, while transforms and paint details are looked up by name
  // among this car's own objects.
  for (size_t i = 0; i < WheelCount; ++i)
    _batchTransforms[i] = GetFirstChildByNamePart(GetRoot(Object()), wheelToNodeName[i], true);
  _restPositions = source._restPositions;
  _wheelScales = source._wheelScales;
  _wheelsVertexCount = source._wheelsVertexCount;
  _carPaintSettingsStatic.clear();
  _carPaintSettingsDynamic.clear();
  // A material index other than 0 puts a detail with the spinning parts; a detail whose name is
  // not listed is left out.
  for (const Ref<CarPaintSettings>& detail : Object().GetAllInChildren<CarPaintSettings>(true))
    for (size_t i = 0; i < DetailCount; ++i)
      if (detail->Name() == detailToNodeName[i])
        (detailToMaterialIndex[i] ? _carPaintSettingsDynamic : _carPaintSettingsStatic).push_back(detail);
}

void CarWheels::Describe(FieldTable& table) {
  using T = CarWheels;
  table.Field("batchTransforms", &T::_batchTransforms).Field("restPositions", &T::_restPositions);
  table.Field("carPaintSettingsStatic", &T::_carPaintSettingsStatic)
      .Field("carPaintSettingsDynamic", &T::_carPaintSettingsDynamic);
  table.Field("wheelScales", &T::_wheelScales).Field("wheelsVertexCount", &T::_wheelsVertexCount);
  table.Field("wheelSpinSpeedForPreview", &T::_wheelSpinSpeedForPreview);
}

}  // namespace zr
