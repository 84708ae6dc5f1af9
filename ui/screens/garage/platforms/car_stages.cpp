/*
 * Switches two small sets on and off together with the car on their platforms. SetCar reveals the
 * set and hands the car to the platform; ResetCar takes the car off first and then hides the set.
 * Init hides the set as well, so a SetCar or Show has to come before anything is seen.
 */
#include "ui/screens/garage/platforms/car_stages.h"

#include "foundation/objects/object_extensions.h"
#include "platform/drawing/camera.h"
#include "server/profile/profile.h"

namespace zr {

template struct Registered<GarageResultController>;
template struct Registered<GarageResultCameras>;
template struct Registered<CarViewController>;

void GarageResultController::SetCar(const GarageCarPlatform::CarPtr& car, bool dissolveEffect) {
  // Null changes nothing: a set that is showing a car keeps it.
  if (!car) return;
  Show();
  _carPlatform->Reset(car, dissolveEffect);
}

// If the lookup gives null, the overload above leaves the set as it was. A car set by its id
// always gets the dissolve effect.
void GarageResultController::SetCar(std::string_view carId) { SetCar(Profile::GetCarById(carId), true); }

void GarageResultController::ResetCar() {
  // Taken off before hiding, so the platform is already empty when Show brings the set back.
  _carPlatform->ReleaseCar();
  Hide();
}

void GarageResultController::SetShown(bool shown) {
  SetActiveSafe(_garageEnvironment, shown);
  SetActiveSafe(_graphicsContainer, shown);
  SetActiveSafe(_carPlatform, shown);
}

void GarageResultController::Init() {
  SingletonDestructible::Init();
  Hide();
}

void GarageResultController::Describe(FieldTable& table) {
  using T = GarageResultController;
  table.Field("camera", &T::camera).Field("carPlatform", &T::_carPlatform);
  table.Field("graphicsContainer", &T::_graphicsContainer).Field("garageEnvironment", &T::_garageEnvironment);
}

void GarageResultCameras::Describe(FieldTable& table) {
  using T = GarageResultCameras;
  table.Field("upgradeScreenCamera", &T::upgradeScreenCamera)
      .Field("resultScreenCamera", &T::resultScreenCamera);
  table.Field("garageGraphicsContainer", &T::garageGraphicsContainer);
}

void CarViewController::SetCar(std::string_view carId) {
  Show();
  // The platform's defaults apply here: dissolve effect on, wheels turned right. A null car
  // empties the platform, because Reset releases the former one before it looks at the new.
  _carPlatform->Reset(Profile::GetCarById(carId));
}

void CarViewController::ResetCar() {
  _carPlatform->ReleaseCarNoPool();
  Hide();
}

void CarViewController::SetShown(bool shown) {
  SetActiveSafe(_garageEnvironment, shown);
  SetActiveSafe(_graphicsContainer, shown);
  SetActiveSafe(_carPlatform, shown);
}

void CarViewController::Init() {
  SingletonDestructible::Init();
  Hide();
}

void CarViewController::Describe(FieldTable& table) {
  using T = CarViewController;
  table.Field("camera", &T::_camera).Field("carPlatform", &T::_carPlatform);
  table.Field("graphicsContainer", &T::_graphicsContainer).Field("garageEnvironment", &T::_garageEnvironment);
}

}  // namespace zr
