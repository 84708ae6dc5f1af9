/*
 * Runs the screen on which a car's level and stars are raised. The car shown lives in the shared
 * MenuSelection as a copy taken from the server profile, so after each change a new copy is set
 * and the screen repainted. A level takes two taps, the second as confirmation, and holds the
 * player behind a wait popup; a star is confirmed in StarUpPopup and bought while the player may
 * walk away. Flags block further purchases until the reply or a repaint. Select finally hands the
 * car to whichever screen waits for one.
 */
#include "ui/screens/garage/upgrade/upgrade_screen.h"

#include <algorithm>
#include <ranges>

#include "foundation/saves/local_saves.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/game_server_link.h"
#include "graphics/cameras/menu/camera_state.h"
#include "meta/collections/collections_manager.h"
#include "meta/features/features_locker.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/canvas/quick_taps.h"
#include "platform/drawing/camera.h"
#include "schema/types/cars.h"
#include "schema/types/cars_calls.h"
#include "server/calls/car_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/rules/currencies.h"
#include "server/rules/upgrade_costs.h"
#include "services/events/economy/analytic_event_car_upgrade.h"
#include "services/events/economy/analytic_event_expense.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/campaign/race_info/campaign_race_info_popup.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/enhancement/enhancement_info_popup.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/skins/skin_select_screen.h"
#include "ui/screens/garage/upgrade/star_up_popup.h"
#include "ui/screens/garage/upgrade/upgrade_screen_view.h"
#include "ui/screens/garage/ways_to_earn/ways_to_earn_popup.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/screens/social/friends/friend_group.h"

namespace zr {

template struct Registered<UpgradeScreen>;

namespace {

// Builds a new car object from the server profile. Cars handed out earlier are separate objects,
// which is why the code calls this again after an upgrade instead of keeping the old pointer.
UpgradeScreen::CarPtr PlayersCopyOf(schema::CarBaseId baseId) {
  return OwnedCar::CreateServerCar(Profile::Server(), baseId);
}

UpgradeScreen::CarPtr CurrentFleetCar() { return Profile::Instance()->Fleets().CurrentFleet().CurrentCar(); }

// Has to run before the request is sent, while the car still has its old level and stars. If there
// is no cost row for the level, an empty cost is reported.
void ReportBeforeUpgrade(const OwnedCar& car, bool isStarUp) {
  const auto row = UpgradeManager::GetCostCarUpgradeByLevel(car.ModelId(), car.data->tier, car.Level());
  schema::CarUpgradeLevels cost = row ? *row : schema::CarUpgradeLevels();
  // The row is about the level, and a star has a price of its own.
  if (isStarUp) cost.levelUpCarParts = UpgradeManager::GetPartsForNextStar(car.Stars());
  AnalyticEventCarUpgrade::BeforeUpgrade(car, cost, isStarUp);
  AnalyticEventExpense::BeforeExpense();
}

// The class of the topmost screen that waits for a car; empty when there is none. A party's page may have covered another
// one that waits, too.
std::string_view FindScreenWaitingForCar() {
  const MenuSelection& selection = MenuSelection::Current();
  // The league page has no flag of its own and counts as waiting whenever it is among the active
  // screens.
  const std::pair<std::string_view, bool> candidates[] = {
      {"EventDetailsScreen", selection.isWaitingForEventCar},
      {"CampaignRaceInfoPopUp", CampaignRaceInfoPopUp::WaitForCarSelect()},
      {"DailyChallengeScreen", selection.isWaitingForDailyChallengeCar},
      {"WeeklyChallengeScreen", selection.isWaitingForWeeklyChallengeCar},
      {"LeagueScreenV4", true}};
  // The screens form the outer loop, so their position decides and not the order of the
  // candidates. If EventDetailsScreen and, above it, CampaignRaceInfoPopUp both wait, the latter
  // is returned. The result views a string literal and stays valid after the return.
  for (const Ref<BaseScreen>& screen : std::views::reverse(ScreenController::Instance().ActiveScreens()))
    for (const auto& [name, isWaiting] : candidates)
      if (isWaiting && screen && screen->Type().name == name) return name;
  return {};
}

}  // namespace

bool UpgradeScreen::CanBeOpened() { return FeaturesLocker::IsUnlocked(Feature::CarUpgradeScreen); }

// While the feature is locked, this returns an empty reference and leaves the car selected before
// untouched.
Ref<UpgradeScreen> UpgradeScreen::Open(CarPtr car) {
  if (!CanBeOpened()) return {};
  SetCar(std::move(car));
  // A confirmation left over from the last visit would make the first tap buy at once, since
  // Upgrade flips this flag.
  ScreenController::Instance().GetScreen<UpgradeScreen>()->_waitForConfirmation = false;
  return OpenAsync();
}

Ref<UpgradeScreen> UpgradeScreen::Open(schema::CarBaseId baseId) { return Open(PlayersCopyOf(baseId)); }

Ref<UpgradeScreen> UpgradeScreen::OpenRecent() {
  // A null car is allowed here: UpdateCarProfile then falls back to the fleet's current car.
  return Open(Car() ? PlayersCopyOf(CurrentCarId()) : nullptr);
}

// Returns a reference into the shared selection, so SetCar changes what it refers to. Methods that
// wait for a reply therefore keep their own copy of the pointer.
const UpgradeScreen::CarPtr& UpgradeScreen::Car() { return MenuSelection::Current().upgradeCar; }

schema::CarBaseId UpgradeScreen::CurrentCarId() { return Car() ? Car()->BaseId() : schema::CarBaseId::None; }

void UpgradeScreen::SetCar(CarPtr car) { MenuSelection::Current().upgradeCar = std::move(car); }

// The current car's model keeps the skin with which it was opened. Any other shows the skin last chosen for it.
void UpgradeScreen::UpdateCarProfile() {
  const CarPtr current = CurrentFleetCar();
  // Either a selected car or a current fleet car must exist, because the one found is dereferenced
  // at once.
  schema::CarBaseId id = (Car() ? Car() : current)->BaseId();
  if (!Car() || !current || current->ModelId() != Car()->ModelId()) id = CarInfo::GetBaseIdBySkin(id);
  SetCar(PlayersCopyOf(LocalSaves::Saves().GetSelectedSkin(id)));
}

void UpgradeScreen::OnCreated() { GameServerLink::onSyncSuccess.Add(this, &UpgradeScreen::OnSynchronised); }

// The server may have raised a level whose reply never came. Whoever still saw the old one would pay for the next.
void UpgradeScreen::OnSynchronised() {
  // Nothing is missed while the screen is hidden, as OnShow fetches the car again.
  if (!IsActive()) return;
  UpdateCarProfile();
  StartRepaintAsync();
  // The popup holds a model built before the synchronisation, so it is closed and opened with a
  // new one. Closing comes first because its view takes new actions only after a reset. At
  // maxStars it stays closed, as there is no further star to buy.
  if (!_starUpPopup->IsInitialized()) return;
  _starUpPopup->Close();
  if (Car()->Stars() < maxStars) OpenStarUpPopup();
}

void UpgradeScreen::OnShow(bool backNavigation) {
  UpdateCarProfile();
  Profile::Instance()->RemoveNewCarMark(CarInfo::GetBaseIdBySkin(CurrentCarId()));
  if (backNavigation) StartRepaintAsync();
  // Hides a popup whose object is active without a model; one that still has its model is left
  // alone.
  if (!_starUpPopup->IsInitialized()) _starUpPopup->Close();
  if (const Ref<CameraState> state = Get<CameraState>()) state->MoveToState(Camera::Main());
  const Ref<GarageMainPlatform> platform = GarageMainPlatform::Current();
  if (!platform->CurrentCar() || platform->CurrentCar()->BaseId() != CurrentCarId()) platform->SetCar(Car());
  // The turn waits a frame so that it comes after SetCar, which turns the car as for the main
  // menu.
  CoroutineStarter::InvokeAfterFrames(platform.Get(), 1,
                                      [platform] { platform->CurrentCarPlatform()->RotateToUpgradeAngle(); });
}

Routine UpgradeScreen::RepaintAsync() {
  // Each repaint lifts the block that Upgrade sets. This is how the buttons come back after the
  // first tap, which sends no request.
  _waitServerResponse = false;
  _view->Init(*this);
  const Ref<GarageMainPlatform> platform = GarageMainPlatform::Current();
  platform->SetCar(Car());  // turns it as for the main menu
  platform->CurrentCarPlatform()->RotateToUpgradeAngle();
  _view->Repaint(BuildViewModel());
  co_return;
}

// Reading the star effect also uses it up, so it plays for one model only. Whoever sets the flag
// must let the repaint build the next model, or another caller, such as OpenStarUpPopup, takes the
// effect.
UpgradeScreenViewModel UpgradeScreen::BuildViewModel() {
  return UpgradeScreenViewModel::Of(*Car(), _waitForConfirmation, std::exchange(_showStarGetFX, false));
}

// An open popup takes the back press for itself and the screen stays. The base class is not
// reached then, so the completion has to be called here.
void UpgradeScreen::HandleBackPressed(OnComplete onComplete) {
  if (!_starUpPopup->IsInitialized()) return SimpleScreen::HandleBackPressed(std::move(onComplete));
  _starUpPopup->Close();
  if (onComplete) onComplete();
}

// The first tap turns _waitForConfirmation from false to true and only repaints. The second turns
// it back to false and buys the level if it can be paid; if not, the repaint returns to the first
// state. The block set here lasts until that repaint or, after a purchase, until failure or the
// closing of the wait popup.
void UpgradeScreen::Upgrade() {
  if (buttonsAreBlocked || _waitServerResponse) return;
  _waitServerResponse = true;
  _waitForConfirmation = !_waitForConfirmation;
  QuickTaps::GoOn();  // to "Confirm", and from there to the next level
  if (_waitForConfirmation || !UpgradeManager::CanUpgradeLevel(*Car(), true))
    StartRepaintAsync();
  else
    UpgradeLevel();
}

// Closing the wait popup shows this screen again, which repaints it and so frees its buttons, whatever the outcome.
void UpgradeScreen::UpgradeLevel() {
  // Car and price are taken before the request and carried into the reply. By then the profile may
  // hold the new level, whose price is a different one.
  const CarPtr car = Car();
  const schema::CarModel model = car->ModelId();
  const ItemList price = GetResourcesToLevelUp(RemotePrefabsManager::Prefabs(), car->data->tier,
                                               car->data->carClass, car->Level());
  ReportBeforeUpgrade(*car, false);
  WaitPopupScreen::Open(false);
  // Sends the base id belonging to the model, whereas the star-up below sends the id of the car as
  // shown, skin included.
  server::LevelUpCar({.carId = CarInfo::GetCarBaseId(model)})
      .OnResult(this,
                [this, car, model, price](const schema::TCarLevelUpResponse& reply) {
                  LogInfo("response::{0}", *reply.code);
                  if (reply.code != schema::TCarUpgradeResponseCode::ok) return OnUpgradeFailed();
                  GarageMainPlatform::Current()->ShowUpgradeVfx();
                  CollectionsManager::Instance().OnCarLevelUpgrade(model);
                  // Comes before the analytics call, which reads Car() and is to see the new
                  // level.
                  SetCar(PlayersCopyOf(car->BaseId()));
                  CarListService::Instance().UpdateCars();
                  AnalyticEventCarUpgrade::Upgrade(*Car(), false);
                  AnalyticEventExpense::Expense(AnalyticEventExpense::SourceType::car_level_up, ToText(model),
                                                price);
                })
      .OnError(this,
               [this](const std::exception& error) {
                 LogError("The level-up failed: {0}", error.what());
                 OnUpgradeFailed();
               })
      .OnComplete(this, [] { WaitPopupScreen::Hide(); });
}

// Shared by both kinds of upgrade, for a refusal as well as for an exception. It frees the buttons
// itself, because after a failed star no wait popup closes and brings a repaint.
void UpgradeScreen::OnUpgradeFailed() {
  _waitServerResponse = false;
  NotificationService::Instance()->ShowMessage(_upgradeFailedText, true);
}

void UpgradeScreen::OpenStarUpPopup() {
  // The third flag is needed because any repaint clears _waitServerResponse, for instance one
  // after a synchronisation. _isStarOnItsWay holds until the call completes, so a second star
  // cannot be started during the first.
  if (buttonsAreBlocked || _waitServerResponse || _isStarOnItsWay) return;
  _starUpPopup->Open(BuildViewModel(), [this] { UpgradeStars(); });
}

void UpgradeScreen::UpgradeStars() {
  const CarPtr car = Car();
  // Read before the request, for the star about to be bought; counted from the new stars, it would
  // be the price of the one after.
  const int parts = UpgradeManager::GetPartsForNextStar(car->Stars());
  _starUpPopup->Close();
  _waitServerResponse = _isStarOnItsWay = true;
  ReportBeforeUpgrade(*car, true);
  server::StarUpCar({.carId = car->BaseId()})
      .OnResult(this,
                [this, car, parts](const schema::TCarStarUpResponse& reply) {
                  if (reply.code != schema::TCarStarUpResponseCode::ok) {
                    LogError("starup error::{0}", *reply.code);
                    return OnUpgradeFailed();
                  }
                  // From here to the expense, the purchase is recorded wherever the player is by
                  // now. Only the display further down depends on this screen still being active
                  // with the same model; otherwise the upgraded car would replace one chosen
                  // meanwhile.
                  const CarPtr upgraded = PlayersCopyOf(car->BaseId());
                  const std::string model = ToText(car->ModelId());
                  AnalyticEventCarUpgrade::Upgrade(*upgraded, true);
                  AnalyticEventExpense::Expense(AnalyticEventExpense::SourceType::car_star_up, model, model,
                                                parts);
                  // Nothing has held the player here meanwhile.
                  if (!IsActive() || Car()->ModelId() != car->ModelId()) return;
                  SetCar(upgraded);
                  _showStarGetFX = true;
                  GarageMainPlatform::Current()->ShowUpgradeVfx();
                  StartRepaintAsync();
                })
      .OnError(this,
               [this](const std::exception& error) {
                 LogError("The star-up failed: {0}", error.what());
                 OnUpgradeFailed();
               })
      .OnComplete(this, [this] { _isStarOnItsWay = false; });
}

// A car the player does not own is never selected; the tap then only leads back. Otherwise the
// choice is stored first, so that it is in place when the waiting screen comes up.
void UpgradeScreen::Select() {
  if (buttonsAreBlocked) return;
  if (!Profile::HasCar(CurrentCarId())) return GoToGarage();
  Profile::Instance()->UpdateOnSelectCar(Car(), false);
  Profile::Instance()->RememberSkinsOnSelectCar(Car());
  const std::string_view waiting = FindScreenWaitingForCar();
  if (waiting.empty()) return GoToGarage();
  // The party learns of the new car before the league page is shown again.
  if (waiting == "LeagueScreenV4" && FriendGroup::Instance()) FriendGroup::Instance()->NotifyOtherPlayers();
  ScreensByName::PopTo(waiting);
}

void UpgradeScreen::GoToGarage() {
  // Without a garage below there is nothing to pop to, so the screen merely hides itself.
  if (!GarageScreen::InStack()) return Hide();
  ScreenController& stack = ScreenController::Instance();
  stack.PopScreenTo<GarageScreen>();
  stack.GetScreen<GarageScreen>()->SetPlatformAndCamera(false);
}

void UpgradeScreen::Skins() { SkinSelectScreen::Open(Car()); }

// The bonuses lead away into other screens, which a guest of a party must not follow while the others wait.
void UpgradeScreen::OnEnhancementGotoClicked() {
  const Ref<FriendGroup> party = FriendGroup::Instance();
  // With a single occupied slot nobody else is waiting, so even a guest may go on. The owner is
  // never held back.
  if (party && party->IsCreated() && Upward<FriendParty>::Get().OccupiedSlots() > 1 &&
      !party->ThisPlayerIsOwner())
    party->ShowLeaveGroupPopUp();
  else
    EnhancementInfoPopUp::ShowCarInfo(*Car());
}

// Where it leads depends on what is lacking: the shop if the car is not owned, the star parts at
// the highest level, and otherwise the resources for the next level.
void UpgradeScreen::WayToEarn() {
  if (!Profile::HasCar(CurrentCarId()))
    return ShopScreenWithTabs::Open(ShopScreens::CenteredOn::VehicleLootbox);
  if (Car()->Level() >= UpgradeManager::MaxCarLevel())  // only stars are left
    return WayToEarnStarResource(ToText(Car()->ModelId()));
  UpgradePrice price = UpgradeManager::GetLevelUpPrice(Car()->ModelId(), Car()->Level());
  // Moves what is still short to the front and keeps the order within both groups. With current
  // and target values of 50/20, 3/10 and 0/5, the list becomes 3/10, 0/5, 50/20.
  std::ranges::stable_partition(
      price, [](const ResourceWithRatio& entry) { return entry.currentValue < entry.targetValue; });
  ItemList resources;
  for (const ResourceWithRatio& entry : price) resources.push_back(entry.resourceIdCount);
  WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::WaysToGet, resources);
}

void UpgradeScreen::WayToEarnLevelResource(const std::string& resourceIdCount) {
  if (!buttonsAreBlocked)
    WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::LevelUp, {resourceIdCount});
}

void UpgradeScreen::WayToEarnStarResource(const std::string& modelName) {
  if (!buttonsAreBlocked) WaysToEarnResourcePopup::Open(WaysToEarnResourcePurpose::StarUp, {modelName});
}

// The base class enters its fields first; without that call the table would know only the three
// added here.
void UpgradeScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &UpgradeScreen::_view).Field("starUpPopup", &UpgradeScreen::_starUpPopup);
  table.Field("upgradeFailedText", &UpgradeScreen::_upgradeFailedText);
}

}  // namespace zr
