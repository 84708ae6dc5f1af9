/*
 * Compares the active flags of the objects below a component with a saved snapshot, and can set
 * them back. CurrentStates builds a fresh list, which SaveState stores and ValidateState holds
 * against the stored one, matching entries by their path of names. FixState works from the stored
 * object references instead and needs no path.
 */
#include "ui/framework/loading/prefab_state_verifier.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "platform/core/format.h"

namespace zr {

template struct Registered<PrefabStateVerifier>;

void PrefabStateVerifier::ObjectState::Describe(FieldTable& table) {
  table.Field("NamesPath", &ObjectState::NamesPath);
  table.Field("State", &ObjectState::State);
  table.Field("Obj", &ObjectState::Obj, "none");
}

void PrefabStateVerifier::Describe(FieldTable& table) {
  table.Field("states", &PrefabStateVerifier::_states, "none");
}

// Each path climbs past this component's object to the topmost parent, so renaming or moving
// anything above changes every path.
std::vector<PrefabStateVerifier::ObjectState> PrefabStateVerifier::CurrentStates() const {
  std::vector<ObjectState> states;
  for (const Ref<SceneObject>& object : GetAllChildren(Object(), true)) {
    std::string path = object->name;
    for (Ref<SceneObject> above = object->Parent(); above; above = above->Parent())
      path += SplitWord + above->name;
    states.push_back({std::move(path), object->IsActive(), object});
  }
  return states;
}

PrefabStateVerifier::Verdict PrefabStateVerifier::ValidateState() const {
  Verdict verdict;
  const std::vector<ObjectState> current = CurrentStates();
  auto find = [](const std::vector<ObjectState>& states, const std::string& path) {
    return std::find_if(states.begin(), states.end(),
                        [&](const ObjectState& state) { return state.NamesPath == path; });
  };
  for (const ObjectState& saved : _states) {
    auto now = find(current, saved.NamesPath);
    // A path that is gone isn't a wrong state; the removed list below reports it.
    if (now == current.end() || now->State == saved.State) continue;
    verdict.report += Format("({0}) state must be ({1})\n", saved.NamesPath, saved.State ? "True" : "False");
    verdict.isValid = false;
  }
  // Added even when nothing is wrong, so read isValid rather than testing the report for
  // emptiness.
  verdict.report += "\n";
  auto listMissing = [&](const std::vector<ObjectState>& from, const std::vector<ObjectState>& in,
                         const char* title) {
    // Lists a path once, even if several objects share it.
    std::vector<std::string> missing;
    for (const ObjectState& state : from)
      if (find(in, state.NamesPath) == in.end() &&
          std::find(missing.begin(), missing.end(), state.NamesPath) == missing.end())
        missing.push_back(state.NamesPath);
    if (missing.empty()) return;
    verdict.report += std::string("\n") + title + "\n";
    for (const std::string& path : missing) verdict.report += path + "\n";
    verdict.needNewSnapshot = true;
    verdict.isValid = false;
  };
  // With "a" and "b" saved and "b" and "c" present, this call lists "c" and the next lists "a".
  listMissing(current, _states, "Has new items, need new snapshot");
  listMissing(_states, current, "Has removed items, need new snapshot");
  return verdict;
}

void PrefabStateVerifier::FixState(bool needNewSnapshot) {
  // Restoring comes before the new snapshot, which would otherwise record the accidental states.
  for (const ObjectState& state : _states) SetActiveSafe(state.Obj, state.State);
  if (needNewSnapshot) SaveState();
}

}  // namespace zr
