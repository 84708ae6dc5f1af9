#pragma once

#include <string>
#include <vector>

#include "foundation/scenes/scene_name.h"
#include "meta/seasons/resource_variants.h"
#include "platform/content/resources.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

// The resources and sounds that limited-time events replace with their own:
// content/settings/GlobalEventSceneSwitchAsset.json. GlobalEventManager applies them.
struct GlobalEventSceneSwitchAsset : ResourceVariants<schema::UniqueEvent> {
  struct SwitchScenePair {
    schema::UniqueEvent globalEventId = {};
    SceneName prevScene = {}, newScene = {};
    static void Describe(FieldTable& table);
  };

  std::vector<SwitchScenePair> switchScenePairs;  // only stored

  // Inside a race, the sounds of the race's own event go first.
  std::string GetSwitchSoundName(schema::UniqueEvent event, const std::string& name) const;
  static void Describe(FieldTable& table);
};

// Hides its object whenever that is shown while the event doesn't run, or before the player meets events.
class ShowOnlyForGlobalEvent : public Component {
 public:
  schema::GlobalEvent globalEvent = {};

  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
