#pragma once

#include <memory>
#include <vector>

#include "platform/scene/object.h"
#include "race/track/road_surface_type.h"

namespace zr {

class CarController;
class Image;
class Label;
class Sprite;

// A dial that fills up to the car's top speed, and the speed in miles per hour. Either may be left out.
class HUDSpeedometer : public Component {
 public:
  static constexpr float fillStart = 0.14f, fillEnd = 0.868f;  // of the dial, at rest and at top speed

  Ref<Image> speedImage;
  Ref<Label> speedText;

  static float AdaptToUI(float shareOfTopSpeed) { return LerpUnclamped(fillStart, fillEnd, shareOfTopSpeed); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  float _lastSpeedValue = 0;  // km/h
};

// The speed in miles per hour. On ground that doesn't suit the car it changes its colour, shakes, glows and shows an
// icon.
class HUDSpeedometerV2 : public Component {
 public:
  enum class State { Default, SurfaceMinor, SurfaceMajor, AlertMine, AlertLightning };
  struct SurfaceSettings {
    RoadSurfaceType type = RoadSurfaceType::None;
    float carFlotationMin = 0, carFlotationMax = 0;  // whole numbers; the upper end is left out
    static void Describe(FieldTable& table);
  };
  struct Settings {
    State state = State::Default;
    int priority = 0;  // lower ones are tried first
    std::shared_ptr<Sprite> icon;
    Color color;
    float effectValue = 0;  // strength of shake and glow
    std::vector<SurfaceSettings> surfaceSettings;

    bool Matches(const CarController& car) const;
    static void Describe(FieldTable& table);
  };

  std::vector<Settings> settings;  // one of them for Default
  Ref<Label> speedTxt;
  Ref<Image> stateIcon;
  Vec2 intensity{15, 3};                           // canvas units of shake for an effect of 1
  float bloomIntensity = 16, bloomRandomness = 4;  // how far the digits' rim takes on their colour

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void SetSpeed(const CarController& car);
  void SetState(const CarController& car);
  void ApplySettings(const Settings& entry);
  void ApplyEffect(float strength) const;

  int _speedPrevious = -1;
  State _statePrevious = State::Default;
  Color _rimColor;  // of the digits at rest
};

}  // namespace zr
