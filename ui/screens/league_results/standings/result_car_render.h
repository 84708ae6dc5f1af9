#pragma once

#include <memory>
#include <string>

#include "schema/enumerations/common.h"
#include "ui/widgets/car_render/car_render_view_controller.h"

namespace zr {

class Image;
class Texture;

// Takes the pictures of the cars on a league result. It lives in one of two small scenes that the result screens load
// on top of the race, each with a camera for every picture of its screen.
class CarRenderLeagueTeamResult : public Component {
 public:
  static Ref<CarRenderLeagueTeamResult> Instance();
  static bool IsLoading();

  // Nothing happens while one is there or on its way.
  static void LoadingSoloScene() { Load(soloScene); }
  static void LoadingTeamScene() { Load(teamScene); }

  // A scene that is still on its way is unloaded when it arrives.
  static void UnloadSoloScene() { Unload(soloScene); }
  static void UnloadTeamScene() { Unload(teamScene); }

  // None without a scene.
  static std::shared_ptr<Texture> RenderCar(int slot, schema::CarBaseId carBaseId,
                                            WheelsOrientation wheelsOrientation, Image& image);

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  static constexpr const char *soloScene = "CarRenderLeagueSoloResult",
                              *teamScene = "CarRenderLeagueTeamResult";

  static void Load(const std::string& sceneName);
  static void Unload(const std::string& sceneName);

  Ref<CarRenderViewController> _carViewTeamResult;
};

}  // namespace zr
