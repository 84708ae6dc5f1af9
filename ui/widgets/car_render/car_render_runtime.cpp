#include "ui/widgets/car_render/car_render_runtime.h"

#include "graphics/car_factory/car_templates.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/rectangle.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/texture.h"
#include "server/cars/car_info.h"
#include "ui/framework/icons/model_painter.h"
#include "ui/screens/startup/init_manager.h"

namespace zr {

std::shared_ptr<Texture> CarRenderRuntime::LoadbyBaseId(schema::CarBaseId baseId, WheelsOrientation wheels,
                                                        CarRenderViewController& stage, Image& image) {
  return LoadByCarPrefab(CarTemplates::LoadLook(CarInfo::GetPrefabById(ToText(baseId))), wheels, stage,
                         image);
}

std::shared_ptr<Texture> CarRenderRuntime::LoadByCarPrefab(Ref<SceneObject> prefab, WheelsOrientation wheels,
                                                           CarRenderViewController& stage, Image& image) {
  constexpr float lowMemoryShare = 0.6f;
  const Vec2 size = image.Area().Size() * (InitManager::IsLowMemoryDevice() ? lowMemoryShare : 1.0f);
  const int width = std::max(1, ToInt(size.x)), height = std::max(1, ToInt(size.y));
  stage.ResetCar();
  const Ref<SceneObject> car = stage.InitCarByPrefab(prefab, wheels);
  if (!car) return std::make_shared<Texture>(width, height);

  const Vec3 angles = (Inverse(car->Rotation()) * stage.GetCamera()->Object().Rotation()).EulerAngles();
  std::shared_ptr<Texture> texture =
      PaintModel(*car, {.yaw = angles.y, .pitch = angles.x}, width, height).ToTexture();
  stage.ResetCar();
  image.sprite = std::make_shared<Sprite>(texture);
  image.SetEnabled(true);
  return texture;
}

}  // namespace zr
