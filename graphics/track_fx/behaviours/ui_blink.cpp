/*
 * Gives the image a material with the mask when it starts, then turns the object's forward
 * direction into an offset and an intensity for the shader in each frame.
 */
#include "graphics/track_fx/behaviours/ui_blink.h"

#include "platform/canvas/graphic.h"
#include "platform/drawing/material.h"
#include "platform/drawing/textures/texture.h"

namespace zr {

template struct Registered<UIBlink>;

void UIBlink::OnStarted() {
  _material = Material::ForScreen(shader, Material::Blend::Alpha);
  _material->testsDepth = true;
  Get<Image>()->material = _material;
  _material->Set("_MaskTex", mask);
}

void UIBlink::OnFrame() {
  // Static, so the name is looked up once for all instances.
  static const ShaderId valuesId("_Values");
  const Vec3 forward = Object().Forward();
  // Curves that give 0.2 and 0.3 place the shine at 0.5, and the intensity is then read at 0.5
  // too.
  const float offset = offsetByX.Evaluate(forward.x) + offsetByY.Evaluate(forward.y);
  _material->Set(valuesId, Vec4{offset, intensityByOffset.Evaluate(offset), 0, 0});
}

void UIBlink::Describe(FieldTable& table) {
  table.Field("shader", &UIBlink::shader).Field("mask", &UIBlink::mask);
  table.Field("offsetByX", &UIBlink::offsetByX).Field("offsetByY", &UIBlink::offsetByY);
  table.Field("intensityByOffset", &UIBlink::intensityByOffset);
}

}  // namespace zr
