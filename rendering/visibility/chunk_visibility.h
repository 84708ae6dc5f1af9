#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "rendering/containers/small_set.h"

namespace zr {

class Renderer;
class VisibilityExceptionVolume;

// A piece of a scene whose renderers are switched on and off together: by its distance from the camera, or as the chunk
// that it follows is. A volume's vote to hide it overrules that, and a vote to show it overrules everything.
//
// When it starts it collects the renderers below it. Those on the layers "Wall" and "Road" belong to collision geometry,
// and are switched off for good.
class ChunkVisibility : public Component {
 public:
  // --- settings ---
  float distanceMult = 1;
  Bounds bounds;                         // replaced by that of the renderers below it, if there are any
  std::vector<Ref<Renderer>> renderers;  // replaced by the collected ones, if there are any
  std::vector<Ref<SceneObject>> externalObjects;  // whose renderers belong to it too, on whatever layer
  std::string controllingParent;                  // the name of the chunk that it follows; empty: none

  bool IsVisible() const { return _renderersEnabled; }
  void SetVisibilityByDistance(bool visible);
  void AddChunkToControl(Ref<ChunkVisibility> follower);  // it can have only one
  void AddVote(bool visible, VisibilityExceptionVolume& volume);
  void RemoveVote(bool visible, VisibilityExceptionVolume& volume);
  void ResetVotes();
  void UpdateRenderers();  // and those of its followers

  void OnCreated() override;
  void OnEnabled() override { Reapply(); }
  void OnStarted() override;
  void OnDisabled() override { Reapply(); }
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  using Votes = SmallSet<Ref<VisibilityExceptionVolume>, 8>;

  void CollectRenderers();
  void Reapply();

  bool _isVisibleByDistance = false;
  bool _renderersEnabled = false;  // as last applied
  Votes _visibleVotes, _invisibleVotes;
  Ref<ChunkVisibility> _controlledChunk;
};

// Forces chunks on or off while the camera is inside the unit cube of its object.
class VisibilityExceptionVolume : public Component {
 public:
  std::vector<Ref<ChunkVisibility>> visible, invisible;

  void TurnOn();
  void TurnOff();
  bool Contains(const Vec3& point) const;  // in a cube of twice the size
  static bool IsInCube(const Vec3& point, float halfSize);

  void OnCreated() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  void Vote(void (ChunkVisibility::*vote)(bool, VisibilityExceptionVolume&));
};

}  // namespace zr
