/*
 * Paints the vehicle box reminder in one of several looks. LootboxPopupView keeps the actions,
 * chooses a look from the model and passes both on; the look fills its countdown, title,
 * background and up to four car views. Looks for regular boxes are drawn at random and remembered
 * in the local saves, so later repaints find the same one. Init has to come before Repaint, and
 * after Reset the buttons do nothing until the next Init.
 */
#include "ui/screens/boxes/purchase/lootbox_popup_views.h"

#include "foundation/containers/lists.h"
#include "foundation/maths/math_utils.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<LootboxPopupCarView>;
template struct Registered<LootboxPopupVehiclesView>;
template struct Registered<LootboxPopupView>;

namespace {

// By value, because closing the popup drops the action that runs.
void RunReminderAction(std::function<void()> action) {
  // Actions are empty after Reset, so a late click or timer is ignored.
  if (action) action();
}

}  // namespace

void LootboxPopupCarView::Repaint(schema::CarBaseId baseId) {
  _carData = CarInfo::GetDataById(baseId);
  // An unknown id leaves the previous car on display. The helpers below use _carData unchecked and
  // rely on this test.
  if (!_carData) return;
  RepaintCarSlot();
  RepaintCarClassIcon();
  RepaintStarsView();
  RepaintRankView();
}

void LootboxPopupCarView::RepaintCarSlot() const { _carSlot->Set(_carData->model); }
void LootboxPopupCarView::RepaintCarClassIcon() const { _carClassIcon->Set(_carData->carClass); }
void LootboxPopupCarView::RepaintStarsView() const { _starsView->Repaint(_carData->model); }

void LootboxPopupCarView::RepaintRankView() const {
  const CarInfo::CarPtr car = CarInfo::GetCarByModel(_carData->model);
  SetActiveSafe(_carRankView, car != nullptr);
  if (car) _carRankView->Set(*car);
}

void LootboxPopupCarView::Describe(FieldTable& table) {
  using T = LootboxPopupCarView;
  table.Field("carSlot", &T::_carSlot).Field("carClassIcon", &T::_carClassIcon);
  table.Field("starsView", &T::_starsView).Field("carRankView", &T::_carRankView);
}

// --- one look ---

void LootboxPopupVehiclesView::Init(std::function<void()> onCompleteTimer,
                                    std::function<void()> onClickInfo) {
  _onCompleteTimer = std::move(onCompleteTimer);
  _onClickInfo = std::move(onClickInfo);
}

void LootboxPopupVehiclesView::OnCreated() {
  // The handler reads the member when clicked, so one subscription serves whatever action Init
  // stored last.
  _info->onClick.Add(this, [this] { RunReminderAction(_onClickInfo); });
}

void LootboxPopupVehiclesView::Repaint(const LootboxPopupViewModel& model) {
  _timer->Init(model.remainingTime, {}, [this] { RunReminderAction(_onCompleteTimer); });
  size_t position = 0;
  // Positions count missing slots too: without a second slot, the third still shows the car at
  // index 2. With two cars, positions 2 and 3 fail the size check and those slots stay as they
  // are.
  for (const auto& slot : {_firstSlot, _secondSlot, _thirdSlot, _fourthSlot})
    SafeRepaintCarSlot(slot, position++, model);
  RepaintTitle(model.nameLootbox);
  RepaintSeasonBack(model);
}

void LootboxPopupVehiclesView::SafeRepaintCarSlot(Ref<LootboxPopupCarView> slot, size_t position,
                                                  const LootboxPopupViewModel& model) {
  if (slot && position < model.listCarsIds.size()) slot->Repaint(model.listCarsIds[position]);
}

void LootboxPopupVehiclesView::RepaintTitle(const std::string& name) const {
  _popupLabel->text = Localize(name);
}

void LootboxPopupVehiclesView::RepaintSeasonBack(const LootboxPopupViewModel& model) const {
  if (!_seasonBgImage) return;
  ShowIcon(_seasonBgImage, model.seasonBgImage.empty()
                               ? nullptr
                               : IconManager::GetRedirectingSeasonBack(model.seasonBgImage));
}

void LootboxPopupVehiclesView::Describe(FieldTable& table) {
  using T = LootboxPopupVehiclesView;
  table.Field("info", &T::_info).Field("timer", &T::_timer).Field("popupLabel", &T::_popupLabel);
  // Fields with a third argument may be missing and are checked before use; the others are used
  // unchecked.
  table.Field("seasonBgImage", &T::_seasonBgImage, "none");
  table.Field("firstSlot", &T::_firstSlot, "none").Field("secondSlot", &T::_secondSlot, "none");
  table.Field("thirdSlot", &T::_thirdSlot, "none").Field("fourthSlot", &T::_fourthSlot, "none");
}

// --- choosing the look ---

void LootboxPopupView::Init(Actions actions) {
  // The exchange yields the old flag and sets it in one step, so repeated repaints keep the first
  // actions until Reset.
  if (!std::exchange(_isInitialized, true)) _actions = std::move(actions);
}

void LootboxPopupView::Reset() {
  _actions = {};
  _isInitialized = false;
  if (_template) _template->Reset();
}

void LootboxPopupView::OnCreated() {
  _closePopUp->onClick.Add(this, [this] { RunReminderAction(_actions.onClickClose); });
  _goToShop->onClick.Add(this, [this] { RunReminderAction(_actions.onClickGoToShop); });
}

// Hides the look so that the next opening starts without it; RepaintVehiclesView shows the one it
// chooses.
void LootboxPopupView::OnDisabled() { SetActiveSafe(_template, false); }

void LootboxPopupView::Repaint(const LootboxPopupViewModel& model) {
  _textShopButton->text = Localize(GetTextForShopButton());
  RepaintVehiclesView(model);
}

const std::string& LootboxPopupView::GetTextForShopButton() const {
  const Ref<BaseScreen> shop = ScreensByName::Find("ShopScreenWithTabs");
  // The popup itself is on top, so a shop behind it is the screen under the top.
  return shop && shop == ScreenController::Instance().UnderTop() ? _textForShopButtonOnShopScreen
                                                                 : _textForShopButtonOnAnotherScreen;
}

void LootboxPopupView::RepaintVehiclesView(const LootboxPopupViewModel& model) {
  // For regular boxes the lookup evaluates front() as its fallback even when it is not needed,
  // which an empty list does not allow.
  if (_vehiclesViewTemplates.empty())
    return LogError("LOOTBOXPOPUP RepaintVehiclesView: no vehicle view templates available!");
  // The old look is hidden first because the choice may fall on another; the new one is shown
  // after it has been painted.
  SetActiveSafe(_template, false);
  _template = GetViewTemplateByModel(model);
  _template->Init(_actions.onCompleteTimer, _actions.onClickInfo);
  _template->Repaint(model);
  SetActiveSafe(_template, true);
}

Ref<LootboxPopupVehiclesView> LootboxPopupView::GetViewTemplateByModel(
    const LootboxPopupViewModel& model) const {
  if (model.listCarsIds.size() == LootboxPopupViewModel::seasonCars) return _seasonViewTemplate;
  const auto& [key, index] = model.templateIndexByLootbox;
  // The first look stands in when a saved index lies beyond the current list.
  return At(_vehiclesViewTemplates, GetIndexTemplate(key, index), _vehiclesViewTemplates.front());
}

int LootboxPopupView::GetIndexTemplate(const std::string& key, int index) const {
  return index == -1 ? GetRandomIndex(key) : index;
}

int LootboxPopupView::GetRandomIndex(const std::string& key) const {
  std::vector<LootboxData>& remembered = LocalSaves::Saves().templateIndexesByLootbox;
  std::vector<int> taken;
  // The look of the first remembered entry is avoided: with three looks and 1 remembered there,
  // the draw is between 0 and 2.
  if (!remembered.empty()) taken.push_back(remembered.front().index);
  const int index = RandomRangeWithExceptions(0, int(_vehiclesViewTemplates.size()) - 1, taken);
  // GetIndexTemplate comes here only for a key without a saved look, so the push adds no second
  // entry for it.
  remembered.push_back({key, index});
  LocalSaves::Save();
  return index;
}

std::string LootboxPopupView::CurrentTabName() const {
  if (!_template) return {};
  if (_template == _seasonViewTemplate) return "redirecting_pop-up_season";
  const auto found = std::ranges::find(_vehiclesViewTemplates, _template);
  if (found == _vehiclesViewTemplates.end()) return _template->Name();
  // Looks are numbered from one: index 2 gives "redirecting_pop-up_ver3".
  return Format("redirecting_pop-up_ver{0}", int(found - _vehiclesViewTemplates.begin()) + 1);
}

void LootboxPopupView::Describe(FieldTable& table) {
  using T = LootboxPopupView;
  // Only the settings are listed; the flag, the actions and the current look are run-time state.
  table.Field("closePopUp", &T::_closePopUp).Field("goToShop", &T::_goToShop);
  table.Field("vehiclesViewTemplates", &T::_vehiclesViewTemplates)
      .Field("seasonViewTemplate", &T::_seasonViewTemplate);
  table.Field("textShopButton", &T::_textShopButton);
  table.Field("textForShopButtonOnShopScreen", &T::_textForShopButtonOnShopScreen);
  table.Field("textForShopButtonOnAnotherScreen", &T::_textForShopButtonOnAnotherScreen);
}

}  // namespace zr
