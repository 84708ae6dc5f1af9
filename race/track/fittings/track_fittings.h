#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

// Small components for the objects of a track.
namespace zr {

class CarController;

// Moves its object to a place of the road when it is created, for templates whose pieces stand far apart.
class OnTrack : public Component {
 public:
  std::string segment;
  float distance = 0, side = 0;  // metres from the segment's start, and to the right of its middle

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

// Spins its object. In a network race the angle follows the race's tick, so that all peers see the same.
class RotationAnimation : public Component {
 public:
  static constexpr float framesPerSecond = 60;
  Vec3 frameVal;  // degrees about each local axis in one of those frames

  void UpdateRotation();

  void OnCreated() override { _startRotation = Object().LocalRotation().EulerAngles(); }
  void OnStep() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Vec3 _startRotation;       // degrees
  float _timeAnimation = 0;  // seconds
};

// Gives the body on its object a centre of mass when it is created.
class CenterOfMass : public Component {
 public:
  Vec3 centerMass;  // in the object's frame

  void Reset();  // back to the centre that the colliders give

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

// A trigger volume that knows which cars stand in it. The water doesn't push them.
class Waterfall : public Component {
 public:
  Vec3 offset;  // the flow, metres per second

  const std::vector<Ref<CarController>>& Cars() const { return _cars; }  // once for each entry

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  void Remove(CarController& car);

  Vec3 _offsetPerStep;
  std::vector<Ref<CarController>> _cars;
};

}  // namespace zr
