#include "foundation/startup/singletons.h"
#include "foundation/upward/scene_preparation.h"
#include "platform/particles/particle_system_renderer.h"
#include "rendering/instancing/dynamic_geometry_parent.h"
#include "rendering/particles/particle_switches.h"

namespace zr {

// Answers the foundation, from the start of the program on. It keeps no state of its own.
class RenderingLink : public SingletonDontdestroy<RenderingLink>, public ScenePreparation {
 public:
  void Init() override {
    SingletonDontdestroy::Init();
    Upward<ScenePreparation>::Offer(this);
  }

  void AddToInitialize(SceneObject& parent) override { DynamicGeometryParent::AddToInitialize(parent); }

  void AddParticleSystemOptimizers(SceneObject& root) override {
    for (const Ref<ParticleSystemRenderer>& renderer : root.GetAllInChildren<ParticleSystemRenderer>())
      if (!renderer->Get<ParticleSystemOptimizer>()) renderer->Object().Add<ParticleSystemOptimizer>();
  }
};

template struct Registered<RenderingLink>;

}  // namespace zr
