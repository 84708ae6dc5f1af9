#pragma once

#include <span>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

// Stands where content has been cut out of a scene, and replaces its own object by that content once it is there.
class SceneStripper : public Component {
 public:
  enum class Condition {
    DontLoadOnLowMemory,  // comes with the scene's bundles, unless the device does without them
    CustomFromResources,  // is the template at the path `id`, and comes with Load
  };

  Condition condition = Condition::DontLoadOnLowMemory;
  std::string id;

  static bool ShouldLoadAsBundle(Condition condition);
  static bool CanLoadAsResource(Condition condition) { return condition == Condition::CustomFromResources; }

  void Load();
  // The copy takes its place and pose, and keeps its own scale.
  void SubstituteWith(Ref<SceneObject> content);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnLoad(const std::string& loadedId);
};

// Loads the SceneStripper on its object in the races of certain global events, and hides the object in all others.
class GlobalEventStripping : public Component {
 public:
  bool exclude = false;                           // turns the choice round
  std::vector<schema::UniqueEvent> loadOnEvents;  // empty: the races that belong to no event

  static bool ShouldLoad(schema::UniqueEvent current, std::span<const schema::UniqueEvent> events);

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
