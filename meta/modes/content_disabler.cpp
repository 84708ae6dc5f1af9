/*
 * Passes one active flag to each object in the list, in order, and describes that list to the
 * field table.
 */
#include "meta/modes/content_disabler.h"

#include "foundation/objects/object_extensions.h"

namespace zr {

template struct Registered<ContentDisabler>;

void ContentDisabler::Describe(FieldTable& table) {
  table.Field("disablableObjects", &ContentDisabler::disablableObjects);
}

void ContentDisabler::SetContentActive(bool active) const {
  for (const Ref<SceneObject>& object : disablableObjects) SetActiveSafe(object, active);
}

}  // namespace zr
