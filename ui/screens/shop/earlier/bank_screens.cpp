/*
 * Keeps a row of toggles in step with a paged view, and lets a popup about a shortage lead to one
 * of the pages. A toggle that turns on scrolls the view, and a change of page sets the toggles.
 * The popup passes its tab index to OpenToggle, which works through the toggle and not through the
 * paged view.
 */
#include "ui/screens/shop/earlier/bank_screens.h"

#include "foundation/containers/lists.h"
#include "ui/framework/lists/paged_views.h"
#include "ui/screens/garage/scene/race_garage_manager.h"

namespace zr {

template struct Registered<BankScreen>;
template struct Registered<NoResourcesScreen>;

// --- the bank ---

void BankScreen::OnCreated() {
  _multiPage->OnPageChanged.Add(this, &BankScreen::OnPageChanged);
  for (int page = 0; page < std::ssize(_toggles); ++page)
    _toggles[size_t(page)]->onValueChanged.Add(this, [this, page](bool isOn) {
      if (isOn && !_isPageChanged) _multiPage->GotoPage(page, _timeForScrollByToggle);
    });
}

void BankScreen::OnShow() {
  if (const auto garage = RaceGarageManager::Instance()) garage->SetState(GarageState::UI);
}

void BankScreen::OpenToggle(int index) {
  if (const Ref<Toggle> toggle = At(_toggles, index)) toggle->ChangeByPlayer(true);
}

void BankScreen::OnPageChanged() {
  // With three pages and page 1 current, the toggles get off, on, off. The flag keeps the one that
  // turns on from calling GotoPage again.
  _isPageChanged = true;
  for (int page = 0; page < std::ssize(_toggles); ++page)
    _toggles[size_t(page)]->SetIsOn(page == _multiPage->CurrentIdx());
  _isPageChanged = false;
}

void BankScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("timeForScrollByToggle", &BankScreen::_timeForScrollByToggle);
  table.Field("toggles", &BankScreen::_toggles).Field("multiPage", &BankScreen::_multiPage);
}

// --- the popup ---

void NoResourcesScreen::OnBuyButtonClick() {
  if (const Ref<BankScreen> bank = BankScreen::Open()) bank->OpenToggle(_bankTabIndex);
  Hide();
}

void NoResourcesScreen::OnEnabled() {
  _buttonBuy->onClick.Add(this, &NoResourcesScreen::OnBuyButtonClick);
  _buttonLeave->onClick.Add(this, &NoResourcesScreen::OnLeaveButtonClick);
  _animator->SetTrigger("View");
}

void NoResourcesScreen::OnDisabled() {
  // The handlers are added at each enabling, so without this a popup shown twice would handle one
  // click twice.
  _buttonBuy->onClick.RemoveAll();
  _buttonLeave->onClick.RemoveAll();
}

void NoResourcesScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("animator", &NoResourcesScreen::_animator);
  table.Field("buttonBuy", &NoResourcesScreen::_buttonBuy)
      .Field("buttonLeave", &NoResourcesScreen::_buttonLeave);
}

}  // namespace zr
