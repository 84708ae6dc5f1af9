#pragma once

#include <memory>

#include "platform/content/resources.h"
#include "platform/drawing/shader_values.h"

namespace zr {

class Material;
class Shader;
class SnowflakeMeshGenerator;

// How snow looks and moves, and the material that draws it. With long streaks it is rain.
class SnowflakeSettings : public Asset {
 public:
  // The cube around the camera into which the flakes are wrapped.
  struct SpaceQubeController {
    float cameraPosShift = 0.5f;  // edges by which its centre lies ahead of the camera
    float boxScale = 20;          // metres along an edge
    float invBoxScale = 1 / 20.0f;
    void Process(const Vec3& fallingVector, const SceneObject& camera) const;
    static void Describe(FieldTable& table);
  };
  struct MotionController {
    float timeScale = 1;
    Vec3 fallingVector{0, -4, 0};  // edges of the cube in a second
    float turbulenceVelocity = 1.7f, turbulenceFrequency = 0;
    float motionBlur = 0;      // frames of the camera's motion over which flakes are stretched
    float selfMotionBlur = 0;  // the same for their own motion
    void Process(const SpaceQubeController& spaceQube, float time, float dt, PropertyBlock& block) const;
    static void Describe(FieldTable& table);
  };
  struct DoFController {
    float focalLength = 2.5f, planeInFocus = 12.5f;  // metres
    void Calculate(float& scale, float& bias) const;
    static void Describe(FieldTable& table);
  };

  int version = 0;  // counts the validations
  Color color;
  float flakeSize = 1;  // half heights of the screen, at a distance of 1 m
  SpaceQubeController spaceQube;
  MotionController motion;
  DoFController dof;
  bool turbulence = false, usesDoF = false, selfMotionBlur = false;
  std::shared_ptr<Shader> shader;
  std::shared_ptr<Texture> texture;
  std::shared_ptr<SnowflakeMeshGenerator> meshGenerator;

  const std::shared_ptr<Material>& GetMaterial() const { return _material; }
  void Validate();  // after a change of the settings

  void OnRestored() override { Validate(); }
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<Material> _material;
};

}  // namespace zr
