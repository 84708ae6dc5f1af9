/*
 * Switches a chunk's renderers together, from a distance flag and two sets of votes cast by
 * volumes. Whatever changes one of these then calls UpdateRenderers, which weighs them, touches
 * the renderers only if the outcome differs from the last one, and hands the outcome to the
 * follower. Chunks and volumes that come or go mark the controller's tables as out of date, so it
 * never works from a stale list.
 */
#include "rendering/visibility/chunk_visibility.h"

#include <utility>

#include "foundation/scenes/destroy_for_server.h"
#include "platform/core/log.h"
#include "platform/drawing/renderer.h"
#include "platform/physics/physics.h"
#include "rendering/visibility/camera_visibility_controller.h"

namespace zr {

template struct Registered<ChunkVisibility>;
template struct Registered<VisibilityExceptionVolume>;

void ChunkVisibility::OnCreated() { CameraVisibilityController::InvalidateTables(); }
void ChunkVisibility::OnDestroyed() { CameraVisibilityController::InvalidateTables(); }

void ChunkVisibility::OnStarted() {
  if (DestroyForServer(*this)) return;
  CollectRenderers();
  SetVisibilityByDistance(true);
  if (controllingParent.empty()) return;
  // Only chunks that follow no other can be found here, so a follower can't lead in turn and no
  // circle can arise.
  if (const Ref<ChunkVisibility> parent = CameraVisibilityController::GetChunk(controllingParent))
    parent->AddChunkToControl(this);
  else
    LogError("{0} can't find controlling chunk", Name());
}

void ChunkVisibility::CollectRenderers() {
  const uint32_t collisionLayers = Layers::Mask({"Wall", "Road"});
  std::vector<Ref<Renderer>> collected;
  for (const Ref<Renderer>& renderer : Object().GetAllInChildren<Renderer>(true)) {
    if (collisionLayers >> renderer->Object().layer & 1) {
      renderer->SetEnabled(false);
      continue;
    }
    // The first renderer of any kind starts the box in place of the one from the settings. After
    // it only mesh renderers widen it, and those of external objects don't count.
    if (collected.empty())
      bounds = renderer->WorldBounds();
    else if (dynamic_cast<MeshRenderer*>(renderer.Get()))
      bounds.Include(renderer->WorldBounds());
    collected.push_back(renderer);
  }
  for (const Ref<SceneObject>& object : externalObjects)
    if (object) std::ranges::copy(object->GetAllInChildren<Renderer>(), std::back_inserter(collected));
  if (collected.empty()) return;
  renderers = std::move(collected);
  _renderersEnabled = false;  // so that showing the chunk reaches the new ones
}

void ChunkVisibility::Reapply() {
  // With the flag lowered, a visible outcome counts as a change and reaches the renderers even if
  // the chunk was already shown.
  _renderersEnabled = false;
  SetVisibilityByDistance(true);
}

void ChunkVisibility::SetVisibilityByDistance(bool visible) {
  _isVisibleByDistance = visible;
  UpdateRenderers();
}

void ChunkVisibility::AddChunkToControl(Ref<ChunkVisibility> follower) {
  if (_controlledChunk && _controlledChunk != follower)
    LogError("ChunkVisibility(detail): controlled chunk setup error");
  // The latest follower wins; an earlier one keeps its last state and hears of no later change.
  _controlledChunk = follower;
  if (follower) follower->SetVisibilityByDistance(_renderersEnabled);
}

void ChunkVisibility::AddVote(bool visible, VisibilityExceptionVolume& volume) {
  (visible ? _visibleVotes : _invisibleVotes).Add(volume);
  UpdateRenderers();
}

void ChunkVisibility::RemoveVote(bool visible, VisibilityExceptionVolume& volume) {
  (visible ? _visibleVotes : _invisibleVotes).Remove(volume);
  UpdateRenderers();
}

void ChunkVisibility::ResetVotes() {
  _visibleVotes.Clear();
  _invisibleVotes.Clear();
  UpdateRenderers();
}

void ChunkVisibility::UpdateRenderers() {
  // Near the camera with one vote to hide this is false; adding one vote to show makes it true, as
  // it would far away.
  const bool visible = (_isVisibleByDistance && !_invisibleVotes.Count()) || _visibleVotes.Count();
  if (std::exchange(_renderersEnabled, visible) != visible)
    for (const Ref<Renderer>& renderer : renderers)
      if (renderer) renderer->SetEnabled(visible);
  // Passed on even without a change, and as the follower's distance flag, so the follower's own
  // votes still count on top.
  if (_controlledChunk) _controlledChunk->SetVisibilityByDistance(visible);
}

void ChunkVisibility::Describe(FieldTable& table) {
  using C = ChunkVisibility;
  table.Field("distanceMult", &C::distanceMult).Field("bounds", &C::bounds).Field("renderers", &C::renderers);
  table.Field("externalObjects", &C::externalObjects).Field("controllingParent", &C::controllingParent);
}

void VisibilityExceptionVolume::TurnOn() { Vote(&ChunkVisibility::AddVote); }
void VisibilityExceptionVolume::TurnOff() { Vote(&ChunkVisibility::RemoveVote); }

// Casting and withdrawing walk the same two lists, so these mustn't change while the volume is on,
// or votes would stay behind in chunks that were taken out.
void VisibilityExceptionVolume::Vote(void (ChunkVisibility::*vote)(bool, VisibilityExceptionVolume&)) {
  for (bool shows : {true, false})
    for (const Ref<ChunkVisibility>& chunk : shows ? visible : invisible)
      if (chunk) std::invoke(vote, *chunk, shows, *this);
}

bool VisibilityExceptionVolume::Contains(const Vec3& point) const {
  return IsInCube(Object().WorldToLocal().Point(point), 1);
}

bool VisibilityExceptionVolume::IsInCube(const Vec3& point, float halfSize) {
  return std::max({std::fabs(point.x), std::fabs(point.y), std::fabs(point.z)}) < halfSize;
}

void VisibilityExceptionVolume::OnCreated() {
  if (DestroyForServer(*this)) return;
  std::erase(visible, nullptr);
  std::erase(invisible, nullptr);
  CameraVisibilityController::InvalidateTables();
}

void VisibilityExceptionVolume::OnDestroyed() {
  // Remaking the tables clears only the votes of chunks that follow no other, so those on
  // followers have to be withdrawn here.
  TurnOff();
  CameraVisibilityController::InvalidateTables();
}

void VisibilityExceptionVolume::Describe(FieldTable& table) {
  table.Field("Visible", &VisibilityExceptionVolume::visible);
  table.Field("Invisible", &VisibilityExceptionVolume::invisible);
}

}  // namespace zr
