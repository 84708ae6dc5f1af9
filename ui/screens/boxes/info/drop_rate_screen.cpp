/*
 * Shows what a lootbox can drop, as a pooled list of rows or as a page about cars. Open stores the
 * id and the type on the screen object and then starts it, so both are there when RepaintAsync
 * chooses the view. The car page is used when the helper can fill its model; otherwise the list
 * model is built and painted. Titles and models are members, so a repaint overwrites what an
 * earlier one left.
 */
#include "ui/screens/boxes/info/drop_rate_screen.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/label_localizator.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "platform/canvas/graphic.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/reward_views/currency_reward.h"

namespace zr {

template struct Registered<DropItemView>;
template struct Registered<DropRateScreenView>;
template struct Registered<DropRateVehicleView>;
template struct Registered<DropRateScreen>;

void DropItemView::Repaint(const DropRateScreenViewModel::DropItemViewModel& row) {
  _iconLabel->text = row.icon;
  _descLabel->text = row.desc;
  // A fixed amount has a maxCount of 0, so the larger of the two is used as the upper end: count 5
  // with 0 gives 5 and 5, with 8 it gives 5 and 8.
  _countLabel->SetText(MinMaxText(row.count, std::max(row.count, row.maxCount)));
  _percentLabel->SetText(row.percent);
}

void DropItemView::Describe(FieldTable& table) {
  table.Field("iconLabel", &DropItemView::_iconLabel).Field("descLabel", &DropItemView::_descLabel);
  table.Field("countLabel", &DropItemView::_countLabel).Field("percentLabel", &DropItemView::_percentLabel);
}

// --- the list ---

void DropRateScreenView::Init(const std::function<void()>& onClose) {
  UIHelper::SetAction(_close, this, onClose);
}

void DropRateScreenView::SetTopOrBottomScroll(ScrollDefault position) {
  // A vertical position of 1 is the top and 0 the bottom. None, or a missing scroll view, leaves
  // the list where it is.
  if (_scrollRect && position != ScrollDefault::None)
    _scrollRect->SetNormalizedPosition(Axis::Vertical, position == ScrollDefault::Top ? 1 : 0);
}

void DropRateScreenView::Repaint(const DropRateScreenViewModel& model) {
  SetTopOrBottomScroll(_scrollDefaultPosition);
  const Ref<SceneObject> list = _itemPrefab->Object().Parent();
  // The pool is set up once, on the first repaint, and puts rows under the prefab's own parent;
  // later repaints reuse them.
  if (!_items.IsInitialized()) _items.Init(_itemPrefab, list);
  const auto rows = _items.ReleaseAllExtraAndGetRangeIncludingActive(int(model.dropItems.size()), list);
  for (size_t i = 0; i < rows.size(); i++) {
    rows[i]->Repaint(model.dropItems[i]);
    // Pooled rows can come back in another order, so their places are set from the model's.
    rows[i]->Object().SetSiblingIndex(int(i));
  }
  _titleLabel->text = model.title;
}

void DropRateScreenView::Describe(FieldTable& table) {
  using T = DropRateScreenView;
  table.Field("scrollDefaultPosition", &T::_scrollDefaultPosition).Field("scrollRect", &T::_scrollRect);
  table.Field("itemPrefab", &T::_itemPrefab).Field("close", &T::_close).Field("titleLabel", &T::_titleLabel);
}

// --- the page of cars ---

void DropRateVehicleView::Init(const std::function<void()>& onClose) {
  UIHelper::SetAction(_close, this, onClose);
}

void DropRateVehicleView::Repaint(const DropRateVehicleViewModel& model) {
  _promoCars->SetText(model.promoCars);
  _duplicates->SetListText(model.vehiclePartsByDuplicate);
  _dropByTier->SetListText(model.dropRateByTier);
  _featuredDrop->SetText(model.dropRateForPromo);
  _newVehicleDrop->SetListText(model.newCarByTier);
  _guaranteedDrop->SetListText(model.boxCountByTier);
  _guaranteedDrop10->SetListText(model.dropRateByBox10);
  // Labels are indexed by tier, and a tier without a label is skipped.
  for (const auto& entry : model.allCars)
    if (const Ref<FormatLabel> label = At(_allCarsByTier, entry.tier)) label->SetText(entry.text);
  _titleLabel->text = model.title;
}

void DropRateVehicleView::Describe(FieldTable& table) {
  using T = DropRateVehicleView;
  table.Field("titleLabel", &T::_titleLabel).Field("close", &T::_close).Field("promoCars", &T::_promoCars);
  table.Field("duplicates", &T::_duplicates).Field("dropByTier", &T::_dropByTier);
  table.Field("featuredDrop", &T::_featuredDrop).Field("newVehicleDrop", &T::_newVehicleDrop);
  table.Field("guaranteedDrop", &T::_guaranteedDrop).Field("guaranteedDrop10", &T::_guaranteedDrop10);
  table.Field("allCarsByTier", &T::_allCarsByTier);
}

// --- the screen ---

void DropRateScreen::Open(const std::string& lootboxId) {
  const Ref<DropRateScreen> screen = ScreenController::Instance().GetScreen<DropRateScreen>();
  screen->_lootboxId = lootboxId;
  // An id without a unified box counts as a league box, which also turns the parts note on.
  screen->_lootboxType = LootboxItemHandler::GetUnifiedBox(lootboxId)
                             ? LootboxItemHandler::GetLootboxType(lootboxId)
                             : schema::LootboxType::LeagueBox;
  OpenAsync();
}

std::string DropRateScreen::GetTitle() const {
  if (_lootboxType == schema::LootboxType::VehicleBox) return Localize(_vehicleBoxTitle);
  const auto box = LootboxItemHandler::GetUnifiedBox(_lootboxId);
  // A box that draws 3 items gets the text with the count; one draw, or no unified box, gets the
  // plain title.
  const int draws = box ? *box->dropItemsCount : 1;
  return draws > 1 ? Format(Localize("Drop rates, drawn {0} times"), draws) : Localize(_supplyBoxTitle);
}

IScreenEntityViewModel* DropRateScreen::GetViewModel() {
  _model.title = GetTitle();
  _model.dropItems = DropRateScreenViewModel::ItemsOf(_lootboxId);
  return &_model;
}

// A vehicle box whose rates are missing gets the list too.
Routine DropRateScreen::RepaintAsync() {
  _view->Init(Hide);
  _viewVehicle->Init(Hide);
  if (const auto picture = DropItemsInfo::GetHandler(_lootboxId).GetIcon(_lootboxId))
    for (const Ref<Image>& box : _boxPictures) box->sprite = picture;
  // For a tutorial box the repaint ends here, before either view is switched or filled.
  if (_lootboxType == schema::LootboxType::TutorialBox) co_return;
  bool showsCars = _lootboxType == schema::LootboxType::VehicleBox;
  if (showsCars) {
    // The name has to be stored before GetTitle runs in the next call, because GetTitle reads it
    // for vehicle boxes.
    _vehicleBoxTitle = DropItemsInfo::GetHandler(_lootboxId).GetName(_lootboxId);
    showsCars = DropRateVehicleViewModelHelper::UpdateModel(_viewVehicleModel, _lootboxId, GetTitle());
  }
  SetActiveSafe(_view, !showsCars);
  SetActiveSafe(_viewVehicle, showsCars);
  if (showsCars) co_return _viewVehicle->Repaint(_viewVehicleModel);
  _partsNote->SetActive(_lootboxType == schema::LootboxType::LeagueBox);
  // Called for its effect on _model, which the next line paints; the returned pointer isn't
  // needed.
  GetViewModel();
  _view->Repaint(_model);
}

void DropRateScreen::Describe(FieldTable& table) {
  using T = DropRateScreen;
  BaseScreen::Describe(table);
  table.Field("view", &T::_view).Field("viewVehicle", &T::_viewVehicle);
  table.Field("supplyBoxTitle", &T::_supplyBoxTitle).Field("vehicleBoxTitle", &T::_vehicleBoxTitle);
  table.Field("boxPictures", &T::_boxPictures).Field("partsNote", &T::_partsNote);
}

}  // namespace zr
