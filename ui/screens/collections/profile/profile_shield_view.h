#pragma once

#include <string>
#include <vector>

#include "meta/bonuses/bonus_manager.h"
#include "platform/canvas/text/label.h"

namespace zr {

// The large shield of a bonus category, with the number of its bonuses that the player has: ui/collections/shield.
class CollectionsProfileShieldView : public Component {
 public:
  struct ShieldPalette {
    Color topBackColor{0, 0, 0, 0}, downBackColor{0, 0, 0, 0}, titleTextColor{0, 0, 0, 0};
    static void Describe(FieldTable& table);
  };
  struct ShieldBonusPalette {
    BonusCategoryType bonusCategory = BonusCategoryType::None;
    ShieldPalette palette;
    static void Describe(FieldTable& table);
  };
  struct ShieldLocalizationItem {
    BonusCategoryType bonusCategory = BonusCategoryType::None;
    std::string localizationKey;
    static void Describe(FieldTable& table);
  };

  void Repaint(BonusCategoryType category, int value,
               int maximum);  // a negative value: the category is locked

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _titleLabel, _countLabel;
  Ref<Image> _icon, _topBack, _downBack;
  Color _iconLockedColor;
  Ref<Label> _tooltipDescription;  // may be missing
  std::vector<ShieldBonusPalette> _shieldPalettes;
  std::vector<ShieldLocalizationItem> _shieldLocalization;
  std::string _tooltipEnabledText = "You have {0} of the {1} bonuses of this kind.";
  std::string _tooltipDisabledText = "The {1} bonuses of this kind are still locked.";
};

}  // namespace zr
