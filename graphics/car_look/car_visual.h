#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class CarGlass;
class CarPaint;
class CarVisualSettings;
class CarWheels;
class CarWindows;

// The entry to a car's appearance, on its root object. Cars of a world that isn't drawn have none.
class CarVisual : public Component {
 public:
  Ref<CarPaint> carPaint;
  Ref<CarWindows> carWindows;  // this and the next two may be missing
  Ref<CarWheels> carWheels;
  Ref<CarGlass> carGlass;
  bool forceValidate = false;  // applies the settings in the next frame

  const std::shared_ptr<CarVisualSettings>& Settings() const;  // this car's own
  void SetSettings(std::shared_ptr<CarVisualSettings> settings) const;

  void ApplyPreset(int presetId) const;  // nothing for an unknown one
  void ApplySettings() const;
  void CopyFrom(const CarVisual& source);

  void OnEnabled() override { forceValidate = true; }
  void OnFrame() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
