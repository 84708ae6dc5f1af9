#pragma once

#include <memory>

#include "schema/enumerations/common.h"
#include "ui/widgets/car_render/car_render_view_controller.h"

namespace zr {

class Image;
class Material;
class RenderTexture;
class Texture;

// Takes one picture of a car through the stage's current camera, as large as the image that then shows it and clear
// around the car. The car is drawn on white and on black: where the two pictures differ, the background shows through.
// The texture belongs to the caller. Without a car it is blank and the image stays as it is.
class CarRenderRuntime {
 public:
  static std::shared_ptr<Texture> LoadbyBaseId(schema::CarBaseId baseId, WheelsOrientation wheels,
                                               CarRenderViewController& stage, Image& image);
  static std::shared_ptr<Texture> LoadByCarPrefab(Ref<SceneObject> prefab, WheelsOrientation wheels,
                                                  CarRenderViewController& stage, Image& image);

 private:
  using Picture = std::shared_ptr<RenderTexture>;

  CarRenderRuntime(Ref<SceneObject> prefab, WheelsOrientation wheels, CarRenderViewController& stage,
                   Image& image);

  static Material& InitMaterial();
  void CreateRenderTexture();
  void SelectCar(Ref<SceneObject> prefab, WheelsOrientation wheels);
  void RenderCar();
  void RenderCarToTexture();
  void ApplyRender(Camera& camera);
  void EnableShadow(bool on);
  void EnableBody(bool on);
  static Picture FastRender(Camera& camera, const Color& background, int width, int height);
  static void CombineTwoTexture(Picture main, Picture mask, Picture combine);
  static void RenderQuad(Picture source, Picture target);
  void Release();

  CarRenderViewController& _carRender;
  Image& _rawImage;
  Ref<Camera> _camera;
  Picture _texture;
  Ref<SceneObject> _carObject;
};

}  // namespace zr
