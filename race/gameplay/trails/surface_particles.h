#pragma once

#include "platform/content/fields.h"
#include "race/track/road_surface_type.h"

namespace zr {

class ParticleSystem;

// The particles that stand for one road surface.
struct SurfaceParticles {
  RoadSurfaceType surface = RoadSurfaceType::None;
  Ref<ParticleSystem> particles;

  static void Describe(FieldTable& table);
};

}  // namespace zr
