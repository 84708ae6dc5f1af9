/*
 * Once a frame, lets the pens extend their marks, fades the finished ones and writes those that
 * may be seen into the next of its meshes. Marks are made once and reused: the first _markCount
 * entries of _marks are live, the rest spare, and removal swaps a mark with the last live one. The
 * pens are kept in the world state and not in the renderer, so they also work, without marks, when
 * there is no renderer.
 */
#include "graphics/track_fx/skidmarks/skidmark_renderer.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/physics/car_wheel_physics.h"
#include "race/gameplay/effects/active_camera.h"

namespace zr {

template struct Registered<SkidmarkRenderer>;
template struct Registered<SkidmarksTest>;

namespace {

struct SkidmarkPens {
  std::vector<std::shared_ptr<SkidmarkDrawer>> all;
};

// Initialising this constant registers the callback; its value is not read.
[[maybe_unused]] const auto pensEndWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&SkidmarkRenderer::ClearStaticResources);

}  // namespace

std::shared_ptr<SkidmarkDrawer> SkidmarkRenderer::CreateDrawer() {
  // The list shares ownership, so a pen is updated until it is taken out of the list, even if its
  // creator has let go of it.
  return WorldState<SkidmarkPens>().all.emplace_back(std::make_shared<SkidmarkDrawer>());
}

void SkidmarkRenderer::ReleaseDrawer(const std::shared_ptr<SkidmarkDrawer>& drawer) {
  // The mark has to be cut first. Otherwise it would count as in process for good and never fade.
  if (drawer) drawer->ReleaseMark();
  std::erase(WorldState<SkidmarkPens>().all, drawer);
}

void SkidmarkRenderer::ClearStaticResources() { WorldState<SkidmarkPens>().all.clear(); }

// A spare mark that is still in process was dropped when the mesh was full. It is shown again, and stays its pen's.
std::shared_ptr<Mark> SkidmarkRenderer::GetMark() {
  const Ref<SkidmarkRenderer> self = Instance();
  if (!self || self->_markCount == self->_marks.size()) return nullptr;
  const std::shared_ptr<Mark>& mark = self->_marks[self->_markCount++];
  return mark->isInProcess ? nullptr : mark;
}

bool SkidmarkRenderer::CanDraw(const Vec3& position) {
  const Ref<SkidmarkRenderer> self = Instance();
  // Without a renderer or a frustum nothing is culled; in the first case GetMark then returns null
  // and the pen draws nothing.
  return !self || !self->_frustum || (self->_frustum->Sees({position, {}}) && !self->IsFar(position));
}

bool SkidmarkRenderer::IsFar(const Vec3& position) const {
  return _removeFarSkidmarksIfNotVisible &&
         Distance(position, _cameraPosition) > _removeFarSkidmarkMinDistance;
}

float SkidmarkRenderer::UsingPercentage() const {
  return _vertexCount == 0 ? 0 : static_cast<float>(_lastAllVertexLength) / static_cast<float>(_vertexCount);
}

void SkidmarkRenderer::Init() {
  SingletonDestructible::Init();
  for (int i = 0; i < _maxMarkCount; ++i)
    _marks.push_back(std::make_shared<Mark>(static_cast<size_t>(_maxMarkVertexCount)));
  for (size_t i = 0; i < _meshes.size(); ++i) _meshes[i] = CreateRing(i);
}

std::shared_ptr<Mesh> SkidmarkRenderer::CreateRing(size_t index) const {
  // Vertices come in pairs, so an odd setting is rounded down: 2047 gives 2046.
  const auto count = static_cast<uint32_t>(_vertexCount / 2 * 2);
  const auto mesh = std::make_shared<Mesh>();
  mesh->name = Format("SkidmarksMesh{0}", index);
  mesh->vertices.resize(count);
  mesh->uvZw.resize(count);
  for (uint32_t left = 0; left < count; left += 2) {
    mesh->vertices[left + 1].position = Vec3::Right();
    // The last pair joins the first. With 8 vertices, left = 6 gives next = 0 and the indices 6,
    // 7, 1, 1, 0, 6.
    const uint32_t next = (left + 2) % count;
    mesh->indices.insert(mesh->indices.end(), {left, left + 1, next + 1, next + 1, next, left});
  }
  return mesh;
}

void SkidmarkRenderer::OnLateFrame() {
  if (!_meshes[0]) return;
  UpdateDrawers();
  Fade();
  // The pens have run by now and were tested against the old frustum. If no camera is found it
  // stays empty, and Fill then writes the live marks without culling.
  _frustum.reset();
  if (const Ref<Camera> camera = ActiveRenderingCamera()) {
    _frustum.emplace(camera->Projection() * camera->View());
    _cameraPosition = camera->Object().Position();
  }
  std::shared_ptr<Mesh>& shown = Get<MeshRenderer>()->mesh;
  // With no live marks the renderer is left without a mesh, so an old one doesn't stay on screen.
  shown = nullptr;
  if (_markCount == 0) return;
  _lastMeshIndex = (_lastMeshIndex + 1) % _meshes.size();
  shown = _meshes[_lastMeshIndex];
  Fill(*shown);
}

void SkidmarkRenderer::UpdateDrawers() {
  const bool timeToPlace = Time::Now() > _nextPlasingTime;
  // All pens share this timer. It restarts from the present and not from the time that was due, so
  // a long frame commits one pair and not several.
  if (timeToPlace) _nextPlasingTime = Time::Now() + _placementPeriod;
  for (const std::shared_ptr<SkidmarkDrawer>& drawer : WorldState<SkidmarkPens>().all)
    drawer->OnBeforeRendering(timeToPlace);
}

// Marks fade up to twice as fast when the mesh runs full.
void SkidmarkRenderer::Fade() {
  constexpr float crowdedFrom = 0.7f;
  // At 85% use crowding is 0.15 / 0.3 = 0.5, and marks fade 1.25 times as fast. The use is that of
  // the last frame, so it must be read before the count is reset below.
  const float crowding = std::max(0.0f, (UsingPercentage() - crowdedFrom) / (1 - crowdedFrom));
  const float loss = _decreaseAlphaRate * Time::Delta() * (crowding * crowding + 1);
  _lastAllVertexLength = 0;
  for (size_t i = 0; i < _markCount;) {
    Mark& mark = *_marks[i];
    if (!mark.isInProcess) {
      mark.maxAlpha -= loss;
      if (mark.maxAlpha < 0) {
        // The swap puts another live mark into this slot, so i must not advance.
        RemoveMark(i);
        continue;
      }
      for (Mark::Point& point : mark.positions) point.alpha -= loss;
      _lastAllVertexLength += mark.positions.size();
    }
    ++i;
  }
}

void SkidmarkRenderer::Fill(Mesh& mesh) {
  size_t written = 0;
  // A point is split over two arrays: x and y go to uv, z and opacity to uvZw. The index advances
  // only after both are written.
  const auto write = [&](const Mark::Point& point) {
    mesh.vertices[written].uv = {point.position.x, point.position.y};
    mesh.uvZw[written++] = {point.position.z, point.alpha};
  };
  for (size_t i = 0; i < _markCount;) {
    const Mark& mark = *_marks[i];
    // A mark in process is written without a test, as its real box isn't known until it is cut.
    if (!_frustum || mark.isInProcess || _frustum->Sees(mark.boundingBox)) {
      // Lowering the count makes this mark and those behind it spare, and ends the loop. With the
      // default settings, 32 full marks of 64 points fill the 2048 vertices.
      if (written + mark.positions.size() > mesh.vertices.size())
        _markCount = i;
      else
        std::ranges::for_each(mark.positions, write);
    } else if (IsFar(mark.boundingBox.center)) {
      RemoveMark(i);
      continue;
    }
    ++i;
  }
  while (written < mesh.vertices.size()) write({});
  // The rest of the ring now holds transparent points in a single place, which wipes what this
  // mesh held before. Bounds can't come from the vertex positions, because those only tell the
  // sides.
  mesh.Changed(Mesh::neverCulled);
}

void SkidmarksTest::OnStarted() {
  _car = Get<CarController>();
  std::ranges::generate(_drawers, &SkidmarkRenderer::CreateDrawer);
}

void SkidmarksTest::OnStep() {
  // In the air the pen is emptied, which cuts its mark at the next frame; after landing it starts
  // another.
  for (size_t i = 0; i < _drawers.size(); ++i)
    if (_car->IsInTheAir())
      _drawers[i]->Empty();
    else
      _drawers[i]->Draw(_car->Physics().wheels.at(i)->Object().Position(), Object().Up(), 1, width);
}

// The shared list would otherwise keep these pens and go on drawing at their last place.
void SkidmarksTest::OnDestroyed() { std::ranges::for_each(_drawers, &SkidmarkRenderer::ReleaseDrawer); }

void SkidmarkRenderer::Describe(FieldTable& table) {
  table.Priority(Renderer::effectsPriority);
  using T = SkidmarkRenderer;
  // These three size the marks and meshes in Init; a later change resizes nothing.
  table.Field("vertexCount", &T::_vertexCount);
  table.Field("maxMarkCount", &T::_maxMarkCount);
  table.Field("maxMarkVertexCount", &T::_maxMarkVertexCount);
  table.Field("decreaseAlphaRate", &T::_decreaseAlphaRate);
  table.Field("removeFarSkidmarksIfNotVisible", &T::_removeFarSkidmarksIfNotVisible);
  table.Field("removeFarSkidmarkMinDistance", &T::_removeFarSkidmarkMinDistance);
  table.Field("placementPeriod", &T::_placementPeriod);
}

void SkidmarksTest::Describe(FieldTable& table) { table.Field("width", &SkidmarksTest::width); }

}  // namespace zr
