/*
 * Renders sets with a car into textures, which the offer screen shows as pictures. A request turns
 * all sets off, finds the matching one, gives it a fresh texture of the wanted size and switches
 * it on. When an OfferSceneCar is enabled it picks the car, and OfferCarPlace borrows that car
 * from the shared pool. The car is altered for display, so it has to go back through ReleaseCar
 * before the place takes another.
 */
#include "ui/screens/offers/scene/offer_scenes.h"

#include "audio/cars/car_engine_sound_manager.h"
#include "audio/cars/car_sound_manager.h"
#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "graphics/car_look/car_visual.h"
#include "graphics/car_look/paint/car_paint.h"
#include "meta/offers/offer.h"
#include "platform/core/log.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/textures/texture.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/session/spawning/car_pool_temp.h"
#include "race/upward/looks/car_vfx.h"
#include "rendering/post/post_processor.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/platforms/garage_car_platform.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"

namespace zr {

template struct Registered<OfferCarPlace>;
template struct Registered<OfferScene>;
template struct Registered<OfferSceneCar>;
template struct Registered<OfferScenes>;

// --- the car's place ---

void OfferCarPlace::SetupCar(schema::CarBaseId carId) {
  // The former car goes back first. If the new one can't be created, the place stays empty and
  // doesn't keep a car that belongs to another offer.
  ReleaseCar();
  const std::shared_ptr<OwnedCar> car = OwnedCar::CreateServerCar(Profile::Server(), carId);
  if (!car) return LogError("Can't find car prefab for carId={0}", carId);

  CarController& shown = CarPoolTemp::Instance()->GetCar(car->BaseId());
  _carObj = shown.Object();
  GarageCarPlatform::SetCarPrefabComponentsEnable(*_carObj, false);
  _carObj->SetParent(_mark, false);
  // The pose and scale are reset because a car from the pool may still carry the values of its
  // last use.
  _carObj->SetLocalPose({}, {});
  _carObj->SetLocalScale(Vec3::One());

  _carVisual = _carObj->Get<CarVisual>();
  if (_carVisual) _carVisual->carPaint->Validate();
  Upward<CarVfx>::Get().SetDissolveActive(shown, true);
}

void OfferCarPlace::ReleaseCar() {
  _carVisual = {};
  // Emptying the member at the start makes a repeated call do nothing.
  const Ref<SceneObject> car = std::exchange(_carObj, {});
  if (!car) return;
  car->SetActive(false);  // Its driving parts must not wake up on the way to the pool.
  GarageCarPlatform::SetCarPrefabComponentsEnable(*car, true);
  // Undoes what DisableCarSound did to the engine sound, so that the next user of this pooled car
  // doesn't get a silent one.
  for (const auto& engine : car->GetAllInChildren<CarEngineSoundManager>(true)) engine->SetEnabled(true);
  // Without a pool the car just stays inactive under its mark. Otherwise it leaves the mark and
  // moves to the pool's scene, so that it no longer belongs to the set.
  if (const Ref<CarPoolTemp> pool = CarPoolTemp::Instance()) {
    car->SetParent({});
    pool->Object().InScene().MoveHere(*car);
    pool->ReleaseCar(*car);
  }
}

void OfferCarPlace::ValidateGraphics() {
  if (_carVisual) _carVisual->ApplySettings();
}

void OfferCarPlace::Describe(FieldTable& table) { table.Field("mark", &OfferCarPlace::_mark); }

// --- one set ---

void OfferScene::Initialize(float width, float height) {
  _postProcessor->useTargetCameraResolution = true;
  // Each opening makes a new texture for the size asked for, and the camera must be pointed at it
  // or it would go on drawing into the former one.
  _rendTexture = std::make_shared<RenderTexture>(ToInt(width), ToInt(height));
  _sceneCamera->target = _rendTexture;
  _sceneCamera->SetAspect(height / width);
}

void OfferScene::ChangeCar(schema::CarBaseId carId) {
  // A set may do without a car. The check also covers DisableCarSound, which uses the place
  // without one.
  if (!_carPlace) return;
  _carPlace->SetupCar(carId);
  // This has to follow SetupCar, because the sound components sit on the car that was just placed.
  DisableCarSound();
}

void OfferScene::DisableCarSound() {
  SetEnableComponentInChildrenSafety<CarEngineSoundManager>(_carPlace->Object(), false);
  SetEnableComponentInChildrenSafety<CarSoundManager>(_carPlace->Object(), false);
}

Routine OfferScene::StartSound() {
  // Two waits put the start of the sound two frames after the call.
  co_await NextFrame();
  co_await NextFrame();
  _carSound.Play();
}

void OfferScene::Describe(FieldTable& table) {
  using Self = OfferScene;
  table.Field("carPlace", &Self::_carPlace).Field("carSound", &Self::_carSound);
  table.Field("postProcessor", &Self::_postProcessor)
      .Field("graphicContaner", &Self::_graphicContaner, "none");
  table.Field("sceneCamera", &Self::_sceneCamera).Field("playerContextCar", &Self::_playerContextCar, "none");
}

void OfferSceneCar::OnEnabled() {
  const std::shared_ptr<Offer> offer = OfferSceneScreen::CurrentOffer();
  // The offer's car is used only if its data is found; otherwise the player's current car stands
  // on the set.
  const bool hasCar = offer && CarInfo::GetDataById(*offer->Status().carBaseId);
  _scene->ChangeCar(hasCar ? *offer->Status().carBaseId
                           : Profile::Instance()->Fleets().CurrentFleet().CurrentCar()->BaseId());
}

void OfferSceneCar::Describe(FieldTable& table) { table.Field("scene", &OfferSceneCar::_scene); }

// --- all sets ---

void OfferScenes::DisableAllScenes() {
  for (const SceneByOffer& entry : _scenes) SetActiveSafe(entry.scene, false);
  for (const SceneByTemplateOffer& entry : _scenesByTemplate) SetActiveSafe(entry.scene, false);
}

std::shared_ptr<RenderTexture> OfferScenes::OpenSceneAndGetTexture(const std::string& offerTemplate,
                                                                   float width, float height) {
  // Turning everything off first leaves at most one set on, and a set that is asked for twice in a
  // row is enabled anew, so its car is chosen again. Without a match all sets stay off and the
  // result is null, which the screen shows as no picture. The overload by type works the same way.
  DisableAllScenes();
  const auto* entry = FindEntry(_scenesByTemplate, &SceneByTemplateOffer::offerTemplate, offerTemplate);
  return GetSceneTexture(width, height, entry ? entry->scene : nullptr);
}

std::shared_ptr<RenderTexture> OfferScenes::OpenSceneAndGetTexture(schema::TOfferType type, float width,
                                                                   float height) {
  DisableAllScenes();
  const auto* entry = FindEntry(_scenes, &SceneByOffer::type, type);
  return GetSceneTexture(width, height, entry ? entry->scene : nullptr);
}

std::shared_ptr<RenderTexture> OfferScenes::GetSceneTexture(float width, float height,
                                                            Ref<OfferScene> scene) {
  if (!scene) return nullptr;
  scene->Initialize(width, height);
  // The camera gets its texture before the set wakes up. The graphics settings come last, because
  // enabling the set may have brought in another car, and they have to reach that one.
  scene->Object().SetActive(true);
  scene->ValidateGraphics();
  return scene->RendTexture();
}

void OfferScenes::SceneByOffer::Describe(FieldTable& table) {
  table.Field("type", &SceneByOffer::type).Field("scene", &SceneByOffer::scene);
}

void OfferScenes::SceneByTemplateOffer::Describe(FieldTable& table) {
  // As in the screen's own table, the key is "template", a word that C++ doesn't allow as a member
  // name.
  table.Field("template", &SceneByTemplateOffer::offerTemplate).Field("scene", &SceneByTemplateOffer::scene);
}

void OfferScenes::Describe(FieldTable& table) {
  table.Field("scenes", &OfferScenes::_scenes).Field("scenesByTemplate", &OfferScenes::_scenesByTemplate);
}

}  // namespace zr
