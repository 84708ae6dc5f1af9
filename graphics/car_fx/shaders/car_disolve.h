#pragma once

#include <functional>

#include "graphics/car_fx/shaders/car_effects_utils.h"
#include "platform/content/resources.h"

namespace zr {

class CarController;
class VFXParticlesController;

// Heights are metres above the car's origin, and what lies above the line is cut away.
struct DissolveSettings : Asset {
  std::shared_ptr<Texture> noiseTexture;  // the effect doesn't start without one
  float noizeSpeed = 1;                   // phase for each second
  float noiseScale = 1;                   // repeats for each metre
  Color color{0, 0, 0, 0};                // of the line
  float lineWidth = 0.1f;
  float curveTimeScale = 1;  // effect time for each second
  float lineHeightAtStart = -0.3f, lineHeightAtEnd = 0.9f;
  float shadowAlphaAtStart = 0, shadowAlphaAtEnd = 1;
  float relativeTurnOffTime = 1;    // effect time at which it completes
  Ref<VFXParticlesController> vfx;  // played once when the effect time passes 0; may be none

  float TimeDuration() const { return relativeTurnOffTime / curveTimeScale; }  // seconds
  static void Describe(FieldTable& table);
};

// Plays the particles of one dissolve, once.
class VFXHolder {
 public:
  void Step(Ref<VFXParticlesController> prototype, SceneObject& car);
  void Reset();

 private:
  Ref<VFXParticlesController> _vfxInstance;
  bool _started = false;
};

// Shows a car, or takes it away, by a glowing line that sweeps along its up axis. Switching it on starts it.
class CarDisolve : public CarShaderEffect {
 public:
  std::shared_ptr<DissolveSettings> settings;
  bool turnOffAtTheEnd = false;  // the car stays hidden afterwards, until ResetMesh

  void EnableEffect(float delaySeconds, std::function<void()> onComplete = {});
  void FadeOut(std::shared_ptr<DissolveSettings> fadeOut);
  void ResetMesh();  // undoes a fade-out
  bool HasFadedOut() const { return turnOffAtTheEnd && !IsEnabled(); }
  void Rehearse(bool dissolves);  // draws the car unseen, with the effect or without

  void InitializeManualControl();  // the car stays hidden until SetTime is called
  void SetTime(float seconds, bool onlyIfNotSet);
  float TimeDuration() const { return settings ? settings->TimeDuration() : 0; }

  void OnEnabled() override { Restart(); }
  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Restart();
  void Advance();
  void RenewShadow() const;
  void ShowCar(bool shown) const;
  void SetShadowAlpha(float alpha) const;

  float _delay = 0;  // seconds from a start to the effect time 0
  bool _awaitsFirstFrame = false;
  VFXHolder _vfxHolder;
  Ref<MeshRenderer> _shadow;
  std::function<void()> _onComplete;
  std::shared_ptr<DissolveSettings> _settingsBeforeFadeOut;
};

// Starts and stops the dissolve of a car that has one.
class CarDisolveEffect {
 public:
  void SetActive(CarController& car, bool state) const { state ? Start(car) : Stop(car); }
  void Start(CarController& car) const;
  void Stop(CarController& car) const;
};

// How cars fade out in its scene.
class CarDissolveDefaults : public Component {
 public:
  static void PlayFadeOutFor(CarController& car);
  static void LogMissing();

  void OnCreated() override { _instance = this; }
  static void Describe(FieldTable& table);

 private:
  static inline Ref<CarDissolveDefaults> _instance;

  std::shared_ptr<DissolveSettings> _fadeOut;
};

}  // namespace zr
