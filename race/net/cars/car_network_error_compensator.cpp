/*
 * Hides the jump of a car that the server corrects by displacing its "geometry" node.
 * ReportRenderingError puts the node back where it was seen, relative to the corrected pose, and
 * each Apply then advances the smoothing and updates the error matrix. OnEnabled must have run
 * once before, as it records the node's normal pose.
 */
#include "race/net/cars/car_network_error_compensator.h"

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"

namespace zr {

namespace {

// Searches depth first and returns the first match, or null when no node below has that name.
Ref<SceneObject> FindGeometry(const SceneObject& parent) {
  for (SceneObject* child : parent.Children()) {
    if (child->name == "geometry") return child;
    if (const Ref<SceneObject> found = FindGeometry(*child)) return found;
  }
  return {};
}

}  // namespace

Ref<CarNetworkErrorCompensator> CarNetworkErrorCompensator::Create(CarController& car) {
  if (const Ref<SceneObject> node = FindGeometry(car.Object()))
    return node->Add<CarNetworkErrorCompensator>();
  LogError("'geometry' node not found");
  return {};
}

void CarNetworkErrorCompensator::OnEnabled() {
  // The normal pose is recorded only at the first enabling, because at a later one the node may
  // still be displaced.
  if (!std::exchange(_isInitialized, true)) {
    _positionInitial = Object().LocalPosition();
    _rotationInitial = Object().LocalRotation();
    _inverseNormalPose = Inverse(Matrix::Pose(_positionInitial, _rotationInitial));
  }
  SetActualPosition();
}

void CarNetworkErrorCompensator::SetActualPosition() {
  // Before the first enabling the normal pose is unknown, and the node would be moved to a default
  // one.
  if (!_isInitialized) return;
  constexpr float positionStep = 0.005f, rotationStep = 0.001f;  // seconds
  _localPosition = {_positionInitial, T, positionStep};
  _localRotation = {_rotationInitial, T, rotationStep};
  _errorCompensationMatrix = {};
  Object().SetLocalPose(_positionInitial, _rotationInitial);
}

void CarNetworkErrorCompensator::Apply() {
  if (!IsActiveAndEnabled()) return;
  _localPosition.Apply(Time::Delta());
  _localRotation.Apply(Time::Delta());
  Object().SetLocalPose(_localPosition.Current(), _localRotation.Current());
  // At the normal pose the product is the identity, so the matrix holds only the displacement.
  _errorCompensationMatrix =
      Matrix::Pose(_localPosition.Current(), _localRotation.Current()) * _inverseNormalPose;
}

void CarNetworkErrorCompensator::ReportRenderingError(const Vec3& serverPosition,
                                                      const Quat& serverRotation) {
  if (!IsActiveAndEnabled()) return;
  // Expresses the node's present world pose in the frame of the server's pose. With the server at
  // x = 10 without rotation and the node at x = 12, the local x is 2, which keeps the node at 12
  // once its parent stands at 10. The node must therefore not have moved with the correction
  // before this call.
  const Quat toCar = Inverse(serverRotation);
  _localPosition.SetCurrent(toCar * (Object().Position() - serverPosition));
  _localRotation.SetCurrent(toCar * Object().Rotation());
  // A slow frame may hold another correction before the next Apply.
  Object().SetLocalPose(_localPosition.Current(), _localRotation.Current());
}

template struct Registered<CarNetworkErrorCompensator>;

}  // namespace zr
