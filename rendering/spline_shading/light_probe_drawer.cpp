/*
 * Queues a quad on a camera to show the light and ground colour of one probe. The mesh and
 * material are made once and shared through the world state, while position and colours travel
 * with each queued draw.
 */
#include "rendering/spline_shading/light_probe_drawer.h"

#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "rendering/materials/color_maths.h"

namespace zr {
namespace {

struct ProbeLook {
  std::shared_ptr<Mesh> quad = std::make_shared<Mesh>();
  std::shared_ptr<Material> material = std::make_shared<Material>(Shader::Find("Hidden/LightProbeDrawer"));

  ProbeLook() {
    quad->AddQuad({}, Vec3::Right(), Vec3::Up());
    quad->Changed();
  }
};

}  // namespace

void LightProbeDrawer::DrawOne(Camera& camera, const Vec3& position, const Vec3& roadUp, const Color& light,
                               const Color& albedo, float radius) {
  const ProbeLook& look = WorldState<ProbeLook>();
  // Taking the camera's rotation keeps the quad parallel to the picture from any viewpoint.
  Camera::QueuedMesh probe{look.quad, look.material,
                           Matrix::Pose(position, camera.Object().Rotation(), Vec3::One() * radius)};
  probe.properties.Set("top", light);
  // The lower colour is the light after the ground has tinted it.
  probe.properties.Set("bottom", albedo * light);
  probe.properties.Set("roadUp", roadUp);
  camera.Queue(std::move(probe));
}

}  // namespace zr
