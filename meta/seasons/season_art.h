#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/scenes/scene_name.h"
#include "meta/seasons/resource_variants.h"
#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

// The scenes, resources and sounds that seasons replace with their own:
// content/settings/SeasonsResourcesSwitchAsset.json.
struct SeasonsResourcesSwitchAsset : ResourceVariants<std::string> {
  struct SwitchScenePair {
    std::string seasonId;
    SceneName prevScene = {}, newScene = {};
    static void Describe(FieldTable& table);
  };

  std::vector<SwitchScenePair> switchScenePairs;  // only the first of each season counts

  static std::shared_ptr<SeasonsResourcesSwitchAsset> Load();  // null when the file is missing
  // Inside a race of an open season, its race sounds go first.
  std::string GetSwitchSoundName(const std::string& seasonId, const std::string& name) const;
  static void Describe(FieldTable& table);
};

// Names the season's own presentations for unpacking certain boxes and cars.
class SeasonsCustomVisual : public Component {
 public:
  struct LootboxVisual {
    std::string lootboxId, visual;
    static void Describe(FieldTable& table);
  };
  struct CarVisual {
    schema::CarBaseId car = schema::CarBaseId::None;
    std::string visual;
    static void Describe(FieldTable& table);
  };

  std::vector<LootboxVisual> lootboxes;
  std::vector<CarVisual> cars;

  bool CheckIfLootboxHasSeasonsVisual(std::string_view lootboxId) const {
    return FindVisual(lootboxId).has_value();
  }
  std::optional<std::string> FindVisual(std::string_view lootboxId) const;
  std::optional<std::string> FindVisual(schema::CarBaseId car) const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
