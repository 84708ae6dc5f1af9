/*
 * Loads a screen template by its bare name and styles it before returning it; a failed load
 * returns empty.
 */
#include "ui/framework/loading/resources_manager.h"

#include "ui/framework/templates/theme.h"

namespace zr {

Ref<SceneObject> ResourcesManager::LoadTemplate(std::string_view name) {
  Ref<SceneObject> root = Resources::LoadTemplate("ui/screens/" + std::string(name));
  if (root) Styled::ApplyAll(*root);
  return root;
}

}  // namespace zr
