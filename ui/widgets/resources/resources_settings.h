/*
 * Finds the sprite or colour for a class, tier, material, blueprint or tool by searching the list
 * of that enumeration from the front. Each getter calls Find and takes one member of the entry it
 * gets, so all of them share one fallback.
 */
#pragma once

#include <memory>
#include <vector>

#include "platform/canvas/sprites/sprite.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"

namespace zr {

// The pictures and colours of upgrade materials, blueprints and tools: content/ui/widgets/resources_settings.json. The
// first entry of a key counts. A key that isn't listed has no sprite and is white.
class UIResourcesSettings : public Asset {
 public:
  using SpritePtr = std::shared_ptr<Sprite>;

  SpritePtr GetSpriteClass(schema::CarClass carClass) const { return Find(_classSprite, carClass).sprite; }
  SpritePtr GetSpriteTier(schema::CarTier tier) const { return Find(_tierSprite, tier).sprite; }
  SpritePtr GetMaterialSprite(schema::ClassMaterialType type) const {
    return Find(_materialColor, type).sprite;
  }
  SpritePtr GetBlueprintSprite(schema::TierBlueprintType type) const {
    return Find(_blueprintColor, type).sprite;
  }
  SpritePtr GetToolSprite(schema::ToolType type) const { return Find(_toolColor, type).sprite; }
  Color GetMaterialColor(schema::ClassMaterialType type) const { return Find(_materialColor, type).color; }
  Color GetBlueprintColor(schema::TierBlueprintType type) const { return Find(_blueprintColor, type).color; }
  Color GetToolColor(schema::ToolType type) const { return Find(_toolColor, type).color; }
  static void Describe(FieldTable& table);

 private:
  // The key type is a parameter, so one entry layout and one search serve all five enumerations.
  template <class Key>
  struct Look {
    Key key{};
    Color color;
    SpritePtr sprite;

    static void Describe(FieldTable& table) {
      table.Field("key", &Look::key).Field("color", &Look::color).Field("sprite", &Look::sprite);
    }
  };

  // Returns a copy because the fallback is a temporary, which a reference would outlive. The
  // sprite is shared, not duplicated.
  template <class Key>
  static Look<Key> Find(const std::vector<Look<Key>>& looks, Key key) {
    for (const Look<Key>& look : looks)
      if (look.key == key) return look;
    // The sprite pointer of this default entry is null, so whoever calls a sprite getter has to
    // allow for null.
    return {};
  }

  std::vector<Look<schema::ClassMaterialType>> _materialColor;
  std::vector<Look<schema::CarClass>> _classSprite;
  std::vector<Look<schema::TierBlueprintType>> _blueprintColor;
  std::vector<Look<schema::CarTier>> _tierSprite;
  std::vector<Look<schema::ToolType>> _toolColor;
};

}  // namespace zr
