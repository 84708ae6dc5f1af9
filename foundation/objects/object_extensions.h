#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/maths/random.h"
#include "platform/scene/object.h"

// Common operations on scene objects. Functions with Safe in their names do nothing when the object is null.

namespace zr {

// --- showing and hiding ---

inline void SetActiveSafe(Ref<SceneObject> object, bool active) {
  if (object) object->SetActive(active);
}
inline void SetActiveSafe(Ref<Component> component, bool active) {
  if (component) component->Object().SetActive(active);
}
template <class T>
void SetActiveSafe(const std::vector<Ref<T>>& objects, bool active) {
  for (const Ref<T>& object : objects) SetActiveSafe(object, active);
}
void SetActiveParent(const SceneObject& object, bool active);  // does nothing for a root object
template <class T>
void SetEnableComponentSafety(const SceneObject& object, bool enabled) {
  if (Ref<T> component = object.Get<T>()) component->SetEnabled(enabled);
}
template <class T>
void SetEnableComponentInChildrenSafety(const SceneObject& object, bool enabled) {
  if (Ref<T> component = object.GetInChildren<T>()) component->SetEnabled(enabled);
}

// --- hierarchy: children before their next sibling, inactive ones included ---

std::vector<Ref<SceneObject>> GetAllChildren(SceneObject& object, bool includeThis = false);
Ref<SceneObject> GetFirstChildByName(const SceneObject& object, std::string_view name);
Ref<SceneObject> GetFirstChildByNamePart(const SceneObject& object, std::string_view part,
                                         bool includeInactive);
SceneObject& GetRoot(SceneObject& object);
std::string PathName(const SceneObject& object, std::string_view separator);  // names from the root down
inline std::string GetFullPath(const SceneObject& object) { return PathName(object, "/"); }
void SetLayerRecursively(SceneObject& object, int layer);

// --- components and copies ---

template <class T>
Ref<T> GetOrCreate(Ref<Component> component) {
  if (!component) return {};
  Ref<T> found = component->Get<T>();
  return found ? found : Ref<T>(component->Object().Add<T>());
}
template <class T>
std::vector<Ref<T>> InstantiateGroup(Ref<T> original, int count, Ref<SceneObject> parent, bool active) {
  std::vector<Ref<T>> copies;
  for (int i = 0; i < count; i++) {
    copies.push_back(Copy(original, parent));
    SetActiveSafe(copies.back(), active);
  }
  return copies;
}
void DestroyAndClear(std::vector<Ref<SceneObject>>& objects);
template <class T>
void DestroyAndClear(std::vector<Ref<T>>& components) {
  for (const Ref<T>& component : components)
    if (component) Destroy(Ref<SceneObject>(component->Object()));
  components.clear();
}

// --- bytes ---

// Two letters a byte, high half first, "a" for 0 to "p" for 15: the form in which binary profile ids are compared.
std::string CodeToHex(std::string_view bytes);

}  // namespace zr
