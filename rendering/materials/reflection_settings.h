#pragma once

#include <memory>

#include "platform/content/fields.h"
#include "platform/maths/maths.h"

namespace zr {

class Cubemap;

enum class ReflectionType { HighDetail, MediumDetail, LowDetail };

// How strongly a material mirrors the location.
struct ReflectionSettings {
  float fresnelFactor = 0.75f;  // share of the reflection that shows only at a flat angle
  float reflectionFactor = 1, reflectionAmplifier = 1;
  ReflectionType reflectionType = ReflectionType::HighDetail;

  Vec4 FresnelConstants() const;  // x: what a flat angle adds, y: what is mirrored seen from the front
  static std::shared_ptr<Cubemap> Emap();  // of the current location; may be none

  static void Describe(FieldTable& table);
};

}  // namespace zr
