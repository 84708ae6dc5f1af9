#pragma once

#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"

namespace zr {

class ParticleSystem;

// Draws the particles of the system on its object in one call. Without a material of its own it uses
// materials/particles/soft; materials/particles/ has others.
class ParticleSystemRenderer : public Renderer {
 public:
  enum class Mode {
    Billboard,   // faces the camera
    Stretched,   // faces the camera, drawn out behind the particle along its velocity
    Horizontal,  // lies flat
    Mesh,        // a tumbling copy of `mesh`
  };

  ParticleSystemRenderer() {
    castsShadow = false;
    _geometry.isPooled = true;
  }

  Mode mode = Mode::Billboard;
  float lengthScale = 1;        // length of a stretched particle, in its sizes
  float velocityScale = 0.04f;  // and what its speed adds to that, in seconds of flight
  std::shared_ptr<Mesh> mesh;
  // Of the picture's height: a particle that faces the camera and would cover more grows fainter. 0: none does.
  float largestShare = 0;
  // A billboard that stands in the road is cut off along a straight line. So many of its sizes nearer to the camera, and
  // as much smaller, it covers the same part of the picture whole. Beyond one, it covers cars that should hide it, too.
  float nearer = 0;

  const Mesh* DrawnMesh() const override { return &_geometry; }
  bool IsInWorldSpace() const override { return true; }
  Bounds LocalBounds() const override;
  void Prepare(const Camera& camera) override;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  float Nearing(float distance, float size) const;

  Ref<ParticleSystem> _system;
  Mesh _geometry;
};

}  // namespace zr
