#pragma once

#include <memory>
#include <vector>

#include "graphics/car_fx/hits/car_sparks_particles.h"

namespace zr {

class Collidable;

// The sparks of one car: a burst at every contact, streams while it rubs along a wall or another car, and debris when it
// is damaged. It makes none that the player can't see.
class CarSparksController : public Component {
 public:
  static bool IsVisibleForPlayer(const Vec3& point);

  void AddDamageSparks(float damage, const Vec3& point, Ref<Collidable> attacker);
  void StartContinuousCollision(bool isLeftSide,
                                Wall::SurfaceType surface);  // starts, keeps or switches the stream
  void EndContinuousCollision();                             // lets it die out
  void DeInit();                                             // drops it at once

  void OnCreated() override;
  void OnStarted() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnContactBegin(const Contact& contact) override;
  void OnContactStay(const Contact& contact) override;
  void OnContactEnd(const Contact& contact) override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  using Lease = CarSparksParticles::Lease;

  // A contact with another car's side.
  struct ParticlesCollisionState {
    Ref<SceneObject> gameObject;
    Lease particles;
    bool collisonStay = true;  // it was reported as lasting since the last frame
  };

  struct Place {
    Vec3 position;
    Quat rotation;
  };

  float Power(float speedSquared) const;
  Lease TakeAt(Ref<CarSparksParticles> prototype, const Vec3& point) const;
  Lease PlayBurst(float speedSquared, const Vec3& point, bool flash) const;
  void StartSideContact(SceneObject& other, const Vec3& point, float speedSquared);
  bool IsSideHit(const Collidable& other, const Contact& contact) const;

  // --- settings ---
  Ref<CarSparksParticles> _sparkPrefab;
  Ref<CarDestroyedSparksParticles> _destroyedCarSparks;
  float _minVelocitySqr = 0, _maxVelocitySqr = 2000;  // the squared speeds of no and of full power
  float _debrisPerDamage = 0.2f;                      // particles
  Ref<SceneObject> _leftSparksPoint, _rightSparksPoint;
  bool _useLocalPoints = false;  // else the wall stream is placed by the size of the body

  // --- state ---
  Ref<CarController> _car;
  int _roadLayer = -1;
  std::shared_ptr<WallCollisionEffectSettings> _wallSettings;
  Place _left, _right;  // of the wall stream, in the car's frame
  Lease _sparkConstrainParticles, _continuousParticles;
  Wall::SurfaceType _currentWallType = Wall::SurfaceType::None;
  std::vector<ParticlesCollisionState> _particlesList;
  bool _isOnConstrain = false;
};

}  // namespace zr
