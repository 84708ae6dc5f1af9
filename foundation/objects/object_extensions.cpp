/*
 * Walks the tree of scene objects to find, list, name, relayer or destroy them, and spells bytes
 * as letters. FindDescendant and Collect carry the downward recursion; the public functions supply
 * the test or the list. Neither helper visits the object it starts from.
 */
#include "foundation/objects/object_extensions.h"

namespace zr {

namespace {

// The first descendant that fits.
template <class Test>
Ref<SceneObject> FindDescendant(const SceneObject& object, const Test& test) {
  for (SceneObject* child : object.Children()) {
    // A child is tested before its descendants, and those before its next sibling, so a deep match
    // under the first child beats a direct second child.
    if (test(*child)) return child;
    if (Ref<SceneObject> found = FindDescendant(*child, test)) return found;
  }
  return {};
}

void Collect(SceneObject& object, std::vector<Ref<SceneObject>>& all) {
  for (SceneObject* child : object.Children()) {
    all.push_back(child);
    Collect(*child, all);
  }
}

}  // namespace

void SetActiveParent(const SceneObject& object, bool active) { SetActiveSafe(object.Parent(), active); }

std::vector<Ref<SceneObject>> GetAllChildren(SceneObject& object, bool includeThis) {
  std::vector<Ref<SceneObject>> all;
  if (includeThis) all.push_back(object);
  Collect(object, all);
  return all;
}

Ref<SceneObject> GetFirstChildByName(const SceneObject& object, std::string_view name) {
  return FindDescendant(object, [&](const SceneObject& child) { return child.name == name; });
}

Ref<SceneObject> GetFirstChildByNamePart(const SceneObject& object, std::string_view part,
                                         bool includeInactive) {
  return FindDescendant(object, [&](const SceneObject& child) {
    // An inactive object fails the test, but the search still goes through its children, which
    // fail too as their hierarchy is inactive. An empty part fits any name.
    return (includeInactive || child.IsActiveInHierarchy()) && child.name.find(part) != std::string::npos;
  });
}

SceneObject& GetRoot(SceneObject& object) {
  SceneObject* root = &object;
  while (Ref<SceneObject> parent = root->Parent()) root = parent.Get();
  return *root;
}

std::string PathName(const SceneObject& object, std::string_view separator) {
  // The recursion reaches the root first and adds names on the way back: B under A gives "A/B"
  // with "/" as separator. A root gives its bare name.
  Ref<SceneObject> parent = object.Parent();
  return parent ? PathName(*parent, separator).append(separator).append(object.name) : object.name;
}

void SetLayerRecursively(SceneObject& object, int layer) {
  object.layer = layer;
  for (SceneObject* child : object.Children()) SetLayerRecursively(*child, layer);
}

void DestroyAndClear(std::vector<Ref<SceneObject>>& objects) {
  // Null entries are skipped, and the list is emptied so that no reference to a destroyed object
  // stays in it.
  for (const Ref<SceneObject>& object : objects)
    if (object) Destroy(object);
  objects.clear();
}

std::string CodeToHex(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size() * 2);
  // The byte must be unsigned: a negative value would stay negative after the shift and leave the
  // range of letters. For 0x2F the halves are 2 and 15, which give "cp".
  for (unsigned char byte : bytes) {
    text += static_cast<char>('a' + (byte >> 4));
    text += static_cast<char>('a' + (byte & 15));
  }
  return text;
}

}  // namespace zr
