#include "rendering/baking/scene_stripper.h"

#include <algorithm>

#include "platform/core/log.h"
#include "rendering/baking/stripping_settings.h"
#include "rendering/upward/race_global_event.h"

namespace zr {

template struct Registered<SceneStripper>;
template struct Registered<GlobalEventStripping>;

bool SceneStripper::ShouldLoadAsBundle(Condition condition) {
  return condition == Condition::DontLoadOnLowMemory && StrippingSettings::ShouldLoadObstacles();
}

void SceneStripper::OnEnabled() {
  if (!ShouldLoadAsBundle(condition)) return;
  if (const Ref<SceneObject> content = StrippingSettings::GetObject(id))
    SubstituteWith(content);
  else
    StrippingSettings::onBundleLoaded.Add(this, &SceneStripper::OnLoad);
}

void SceneStripper::OnDisabled() { StrippingSettings::onBundleLoaded.Remove(this, &SceneStripper::OnLoad); }

void SceneStripper::OnLoad(const std::string& loadedId) {
  if (loadedId != id) return;
  // Comes before the replacement, which may destroy this component.
  StrippingSettings::onBundleLoaded.Remove(this, &SceneStripper::OnLoad);
  const Ref<SceneObject> content = StrippingSettings::GetObject(id);
  // A damaged bundle gives two errors: this one with the id, and one from SubstituteWith with the
  // object's name.
  if (!content) LogError("prefab for '{0}' is null", id);
  SubstituteWith(content);
}

void SceneStripper::Load() {
  if (CanLoadAsResource(condition)) SubstituteWith(Resources::LoadTemplate(id));
}

void SceneStripper::SubstituteWith(Ref<SceneObject> content) {
  LogInfo("SceneStripper. SubstituteWith: name = {0}, ID = {1}", Name(), id);
  if (!content) return LogError("prefab for '{0}' is null", Name());
  try {
    const Ref<SceneObject> copy = Copy(content);
    if (!copy) LogError("ERROR: SceneStripper. SubstituteWith. instance = NULL!");
    // The parent comes first because the index counts among its children. The old object goes
    // last, since its place and pose are read until then.
    copy->SetParent(Object().Parent());
    copy->SetSiblingIndex(Object().SiblingIndex());
    copy->SetPose(Object().Position(), Object().Rotation());
    DestroyNow(Ref(Object()));
  } catch (const std::exception& error) {
    LogError("Exception in SceneStripper.SubstituteWith:{0}", error.what());
  }
}

void SceneStripper::Describe(FieldTable& table) {
  table.Field("Condition", &SceneStripper::condition).Field("ID", &SceneStripper::id);
}

bool GlobalEventStripping::ShouldLoad(schema::UniqueEvent current,
                                      std::span<const schema::UniqueEvent> events) {
  return events.empty() ? current == schema::UniqueEvent::None : std::ranges::count(events, current) > 0;
}

void GlobalEventStripping::OnCreated() {
  // With exclude off, a race that doesn't fit hides the object; with it on, one that fits does.
  if (ShouldLoad(Upward<RaceGlobalEvent>::Get().GetCurrentRaceGlobalEvent(), loadOnEvents) == exclude)
    Object().SetActive(false);
  else
    Get<SceneStripper>()->Load();
}

void GlobalEventStripping::Describe(FieldTable& table) {
  table.Field("Exclude", &GlobalEventStripping::exclude);
  table.Field("LoadOnEvents", &GlobalEventStripping::loadOnEvents);
}

}  // namespace zr
