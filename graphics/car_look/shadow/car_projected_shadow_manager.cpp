/*
 * Prepares once what the projected shadows of cars have in common: a flat grid, the shader, the
 * offsets, the fade over distance and a scratch list for points. Init() needs the configured
 * fields to be in place, since it copies them into the shared data and builds the grid from them.
 */
#include "graphics/car_look/shadow/car_projected_shadow_manager.h"

#include "foundation/scenes/race_role.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/shader.h"

namespace zr {

template struct Registered<CarProjectedShadowManager>;

void CarProjectedShadowManager::Init() {
  SingletonDestructible::Init();
  // A server that is also a client goes on, as it has a picture to draw; a pure server gets no
  // shared data.
  if (RaceRole::Current().isServer && !RaceRole::Current().isClient) return;
  // The first two attenuation values form a line, distance * x + y. From 2 to 6 metres, fade is
  // 0.25 and the line is -0.25 * distance + 1.5, which gives 1 at 2 metres and 0 at 6. The z value
  // is filled in by each shadow before rendering.
  const float fade = 1 / (_shadowAttenuationEndDistance - _shadowAttenuationBeginDistance);
  // Depth grows with the distance on every device that we draw on, so the offset is negative.
  _sharedData = std::make_shared<Data>(Data{BuildGrid(),
                                            _shader,
                                            -_zOffset,
                                            _nOffset,
                                            {-fade, _shadowAttenuationEndDistance * fade, 0, 0},
                                            {},
                                            {}});
  // Room for this many points is taken at once, so that refilling the list for a fit needn't
  // allocate.
  _sharedData->pointsScratch.reserve(_surfacePointCount);
}

std::shared_ptr<Mesh> CarProjectedShadowManager::BuildGrid() const {
  constexpr Bounds anyCar{{}, {2, 1, 4}};  // the shader moves the vertices there
  auto mesh = std::make_shared<Mesh>();
  mesh->name = "Shadow";
  const auto columns = static_cast<uint32_t>(_meshSubDivisionX),
             rows = static_cast<uint32_t>(_meshSubDivisionY);
  for (uint32_t row = 0; row < rows; ++row)
    for (uint32_t column = 0; column < columns; ++column) {
      // The subdivisions count vertices, not cells: 3 columns lie at 0, 0.5 and 1. At least 2 are
      // needed each way, since one less is the divisor.
      const Vec2 place{static_cast<float>(column) / static_cast<float>(columns - 1),
                       static_cast<float>(row) / static_cast<float>(rows - 1)};
      mesh->vertices.push_back({{place.x, place.y, 0}, Vec3::Up(), place});
      const uint32_t a = row * columns + column;
      // The last row and column start no cell. With 3 columns, vertex 0 gives the triangles 0, 3,
      // 4 and 0, 4, 1.
      if (row + 1 < rows && column + 1 < columns)
        mesh->indices.insert(mesh->indices.end(),
                             {a, a + columns, a + columns + 1, a, a + columns + 1, a + 1});
    }
  mesh->Changed(anyCar);
  return mesh;
}

void CarProjectedShadowManager::Describe(FieldTable& table) {
  using T = CarProjectedShadowManager;
  table.Field("shader", &T::_shader).Field("zOffset", &T::_zOffset).Field("nOffset", &T::_nOffset);
  table.Field("shadowAttenuationBeginDistance", &T::_shadowAttenuationBeginDistance);
  table.Field("shadowAttenuationEndDistance", &T::_shadowAttenuationEndDistance);
  table.Field("surfacePointCount", &T::_surfacePointCount);
  table.Field("meshSubDivisionX", &T::_meshSubDivisionX).Field("meshSubDivisionY", &T::_meshSubDivisionY);
}

}  // namespace zr
