#pragma once

#include <string_view>

#include "race/creatures/common/bite.h"

namespace zr {

class Animator;
class GiantGatorVolume;
class ParticleSystem;

// The gator that lies in wait and swallows whatever enters one of its two bite volumes. While it bites, every other car
// that drives into its head is destroyed too. It reports through GiantGatorEvents.
class GiantGatorV2 : public Component {
 public:
  class BiteFsm : public Living {
   public:
    enum class State { IDLE, LAUNCH, ATTACH_CAR, PROCESS, RESPAWN };

    struct Data : BiteSettings {
      Ref<GiantGatorVolume> biteVolume1, biteVolume2;  // each has an animation of its own
      Ref<GiantGatorVolume> destroyVolume;             // active only during a bite
      Ref<ParticleSystem> explosionVfx;                // kept switched off
      Ref<Animator> biteAnim;
      Ref<SceneObject> carAnchor;  // in the mouth
      Ref<SceneObject> body;       // where the sounds play
      float destroyDelay = 1;      // seconds from the start of the bite
      static void Describe(FieldTable& table);
    };

    void Setup(Data& settings, Bite::Callback onCarDestroyed);  // the settings have to outlive it
    void Start(CarController& victim, int animationIndex);      // 1 or 2
    void Process(float dt);
    void Reset();
    State CurrentState() const { return _state; }

   private:
    static constexpr std::string_view bite1Anim = "Bite", bite2Anim = "Bite2";
    static constexpr float carAnchorTime = 0.35f;  // seconds

    void ProcessSound();
    void ProcessDestructionVolume();
    void AttachCar();
    void ProcessCarBiteAnchor();
    void OnDestroyEnter(CarController& car);
    void ShowBiteVolumes(bool show);

    Data* _settings = nullptr;
    Bite _bite;
    State _state = State::IDLE;
    float _t = -1;               // seconds since the bite started; -1 while idle
    Vec3 _initialLocalPosition;  // of the victim below the anchor
    Quat _initialLocalRotation;
    std::string_view _desiredAnim;
    bool _enableCarLerp = false;
  };

  BiteFsm::Data biteSettings;

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override { biteSettings.StopSounds(); }
  static void Describe(FieldTable& table);

 private:
  void OnBiteVolume1Enter(CarController& car) { _biteFsm.Start(car, 1); }
  void OnBiteVolume2Enter(CarController& car) { _biteFsm.Start(car, 2); }
  static void OnCarDestroyed(CarController& car);

  BiteFsm _biteFsm;
};

}  // namespace zr
