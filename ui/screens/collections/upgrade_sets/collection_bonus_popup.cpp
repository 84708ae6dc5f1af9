/*
 * Turns the levels of an upgrade set into rows, greys out those still to be earned and scrolls to
 * the last ones collected. Open stores the set in the screen and only then opens it, because
 * RepaintAsync builds the description from that set. Once the view is painted the set is released,
 * and a later repaint without a new Open finds none and leaves the rows alone.
 */
#include "ui/screens/collections/upgrade_sets/collection_bonus_popup.h"

#include "foundation/localization/localization.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/collections/upgrades_collection.h"
#include "schema/types/collections.h"
#include "ui/framework/lists/scroll_behaviours.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/kit/collections_shield.h"

namespace zr {

template struct Registered<CollectionBonusPopupItemView>;
template struct Registered<CollectionBonusPopupView>;
template struct Registered<CollectionBonusPopup>;

// Rows come from a pool, so both states set the greyscale and the colours. A row that was grey
// before would otherwise stay grey.
void CollectionBonusPopupItemView::Repaint(const CollectionBonusPopupItemDesc& item) {
  _level->text = std::to_string(item.bonusLevel);
  _points->text = std::to_string(item.bonusPoints);
  _bonusName->text = Localize(item.bonusName);
  _bonusValue->text = item.bonusValueStr;
  _shieldView->Repaint(item.bonusType);
  _grayScale->SetGrayscale(!item.isCollected);
  _level->color = _points->color = _bonusName->color = _bonusValue->color =
      item.isCollected ? _defaultColor : _disabledColor;
}

void CollectionBonusPopupItemView::Describe(FieldTable& table) {
  using T = CollectionBonusPopupItemView;
  table.Field("level", &T::_level).Field("points", &T::_points).Field("shieldView", &T::_shieldView);
  table.Field("bonusName", &T::_bonusName).Field("bonusValue", &T::_bonusValue);
  table.Field("grayScale", &T::_grayScale).Field("defaultColor", &T::_defaultColor);
  table.Field("disabledColor", &T::_disabledColor);
}

// --- the view ---

void CollectionBonusPopupView::Init(const std::function<void()>& onClose) {
  // The popup calls Init on each repaint, even on one that paints no rows, so both steps here are
  // repeated over its life.
  UIHelper::SetAction(_closeBtn, this, onClose);
  InitPoolBeside(_pool, _itemPrototype);
}

// Takes the description by value: a coroutine keeps its own copy of such a parameter, whereas a
// reference to the caller's temporary could outlive it.
Routine CollectionBonusPopupView::Repaint(CollectionBonusPopupDesc desc) {
  const auto rows = TakeInOrder(_pool, desc.items.size(), _itemPrototype->Object().Parent());
  int collectedRows = 0;
  for (size_t i = 0; i < rows.size(); i++) {
    rows[i]->Repaint(desc.items[i]);
    // Keeps the position after the last collected row, so with rows 0 to 2 collected the result is
    // 3.
    if (desc.items[i].isCollected) collectedRows = int(i) + 1;
  }
  ScrollRectHelper::ResetVertical(*_scroll, GetScrollPosition(collectedRows, int(rows.size())));
  co_return;
}

float CollectionBonusPopupView::GetScrollPosition(int collectedRows, int rows) {
  constexpr int rowsInView = 7;
  // The outer limits handle the ends. With 20 of 20 collected the share is 13/13, which gives 0,
  // the bottom. With 5 rows the divisor would be -2, so it is raised to 1 and the list stays at
  // the top.
  return 1 - std::min(1.0f, ShareOf(std::max(0, collectedRows - rowsInView), std::max(1, rows - rowsInView)));
}

void CollectionBonusPopupView::Describe(FieldTable& table) {
  using T = CollectionBonusPopupView;
  table.Field("closeBtn", &T::_closeBtn).Field("itemPrototype", &T::_itemPrototype);
  table.Field("scroll", &T::_scroll);
}

// --- the popup ---

void CollectionBonusPopup::Open(std::shared_ptr<const CarsSet> set) {
  ScreenController::Instance().GetScreen<CollectionBonusPopup>()->_upgradeSet = std::move(set);
  OpenAsync();
}

// The stack repaints a popup again when something over it closes. The rows stay as they are then.
Routine CollectionBonusPopup::RepaintAsync() {
  _view->Init(&OnClose);
  if (_upgradeSet) co_await _view->Repaint(GetDescription());
  _upgradeSet = nullptr;
}

// Dereferences the set, so it may only be called between Open and the end of the painting that
// follows.
CollectionBonusPopupDesc CollectionBonusPopup::GetDescription() const {
  CollectionBonusPopupDesc desc;
  const int current = GetCurrentLevel(*_upgradeSet);
  for (const CarsSet::CarSetLevel& level : _upgradeSet->levels) {
    const schema::CollectionBonus& bonus = GetBonus(level.bonus.bonusId);
    // The size before the push is the index of the level being added: with a current index of 1,
    // rows 0 and 1 are collected and row 2 is not. The cast to int matters for -1, which as an
    // unsigned number would exceed every index and mark all rows as collected.
    desc.items.push_back({.bonusLevel = level.level,
                          .bonusPoints = level.pointsToGain,
                          .bonusType = GetBonusCategory(bonus),
                          .bonusValueStr = BonusTexts::GetUIStringForBonus(bonus, level.bonus.bonusValue),
                          .bonusName = *bonus.name,
                          .isCollected = current >= int(desc.items.size())});
  }
  return desc;
}

int CollectionBonusPopup::GetCurrentLevel(const CarsSet& set) {
  // The claimed level is one ahead of the number stored in the level: a claimed level of 3 finds
  // the entry numbered 2. With 0 claimed it looks for -1 and finds none.
  return IndexOf(set.levels, &CarsSet::CarSetLevel::level, set.claimedLevel - 1);
}

BonusCategoryType CollectionBonusPopup::GetBonusCategory(const schema::CollectionBonus& bonus) {
  return CollectionsUtils::TryParseBonusCategoryType(*bonus.categoryId);
}

void CollectionBonusPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &CollectionBonusPopup::_view);
}

}  // namespace zr
