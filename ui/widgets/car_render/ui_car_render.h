#pragma once

#include <memory>
#include <string>

#include "foundation/time/late_callback.h"
#include "schema/enumerations/common.h"
#include "ui/widgets/car_render/car_render_view_controller.h"

namespace zr {

class Image;
class Texture;

// Takes pictures of cars for the menus. It lives in a small scene of its own, which is loaded on top of the others when
// it is first needed.
class UICarRender : public Component {
 public:
  static Ref<UICarRender> Instance();

  // Calls back once the renderer exists, at once if it does already. Nobody is called back if the scene fails to load.
  static void Prepare(const std::string& sceneName, LateCallback<> onComplete = {});
  // None without a renderer.
  static std::shared_ptr<Texture> RenderCar(int slot, schema::CarBaseId carBaseId,
                                            WheelsOrientation wheelsOrientation, Image& image);
  static void Unload();

  bool IsPrepared() const { return _prepared; }
  const std::string& SceneName() const { return _sceneName; }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  static Routine Load(std::string sceneName);

  Ref<CarRenderViewController> _carRenderViewController;
  bool _prepared = false;
  std::string _sceneName;
};

}  // namespace zr
