/*
 * Paints the enhancement popup's frame and its bonus list from view models, top down: the popup
 * view hands a part of its model to each side, the list view shows one group per model group, and
 * each group shows one row per bonus. Clicks travel the other way, through one select callback
 * passed down by Init and called with a group and a sub-group index. The views don't change the
 * selection themselves; the highlight moves when the owner repaints with a new model. Init has to
 * come before Repaint, since it sets up the pools and the callback.
 */
#include "ui/screens/garage/enhancement/enhancement_views.h"

#include <algorithm>

#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/collections_shield.h"

namespace zr {

// Explicit instantiation creates the members of Registered for these views in this translation
// unit, though no code here calls them.
template struct Registered<EnhancementBonusSubGroupView>;
template struct Registered<EnhancementBonusGroupView>;
template struct Registered<EnhancementInfoPopUpBonusesView>;
template struct Registered<EnhancementInfoPopUpView>;

void EnhancementBonusSubGroupView::Init(int groupIndex, int index, OnSelectBonusRow onSelect) {
  // The lambda holds its own copies of the callback and both indices, so a row that moves to
  // another place needs a new Init.
  UIHelper::SetAction(_button, this, [=] { onSelect(groupIndex, index); });
}

void EnhancementBonusSubGroupView::Repaint(const EnhancementInfoPopUpBonusesViewModel::BonusItem& bonus,
                                           bool isSelected) {
  // A bonus counts as missing when nothing of it is collected or its value is zero or less. Its
  // row stays in the list but loses the progress text.
  const bool hasNot = bonus.currentCollect < 1 || bonus.value <= 0;
  _nameLabel->text = bonus.name;
  _progressLabel->text = bonus.valueStr;
  SetActiveSafe(_progressLabel, !hasNot);
  // Selected wins over missing, and missing over the rest: a selected row with currentCollect 0
  // gets the selected colours, though its progress label stays hidden.
  const auto byState = [&](Color selected, Color disabled, Color usual) {
    return isSelected ? selected : hasNot ? disabled : usual;
  };
  _back->color = byState(_selectedBackColor, _disableddBackColor, _defaultBackColor);
  _nameLabel->color = byState(_nameSelectedColor, _nameDisabledColor, _nameDefaultColor);
  // The maximum colour stands in for the usual one only, so a selected row at its maximum still
  // gets _progressSelectedColor.
  _progressLabel->color = byState(_progressSelectedColor, _progressDisabledColor,
                                  bonus.IsMaximum() ? _progressMaxColor : _progressDefaultColor);
}

void EnhancementBonusSubGroupView::Describe(FieldTable& table) {
  using T = EnhancementBonusSubGroupView;
  table.Field("button", &T::_button).Field("back", &T::_back);
  table.Field("nameLabel", &T::_nameLabel).Field("progressLabel", &T::_progressLabel);
  table.Field("defaultBackColor", &T::_defaultBackColor).Field("selectedBackColor", &T::_selectedBackColor);
  table.Field("disableddBackColor", &T::_disableddBackColor).Field("nameDefaultColor", &T::_nameDefaultColor);
  table.Field("nameSelectedColor", &T::_nameSelectedColor).Field("nameDisabledColor", &T::_nameDisabledColor);
  table.Field("progressDefaultColor", &T::_progressDefaultColor)
      .Field("progressMaxColor", &T::_progressMaxColor);
  table.Field("progressSelectedColor", &T::_progressSelectedColor);
  table.Field("progressDisabledColor", &T::_progressDisabledColor);
}

// Runs again at each repaint of the list, as a pooled group may come back under another index, so
// every step has to bear repeating.
void EnhancementBonusGroupView::Init(int index, OnSelectBonusRow onSelect) {
  _index = index;
  _onSelect = std::move(onSelect);
  _subGroupItems.Init(_subGroupPrefab, _subGroupsHolder);
  // A click on the group or its icon asks for sub-group 0, even when the group has no bonuses.
  // Both lambdas read _index and _onSelect at click time.
  UIHelper::SetAction(_button, this, [this] { _onSelect(_index, 0); });
  _icon->Init([this] { _onSelect(_index, 0); });
}

void EnhancementBonusGroupView::Repaint(const EnhancementInfoPopUpBonusesViewModel::BonusGroup& group,
                                        bool isSelected, int selectedSubGroup) {
  _nameLabel->text = _categoryToLocale.GetLocalize(group.category);
  _icon->Repaint(group.category);
  _selectionFrame->SetActive(isSelected);
  _subGroupsHolder->SetActive(!group.bonuses.empty());
  const auto rows =
      _subGroupItems.ReleaseAllExtraAndGetRangeIncludingActive(int(group.bonuses.size()), _subGroupsHolder);
  for (size_t i = 0; i < rows.size(); i++) {
    rows[i]->Init(_index, int(i), _onSelect);
    // All groups receive the same selectedSubGroup, so it counts only together with isSelected;
    // otherwise row 2 would light up in each group.
    rows[i]->Repaint(group.bonuses[i], isSelected && int(i) == selectedSubGroup);
    // Sending each row to the end in turn leaves them in model order, whatever order the pool
    // hands them out in.
    rows[i]->Object().SetSiblingIndex(_subGroupsHolder->ChildCount());
  }
}

// The pool, the callback and the index are not in the table, because Init supplies them.
void EnhancementBonusGroupView::Describe(FieldTable& table) {
  using T = EnhancementBonusGroupView;
  table.Field("icon", &T::_icon).Field("button", &T::_button).Field("nameLabel", &T::_nameLabel);
  table.Field("subGroupsHolder", &T::_subGroupsHolder).Field("selectionFrame", &T::_selectionFrame);
  table.Field("subGroupPrefab", &T::_subGroupPrefab).Field("categoryToLocale", &T::_categoryToLocale);
}

void EnhancementInfoPopUpBonusesView::Init(OnSelectBonusRow onSelect) {
  _onSelect = std::move(onSelect);
  _groupItems.Init(_groupPrefab, _groupScroll->content->Object());
}

void EnhancementInfoPopUpBonusesView::Repaint(const EnhancementInfoPopUpBonusesViewModel& model) {
  SceneObject& list = _groupScroll->content->Object();
  const auto groups =
      _groupItems.ReleaseAllExtraAndGetRangeIncludingActive(int(model.bonusGroups.size()), list);
  for (size_t i = 0; i < groups.size(); i++) {
    // Init goes first, because the group's Repaint passes _index and _onSelect on to its rows.
    groups[i]->Init(int(i), _onSelect);
    groups[i]->Repaint(model.bonusGroups[i], int(i) == model.selectedGroup, model.selectedSubGroup);
    groups[i]->Object().SetSiblingIndex(list.ChildCount());
  }
  // Goes by collected counts, not by the number of groups: groups whose bonuses all have
  // currentCollect 0 still show the notice, as does an empty model, and a single bonus with a
  // count of 1 hides it.
  _noBonusesNotice->SetActive(std::ranges::none_of(model.bonusGroups, [](const auto& group) {
    return std::ranges::any_of(group.bonuses, [](const auto& bonus) { return bonus.currentCollect > 0; });
  }));
}

// Kept apart from Repaint, so that a repaint after a click doesn't by itself reset the list's
// position.
void EnhancementInfoPopUpBonusesView::ResetScrollPosition() {
  _groupScroll->SetNormalizedPosition(Axis::Vertical, 1);
}

void EnhancementInfoPopUpBonusesView::Describe(FieldTable& table) {
  using T = EnhancementInfoPopUpBonusesView;
  table.Field("groupScroll", &T::_groupScroll).Field("groupPrefab", &T::_groupPrefab);
  table.Field("noBonusesNotice", &T::_noBonusesNotice);
}

void EnhancementInfoPopUpView::Init(const std::function<void()>& onClickClose, OnSelectBonusRow onSelect,
                                    WaysToImproveActions actions) {
  UIHelper::SetAction(std::vector{_btnClose, _btnCloseArea}, this, onClickClose);
  _bonusesView->Init(std::move(onSelect));
  _waysToImproveView->Init(std::move(actions));
}

void EnhancementInfoPopUpView::Repaint(const EnhancementInfoPopUpViewModel& model,
                                       const EnhancementInfoPopUpLocalization& localization) {
  const bool isEconomy = model.popupType == EnhancementInfoPopUpViewModel::TypeEnhancementPopUp::Economy;
  // The format is chosen on each repaint and before SetText, since the same popup serves both
  // types.
  _title->format = isEconomy ? localization.titleEconomy : localization.titleFormat;
  _title->SetText(model.formatTitleText);
  _bonusesView->Repaint(model.bonusesViewModel);
  _waysToImproveView->Repaint(model.waysToImproveViewModel);
}

void EnhancementInfoPopUpView::ResetScrollPosition() {
  _bonusesView->ResetScrollPosition();
  _waysToImproveView->ResetScrollPosition();
}

void EnhancementInfoPopUpView::Describe(FieldTable& table) {
  using T = EnhancementInfoPopUpView;
  table.Field("bonusesView", &T::_bonusesView).Field("waysToImproveView", &T::_waysToImproveView);
  table.Field("title", &T::_title).Field("btnClose", &T::_btnClose).Field("btnCloseArea", &T::_btnCloseArea);
}

}  // namespace zr
