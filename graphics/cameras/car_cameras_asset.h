#pragma once

#include <vector>

#include "platform/content/resources.h"
#include "platform/maths/curve.h"
#include "platform/scene/routine.h"
#include "race/upward/looks/race_cameras.h"
#include "schema/enumerations/common.h"

namespace zr {

class CarCamera;

struct CameraByType {
  TypeCarCamera type = TypeCarCamera::Race;
  Ref<SceneObject> cameraPrefab;    // has a CarCamera on itself or below
  Curve fadeInCurve;                // used when the type is selected with a fade
  std::vector<std::string> scenes;  // in which the entry counts; empty: all
  static void Describe(FieldTable& table);
};

// The cameras of a race by type, and the one that exists now. Selecting a type destroys the current camera and makes
// the new one, inactive: the race attaches it to the player's car and shows it.
class CarCamerasAsset : public Asset {
 public:
  static inline bool ShowRearMirror = false;   // of the race's display
  static inline bool UseActionCamera = false;  // the chase camera looks held by hand

  static TypeCarCamera currentCameraType();  // outlives races
  static Ref<CarCamera> CurrentCamera();

  // Nothing when a camera of this type is there already. With the fade it blends over from the pose that the old one
  // last computed.
  void SelectCamera(TypeCarCamera type, bool selectWithFadeIn);
  // A marker that hides again after so many scaled seconds.
  void ShowCursorRTS(const Vec3& position, float seconds);

  static void Describe(FieldTable& table);

 private:
  const CameraByType& GetCameraByType(TypeCarCamera type) const;
  bool NeedToUseTruckCamera(TypeCarCamera type) const;
  static Ref<CarCamera> SpawnCarCamera(Ref<SceneObject> prefab);
  void ReleaseCamera();

  static Ref<CarCamera> _currentCamera;  // one for the process

  std::vector<CameraByType> _cameras;
  Ref<SceneObject> _prefabCursorRTS;
  Ref<SceneObject> _truckMainCamera;                  // replaces the chase camera behind trucks
  std::vector<schema::CarModel> _carsForTruckCamera;  // car models that are filmed like trucks

  Ref<SceneObject> _currentCursorRTS;
  Routine _coroutineArrow;  // hides the marker
};

}  // namespace zr
