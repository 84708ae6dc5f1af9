/*
 * Carries out the switch of a garage state in several ways: toggling objects of the scene, copying
 * a template, loading a template by name, or loading a whole scene beside the current one. All of
 * them answer the same SetActive call. The loading controllers also remember the last value they
 * were given, because their objects can arrive after the state has ended, and apply it on arrival.
 */
#include "ui/screens/garage/scene/state_controllers.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "platform/content/resources.h"
#include "platform/core/log.h"
#include "platform/scene/world.h"

namespace zr {

template struct Registered<RGStateCtrl>;
template struct Registered<RGStateCtrlObjects>;
template struct Registered<RGStateCtrlInstantiateObject>;
template struct Registered<RGStateCtrlLoadObject>;
template struct Registered<RGStateCtrlScene>;

namespace {

// Hiding comes first, so the object is out of sight even if its destruction is carried out later.
// The reference is left empty, which lets the next activation make a new copy.
void HideAndDestroy(Ref<SceneObject>& object) {
  if (!object) return;
  object->SetActive(false);
  Destroy(std::exchange(object, {}));
}

}  // namespace

void RGStateCtrlObjects::SetActive(bool active) { SetActiveSafe(objects, active); }

void RGStateCtrlObjects::Describe(FieldTable& table) { table.Field("objects", &RGStateCtrlObjects::objects); }

void RGStateCtrlInstantiateObject::SetActive(bool active) {
  if (!active)
    HideAndDestroy(_obj);
  else if (!_obj)
    _obj = Copy(link);
}

void RGStateCtrlInstantiateObject::Describe(FieldTable& table) {
  table.Field("link", &RGStateCtrlInstantiateObject::link);
}

void RGStateCtrlLoadObject::SetActive(bool active) {
  _isActive = active;
  // A load that is still waiting is not stopped here; Load() reads _isActive and leaves its copy
  // hidden.
  if (!active) return SetActiveSafe(_obj, false);
  // Asked at each activation, so that a global event that began or ended since the last visit is
  // noticed.
  const std::string variant = GlobalEventManager::TrySwitchResourceByEvent(resource);
  if (_obj && variant == _lastRequestResource) return _obj->SetActive(true);
  _lastRequestResource = variant;
  // Reached with a load still waiting if the state ends and returns before the next frame. The old
  // request is dropped, so that only one of them loads.
  _request.Stop();
  if (loadAsync)
    _request = StartRoutine(LoadLater());
  else
    Load();
}

Routine RGStateCtrlLoadObject::LoadLater() {
  co_await NextFrame();
  Load();
}

void RGStateCtrlLoadObject::Load() {
  const Ref<SceneObject> loaded = Resources::LoadTemplate(_lastRequestResource);
  if (!loaded) return LogError("Can't load resource '{0}'!", resource);
  // The old copy goes only once the new template is there; after a failed load it is still held.
  HideAndDestroy(_obj);
  _obj = Copy(loaded);
  _obj->SetActive(_isActive);  // The state may have ended during the load.
}

void RGStateCtrlLoadObject::OnDestroyed() { HideAndDestroy(_obj); }

void RGStateCtrlLoadObject::Describe(FieldTable& table) {
  table.Field("resource", &RGStateCtrlLoadObject::resource)
      .Field("loadAsync", &RGStateCtrlLoadObject::loadAsync);
}

bool RGStateCtrlScene::IsLoaded() const { return World::Current().FindScene(sceneName) != nullptr; }

void RGStateCtrlScene::SetActive(bool active) {
  _isActive = active;
  SetActiveSafe(_root, active);
}

void RGStateCtrlScene::OnStarted() {
  // Subscribed before the load is requested, so that its end cannot be missed. Other scenes are
  // announced here too, hence the check of the name.
  World::Current().onSceneLoaded.Add(this, [this](Scene& scene, LoadMode) {
    if (scene.Name() == sceneName) GatherUnderRoot(scene);
  });
  World::Current().LoadScene(sceneName, LoadMode::Additive);
}

void RGStateCtrlScene::GatherUnderRoot(Scene& scene) {
  // Listed before the new root exists, so that the root does not become its own child.
  const std::vector<SceneObject*> objects = scene.Roots();
  _root = SceneObject::Create("root");
  // The root moves into the loaded scene, so that it belongs to the scene that OnDestroyed
  // unloads.
  scene.MoveHere(*_root);
  for (SceneObject* object : objects) object->SetParent(_root);
  // Moving the root shifts all that hangs from it: with an offset of 100 along x, an object at x =
  // 2 ends up at 102.
  _root->SetPosition(sceneOffset);
  _root->SetActive(_isActive);
}

void RGStateCtrlScene::OnDestroyed() {
  if (_root) World::Current().UnloadScene(_root->InScene());
}

void RGStateCtrlScene::Describe(FieldTable& table) {
  table.Field("sceneName", &RGStateCtrlScene::sceneName).Field("sceneOffset", &RGStateCtrlScene::sceneOffset);
}

}  // namespace zr
