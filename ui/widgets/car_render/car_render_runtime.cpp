/*
 * Photographs a car into a texture with a transparent background. The constructor does the whole
 * job in order: it clears the stage, makes the texture, places the car, renders it twice, combines
 * the results and gives the image its sprite. The caller must have chosen the stage's camera
 * before, because the constructor takes the current one. The picture is complete when the loading
 * call returns, and the stage is empty and hidden again.
 */
#include "ui/widgets/car_render/car_render_runtime.h"

#include <algorithm>
#include <utility>

#include "graphics/car_factory/car_templates.h"
#include "graphics/car_look/shadow/car_projected_shadow.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/shaders/plain_alpha_scope.h"
#include "server/cars/car_info.h"
#include "ui/screens/startup/init_manager.h"

namespace zr {

std::shared_ptr<Texture> CarRenderRuntime::LoadbyBaseId(schema::CarBaseId baseId, WheelsOrientation wheels,
                                                        CarRenderViewController& stage, Image& image) {
  return LoadByCarPrefab(CarTemplates::LoadLook(CarInfo::GetPrefabById(ToText(baseId))), wheels, stage,
                         image);
}

std::shared_ptr<Texture> CarRenderRuntime::LoadByCarPrefab(Ref<SceneObject> prefab, WheelsOrientation wheels,
                                                           CarRenderViewController& stage, Image& image) {
  // The object is a temporary that has finished its work once constructed; only the texture
  // outlives this line.
  return CarRenderRuntime(prefab, wheels, stage, image)._texture;
}

CarRenderRuntime::CarRenderRuntime(Ref<SceneObject> prefab, WheelsOrientation wheels,
                                   CarRenderViewController& stage, Image& image)
    : _carRender(stage), _rawImage(image), _camera(stage.GetCamera()) {
  // A car left on the stage by an earlier user would otherwise get into this picture.
  _carRender.ResetCar();
  InitMaterial();
  CreateRenderTexture();
  SelectCar(prefab, wheels);
}

Material& CarRenderRuntime::InitMaterial() {
  // The local type serves as the key of the world's state, so later pictures share one material
  // instead of making their own.
  struct Combining {
    std::shared_ptr<Material> material = Material::ForScreen(Shader::Find("Hidden/CombineCarTextures"));
  };
  return *WorldState<Combining>().material;
}

void CarRenderRuntime::CreateRenderTexture() {
  constexpr float lowMemoryShare = 0.6f;
  // An image of 200 by 100 gives a texture of 120 by 60 on a device with little memory. The lower
  // bound of 1 keeps an image without area from asking for an empty texture.
  const Vec2 size = _rawImage.Area().Size() * (InitManager::IsLowMemoryDevice() ? lowMemoryShare : 1.0f);
  _texture = std::make_shared<RenderTexture>(std::max(1, ToInt(size.x)), std::max(1, ToInt(size.y)));
}

void CarRenderRuntime::SelectCar(Ref<SceneObject> prefab, WheelsOrientation wheels) {
  _carObject = _carRender.InitCarByPrefab(prefab, wheels);
  // The steps from here on use _carObject unchecked, so this test is what guards them.
  if (_carObject) RenderCar();
}

void CarRenderRuntime::RenderCar() {
  // RenderCarToTexture switches the image on again, even if it was off before the picture was
  // asked for.
  _rawImage.SetEnabled(false);
  RenderCarToTexture();
  Release();
}

void CarRenderRuntime::RenderCarToTexture() {
  {
    // The braces end the scope right after the pictures are combined, so that it doesn't affect
    // later drawing.
    const PlainAlphaScope plainAlpha;
    ApplyRender(*_camera);
  }
  _carRender.ResetCar();
  // The camera would otherwise hold on to the last target and go on drawing into it.
  _camera->target = nullptr;
  _rawImage.SetEnabled(true);
}

void CarRenderRuntime::ApplyRender(Camera& camera) {
  EnableShadow(true);
  EnableBody(true);
  // The two renders may differ in nothing but the background. A pixel half covered by mid grey is
  // 0.75 on white and 0.25 on black; the difference of 0.5 is the share of background. An opaque
  // pixel is equal in both, an empty one differs by 1.
  const Picture onWhite = FastRender(camera, {1, 1, 1, 1}, _texture->Width(), _texture->Height());
  const Picture onBlack = FastRender(camera, {0, 0, 0, 1}, _texture->Width(), _texture->Height());
  CombineTwoTexture(onBlack, onWhite, _texture);
  // The camera's target is still onBlack at this point, so nothing may be rendered before
  // RenderCarToTexture clears it.
  onWhite->Release();
  onBlack->Release();
  _rawImage.sprite = std::make_shared<Sprite>(_texture);
}

void CarRenderRuntime::EnableShadow(bool on) {
  const Ref<CarProjectedShadow> shadow = _carObject->GetInChildren<CarProjectedShadow>(true);
  if (!shadow) return;
  shadow->EnableShadowForTextureRender();
  shadow->Object().SetActive(on);
}

void CarRenderRuntime::EnableBody(bool on) {
  if (const Ref<SceneObject> body = _carObject->Find("geometry/carbody")) body->SetActive(on);
}

CarRenderRuntime::Picture CarRenderRuntime::FastRender(Camera& camera, const Color& background, int width,
                                                       int height) {
  constexpr int samples = 4;
  camera.clear = Camera::Clear::Color;
  camera.background = background;
  // A new target for each call keeps the picture on black from overwriting the one on white.
  camera.target = std::make_shared<RenderTexture>(width, height, true, samples);
  camera.Render();
  return camera.target;
}

// The roles are fixed: main is the picture on black and mask the one on white.
void CarRenderRuntime::CombineTwoTexture(Picture main, Picture mask, Picture combine) {
  InitMaterial().Set("_MaskTex", std::move(mask));
  RenderQuad(std::move(main), std::move(combine));
  Immediate::SetTarget(nullptr);
}

// The material doesn't blend, so the target needs no clearing.
void CarRenderRuntime::RenderQuad(Picture source, Picture target) {
  Immediate::Blit(std::move(source), std::move(target), InitMaterial());
}

void CarRenderRuntime::Release() {
  _carRender.ResetCar();
  _carObject = {};
}

}  // namespace zr
