#pragma once

#include "foundation/maths/filters.h"
#include "platform/scene/object.h"

namespace zr {

class CarController;

// Hides the jump of a corrected car. It sits on the car's node "geometry", keeps that node where it was drawn before the
// correction, and lets it glide back to its normal place on the body. Wheels and camera follow it.
class CarNetworkErrorCompensator : public Component {
 public:
  static constexpr float T = 0.15f;  // time constant of the glide, seconds

  static Ref<CarNetworkErrorCompensator> Create(CarController& car);  // none, and an error, without that node
  static void Destroy(Ref<CarNetworkErrorCompensator> compensator) {
    zr::Destroy(Ref<Component>(compensator));
  }

  void Apply();  // every frame
  // Before the car is moved there.
  void ReportRenderingError(const Vec3& serverPosition, const Quat& serverRotation);
  void SetActualPosition();  // back to the normal place at once

  // Takes a point of the car, in the car's frame, to where it is shown.
  const Matrix& ErrorCompensationMatrix() const { return _errorCompensationMatrix; }

  void OnEnabled() override;
  void OnDisabled() override { SetActualPosition(); }
  static void Describe(FieldTable&) {}

 private:
  ExpFilterVector3 _localPosition;  // as drawn; both filters aim at the normal pose
  ExpFilterQuaternion _localRotation{{}, T};
  Matrix _errorCompensationMatrix;
  Matrix _inverseNormalPose;
  bool _isInitialized = false;
  Vec3 _positionInitial;  // the node's normal local pose
  Quat _rotationInitial;
};

}  // namespace zr
