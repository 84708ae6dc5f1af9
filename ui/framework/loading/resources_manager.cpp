#include "ui/framework/loading/resources_manager.h"

#include "platform/scene/world.h"
#include "ui/framework/templates/theme.h"

namespace zr {

std::shared_ptr<ResourceRequest> ResourceRequest::Start(std::string path, const TypeInfo& type) {
  auto request = std::make_shared<ResourceRequest>();
  World::Post([request, path = std::move(path), &type] {
    request->_asset = Resources::Load(path, type);
    request->_isDone = true;
  });
  return request;
}

Ref<SceneObject> ResourcesManager::LoadTemplate(std::string_view name) {
  Ref<SceneObject> root = Resources::LoadTemplate("ui/screens/" + std::string(name));
  if (root) Styled::ApplyAll(*root);
  return root;
}

}  // namespace zr
