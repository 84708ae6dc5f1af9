#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/canvas/text/label.h"
#include "schema/enumerations/collections.h"
#include "schema/enumerations/common.h"

namespace zr {

// One tier in a synergy's list of tiers. The game shows no synergy values, so only the separator follows the tier.
class UISynergyInfoTierItem : public Component {
 public:
  void Repaint(schema::CarTier tier, float value, schema::SynergyType type, bool haveNext);
  static std::string GetValue(float, schema::SynergyType, bool haveNext) { return haveNext ? "," : ""; }
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _txtTier, _txtValue;
};

// Describes one synergy of the player's fleet: its name, and the level and tiers that it comes from.
class UISynergyInfoItem : public Component {
 public:
  struct Data {
    schema::SynergyType type = {};
    std::string name, description;  // keys of the text table
    Color color;
    static void Describe(FieldTable& table);
  };

  void Repaint(schema::SynergyType type);
  void ProcessTierInfo(const std::vector<std::pair<schema::CarTier, float>>& values,
                       schema::SynergyType type);
  static std::string GetValue(float, schema::SynergyType) { return {}; }  // the game shows no synergy values

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
  Ref<Label> _iconDuration, _header, _description, _baseValue;
  Ref<UISynergyInfoTierItem> _tierItemPrototype;
  Ref<SceneObject> _levelContainer, _tierContainer;
  Ref<Label> _level, _levelValue, _tier, _tierValue;
  std::vector<Data> _settings;  // the last entry of a type counts

  std::vector<Ref<UISynergyInfoTierItem>> _tierItems;  // made on first use
};

}  // namespace zr
