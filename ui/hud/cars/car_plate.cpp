/*
 * Puts a plate over each car and keeps it up to date. SceneIntegratedHUDManager copies the prefabs
 * under the car, and the plate finds that car among its parents. When a participant is attached to
 * the car, the plate moves to its place under the roof and hands the participant to CarHUDPlace,
 * which from then on decides in each late frame whether name and place are drawn.
 * SceneIntegratedHUDScaler turns the plate with the camera and hides it by distance.
 */
#include "ui/hud/cars/car_plate.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/race_role.h"
#include "foundation/text/text.h"
#include "foundation/upward.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/standings/race_leader_board.h"
#include "race/upward/looks/race_cameras.h"
#include "rendering/ui_batching/ui_batch.h"
#include "server/cars/rating_manager.h"
#include "server/profile/owned_car.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/hud/cars/car_marks.h"
#include "ui/hud/cars/emotions.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<SceneIntegratedHUDScaler>;
template struct Registered<SceneIntegratedObjectHUDScaler>;
template struct Registered<CarHUDPlace>;
template struct Registered<CarHUDTeam>;
template struct Registered<CarSceneIntegratedHUD>;
template struct Registered<SceneIntegratedHUDManager>;

void SceneIntegratedHUDScaler::OnLateFrame() {
  // The camera that was attached is gone once the race has changed cameras.
  if (!_cameraTransform) _cameraTransform = Upward<RaceCameras>::Get().CurrentCameraObject();
  // With no camera at all, the plate stays as it was.
  if (!_cameraTransform) return;
  const float distance = Distance(_cameraTransform->Position(), hud->Position());
  // The near limit is included and the far one is not. The rotation is copied only while the plate
  // is active, so it lies parallel to the screen and does not turn towards the camera's position.
  hud->SetActive(distance >= tooCloseToCamera && distance < visibilityDistance);
  if (hud->IsActive()) hud->SetRotation(_cameraTransform->Rotation());
}

// --- CarHUDPlace ---

void CarHUDPlace::OnCreated() {
  if (const Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance())
    bus->onReplaceOpponentInRace.Add(this, [this](const std::string& previousId, Participant& replacement) {
      // Each plate hears of every replacement, and only the one that shows the participant who
      // left takes the new one.
      if (_participant && _participant->id == previousId) SetTarget(replacement);
    });
}

void CarHUDPlace::SetTarget(Participant& participant) {
  _participant = participant;
  // A participant without a name is shown by the car's name. Names are escaped so that markup
  // typed into one appears as plain text.
  nameLabel->text =
      participant.name.empty() ? ToText(participant.currentCarName) : EscapeRichText(participant.name);
  // Team 1 gets the first colour and any other number the second.
  if (RaceEndController::IsTeamRace())
    nameLabel->color = iconFrame->color = participant.team == 1 ? firstTeamColor : secondTeamColor;
  nameBkg->color = singleModeColor;
  // Hiding the place also makes the next ShowPlace treat it as newly shown, so the new
  // participant's place is forced in and does not follow on from the last one's.
  placeRoot->SetActive(false);
}

void CarHUDPlace::OnLateFrame() {
  const Ref<CarController> car = _participant ? _participant->currentCarController : nullptr;
  // The order matters: car is none when there is no participant, and ShouldBeDrawn and
  // IsCarVisible use both without testing them.
  const bool isDrawn = car && !car->IsDestroy() && ShouldBeDrawn() && IsCarVisible(*car);
  // The name is shown only with the Race camera; the place does not depend on the camera's type.
  const bool isNameShown = Upward<RaceCameras>::Get().CurrentCameraType() == TypeCarCamera::Race;
  ShowPlace(isDrawn && IsPlaceShown());
  SetActiveSafe(nameLabel, isNameShown);
  SetActiveSafe(nameBkg, isNameShown);
  // The batch is drawn only if the car qualifies and at least one of name and place has something
  // to show.
  uiBatch->SetEnabled(isDrawn && (isNameShown || IsPlaceShown()));
}

bool CarHUDPlace::ShouldBeDrawn() const {
  // Leaves out the player's own car and those who have finished, whose positionOnFinish is no
  // longer 0. It also needs the player's car to be alive.
  return RaceEndController::IsRaceActive() && !_participant->isNotPlayable &&
         !PlayerContext::IsPlayer(*_participant) && _participant->positionOnFinish == 0 &&
         IsCarAlive(PlayerContext::Car());
}

bool CarHUDPlace::IsCarVisible(const CarController& car) const {
  const Ref<SceneObject> camera = Upward<RaceCameras>::Get().CurrentCameraObject();
  // The dot product is the distance along the view axis, not an angle: a car 10 m ahead and 5 m to
  // the side gives 10, and one behind the camera gives a negative number. Without a camera the car
  // counts as visible.
  return !camera ||
         Dot(camera->Forward(), car.Object().Position() - camera->Position()) > cutIfCloseToScreenBorder;
}

bool CarHUDPlace::IsPlaceShown() {
  const GoalType goal = RaceEndController::GetRaceType();
  // No place is shown until RaceTime reaches 1, and after that only for goals in which the order
  // of the cars counts.
  return RaceEndController::RaceTime() >= 1 &&
         (IsPositionGoal(goal) || IsOneOf(goal, GoalType::RaceCup_MP, GoalType::RaceCup) || IsKnockoutRace());
}

void CarHUDPlace::ShowPlace(bool show) {
  // Read before SetActive overwrites it. It tells the frame in which the place appears, which uses
  // ForceSet, from the later ones, which use Set.
  const bool wasShown = placeRoot->IsActive();
  placeRoot->SetActive(show);
  if (!show) return;
  // Knockout races have a ranking of their own, so the leader board is not asked there.
  const int place =
      IsKnockoutRace() ? KnockoutPlaceOf(*_participant) : RaceLeaderBoard::PositionOf(*_participant);
  wasShown ? _delayedPlace.Set(place) : _delayedPlace.ForceSet(place);
  // The label takes what _delayedPlace gives back, which need not be the place just passed in.
  positionPlayer->text = GetDigits(_delayedPlace.Get());
}

void CarHUDTeam::Repaint(const TeamCompetitionManager::TeamPlayerPtr& player) const {
  // Both panels go off first, so no player means an empty plate, and a change of team leaves no
  // old panel behind.
  blueTeam.root->SetActive(false);
  orangeTeam.root->SetActive(false);
  if (!player) return;
  const Team& panel = player->teamId == 1 ? blueTeam : orangeTeam;
  panel.root->SetActive(true);
  panel.playerName->text = EscapeRichText(player->name);
  panel.playerRank->text = std::to_string(player->rank);
  panel.carRating->text = std::to_string(RatingManager::GetRating(*player->car));
  panel.carName->text = player->car->data->title;
  // Without an icon id, the panel keeps the picture that it has.
  if (!player->participant->avatarIconId.empty())
    IconManager::GetHelmetIconAsync(player->participant->avatarIconId, panel.avatar);
}

// --- CarSceneIntegratedHUD ---

Ref<CarSceneIntegratedHUD> CarSceneIntegratedHUD::Of(Ref<CarController> car) {
  return car ? car->Object().GetInChildren<CarSceneIntegratedHUD>(true) : nullptr;
}

void CarSceneIntegratedHUD::OnCreated() {
  // The plate has to be created under its car already, as CreateHUD does; otherwise it finds none
  // and never hears of a participant.
  _car = Object().GetInParents<CarController>();
  if (_car) _car->onAttachParticipantToCar.Add(this, &CarSceneIntegratedHUD::OnAttachParticipant);
}

void CarSceneIntegratedHUD::OnAttachParticipant() {
  // A plate that has had no participant so far stays without a target, and CarHUDPlace then draws
  // nothing.
  if (_car->Player()->isNotPlayable) return;
  MoveToPivot();
  carHUDPlace->SetTarget(*_car->Player());
}

void CarSceneIntegratedHUD::MoveToPivot() {
  constexpr float belowRoof = 0.5f;  // metres
  if (!_car) return;
  const Bounds body = _car->CarSize();
  // The centre of the body is brought into the car's own space and raised there: with extents.y at
  // 0.75, the pivot lies 0.25 above the centre.
  const Vec3 pivot =
      _car->Object().WorldToLocal().Point(body.center) + Vec3{0, body.extents.y - belowRoof, 0};
  Object().SetLocalPosition(pivot);
  // The emotion is a separate object under the car, so it has to be moved along to stay with the
  // plate.
  if (const auto emotion = _car->Object().GetInChildren<CarEmotionController>(true))
    emotion->Object().SetLocalPosition(pivot);
}

void CarSceneIntegratedHUD::OnFrame() {
  // This looks at the player's race, not at that of the plate's car: when it is over, every plate
  // goes. The car is tested first, so Player is not asked before there is one.
  if (PlayerContext::Car() && PlayerContext::Player().isRaceEnded) Object().SetActive(false);
}

void CarSceneIntegratedHUD::SetVisibleTeam(bool visible) const {
  const bool isShown = visible && RaceEndController::IsMultiplayer();
  SetActiveSafe(carHUDTeam, isShown);
  // The lookup may find nobody; Repaint then leaves both panels hidden.
  if (isShown && carHUDTeam)
    carHUDTeam->Repaint(TeamCompetitionManager::Instance()->GetTeamPlayerById(_car->Player()->id));
}

Ref<CarEmotionController> CarSceneIntegratedHUD::EmotionController() const { return {}; }

// --- SceneIntegratedHUDManager ---

void SceneIntegratedHUDManager::Init() {
  SingletonDestructible::Init();
  // A server neither offers the plates nor follows the cars.
  if (UNetwork::IsServer()) return;
  Upward<CarPlates>::Offer(this);
  CarController::onAttachParticipant.Add(this, [this](CarController& car, bool) { ShowPointsOver(car); });
}

void SceneIntegratedHUDManager::ShowPointsOver(CarController& car) const {
  // The event can come more than once for the same car, so a car that has the points display
  // already gets no second one.
  if (car.IsPlayer() && !car.Object().GetInChildren<CarHUDGetPoints>(true))
    Copy(carPoints, car.Object())->Init(car);
}

void SceneIntegratedHUDManager::CreateHUD(CarController& car) {
  // A car that has a plate keeps it, so calling this again does no harm.
  if (RaceRole::Current().isSimulatingTrack || CarSceneIntegratedHUD::Of(car)) return;
  // The plate's prefab has to contain a CarHUDNemesisMark, since the result is used straight away.
  Copy(carSceneIntegratedHud, car.Object())->Object().GetInChildren<CarHUDNemesisMark>(true)->Init(car);
  Copy(carEmotion, car.Object());
}

void SceneIntegratedHUDManager::ShowHUD(CarController& car, bool show) {
  SetActiveSafe(CarSceneIntegratedHUD::Of(car), show);
}

// This position lasts until a participant is next attached, when MoveToPivot sets it again; the
// scale stays.
void SceneIntegratedHUDManager::PlaceHUD(CarController& car, const Vec3& position, float scale) {
  const Ref<CarSceneIntegratedHUD> plate = CarSceneIntegratedHUD::Of(car);
  if (!plate) return;
  plate->Object().SetLocalPosition(position);
  plate->Object().SetLocalScale(Vec3::One() * scale);
}

void SceneIntegratedHUDManager::SetupHealthBarOnly(CarController& car, int health) {
  if (const Ref<CarSceneIntegratedHUD> plate = CarSceneIntegratedHUD::Of(car))
    plate->SetupHealthBarOnly(health);
}

// Every scaler under the car gets the camera and keeps it until that camera is gone; then
// OnLateFrame takes the current one.
void SceneIntegratedHUDManager::SetCamera(CarController& car, SceneObject& camera) {
  for (const auto& scaler : car.Object().GetAllInChildren<SceneIntegratedHUDScaler>(true))
    scaler->AttachCamera(camera);
}

void SceneIntegratedHUDScaler::Describe(FieldTable& table) {
  table.Priority(100);  // After the cameras have moved.
  table.Field("hud", &SceneIntegratedHUDScaler::hud);
  table.Field("tooCloseToCamera", &SceneIntegratedHUDScaler::tooCloseToCamera);
  table.Field("visibilityDistance", &SceneIntegratedHUDScaler::visibilityDistance);
}

void CarHUDPlace::Describe(FieldTable& table) {
  table.Field("uiBatch", &CarHUDPlace::uiBatch);
  table.Field("fade", &CarHUDPlace::fade);
  table.Field("teamHelmet", &CarHUDPlace::teamHelmet, "none");
  table.Field("placeRoot", &CarHUDPlace::placeRoot);
  table.Field("positionPlayer", &CarHUDPlace::positionPlayer);
  table.Field("nameLabel", &CarHUDPlace::nameLabel);
  table.Field("nameBkg", &CarHUDPlace::nameBkg);
  table.Field("iconFrame", &CarHUDPlace::iconFrame);
  table.Field("firstTeamColor", &CarHUDPlace::firstTeamColor);
  table.Field("secondTeamColor", &CarHUDPlace::secondTeamColor);
  table.Field("singleModeColor", &CarHUDPlace::singleModeColor);
  table.Field("cutIfCloseToScreenBorder", &CarHUDPlace::cutIfCloseToScreenBorder);
}

void CarHUDTeam::Team::Describe(FieldTable& table) {
  table.Field("root", &Team::root);
  table.Field("playerName", &Team::playerName);
  table.Field("carName", &Team::carName);
  table.Field("carRating", &Team::carRating);
  table.Field("playerRank", &Team::playerRank);
  table.Field("avatar", &Team::avatar);
}

void CarHUDTeam::Describe(FieldTable& table) {
  table.Field("blueTeam", &CarHUDTeam::blueTeam);
  table.Field("orangeTeam", &CarHUDTeam::orangeTeam);
}

void CarSceneIntegratedHUD::Describe(FieldTable& table) {
  table.Field("sceneIntegratedHudScaler", &CarSceneIntegratedHUD::sceneIntegratedHudScaler);
  table.Field("carHUDPlace", &CarSceneIntegratedHUD::carHUDPlace);
  table.Field("carHUDTeam", &CarSceneIntegratedHUD::carHUDTeam);
  table.Field("showHudCarLevel", &CarSceneIntegratedHUD::showHudCarLevel);
}

// These are prefabs, not objects in use: CreateHUD copies the first two for a car, and
// ShowPointsOver the third for the player's car only.
void SceneIntegratedHUDManager::Describe(FieldTable& table) {
  table.Field("carSceneIntegratedHud", &SceneIntegratedHUDManager::carSceneIntegratedHud);
  table.Field("carEmotion", &SceneIntegratedHUDManager::carEmotion);
  table.Field("carPoints", &SceneIntegratedHUDManager::carPoints);
}

}  // namespace zr
