/*
 * Dresses the garage scene from the player's profile once at the start, turns the displayed car on
 * each frame, and starts a league race. The button and the keys both lead into Race, which does
 * its own checks before it touches the race mode.
 */
#include "ui/screens/first_drive/first_garage.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "graphics/car_factory/car_templates.h"
#include "platform/canvas/label.h"
#include "platform/content/resources.h"
#include "platform/controls/button.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race_starter.h"

namespace zr {

template struct Registered<FirstGarage>;

Profile::CarPtr FirstGarage::PlayersCar() {
  const Ref<Profile> profile = Profile::Instance();
  return profile ? profile->GetPlayerSelectedCar() : nullptr;
}

void FirstGarage::HandleBackPressed(std::function<void()> onComplete) {
  // Back closes nothing here; it only reports completion, so that a caller waiting for the
  // callback can go on.
  if (onComplete) onComplete();
}

void FirstGarage::OnStarted() {
  OnCreate();
  if (!ScreenController::Instance().Top()) ScreenController::Instance().PushScreen(this);
  raceButton->onClick.Add(this, &FirstGarage::Race);
  const Profile::CarPtr owned = PlayersCar();
  // Without a selected car the label keeps the text it has, and the look below falls back to a
  // fixed prefab.
  if (owned) carName->text = owned->data->title;
  Copy(CarTemplates::LoadLook(owned ? owned->data->prefab : "cars/whiskdash"), car);
}

void FirstGarage::OnFrame() {
  // Scaling by the frame time keeps the speed independent of the frame rate: 10 degrees per second
  // over a 0.02 s frame turns the car by 0.2 degrees.
  car->SetLocalRotation(Quat::AngleAxis(turnSpeed * Time::Delta(), Vec3::Up()) * car->LocalRotation());
  if (AcceptInput() && (Input::WentDown(Key::Enter) || Input::WentDown(Key::Space))) Race();
}

void FirstGarage::Race() {
  const RaceEventPtr race = RaceListAsset::AllRaces().GetRaceByCodeName(raceCodeName);
  // An unknown code name or a load already under way ends here, before the race mode is changed.
  if (!race || LoadingSceneManager::IsLoading()) return;
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceStarter::StartLocalRace(race);
}

void FirstGarage::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("car", &FirstGarage::car).Field("carName", &FirstGarage::carName);
  table.Field("raceCodeName", &FirstGarage::raceCodeName);
  table.Field("raceButton", &FirstGarage::raceButton).Field("turnSpeed", &FirstGarage::turnSpeed);
}

}  // namespace zr
