#pragma once

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

// The ambient light on the roof of a car and on its underside.
struct AmbientGradient {
  Color top, bottom;
};

// How a location turns the light that is baked along its roads into the ambient colours of cars and road effects.
struct SplineShadingColorSettings {
  Color ligltLerp{1, 1, 1, 0};         // the light is pulled towards it by its alpha
  Color addAmbient{0, 0, 0, 1};        // added to the light
  float bleedBounceToTop = 0;          // share of the ground's colour that is added to the light
  Color highlightShadows{0, 0, 0, 1};  // added where the car faces away from the sun
  float saturation = 1;
  Color topMultyply, bottomMultyply;
  Color onFlyTopColor, onFlyBottomColor;  // while the car is in the air
  Color roadFxColor;
  float roadFxContrast = 1;
  float carShadowMinIntencity = 0.2f;    // strength of a projected shadow without any light
  float carShadowLightInfluence = 0.3f;  // and what each unit of red, green and blue adds

  // Derived by Initialize.
  Color onFlyAlbedo, roadFxMul, roadFxAdd;

  void Initialize();
  // `inTheAir` runs from 0 on the ground to 1.
  AmbientGradient GetColors(Color light, Color albedo, const Vec3& carUp, float inTheAir) const;
  Color GetRoadFXColor(const Color& light) const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
