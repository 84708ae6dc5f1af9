/*
 * Names the two fields of a surface and particles pair, so that effects can hold lists of them as
 * content.
 */
#include "race/gameplay/trails/surface_particles.h"

#include "platform/particles/particle_system.h"

namespace zr {

void SurfaceParticles::Describe(FieldTable& table) {
  table.Field("surface", &SurfaceParticles::surface).Field("particles", &SurfaceParticles::particles);
}

}  // namespace zr
