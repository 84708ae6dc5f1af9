/*
 * Turns the snow settings into shader values at two rates. Validate derives what changes only with
 * the settings and stores it in a material that it makes once. The two Process methods compute
 * what depends on the camera and the time: the cube goes to the global shader values, the motion
 * to the caller's property block.
 */
#include "graphics/track_fx/snow/snowflake_settings.h"

#include "graphics/track_fx/snow/snowflake_mesh_generator.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<SnowflakeSettings>;

void SnowflakeSettings::SpaceQubeController::Process(const Vec3& fallingVector,
                                                     const SceneObject& camera) const {
  static const ShaderId addInId("_SnowFlakesAddIn"), maddOutId("_SnowFlakesMaddOut");
  // The centre is counted in edges of the cube. This needs an invBoxScale that matches boxScale,
  // so Validate must run after a change of the latter.
  const Vec3 center = camera.Position() * invBoxScale + camera.Forward() * cameraPosShift;
  // For a camera at x = 30 that looks along z, with edges of 20 m, center.x is 1.5 and corner.x is
  // 20: the cube spans 20 to 40.
  const Vec3 corner = (center - Vec3::One() / 2) * boxScale;
  Shader::Globals().Set(addInId, fallingVector - center);
  Shader::Globals().Set(maddOutId, Vec4{corner.x, corner.y, corner.z, boxScale});
}

void SnowflakeSettings::MotionController::Process(const SpaceQubeController&, float time, float dt,
                                                  PropertyBlock& block) const {
  static const ShaderId turbulenceId("_TurbulenceVals"), derivativeId("_FallingDerivative");
  constexpr float turbulenceStreak = -0.1f, fallingStreak = -0.7f;
  block.Set(turbulenceId, Vec3{turbulenceFrequency * time, turbulenceVelocity,
                               turbulenceStreak * selfMotionBlur * dt * turbulenceVelocity});
  // The factor is negative, so the streak trails behind the flake. A fall of -4, a blur of 0.5 and
  // a dt of 0.02 give 4 * 0.01 * 0.7 = 0.028 upwards.
  block.Set(derivativeId, fallingVector * (selfMotionBlur * dt) * fallingStreak);
}

void SnowflakeSettings::DoFController::Calculate(float& scale, float& bias) const {
  // Distance * scale + bias equals (distance - planeInFocus) / focalLength. The defaults give 0.4
  // and -5, hence 0 at 12.5 m and 1 at 15 m. focalLength must not be 0.
  scale = 1 / focalLength;
  bias = -planeInFocus / focalLength;
}

void SnowflakeSettings::Validate() {
  ++version;
  // This value isn't in the field table, so it has to be derived again after loading. boxScale
  // must not be 0.
  spaceQube.invBoxScale = 1 / spaceQube.boxScale;
  // Later validations update the same material, so its users keep a current one. The shader is
  // read only here.
  if (!_material) {
    _material = Material::ForScreen(shader, Material::Blend::Alpha);
    _material->name = "Snowflake Material";
    _material->testsDepth = true;
    _material->castsShadow = false;
  }
  _material->SetKeyword("_TURBULENCE", turbulence);
  _material->SetKeyword("_DOF", usesDoF);
  // This is the switch of the settings, not the strength of the same name in motion.
  _material->SetKeyword("_SELF_MOTION_BLUR", selfMotionBlur);
  Vec4 focus;
  dof.Calculate(focus.x, focus.y);
  _material->Set(Snid::Inst().mainTex, texture);
  _material->Set("_DoFVals", focus);
  _material->Set(Snid::Inst().color, color);
  _material->Set("_MotionBlur", motion.motionBlur);
}

void SnowflakeSettings::SpaceQubeController::Describe(FieldTable& table) {
  table.Field("CameraPosShift", &SpaceQubeController::cameraPosShift)
      .Field("BoxScale", &SpaceQubeController::boxScale);
}

void SnowflakeSettings::MotionController::Describe(FieldTable& table) {
  using M = MotionController;
  table.Field("TimeScale", &M::timeScale).Field("FallingVector", &M::fallingVector);
  table.Field("TurbulenceVelocity", &M::turbulenceVelocity)
      .Field("TurbulenceFrequency", &M::turbulenceFrequency);
  table.Field("MotionBlur", &M::motionBlur).Field("SelfMotionBlur", &M::selfMotionBlur);
}

void SnowflakeSettings::DoFController::Describe(FieldTable& table) {
  table.Field("focallength", &DoFController::focalLength).Field("planeinfocus", &DoFController::planeInFocus);
}

void SnowflakeSettings::Describe(FieldTable& table) {
  using S = SnowflakeSettings;
  table.Field("Color", &S::color).Field("FlakeSize", &S::flakeSize).Field("SpaceQube", &S::spaceQube);
  table.Field("motion", &S::motion).Field("DOF", &S::dof).Field("Turbulence", &S::turbulence);
  // "DoF" is the switch and "DOF" holds the distances; the names differ only in case and must be
  // kept apart.
  table.Field("DoF", &S::usesDoF).Field("SelfMotionBlur", &S::selfMotionBlur).Field("Shader", &S::shader);
  table.Field("Texture", &S::texture).Field("MeshGenerator", &S::meshGenerator);
}

}  // namespace zr
