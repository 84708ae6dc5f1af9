/*
 * Drives one shared UnpackScreen through bought boxes, a single car reward or the queue of new
 * cars. The static entry points write their request into that object's fields and then call
 * Present, so the fields must be complete by then. Repaint ends the old scene, builds the view
 * model and starts a new scene, whose callbacks lead to the car step, the next box or the rewards.
 * Button handlers go on from there to Repaint, the list or CloseUnpacking. The queue lives outside
 * the screen, so cars can wait while it is closed.
 */
#include "ui/screens/unpack/screen/unpack_screen.h"

#include <limits>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/achievements/achievement_controller.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/seasons/season_art.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/boxes/purchase/box_info_popup.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/unlock/unlock_content_manager.h"
#include "ui/screens/unpack/screen/unpack_car_widgets.h"
#include "ui/screens/unpack/screen/unpack_step_views.h"
#include "ui/widgets/resources/profile_values.h"
#include "ui/widgets/top_bar/top_info_controller.h"

namespace zr {

template struct Registered<UnpackScreen>;

namespace {

using schema::CarBaseId;
using schema::LootboxType;

// Compared with the name of the top screen, so a popup that is not listed keeps the queue waiting.
constexpr std::array canBeOpenedFromScreens = {
    "GarageScreen",          "ShopScreenV2",          "EventsScreen",   "LootboxSceneScreen",
    "ShopScreenWithTabs",    "LevelUpScreenV2",       "ProfileScreen",  "CarListScreen",
    "HalloweenScreen",       "GlobalEventScreen",     "PromocodePopup", "SettingsPopup",
    "CollectionsMainScreen", "CampaignChapterScreen", "SeasonsScreen",  "FirstDaysLoginRewardsPopup"};

struct NewCarQueue {
  static NewCarQueue& Get() { return WorldState<NewCarQueue>(); }
  static constexpr float retrySeconds = 1;  // after a change of screens

  std::vector<CarBaseId> cars;  // oldest first, each once
  ScreenStackObserver observer{UnpackScreen::TryOpen, retrySeconds};
};

bool IsGarageThere() { return ScreensByName::InStack("GarageScreen") && !LoadingSceneManager::IsLoading(); }

// The entry points fill fields through this before opening, so GetScreen has to give an object
// even for a closed screen.
UnpackScreen& TheUnpackScreen() { return *ScreenController::Instance().GetScreen<UnpackScreen>(); }

}  // namespace

// --- opening ---

void UnpackScreen::OpenBox(ShopItemPtr shopItem, int count, const ShopItemCost::Drops& rewards,
                           const ShopItemCost::Drops& unconvertedRewards) {
  if (rewards.empty() || Contains(rewards, {})) return LogError("Rewards of boxes 'null'!");
  if (unconvertedRewards.empty() || Contains(unconvertedRewards, {}))
    return LogError("UnconvertedRewards of boxes 'null'!");
  // Surplus entries are ignored. A shorter unconvertedRewards passes too: with count 3 and two
  // entries there, the last box takes rewards[2] for both lists, so nothing in it looks converted.
  if (std::ssize(rewards) < count) return LogError("Rewards of boxes less than count boxes!");
  // The answer may come with a new connection, before the garage is back. What opened then would go with the scene.
  if (!IsGarageThere()) {
    // Repeats the whole call with its own copies of the arguments. There is no time limit, so a
    // slow return to the garage does not drop the request.
    CoroutineStarter::WaitForCondition(
        IsGarageThere, [=] { OpenBox(shopItem, count, rewards, unconvertedRewards); },
        std::numeric_limits<float>::infinity());
    return;
  }
  UnpackLootboxHelper::UnpackLootboxInfo& info = TheUnpackScreen()._boxInfo;
  // Assigning the whole struct also puts currentBox back to 1 and showAllRewards to false.
  // Otherwise Repaint would go straight to the list after a second purchase.
  info = {.shopItem = std::move(shopItem), .countBoxes = count};
  for (int i = 0; i < count; i++)
    info.boxes.push_back(UnpackLootboxHelper::GetBoxRewards(
        *rewards[size_t(i)]->ids, *At(unconvertedRewards, i, rewards[size_t(i)])->ids));
  Present(TypeUnpacking::Boxes);
}

void UnpackScreen::OpenCarReward(const std::string& carReward, const ItemList& convertedRewards,
                                 OnComplete onClose) {
  // Looked up before a field is touched, so an unknown id leaves a running presentation as it was.
  const CarInfo::DataPtr car = CarInfo::GetDataById(carReward);
  if (!car) return LogError("UnpackScreen.OpenCarReward: wrong car id: {0}", carReward);
  UnpackScreen& screen = TheUnpackScreen();
  screen._carRewardConverted = convertedRewards;
  screen._carReward = {carReward};
  screen._carBaseId = car->baseId;
  screen._onClose = std::move(onClose);
  Present(TypeUnpacking::CarReward);
}

// The queue may have opened the screen a moment ago, for a car of the same reply.
void UnpackScreen::Present(TypeUnpacking type) {
  TheUnpackScreen()._typeUnpacking = type;
  // A screen on top is not opened again, so it is repainted here. Otherwise _isDue leaves that to
  // RepaintAsync.
  if (ScreenController::Instance().IsTop<UnpackScreen>()) return TheUnpackScreen().Repaint();
  TheUnpackScreen()._isDue = true;
  OpenAsync();
}

void UnpackScreen::AddNewCar(const std::vector<CarBaseId>& cars) {
  if (cars.empty()) return LogError("Can't try open UnpackScreen, carIds == 0!");
  for (CarBaseId car : cars) {
    if (!Contains(NewCarQueue::Get().cars, car)) NewCarQueue::Get().cars.push_back(car);
    Profile::Instance()->AddNewCarMark(car);
  }
  TryOpen();
  // In the next frame, the spinner of the call that has brought the car is gone.
  if (WaitPopupScreen::InStack()) CoroutineStarter::InvokeAfterFrames(1, &TryOpen);
}

void UnpackScreen::OpenTutorialUnpack() {
  Profile& profile = *Profile::Instance();
  profile.Fleets().LoadFromProfile(Profile::Client());
  if (!profile.CarList().empty()) AddNewCar(profile.CarList().front()->BaseId());
}

// The observer stays on while cars wait, so that a screen which is closed from outside opens again.
void UnpackScreen::TryOpen() {
  NewCarQueue& queue = NewCarQueue::Get();
  if (queue.cars.empty()) return queue.observer.Disable();
  // The result is ignored: shown or not, the observer stays on until a call finds the queue empty.
  if (std::ranges::any_of(canBeOpenedFromScreens, ScreensByName::IsTop)) OpenNewCar({});
  queue.observer.Enable(true);
}

bool UnpackScreen::OpenNewCar(OnComplete onClose) {
  if (!HasUnpackingCars()) return false;
  UnpackScreen& screen = TheUnpackScreen();
  const CarBaseId first = NewCarQueue::Get().cars.front();
  // A repeated call for the car in view must change nothing, or it would present that car anew and
  // replace the waiting _onClose.
  if (InStack() && first == screen._carBaseId) return false;
  screen._carBaseId = first;
  screen._onClose = std::move(onClose);
  Present(TypeUnpacking::NewCars);
  return true;
}

void UnpackScreen::ClearQueueCars() { NewCarQueue::Get().cars.clear(); }
bool UnpackScreen::HasUnpackingCars() { return !NewCarQueue::Get().cars.empty(); }

// --- showing ---

IScreenEntityViewModel* UnpackScreen::GetViewModel() { return &_viewModel; }

// The back key, too, repaints what lies below the popup that it closes. There the unpacking just goes on.
Routine UnpackScreen::RepaintAsync() {
  if (std::exchange(_isDue, false)) Repaint();
  co_return;
}

void UnpackScreen::Repaint() {
  // Comes first: the loader keeps an instance that still exists, so the next box would get the
  // scene of the last one.
  _sceneLoader.CleanUp();
  _step1View->Init([this] { OnSkipOpenBoxes(); });
  _step2View->Init([this] { OnCollectBox(); }, [this] { _shareLogic->Share(); });
  _step3View->Init([this] { CloseUnpacking(); }, [this] { NextBox(); }, [this] { OnBuyBox(); });
  BuildViewModel();
  // After the last box the list needs no scene. Later repaints of these boxes end here too, until
  // OpenBox resets the flag.
  if (_typeUnpacking == TypeUnpacking::Boxes && _boxInfo.showAllRewards) return ShowStep3();
  _step1View->Repaint(_viewModel);
  SetActiveSafe(_step2View, false);
  SetActiveSafe(_step3View, false);
  InitScene();
}

void UnpackScreen::BuildViewModel() {
  _viewModel = {};
  // Boxes overwrite _carBaseId, with None when there is no car to unpack, and _playCoinsVfx. The
  // other types keep the car that their entry point set.
  if (_typeUnpacking == TypeUnpacking::Boxes)
    _carBaseId = UnpackLootboxHelper::FillBoxDescription(_viewModel, _boxInfo, _playCoinsVfx);
  if (_carBaseId != CarBaseId::None) {
    // A skin's duplicate, or a model that came as parts, may not be owned.
    auto car = Profile::GetCarById(ToText(_carBaseId));
    if (!car) car = CarInfo::GetBaseCarBySkin(_carBaseId);
    if (car) {
      // The rank is the car's own, not the one that counts in the race whose screen set the last condition.
      CarListService& cars = CarListService::Instance();
      const CarListConditionDesc raceCondition = cars.ConditionData();
      cars.SetCondition({});
      _viewModel.carDesc = cars.GetCarDescription(*car);
      cars.SetCondition(raceCondition);
      _viewModel.carParameters = UpgradeDisplay::GetParametersViewModel(*car);
    }
    // A base model's box waits for a tap, a skin's does not. InitScene relies on this to tell the
    // two apart.
    _viewModel.showTapToOpen = CarInfo::IsBaseSkin(_carBaseId);
  }
  if (_typeUnpacking == TypeUnpacking::CarReward) {
    _viewModel.rewards = _carRewardConverted;
    _viewModel.unconvertedRewards = _carReward;
  }
}

void UnpackScreen::InitScene() {
  const auto onComplete = [this] { OnUnpackBoxComplete(); };
  // One that the player had already has become other rewards.
  const bool isNew = _viewModel.rewards.empty() ||
                     Contains(RewardsManager::TryGetRewardCarBaseIds(_viewModel.rewards), _carBaseId);
  // Meant for a skin that the player keeps. A duplicate that became 50 Gear leaves rewards without
  // the car, so isNew is false; a queued car has no rewards and counts as new.
  _newSkinText->SetActive(isNew && _carBaseId != CarBaseId::None && !_viewModel.showTapToOpen);
  if (_carBaseId != CarBaseId::None) {
    GiftManager::Callbacks callbacks{.onCompleteShow = onComplete, .onTapCube = [this] { OnTapBox(); }};
    if (_viewModel.showTapToOpen) callbacks.onDestroyBox = [this] { OnBoxOpened(); };
    _sceneLoader.SetupOpenCarBox(_carBaseId, UnpackingResourceName(), std::move(callbacks));
  } else if (_viewModel.lootboxType == LootboxType::MaterialBox) {
    _sceneLoader.SetupMaterialBox(UnpackingResourceName(), onComplete);
  } else {
    // A box without a scene completes within this call. Three such boxes nest Repaint, InitScene
    // and NextBox, with currentBox going 1, 2, 3, until showAllRewards makes Repaint return early.
    OnUnpackBoxComplete();
  }
}

std::string UnpackScreen::UnpackingResourceName() const {
  const Ref<SeasonsCustomVisual> season = SeasonsManager::Visual();
  if (_typeUnpacking == TypeUnpacking::Boxes) {
    // A seasonal visual for the shop item wins over the default of the box type.
    if (const auto name = season ? season->FindVisual(*_boxInfo.shopItem->id) : std::nullopt) return *name;
    if (_viewModel.lootboxType == LootboxType::MaterialBox) return _unpackingMaterialsPrefabName;
    if (_viewModel.lootboxType == LootboxType::VehicleBox) return _unpackingPrefabName;
  }
  for (CarBaseId car : NewCarQueue::Get().cars)
    if (const auto name = season ? season->FindVisual(car) : std::nullopt) return *name;
  return _unpackingPrefabName;
}

void UnpackScreen::OnTapBox() {
  if (_viewModel.showTapToOpen) _step1View->OnTap();
}

void UnpackScreen::OnBoxOpened() {
  // Cleared in the model and not just in the view, because OnTapBox decides by it whether to bring
  // the hint back.
  _viewModel.showTapToOpen = false;
  _step1View->Repaint(_viewModel);
}

void UnpackScreen::OnUnpackBoxComplete() {
  // Without a car there is no second step: a material box lists its rewards after its scene, other
  // boxes give way to the next.
  if (_carBaseId == CarBaseId::None)
    return _viewModel.lootboxType == LootboxType::MaterialBox ? ShowStep3() : NextBox();
  SetActiveSafe(_step1View, false);
  _viewModel.skipShowParameters ? NextBox() : _step2View->Repaint(_viewModel);
  AchievementController::Instance()->CheckPlatformAchievements();
}

void UnpackScreen::ShowStep3() {
  SetActiveSafe(_step1View, false);
  SetActiveSafe(_step2View, false);
  _newSkinText->SetActive(false);
  _typeUnpacking == TypeUnpacking::CarReward ? _step3View->RepaintForCarReward(_viewModel)
                                             : _step3View->RepaintForBox(_viewModel);
}

// --- moving on ---

// The list of rewards would show the same car again.
bool UnpackScreen::HeldOnlyThisCar() const {
  // Equal lists mean that nothing was converted. One box with a car and 5 Gear fails the second
  // test, so its list is still shown.
  return _boxInfo.countBoxes == 1 && _viewModel.rewards == _viewModel.unconvertedRewards &&
         std::ranges::all_of(_viewModel.rewards, &CarInfo::IsCar);
}

void UnpackScreen::NextBox() {
  // Left in the queue, the car just shown would be presented again by CloseUnpacking or TryOpen.
  std::erase(NewCarQueue::Get().cars, _carBaseId);
  // Counting starts at 1: with three boxes, the calls at 1 and 2 move on and the one at 3 leads to
  // the list.
  if (_boxInfo.currentBox >= _boxInfo.countBoxes) return RepaintRewards();
  _boxInfo.currentBox++;
  Repaint();
}

void UnpackScreen::RepaintRewards() {
  _boxInfo.showAllRewards = true;
  Repaint();
}

void UnpackScreen::OnSkipOpenBoxes() {
  _boxInfo.currentBox = _boxInfo.countBoxes;
  // Cars of the boxes passed over leave the queue as well, since the list shows them. Shortening a
  // long list drops Gear, so no car is missed.
  for (CarBaseId car :
       RewardsManager::TryGetRewardCarBaseIds(UnpackLootboxHelper::GetAllRewards(_boxInfo, _playCoinsVfx)))
    std::erase(NewCarQueue::Get().cars, car);
  NextBox();
}

void UnpackScreen::OnCollectBox() {
  if (_typeUnpacking == TypeUnpacking::Boxes) return HeldOnlyThisCar() ? CloseUnpacking() : NextBox();
  // A new car has no list behind it, nor has a reward that was not converted. What remains is a
  // duplicate, whose replacement step 3 shows.
  if (_typeUnpacking == TypeUnpacking::NewCars || _carRewardConverted.empty()) return CloseUnpacking();
  // ShowStep3 is reached here without Repaint, so the scene has to be ended separately.
  _sceneLoader.CleanUp();
  ShowStep3();
}

void UnpackScreen::OnBuyBox() {
  // When the offer is not gone, the screen stays open, and an OpenBox that finds it on top
  // repaints it in place.
  BoxInfoPopup::TellIfGone(*_boxInfo.shopItem)
      ? CloseUnpacking()
      : BoxInfoPopup::PayLootbox(_boxInfo.countBoxes, _boxInfo.shopItem);
}

void UnpackScreen::CloseUnpacking() {
  std::erase(NewCarQueue::Get().cars, _carBaseId);
  // Waiting cars keep the screen open and hold _onClose back. With A in view and A, B queued, A is
  // erased and B shown; the next close finds the queue empty.
  if (HasUnpackingCars()) {
    _carBaseId = NewCarQueue::Get().cars.front();
    _typeUnpacking = TypeUnpacking::NewCars;
    return Repaint();
  }
  // Moved out before the call, so it runs once, and a callback that opens the screen anew can set
  // its own _onClose.
  const OnComplete onClose = std::exchange(_onClose, {});
  Close();
  if (onClose) onClose();
  UnlockContentManager::Instance()->TryUnlockContent();
}

// Only the step that is shown answers, or one press would skip them all.
void UnpackScreen::OnBackKey() {
  if (!ScreenController::Instance().IsTop<UnpackScreen>()) return ScreenController::BackScreen();
  if (_step1View->IsActiveAndEnabled())
    _step1View->Skip();
  else if (_step2View->IsActiveAndEnabled())
    _step2View->Skip();
  else
    _step3View->Skip();
}

// A screen that hid this one has ended the scene; a popup above it, such as the note after sharing, has not.
void UnpackScreen::OnShow(bool backNavigation) {
  // Step 3 works without a scene, so a missing one is no reason to repaint while the list is
  // shown.
  if (backNavigation && !_sceneLoader.HasScene() && !_step3View->IsActiveAndEnabled()) Repaint();
}

void UnpackScreen::HandleBackPressed(OnComplete onComplete) {
  if (onComplete) onComplete();
}

void UnpackScreen::OnHide() {
  constexpr int onCloseVfxFramesCount = 3;
  // Taken and cleared in one go, so the effect plays once for a shortened list and not at each
  // later hiding.
  if (!std::exchange(_playCoinsVfx, false)) return;
  // This screen has no top bar. The one below shows it by then.
  CoroutineStarter::InvokeAfterFrames(onCloseVfxFramesCount, [] {
    const Ref<BaseScreen> top = ScreenController::Instance().Top();
    if (const auto bar =
            top ? top->TryGetWidget<WidgetsTopInfoController>() : Ref<WidgetsTopInfoController>())
      bar->VaziruruPanel()->PlayVfx();
  });
}

void UnpackScreen::OnEnabled() {
  CommonScreensManager::Instance()->onAndroidBackPressed.Add(this, &UnpackScreen::OnBackKey);
}

void UnpackScreen::OnDisabled() {
  if (const Ref<CommonScreensManager> common = CommonScreensManager::Instance())
    common->onAndroidBackPressed.Remove(this, &UnpackScreen::OnBackKey);
  // Being disabled ends the scene; OnShow recognises this by HasScene when the player comes back.
  _sceneLoader.CleanUp();
}

void UnpackScreen::Describe(FieldTable& table) {
  using T = UnpackScreen;
  BaseScreen::Describe(table);
  table.Field("unpackingPrefabName", &T::_unpackingPrefabName);
  table.Field("unpackingMaterialsPrefabName", &T::_unpackingMaterialsPrefabName)
      .Field("newSkinText", &T::_newSkinText);
  table.Field("step1View", &T::_step1View)
      .Field("step2View", &T::_step2View)
      .Field("step3View", &T::_step3View);
  table.Field("shareLogic", &T::_shareLogic);
}

}  // namespace zr
