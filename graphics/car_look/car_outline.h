#pragma once

#include <memory>

#include "platform/content/resources.h"

namespace zr {

class CarController;
class CarVisual;
class MeshRenderer;

struct CarOutlineSettings : Asset {
  float thickness = 0.006f;  // share of the distance from the camera
  Color blueTeam, orangeTeam;

  static void Describe(FieldTable& table);
};

// In a multiplayer team race, draws a line in the team's colour round the body of every car but the player's own.
class CarOutline : public Component {
 public:
  std::shared_ptr<CarOutlineSettings> settings;

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table) { table.Field("settings", &CarOutline::settings); }

 private:
  void OnCompleteInitialization(CarController& car);
  void Initialize();
  void Build(MeshRenderer& body);

  Ref<CarVisual> _carVisual;
  Ref<MeshRenderer> _carPaintMeshRenderer;  // holds the outline's materials
  bool _hasStarted = false, _initialized = false;
};

}  // namespace zr
