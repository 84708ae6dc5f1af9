#pragma once

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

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

  // Derived by Initialize.
  Color onFlyAlbedo, roadFxMul, roadFxAdd;

  void Initialize();
  static void Describe(FieldTable& table);
};

}  // namespace zr
