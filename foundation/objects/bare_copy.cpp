/*
 * Copies an object under another parent, then strips the copy of its children and renderers at
 * once, so its remaining components stay.
 */
#include "foundation/objects/bare_copy.h"

#include "platform/drawing/renderer.h"

namespace zr {

SceneObject& CopyBare(SceneObject& original, SceneObject& parent) {
  SceneObject& copy = *Copy(Ref(original), Ref(parent));
  while (copy.ChildCount() > 0) DestroyNow(copy.Child(0));
  for (const Ref<Renderer>& renderer : copy.GetAll<Renderer>()) DestroyNow(Ref<Component>(renderer));
  // Set after the copying, in world terms, so that the new parent's own pose doesn't shift it.
  copy.SetPose(original.Position(), original.Rotation());
  return copy;
}

}  // namespace zr
