#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "meta/bonuses/bonus_manager.h"
#include "platform/scene/object.h"

namespace zr {

class CollectionAchievement;
class CollectionsSmallShieldView;
class FormatLabel;
class Label;
struct CarsSet;
struct OwnableCollectionItem;

// A collection bonus as one line: its category, its name, and its value now and after the next claim.
struct BonusViewModel {
  BonusCategoryType category = BonusCategoryType::None;
  std::string name;                     // a text key
  std::string currentBonus, nextBonus;  // either may be empty
  bool isNew = false;                   // no earlier collector level has granted it

  std::string GetImproveBonus(bool useOswaldBold) const;
};

BonusViewModel GetBonusModel(std::string_view bonusId, double current, double next);  // no next text for 0
BonusViewModel GetBonusModel(const OwnableCollectionItem& carOrSkin);
BonusViewModel GetBonusModel(const CarsSet& set);  // which has at least one level
BonusViewModel GetBonusModel(const CollectionAchievement& achievement);

// The layout ui/collections/bonus_line. Without a bonus it stays as it is.
class CollectionsBonusView : public Component {
 public:
  void Repaint(const std::optional<BonusViewModel>& bonus);

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsSmallShieldView> _bonusIcon;
  Ref<FormatLabel> _bonuseLabel;  // {0} is the name, {1} the values
};

// The same with the name and the values in two labels: ui/collections/bonus_change.
class CollectionsBonusChangeView : public Component {
 public:
  void Repaint(const std::optional<BonusViewModel>& bonus);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _bonusLabel, _bonusChangeText;
  Ref<CollectionsSmallShieldView> _bonusIcon;
};

}  // namespace zr
