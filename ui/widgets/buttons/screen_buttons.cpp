/*
 * Connects buttons and toggles to the screen stack that ScreenController holds. Classes derived
 * from SelectableButton share one path: OnCreated subscribes to the control, a click or a toggle
 * going on ends in OnSelect, and the subclass opens a screen or leaves for the garage.
 * ScreenButton, BackButton and UICloseButton call the controller without that path.
 * RaceButtonShower opens nothing and only picks which of two objects is visible.
 */
#include "ui/widgets/buttons/screen_buttons.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/log.h"
#include "race/session/scene/race.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/shop/earlier/earlier_shop_screens.h"

namespace zr {

template struct Registered<SelectableButton>;
template struct Registered<ShowScreenButton>;
template struct Registered<ShowShopScreenButton>;
template struct Registered<OpenProfileScreenButton>;
template struct Registered<GotoGarageButton>;
template struct Registered<ScreenButton>;
template struct Registered<BackButton>;
template struct Registered<UICloseButton>;
template struct Registered<RaceButtonShower>;
template struct Registered<ClickAction>;

namespace {

// A null screen is ignored, so the result of a lookup by name can be passed in unchecked.
void SelectOrPush(Ref<BaseScreen> screen) {
  if (!screen) return;
  if (screen->GetWidgetsSetting().navigationWidgetSetting.bottomNavigation)
    ScreenController::Instance().SelectScreen(screen);
  else
    ScreenController::Instance().PushScreen(screen);
}

}  // namespace

void SelectableButton::OnCreated() {
  // This lookup comes before the subscriptions because GetButton and GetToggle cast _selectable;
  // while it is null, both return null and no event is connected.
  if (!_selectable) _selectable = Get<Selectable>();
  if (!_animator) _animator = Get<Animator>();
  if (const Ref<Button> button = GetButton()) button->onClick.Add(this, &SelectableButton::OnSelect);
  if (const Ref<Toggle> toggle = GetToggle()) toggle->onValueChanged.Add(this, &SelectableButton::OnToggle);
}

void SelectableButton::OnEnabled() {
  // OnToggle reports changes only, so the present state is copied here. OnSelect is not called, so
  // enabling a toggle that is already on opens no screen.
  if (const Ref<Toggle> toggle = GetToggle()) UpdateAnimator(toggle->IsOn());
}

void SelectableButton::UpdateAnimator(bool value) {
  if (_animator) _animator->SetBool("value", value);
}

void SelectableButton::OnToggle(bool isOn) {
  UpdateAnimator(isOn);
  if (isOn) OnSelect();
}

void SelectableButton::Describe(FieldTable& table) {
  table.Field("selectable", &SelectableButton::_selectable, "none");
  table.Field("animator", &SelectableButton::_animator, "none");
}

void ShowScreenButton::OnSelect() { SelectOrPush(ScreenController::Instance().GetScreenByName(screenName)); }

void ShowScreenButton::Describe(FieldTable& table) {
  // This static method hides the inherited one, so the base fields have to be added by an explicit
  // call.
  SelectableButton::Describe(table);
  table.Field("screenName", &ShowScreenButton::screenName);
}

void ShowShopScreenButton::OnSelect() {
  const Ref<ShopScreen> shop = ScreenController::Instance().GetScreen<ShopScreen>();
  if (!shop) return;
  SelectOrPush(shop);
  ShopScreen::ShowOnSelectedTab(ShopScreen::TypeScroll(_tab));
}

void ShowShopScreenButton::Describe(FieldTable& table) {
  SelectableButton::Describe(table);
  table.Field("tab", &ShowShopScreenButton::_tab);
}

void OpenProfileScreenButton::OnSelect() {
  // With ProfileScreen on top a press pushes TestProfileScreen; a press on that one pushes
  // ProfileScreen again.
  ScreensByName::Push(ScreensByName::IsTop("ProfileScreen") ? "TestProfileScreen" : "ProfileScreen");
}

Routine GotoGarageButton::Leave() {
  co_await CommonScreensManager::LeaveTopScreen();
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

void ScreenButton::OnPointerClick(PointerEvent&) { ScreenController::Instance().PushScreen(screenName); }

void ScreenButton::Describe(FieldTable& table) { table.Field("screenName", &ScreenButton::screenName); }

void BackButton::OnCreated() {
  // If OverrideOnClick ran before creation, the default handler is left out; otherwise one click
  // would run the action and pop a screen too.
  if (!_hasAction) Get<Button>()->onClick.Add(this, &BackButton::OnBackClick);
}

void BackButton::OnBackClick() { ScreenController::Instance().PopScreen(); }

void BackButton::OverrideOnClick(const Living* owner, std::function<void()> action) {
  _hasAction = true;
  UIHelper::SetAction(Get<Button>(), owner, [action] {
    // An empty action makes the click do nothing, where calling an empty std::function would
    // throw.
    if (action) action();
  });
}

void BackButton::Reset() {
  // Goes through OverrideOnClick, so _hasAction stays true and a later OnCreated adds no second
  // pop.
  OverrideOnClick(this, [this] { OnBackClick(); });
}

void UICloseButton::PopScreen() {
  ScreenController& stack = ScreenController::Instance();
  // A click that arrives while another screen lies on top is dropped, so it can't close that other
  // screen.
  if (const Ref<BaseScreen> screen = Object().GetInParents<BaseScreen>(); screen && screen == stack.Top())
    stack.PopScreen();
}

void RaceButtonShower::OnEnabled() {
  // The instance is tested before the kind of race is asked for; with no race the league button is
  // shown.
  const bool isCampaign = Race::Instance() && Race::IsCampaign();
  SetActiveSafe(_leagueRaceButton, !isCampaign);
  SetActiveSafe(_campaignRaceButton, isCampaign);
}

void RaceButtonShower::Describe(FieldTable& table) {
  table.Field("leagueRaceButton", &RaceButtonShower::_leagueRaceButton);
  table.Field("campaignRaceButton", &RaceButtonShower::_campaignRaceButton);
}

}  // namespace zr
