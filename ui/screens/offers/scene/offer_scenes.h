#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/offers.h"
#include "sound/sound_event.h"

// The 3D sets of the offers. They lie in the scene "OfferTunnel", which the garage keeps loaded beside itself.
namespace zr {

class Camera;
class CarController;
class CarVisual;
class PostProcessor;
class RenderTexture;

// Shows one car, borrowed from the car pool with its driving parts switched off.
class OfferCarPlace : public Component {
 public:
  void SetupCar(schema::CarBaseId carId);
  void ReleaseCar();
  void OnBeforeUnloadScene() { ReleaseCar(); }
  void ValidateGraphics();

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _mark;  // the car stands on it

  Ref<SceneObject> _carObj;
  Ref<CarVisual> _carVisual;  // none in a world that isn't drawn
};

// A set whose camera draws into a texture.
class OfferScene : public Component {
 public:
  void Initialize(float width, float height);  // pixels; the picture has to be square, or it is distorted
  void ValidateGraphics() { _carPlace->ValidateGraphics(); }
  void ChangeCar(schema::CarBaseId carId);
  void DisableCarSound();

  Ref<Camera> GetCamera() const { return _sceneCamera; }
  const std::shared_ptr<RenderTexture>& RendTexture() const { return _rendTexture; }

  void OnEnabled() override { StartRoutine(StartSound()); }
  void OnStarted() override { DisableCarSound(); }
  void OnDisabled() override { _carSound.Stop(); }
  static void Describe(FieldTable& table);

 private:
  Routine StartSound();

  // --- settings ---
  Ref<OfferCarPlace> _carPlace;
  SoundEvent _carSound{"menu_car_offer_loop"};
  Ref<PostProcessor> _postProcessor;
  Ref<SceneObject> _graphicContaner;
  Ref<Camera> _sceneCamera;
  Ref<CarController> _playerContextCar;

  // --- state ---
  std::shared_ptr<RenderTexture> _rendTexture;
};

// Whenever its set is shown, puts the car on it that the open offer is about, or else the player's own.
class OfferSceneCar : public Component {
 public:
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<OfferScene> _scene;
};

// Finds the set of an offer's type or of a super offer's template. One is shown at a time.
class OfferScenes : public SingletonDestructible<OfferScenes> {
 public:
  struct SceneByOffer {
    schema::TOfferType type = {};
    Ref<OfferScene> scene;

    static void Describe(FieldTable& table);
  };
  struct SceneByTemplateOffer {
    std::string offerTemplate;
    Ref<OfferScene> scene;

    static void Describe(FieldTable& table);
  };

  // Null when there is no such set.
  std::shared_ptr<RenderTexture> OpenSceneAndGetTexture(const std::string& offerTemplate, float width,
                                                        float height);
  std::shared_ptr<RenderTexture> OpenSceneAndGetTexture(schema::TOfferType type, float width, float height);
  static std::shared_ptr<RenderTexture> GetSceneTexture(float width, float height, Ref<OfferScene> scene);
  void DisableAllScenes();

  void OnCreated() override { Init(); }
  static void Describe(FieldTable& table);

 private:
  std::vector<SceneByOffer> _scenes;
  std::vector<SceneByTemplateOffer> _scenesByTemplate;
};

}  // namespace zr
