/*
 * Turns lists of template paths into running singletons. Both hosts copy the templates, gather the
 * IInitializable components they find into one list of entries, and only then call into them, so
 * the objects of that list exist before its first Init runs. Permanent singletons are remembered
 * by path in a list that outlives the scene, while the other lists are worked through anew by each
 * host. An ordinary exception is logged and does not cost the later entries their turn.
 */
#include "foundation/startup/singleton_instantiator.h"

#include <algorithm>

#include "foundation/upward/player_consent.h"
#include "platform/content/resources.h"
#include "platform/core/fatal_error.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"

namespace zr {

namespace {

struct PermanentSingleton {
  std::string path;
  Ref<SceneObject> object;  // none once it was destroyed
};

std::vector<PermanentSingleton>& Permanent() { return WorldState<std::vector<PermanentSingleton>>(); }

struct InitEntry {
  Ref<Component> component;
  IInitializable* singleton;
};

// A template that is missing has been reported, and the others start without it.
Ref<SceneObject> MakeSingleton(const std::string& path) {
  Ref<SceneObject> original = Resources::LoadTemplate(path);
  return original ? Copy(original) : original;
}

// All singletons on the object, or its first one only.
void AppendSingletons(Ref<SceneObject> object, bool all, std::vector<InitEntry>& entries) {
  if (!object) return;
  for (Component* component : object->Components())
    if (auto* singleton = dynamic_cast<IInitializable*>(component)) {
      entries.push_back({component, singleton});
      if (!all) return;
    }
}

// Skips a component that is gone when its turn comes, as an earlier call may have destroyed it. An
// entry that threw in Init stays in the list and still gets LateInit.
void RunPass(const std::vector<InitEntry>& entries, void (IInitializable::*pass)(),
             std::string_view failure) {
  for (size_t i = 0; i < entries.size(); i++) {
    if (!entries[i].component) continue;
    try {
      (entries[i].singleton->*pass)();
    } catch (const FatalError&) {
      // Ends the start at once: the entries after this one get no call.
      throw;
    } catch (const std::exception& error) {
      // The failed call may have destroyed its own component, so the reference is tested again
      // before the name is read. The index counts through all lists together.
      LogError(failure, entries[i].component ? entries[i].component->Type().name : "none", i, error.what());
    }
  }
}

constexpr std::string_view initFailure = "Error init singleton: {0}, index: {1}, error: {2}";

}  // namespace

void SingletonInstantiator::OnCreated() {
  std::vector<InitEntry> entries;
  for (const std::string& path : permanentSingletons) {
    // Only an entry whose object still exists counts as known. A path listed twice is therefore
    // made once, and one whose object was destroyed is made and initialised again.
    auto known =
        std::ranges::find_if(Permanent(), [&](const auto& made) { return made.path == path && made.object; });
    if (known != Permanent().end()) continue;
    Permanent().push_back({path, MakeSingleton(path)});
    AppendSingletons(Permanent().back().object, true, entries);
  }
  // Remembers paths for this start only, so the next scene makes its own copies.
  std::vector<std::string> done;
  for (const std::string& path : destructableSingletons) {
    if (std::ranges::find(done, path) != done.end()) continue;
    done.push_back(path);
    const Ref<SceneObject> made = MakeSingleton(path);
    if (made) LogInfo("Instantiate::{0}::prefab id::{1}", made->name, path);
    AppendSingletons(made, false, entries);
  }
  for (const Ref<SceneObject>& object : sceneSingletons) AppendSingletons(object, false, entries);

  RunPass(entries, &IInitializable::Init, initFailure);
  RunPass(entries, &IInitializable::LateInit, "Error late init singleton: {0}, index: {1}, error: {2}");
}

void SingletonInstantiator::UnloadPermanentSingletons() {
  // The entries stay in the list with empty references, which is why OnCreated tests the object as
  // well as the path.
  for (const PermanentSingleton& made : Permanent())
    if (made.object) Destroy(made.object);
}

void SingletonInstantiator::Describe(FieldTable& table) {
  table.Field("permanentSingletons", &SingletonInstantiator::permanentSingletons);
  table.Field("destructableSingletons", &SingletonInstantiator::destructableSingletons);
  table.Field("sceneSingletons", &SingletonInstantiator::sceneSingletons);
  table.Priority(-1000);  // before any other component of the scene
}
template struct Registered<SingletonInstantiator>;

void AdultsOnlyInstantiator::OnStarted() { StartRoutine(InitWhenAgeIsKnown()); }

Routine AdultsOnlyInstantiator::InitWhenAgeIsKnown() {
  while (!Consent().IsAgeChecked()) co_await NextFrame();
  std::vector<InitEntry> entries;
  for (const std::string& path : alwaysInitedPrefabs) {
    LogInfo("Instantiate init after age gate prefab: {0}", path);
    const Ref<SceneObject> made = MakeSingleton(path);
    if (made)
      made->SetParent(Object());  // they go with this one, which would otherwise make them a second time
    AppendSingletons(made, true, entries);
  }
  // Only Init is run for these; LateInit is not called here.
  RunPass(entries, &IInitializable::Init, initFailure);
}

void AdultsOnlyInstantiator::Describe(FieldTable& table) {
  table.Field("alwaysInitedPrefabs", &AdultsOnlyInstantiator::alwaysInitedPrefabs);
}
template struct Registered<AdultsOnlyInstantiator>;

}  // namespace zr
