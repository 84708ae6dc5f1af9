/*
 * Shows one lootbox with its picture, title and text, and lets the player switch to its MVP
 * variant where that is allowed. Open stores the id and two flags; GetViewModel works out from
 * them which variant is shown, and the view paints the result. The switch flips one flag and
 * repaints everything, and the info button opens the drop rates of the same variant. GetLootboxId
 * is the one place that resolves the variant, so texts, picture and drop rates agree.
 */
#include "ui/screens/boxes/info/lootbox_info_popup.h"

#include "foundation/containers/lists.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "meta/rewards/rewards_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/boxes/info/drop_rate_screen.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<LootboxInfoPopupView>;
template struct Registered<LootboxInfoPopup>;

void BoxIconFrame::Describe(FieldTable& table) {
  table.Field("iconId", &BoxIconFrame::iconId).Field("frameName", &BoxIconFrame::frameName);
}

void LootboxInfoPopupView::Init(const std::function<void()>& onClose, std::function<void()> onSwitch,
                                std::function<void()> onInfo) {
  UIHelper::SetAction(_closBtns, this, onClose);
  UIHelper::SetAction(_mvpBtn, this, std::move(onSwitch));
  UIHelper::SetAction(_infoBtn, this, std::move(onInfo));
}

void LootboxInfoPopupView::Repaint(const LootboxInfoPopupViewModel& model) {
  ShowIcon(_boxIcon, IconManager::GetLootboxIcon(model.boxIcon));
  // A frame needs both the MVP state and an entry for this picture; otherwise null is passed.
  ShowIcon(_boxFrame, model.isMvpSelected && !model.boxFrame.empty()
                          ? IconManager::GetLootboxIcon(model.boxFrame)
                          : nullptr);
  _titleLabel->text = Localize(model.title);
  _descLabel->text = Localize(model.description);
  SetActiveSafe(_mvpBtn, model.showMvpToggle);
  _mvpCircle->SetActive(model.isMvpSelected);
  _mvpGlow->SetEnabled(model.isMvpSelected);
  _mvpAnim->SetEnabled(model.isMvpSelected);
}

void LootboxInfoPopupView::Describe(FieldTable& table) {
  using T = LootboxInfoPopupView;
  table.Field("closBtns", &T::_closBtns).Field("mvpBtn", &T::_mvpBtn).Field("infoBtn", &T::_infoBtn);
  table.Field("titleLabel", &T::_titleLabel)
      .Field("descLabel", &T::_descLabel)
      .Field("boxIcon", &T::_boxIcon);
  table.Field("boxFrame", &T::_boxFrame).Field("mvpGlow", &T::_mvpGlow).Field("mvpCircle", &T::_mvpCircle);
  table.Field("mvpAnim", &T::_mvpAnim);
}

void LootboxInfoPopup::Open(const std::string& lootboxId, bool hideMvp, bool disableSwitchMvp) {
  const Ref<LootboxInfoPopup> popup = ScreenController::Instance().GetScreen<LootboxInfoPopup>();
  popup->_lootboxId = lootboxId;
  popup->_hideMvp = hideMvp;
  popup->_disableSwitchMvp = disableSwitchMvp;
  // Starts from the plain variant again, whatever was selected at an earlier opening.
  popup->_isMvpSelected = false;
  OpenAsync();
}

std::string LootboxInfoPopup::GetLootboxId() const {
  if (RewardsManager::IsMvp(_lootboxId) || _hideMvp || _disableSwitchMvp || !_isMvpSelected)
    return _lootboxId;
  const std::string mvpId = "mvp" + _lootboxId;
  // The variant counts if either source knows its id; with large_box_3 that is mvplarge_box_3.
  // Otherwise the box's own id is used, even with the switch on.
  return LootboxItemHandler::GetUnifiedBox(mvpId) || LootboxStatus::ConfigFor(mvpId) ? mvpId : _lootboxId;
}

IScreenEntityViewModel* LootboxInfoPopup::GetViewModel() {
  _model = {};
  const bool isMvpBox = RewardsManager::IsMvp(_lootboxId);
  _model.showMvpToggle = !_disableSwitchMvp && !_hideMvp && !isMvpBox;
  // With the switch visible the player's choice counts. Without it the box's own kind decides:
  // mvplarge_box_3 opened with hideMvp false and disableSwitchMvp true gives true, while hideMvp
  // alone would give false.
  _model.isMvpSelected = _model.showMvpToggle ? _isMvpSelected : isMvpBox && (_disableSwitchMvp || !_hideMvp);
  if (const auto box = LootboxItemHandler::GetUnifiedBox(GetLootboxId())) {
    _model.boxIcon = box->iconId;
    _model.title = box->boxName;
    _model.description = box->description;
  } else if (const auto config = LootboxStatus::ConfigFor(GetLootboxId())) {
    // A template has no description of its own.
    _model.boxIcon = config->iconId;
    _model.title = config->boxName;
    _model.description = RewardsManager::IsMvp(GetLootboxId())
                             ? "The most valuable player of a race finds more in this box."
                             : "Car parts, materials and money for your garage.";
  }
  // The frame is found by the picture's name, so boxIcon has to be set before this.
  if (const BoxIconFrame* frame = FindEntry(_iconFrames, &BoxIconFrame::iconId, _model.boxIcon))
    _model.boxFrame = frame->frameName;
  return &_model;
}

Routine LootboxInfoPopup::RepaintAsync() {
  _view->Init(
      Hide, [this] { SwitchMvp(); }, [this] { OpenInfo(); });
  // Fills _model, which has to happen before the view paints it.
  GetViewModel();
  co_return _view->Repaint(_model);
}

void LootboxInfoPopup::SwitchMvp() {
  _isMvpSelected = !_isMvpSelected;
  StartRepaintAsync();
}

void LootboxInfoPopup::OpenInfo() const { DropRateScreen::Open(GetLootboxId()); }

void LootboxInfoPopup::Describe(FieldTable& table) {
  // The base class adds its own fields, which would be missing from the table without this call.
  BaseScreen::Describe(table);
  table.Field("view", &LootboxInfoPopup::_view).Field("iconFrames", &LootboxInfoPopup::_iconFrames);
}

}  // namespace zr
