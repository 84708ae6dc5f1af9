/*
 * Searches the scene for the marks of baking: it tells a baked scene by the name of a merged
 * object, and switches objects by a part of their names.
 */
#include "rendering/baking/baking_markers.h"

#include "platform/drawing/renderer.h"
#include "platform/scene/world.h"

namespace zr {

template struct Registered<StaticGeometryParent>;
template struct Registered<RoadRenderer>;
template struct Registered<BakingDetail>;
template struct Registered<SceneDescriptions>;
template struct Registered<StaticSceneHelper>;
template struct Registered<StaticSceneManager>;
template struct Registered<LowHighRemover>;

namespace {

void SetActiveBySuffix(SceneObject& object, std::string_view suffix, bool active) {
  // The text may stand anywhere in the name, so "_high" also finds "tower_high_2". The children
  // are visited whether or not their parent matches.
  if (object.name.find(suffix) != std::string::npos) object.SetActive(active);
  for (int i = 0; i < object.ChildCount(); ++i) SetActiveBySuffix(object.Child(i), suffix, active);
}

}  // namespace

// The first parent with a mesh renderer below it decides for the whole scene; parents without one
// are passed over.
bool StaticGeometryParent::IsSceneBaked() {
  for (const Ref<StaticGeometryParent>& parent : World::Current().FindAll<StaticGeometryParent>())
    if (const Ref<MeshRenderer> renderer = parent->Object().GetInChildren<MeshRenderer>())
      return renderer->Name().starts_with("Batch");
  return false;
}

void StaticSceneHelper::Describe(FieldTable& table) {
  table.Field("_manualRendarable", &StaticSceneHelper::manualRendarable);
}

void StaticSceneManager::Describe(FieldTable& table) {
  table.Field("_optimizedPrefab", &StaticSceneManager::optimizedPrefab);
  table.Field("_transparentSordDirection", &StaticSceneManager::direction);
}

void LowHighRemover::SetAllObjectsWithSuffix(std::string_view suffix, bool enabled) const {
  SetActiveBySuffix(Object(), suffix, enabled);
}

}  // namespace zr
