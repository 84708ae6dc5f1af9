#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/canvas/text/label.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/collections/common/bonus_views.h"
#include "ui/screens/collections/common/collections_tab_view.h"

namespace zr {

class Button;
class UIGrayscale;

struct CollectionBonusPopupItemDesc {
  int bonusLevel = 0, bonusPoints = 0;
  BonusCategoryType bonusType = BonusCategoryType::None;
  std::string bonusValueStr;
  std::string bonusName;  // a text key
  bool isCollected = false;
};

struct CollectionBonusPopupDesc {
  std::vector<CollectionBonusPopupItemDesc> items;
};

class CollectionBonusPopupItemView : public Component {
 public:
  void Repaint(const CollectionBonusPopupItemDesc& item);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _level, _points, _bonusName, _bonusValue;
  Ref<CollectionsSmallShieldView> _shieldView;
  Ref<UIGrayscale> _grayScale;
  Color _defaultColor, _disabledColor;  // of the texts, once collected and before
};

class CollectionBonusPopupView : public Component {
 public:
  void Init(const std::function<void()>& onClose);
  Routine Repaint(CollectionBonusPopupDesc desc);
  // At which the last collected rows are in view; 1 is the top.
  static float GetScrollPosition(int collectedRows, int rows);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Button>> _closeBtn;
  Ref<CollectionBonusPopupItemView> _itemPrototype;
  Ref<ScrollView> _scroll;

  UIPool<CollectionBonusPopupItemView> _pool;
};

// Lists all levels of an upgrade set with their bonuses. Those that are not collected yet are grey.
class CollectionBonusPopup : public SimpleScreen<CollectionBonusPopup> {
 public:
  static void Open(std::shared_ptr<const CarsSet> set);

  CollectionBonusPopupDesc GetDescription() const;
  static int GetCurrentLevel(const CarsSet& set);  // the index of the last collected level, or -1
  static const schema::CollectionBonus& GetBonus(std::string_view id) {
    return BonusManager::Instance().GetBonusData(id);
  }
  static BonusCategoryType GetBonusCategory(const schema::CollectionBonus& bonus);
  static void OnClose() { Close(); }

  Routine RepaintAsync() override;

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionBonusPopupView> _view;
  std::shared_ptr<const CarsSet> _upgradeSet;  // from Open until it is painted
};

}  // namespace zr
