/*
 * Draws additive light shafts through a mesh renderer while the quality profile allows effects and
 * settings are present. Enabling builds the material once and refreshes it from the settings;
 * after that, each late frame passes on the current intensity.
 */
#include "rendering/atmosphere/godrays.h"

#include "platform/drawing/camera.h"
#include "platform/drawing/material.h"
#include "platform/drawing/renderer.h"
#include "rendering/atmosphere/godrays_settings.h"
#include "rendering/quality/quality_profile.h"

namespace zr {

template struct Registered<Godrays>;

void Godrays::OnCreated() {
  _meshRenderer = Get<MeshRenderer>();
  ZRQualitySettings::Profile::onApply.Subscribe(this, &Godrays::OnProfileApply);
}

void Godrays::OnProfileApply(const ZRQualitySettings::Profile& profile) {
  SetEnabled(profile.useVfx);
  // Repeated here because the effect may already be enabled when the profile changes.
  SetMipBias();
}

// Wins back some of the sharpness that a low texture quality takes.
void Godrays::SetMipBias() {
  // No material exists before the first successful enabling, which sets the bias itself. A texture
  // limit of 1 gives -1, and a limit of 3 is capped to give -2.
  if (_material)
    _material->Set("_MipBias", -static_cast<float>(std::min(2, Device::CurrentQuality().textureLimit)));
}

void Godrays::OnEnabled() {
  if (ZRQualitySettings::Profile::TurnOffVFX() || !settings) return SetEnabled(false);
  if (!_material) {
    _material = Material::ForScreen(settings->shader, Material::Blend::Add);
    _material->name = "Godrays Material";
    _material->testsDepth = true;
  }
  settings->InitMaterial(*_material);
  SetMipBias();
  _meshRenderer->SetEnabled(true);
  _meshRenderer->materials = {_material};
  // A mesh that the renderer already has is kept.
  if (!_meshRenderer->mesh && settings->meshGenerator)
    _meshRenderer->mesh = settings->meshGenerator->GetMesh();
}

void Godrays::OnDisabled() {
  if (_meshRenderer) _meshRenderer->SetEnabled(false);
}

void Godrays::OnLateFrame() {
  static const ShaderId densityId("_Density");
  // Set on the renderer, so the material stays untouched.
  _meshRenderer->properties.Set(densityId, intensity);
}

void Godrays::OnBeforeRender(Camera& camera) { settings->spaceQuad.Process(camera.Object()); }

void Godrays::Describe(FieldTable& table) {
  ControllableEffectBase::Describe(table);
  table.Field("settings", &Godrays::settings);
}

}  // namespace zr
