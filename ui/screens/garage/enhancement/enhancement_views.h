/*
 * Declares three nested list views and the popup view that holds them beside the ways to improve.
 * The Ref members are listed by Describe, while pools, callbacks and the group index are filled at
 * run time. An owner calls Init and then Repaint on what it holds, and the select callback is
 * copied down the same path.
 */
#pragma once

#include <functional>

#include "foundation/localization/label_localizator.h"
#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/garage/enhancement/ways_to_improve_views.h"

// The frame of the enhancement popup and its left side, the list of bonuses.

namespace zr {

class CollectionsSmallShieldView;
class EnhancementInfoPopUpLocalization;

using OnSelectBonusRow = std::function<void(int group, int subGroup)>;

// One bonus row. It stores neither index nor model: the indices live in the click handler that
// Init sets.
class EnhancementBonusSubGroupView : public Component {
 public:
  void Init(int groupIndex, int index, OnSelectBonusRow onSelect);
  void Repaint(const EnhancementInfoPopUpBonusesViewModel::BonusItem& bonus, bool isSelected);

  static void Describe(FieldTable& table);

 private:
  Ref<Button> _button;
  Ref<Image> _back;
  Ref<Label> _nameLabel, _progressLabel;
  // Background and name have three states; progress has a fourth, for a bonus at its maximum.
  Color _defaultBackColor, _selectedBackColor, _disableddBackColor;
  Color _nameDefaultColor, _nameSelectedColor, _nameDisabledColor;
  Color _progressDefaultColor, _progressMaxColor, _progressSelectedColor, _progressDisabledColor;
};

class EnhancementBonusGroupView : public Component {
 public:
  // index is the group's place in the model, and the callback gets it back as its first argument.
  void Init(int index, OnSelectBonusRow onSelect);
  void Repaint(const EnhancementInfoPopUpBonusesViewModel::BonusGroup& group, bool isSelected,
               int selectedSubGroup);

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsSmallShieldView> _icon;
  Ref<Button> _button;
  Ref<Label> _nameLabel;
  Ref<SceneObject> _subGroupsHolder, _selectionFrame;
  Ref<EnhancementBonusSubGroupView> _subGroupPrefab;
  LocalizationEnum<BonusCategoryType> _categoryToLocale;

  // Rows are reused, so the same row may stand for another bonus after a repaint.
  UIPool<EnhancementBonusSubGroupView> _subGroupItems;
  OnSelectBonusRow _onSelect;
  int _index = 0;
};

class EnhancementInfoPopUpBonusesView : public Component {
 public:
  void Init(OnSelectBonusRow onSelect);
  void Repaint(const EnhancementInfoPopUpBonusesViewModel& model);
  void ResetScrollPosition();

  static void Describe(FieldTable& table);

 private:
  Ref<ScrollView> _groupScroll;
  Ref<EnhancementBonusGroupView> _groupPrefab;
  // Shown while no bonus in the model has been collected.
  Ref<SceneObject> _noBonusesNotice;

  UIPool<EnhancementBonusGroupView> _groupItems;
  OnSelectBonusRow _onSelect;
};

class EnhancementInfoPopUpView : public Component {
 public:
  void Init(const std::function<void()>& onClickClose, OnSelectBonusRow onSelect,
            WaysToImproveActions actions);
  void Repaint(const EnhancementInfoPopUpViewModel& model,
               const EnhancementInfoPopUpLocalization& localization);
  void ResetScrollPosition();

  static void Describe(FieldTable& table);

 private:
  Ref<EnhancementInfoPopUpBonusesView> _bonusesView;
  Ref<EnhancementInfoPopUpWaysToImproveView> _waysToImproveView;
  Ref<FormatLabel> _title;
  Ref<Button> _btnClose, _btnCloseArea;
};

}  // namespace zr
