/*
 * Fills the loading screen's panels for the player's car, a campaign race and an event. The car is
 * drawn as a single picture by the shared GarageResultController set: Setup3DCar puts it there and
 * moves the camera, and a following OnLateFrame renders it, switches the set off and lets the car
 * go. If the panel is disabled before that frame, OnDisabled does the clearing up. The campaign
 * and event panels have no such cycle and take their contents from the managers in one Repaint.
 */
#include "ui/screens/loading/race_panels.h"

#include <cmath>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/events/game_events_manager.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/renderer.h"
#include "race/net/u_network.h"
#include "race/session/spawning/car_pool_temp.h"
#include "rendering/shaders/plain_alpha_scope.h"
#include "schema/types/campaign.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/screens/campaign/goals/campaign_goal_view.h"
#include "ui/screens/garage/platforms/car_stages.h"
#include "ui/screens/results/common/view_3d_to_raw_image.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"

namespace zr {

// --- the car ---

namespace {

// When this is false, the late frame and OnDisabled both leave the set alone.
bool IsResultSetInUse() {
  const Ref<GarageResultController> set = GarageResultController::Instance();
  return !UNetwork::IsServer() && set && set->IsActiveAndEnabled();
}

}  // namespace

void LoadingScreenCarInfo::Describe(FieldTable& table) {
  table.Field("view3DCar", &LoadingScreenCarInfo::_view3DCar);
  table.Field("parent", &LoadingScreenCarInfo::_parent);
  table.Field("carNameLabel", &LoadingScreenCarInfo::_carNameLabel);
  table.Field("carClassWidget", &LoadingScreenCarInfo::_carClassWidget);
  table.Field("rank", &LoadingScreenCarInfo::rank);
  table.Field("tier", &LoadingScreenCarInfo::tier);
}
template struct Registered<LoadingScreenCarInfo>;

void LoadingScreenCarInfo::Setup3DCar(std::shared_ptr<OwnedCar> car) {
  if (UNetwork::IsServer()) return;
  const Ref<GarageResultController> set = GarageResultController::Instance();
  // Without a set or a car the whole panel is hidden. Repaint switches both objects on again once
  // a later call succeeds.
  if (!set || !car) {
    _view3DCar->Object().SetActive(false);
    return _parent->SetActive(false);
  }
  CarPoolTemp::AllowCreatingInstance();
  // Takes an earlier car out of the set and, during loading, destroys its pool. It has to come
  // before SetCar, or it would remove the new car.
  DestroyCarView();
  _car = std::move(car);
  set->SetCar(_car, false);
  // Measures the car through the set's CarPrefab(), so it must follow SetCar.
  PositionCameraToFitCar();
  Repaint();
}

// The race that is being loaded must not inherit a pool that belongs to the loading scene. Otherwise the pool is the
// garage's, whose cars still stand there.
void LoadingScreenCarInfo::DestroyCarView() {
  const Ref<GarageResultController> set = GarageResultController::Instance();
  if (!set) return;
  set->ResetCar();
  set->camera->target = nullptr;
  if (!LoadingSceneManager::IsLoading()) return;
  // Destroyed at once rather than later, so that the old pool is gone before the next line allows
  // a new one.
  if (const Ref<CarPoolTemp> pool = CarPoolTemp::Instance()) DestroyNow(Ref<SceneObject>(pool->Object()));
  CarPoolTemp::AllowCreatingInstance();
}

Bounds LoadingScreenCarInfo::GetCarBounds() {
  // Only the child named "body" is measured, so other parts of the car don't affect the framing.
  const Ref<SceneObject> body = GetFirstChildByName(*GarageResultController::Instance()->CarPrefab(), "body");
  return body->Get<Renderer>()->LocalBounds();
}

// Projects points of the car's box onto the plane that faces the camera, and takes the
// differences, so the car's position cancels out. The results are read as world x and y, which
// suits a camera looking along z. For an unturned box of 2 by 1.2 by 4 seen that way, the width is
// 2 and the height 1.2; turned by 90 degrees about y, its width is 4.
Vec2 LoadingScreenCarInfo::GetCarSize(const Bounds& bounds) {
  const GarageResultController& set = *GarageResultController::Instance();
  const Vec3 size = bounds.extents * 2, forward = set.camera->Object().Forward();
  const auto seen = [&](const Vec3& point) {
    return ProjectOnPlane(set.CarPrefab()->LocalToWorld().Point(point), forward);
  };
  return {std::fabs(seen({-size.x / 2, 0, -size.z / 2}).x - seen({size.x / 2, 0, size.z / 2}).x),
          std::fabs(seen({size.x / 2, size.y, 0}).y - seen({0, 0, 0}).y)};
}

// Moves the camera along its axis until the car's larger extent fills the picture's height.
void LoadingScreenCarInfo::PositionCameraToFitCar() {
  const GarageResultController& set = *GarageResultController::Instance();
  const Vec2 size = GetCarSize(GetCarBounds());
  SceneObject& camera = set.camera->Object();
  const float distance = Dot(set.CarPrefab()->Position() - camera.Position(), camera.Forward());
  // Half the extent divided by the tangent of half the viewing angle is the distance at which it
  // just fits. An extent of 4 at 90 degrees gives 2 / tan(45°) = 2.
  const float wanted =
      std::max(size.x, size.y) / 2 / std::tan(set.camera->fieldOfView / 2 / degreesPerRadian);
  // A positive difference moves the camera forward, a negative one back: from distance 5 with 2
  // wanted, it goes 3 forward. The distance is measured anew on each call, so shifts for
  // successive cars don't add up.
  camera.SetPosition(camera.Position() + camera.Forward() * (distance - wanted));
}

void LoadingScreenCarInfo::Repaint() {
  _carNameLabel->text = _car->data->title;
  // The class is copied into the callback, because OnLateFrame may already have set _car to null
  // when it runs a frame later.
  CoroutineStarter::InvokeAfterFrames(
      this, 1, [this, carClass = _car->data->carClass] { _carClassWidget->Set(carClass, false); });
  rank->Set(*_car);
  tier->Set(_car->data->tier);
  _view3DCar->Object().SetActive(true);
  _parent->SetActive(true);
}

void LoadingScreenCarInfo::OnLateFrame() {
  // The car is dropped at the end of this method, so each Setup3DCar leads to one rendering and
  // later frames return here.
  if (!_car || !IsResultSetInUse()) return;
  GarageResultController& set = *GarageResultController::Instance();
  _view3DCar->SetupCamera(*set.camera);
  {
    // The inner braces end this scope right after Render, so that it doesn't reach the clearing up
    // below.
    const PlainAlphaScope plainAlpha;
    set.camera->Render();
  }
  // With the set inactive and _car null, a later OnDisabled finds nothing left to do.
  set.Object().SetActive(false);
  DestroyCarView();
  _car = nullptr;
}

void LoadingScreenCarInfo::OnDisabled() {
  // The car is dropped in either case. The set is cleared only if a car was still waiting for its
  // picture.
  if (std::exchange(_car, nullptr) && IsResultSetInUse()) DestroyCarView();
}

// --- campaign ---

void LoadingScreenCampaign::Describe(FieldTable& table) {
  table.Field("carSlot", &LoadingScreenCampaign::_carSlot);
  table.Field("carStars", &LoadingScreenCampaign::_carStars);
  table.Field("carRank", &LoadingScreenCampaign::_carRank);
  table.Field("carClassIcon", &LoadingScreenCampaign::_carClassIcon);
  table.Field("titleText", &LoadingScreenCampaign::_titleText);
  table.Field("oneStarGoalView", &LoadingScreenCampaign::_oneStarGoalView);
  table.Field("twoStarGoalView", &LoadingScreenCampaign::_twoStarGoalView);
  table.Field("threeStarGoalView", &LoadingScreenCampaign::_threeStarGoalView);
  table.Field("addGoalView", &LoadingScreenCampaign::_addGoalView);
  table.Field("starGoalsHolders", &LoadingScreenCampaign::_starGoalsHolders);
  table.Field("addGoalHolder", &LoadingScreenCampaign::_addGoalHolder);
  table.Field("specialGoalGrayscale", &LoadingScreenCampaign::_specialGoalGrayscale);
  table.Field("hiddenObjectGoalGrayscale", &LoadingScreenCampaign::_hiddenObjectGoalGrayscale);
  table.Field("specialGoalDesc", &LoadingScreenCampaign::_specialGoalDesc);
  table.Field("hiddenObjectGoalDesc", &LoadingScreenCampaign::_hiddenObjectGoalDesc);
  table.Field("hintsLabel", &LoadingScreenCampaign::_hintsLabel);
  table.Field("iconRoadTxt", &LoadingScreenCampaign::_iconRoadTxt);
  table.Field("iconRoad", &LoadingScreenCampaign::_iconRoad);
}
template struct Registered<LoadingScreenCampaign>;

CampaignGoalViewModel LoadingScreenCampaign::GetGoalViewModel(const ActiveCampaignRaceGoal& goal) {
  return {.isCompleted = goal.isCompleted, .description = goal.raceGoal.ObjectiveText()};
}

void LoadingScreenCampaign::Repaint() {
  const CampaignRacePtr race = CampaignManager::Instance()->CurrentRace();
  if (!race) return Object().SetActive(false);  // a developer has started the scene without the campaign
  _titleText->text = Localize(race->Scene());
  // A main race shows its star goals, any other race its single additional goal. The two groups
  // are never visible together, and only the goals of the visible one are read.
  SetActiveSafe(_starGoalsHolders, race->IsMainRace());
  _addGoalHolder->SetActive(!race->IsMainRace());
  if (race->IsMainRace()) {
    _oneStarGoalView->Repaint(GetGoalViewModel(*race->OneStarGoal()), true);
    _twoStarGoalView->Repaint(GetGoalViewModel(*race->TwoStarGoal()), true);
    _threeStarGoalView->Repaint(GetGoalViewModel(*race->ThreeStarGoal()), true);
    // Grey stands for a goal not yet completed, hence the negation here and in the next line.
    _hiddenObjectGoalGrayscale->SetGrayscale(!race->IsHiddenObjecGoalAlreadyCompleted());
    _specialGoalGrayscale->SetGrayscale(!race->IsTricksGoalCompleted());
    _specialGoalDesc->text = race->TricksGoal()->raceGoal.ObjectiveText();
    _hiddenObjectGoalDesc->text = race->HiddenObjectGoal()->raceGoal.ObjectiveText();
  } else {
    // A race that isn't a main race must have an additional goal, as it is dereferenced here.
    const ActiveCampaignRaceGoal& goal = *race->AdditionalRaceGoal();
    _addGoalView->Repaint(goal.isCompleted, goal.raceGoal.ObjectiveText(), ToText(goal.raceGoal.type), true);
  }

  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  _carSlot->Set(car->data, true, 0);
  _carStars->Repaint(car->Stars());
  _carRank->Set(*car);
  // The callback holds its own copy of the car pointer, since the local one is gone when it runs a
  // frame later.
  CoroutineStarter::InvokeAfterFrames(this, 1,
                                      [this, car] { _carClassIcon->Set(car->data->carClass, true); });

  // The scene's name serves twice: as the localisation key of the title above and as the id of
  // this picture.
  _iconRoad->sprite = IconManager::GetLoadingBack(race->Scene());
  _iconRoadTxt->text = Localize(*race->Prefab().nameInGame);
  ShowRandomHint(*_hintsLabel);
}

// --- event ---

void LoadingScreenEvent::Describe(FieldTable& table) {
  table.Field("raceText", &LoadingScreenEvent::_raceText);
  table.Field("loadingText", &LoadingScreenEvent::_loadingText);
  table.Field("hintsLabel", &LoadingScreenEvent::_hintsLabel);
  table.Field("namePartsText", &LoadingScreenEvent::_namePartsText, "none");
  table.Field("countPartsText", &LoadingScreenEvent::_countPartsText, "none");
  table.Field("defaultLoadingText", &LoadingScreenEvent::_defaultLoadingText);
  table.Field("iconRoadTxt", &LoadingScreenEvent::_iconRoadTxt);
  table.Field("iconRoad", &LoadingScreenEvent::_iconRoad);
}
template struct Registered<LoadingScreenEvent>;

void LoadingScreenEvent::Repaint() {
  const Ref<GameEventsManager> events = GameEventsManager::Instance();
  // Without an events manager the text is set to empty, so no earlier name stays on the label.
  _raceText->text = events ? events->EventName() : "";
  _loadingText->text = Localize(_defaultLoadingText);
  ShowRandomHint(*_hintsLabel);
}

}  // namespace zr
