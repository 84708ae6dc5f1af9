/*
 * Starts and ends the scene in which a box is opened. Both setups free the garage's car, then
 * StartScene copies the scene's template and hands the callbacks to GiftManager, at once or as
 * soon as one exists. CleanUp must run between two boxes, since StartScene keeps an instance that
 * is still there.
 */
#include "ui/screens/unpack/screen/unpack_screen_scene_loader.h"

#include <utility>

#include "platform/content/resources.h"
#include "platform/core/log.h"
#include "platform/drawing/light.h"
#include "race/session/spawning/car_pool_temp.h"
#include "server/cars/car_info.h"
#include "ui/screens/garage/platforms/garage_platforms.h"

namespace zr {

namespace {

// The garage puts it back when it shows its platforms again.
void ReleaseGarageCar() {
  const Ref<GarageMainPlatform> platforms = GarageMainPlatform::Current();
  if (platforms && platforms->CurrentCarPlatform()) platforms->CurrentCarPlatform()->ReleaseCar();
}

}  // namespace

void UnpackScreenSceneLoader::SetupOpenCarBox(schema::CarBaseId car, const std::string& resource,
                                              GiftManager::Callbacks callbacks) {
  ReleaseGarageCar();
  const Ref<CarPoolTemp> pool = CarPoolTemp::Instance();
  if (pool) pool->PrewarmCar(car);
  const auto setCar = [car, callbacks](GiftManager& gift) {
    gift.SetCar(car, !CarInfo::IsBaseSkin(car), callbacks);
  };
  // Without a pool or a scene setCar never runs, so the completion is reported here and the
  // screen's steps still go on.
  if (!pool || !StartScene(resource, setCar)) callbacks.onCompleteShow();
}

void UnpackScreenSceneLoader::SetupMaterialBox(const std::string& resource,
                                               std::function<void()> onComplete) {
  ReleaseGarageCar();
  if (!StartScene(resource, [onComplete](GiftManager& gift) { gift.SetBox({.onDestroyBox = onComplete}); }))
    onComplete();
}

bool UnpackScreenSceneLoader::StartScene(const std::string& resource,
                                         std::function<void(GiftManager&)> setUp) {
  if (!_unpackingInstance) {
    const Ref<SceneObject> scene = Resources::LoadTemplate(resource);
    if (!scene) {
      LogError("Can't download resource {0}", resource);
      return false;
    }
    _unpackingInstance = Copy(scene);
  }
  _unpackingInstance->SetActive(true);
  Sun::RenewShadows();  // or the garage's would fall on the box for a moment, and the box's in the garage

  const auto start = [setUp = std::move(setUp)] {
    setUp(*GiftManager::Instance());
    GiftManager::Instance()->SetState(GiftManager::State::BOX);
  };
  // The manager may not exist until the copied scene wakes up; start then waits for it, and true
  // is returned all the same.
  GiftManager::Instance() ? start() : GiftManager::SetOnActivate(start);
  return true;
}

void UnpackScreenSceneLoader::CleanUp() {
  if (_unpackingInstance) {
    _unpackingInstance->SetActive(false);  // The next one may start in this frame.
    // The exchange empties the member at once, so HasScene is false even before the object is
    // gone.
    Destroy(std::exchange(_unpackingInstance, {}));
    Sun::RenewShadows();
    if (const Ref<CarPoolTemp> pool = CarPoolTemp::Instance()) pool->UnloadInactiveIfNeeded();
  }
  GiftManager::Clear();
}

}  // namespace zr
