/*
 * Draws snow with one mesh renderer and keeps its shader supplied. OnEnabled gives the renderer
 * its material and mesh; OnLateFrame then writes motion and density into the renderer's properties
 * and leaves the fall so far in _fallingVector, which OnBeforeRender needs to place the cube for
 * the camera about to draw. Applying a quality profile switches the component on or off.
 */
#include "graphics/track_fx/snow/snowflakes.h"

#include <algorithm>
#include <utility>

#include "foundation/scenes/destroy_for_server.h"
#include "graphics/track_fx/snow/snowflake_mesh_generator.h"
#include "graphics/track_fx/snow/snowflake_settings.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/device.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "rendering/quality/quality_profile.h"

namespace zr {

template struct Registered<Snowflakes>;

void Snowflakes::OnCreated() {
  if (DestroyForServer(*this)) return;
  ZRQualitySettings::Profile::onApply.Subscribe(this, &Snowflakes::OnProfileApply);
}

void Snowflakes::OnProfileApply(const ZRQualitySettings::Profile& profile) {
  SetEnabled(profile.useVfx);
  SetMipBias();
}

// Wins back some of the sharpness that a low texture quality takes.
void Snowflakes::SetMipBias() const {
  // Texture limits of 0, 1 and 3 give biases of 0, -1 and -2. A profile can be applied while no
  // settings are set, hence the test.
  if (settings)
    settings->GetMaterial()->Set("_MipBias",
                                 -static_cast<float>(std::min(2, Device::CurrentQuality().textureLimit)));
}

void Snowflakes::OnEnabled() {
  // Going off again here happens before the renderer is fetched, so OnDisabled must cope with a
  // null one.
  if (ZRQualitySettings::Profile::TurnOffVFX() || !settings) return SetEnabled(false);
  _meshRenderer = Get<MeshRenderer>();
  _meshRenderer->SetEnabled(true);
  _meshRenderer->materials = {settings->GetMaterial()};
  if (!_meshRenderer->mesh && settings->meshGenerator)
    _meshRenderer->mesh = settings->meshGenerator->GetMesh();
  SetMipBias();
}

void Snowflakes::OnDisabled() {
  if (_meshRenderer) _meshRenderer->SetEnabled(false);
}

void Snowflakes::OnLateFrame() {
  static const ShaderId densityId("_Density");
  const float time = settings->motion.timeScale * static_cast<float>(Time::Now());
  settings->motion.Process(settings->spaceQube, time, Time::Delta(), _meshRenderer->properties);
  _fallingVector = settings->motion.fallingVector * time;
  _meshRenderer->properties.Set(densityId, intensity);
}

void Snowflakes::OnBeforeRender(Camera& camera) {
  static const ShaderId sizeId("_SnowFlakesSize"), derivativeId("_SnowFlakesCamDerivativeMtx");
  Shader::Globals().Set(sizeId, Vec4{settings->flakeSize / camera.Aspect(), settings->flakeSize, 0, 0});
  settings->spaceQube.Process(_fallingVector, camera.Object());

  const Matrix view = camera.View();
  auto seen = std::ranges::find(_cameras, camera.Life(), &SeenBy::camera);
  // A camera new to the list starts with its present view, so its first product is the identity,
  // as if it had not moved.
  if (seen == _cameras.end()) seen = _cameras.insert(seen, {camera.Life(), view});
  Shader::Globals().Set(derivativeId, Inverse(view) * std::exchange(seen->worldToCamera, view));
}

void Snowflakes::Describe(FieldTable& table) {
  ControllableEffectBase::Describe(table);
  table.Field("settings", &Snowflakes::settings);
}

}  // namespace zr
