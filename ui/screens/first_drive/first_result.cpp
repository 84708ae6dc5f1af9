/*
 * Switches its panel on when the race-finish event arrives, then rewrites the standings on each
 * frame until a fresh touch or key press starts the way back to the garage.
 */
#include "ui/screens/first_drive/first_result.h"

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/scenes/scene_name.h"
#include "platform/canvas/label.h"
#include "platform/input/input.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/standings/standings_text.h"

namespace zr {

template struct Registered<FirstResult>;

void FirstResult::OnStarted() {
  RaceEndController::onRaceFinish.Add(this, [this] { panel->SetActive(true); });
}

void FirstResult::OnFrame() {
  if (!panel->IsActive()) return;
  standingsText->text = EscapeRichText(StandingsText());
  // Counts just the touches that begin in this frame, so a finger still held down from driving
  // does not dismiss the standings.
  const bool isTapped = std::ranges::count(Input::Touches(), Touch::Phase::Began, &Touch::phase) > 0;
  if (!isTapped && !Input::WentDown(Key::Enter) && !Input::WentDown(Key::Back)) return;
  // Goes before the load, so that another tap cannot start a second one.
  SetEnabled(false);
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

void FirstResult::Describe(FieldTable& table) {
  table.Field("panel", &FirstResult::panel);
  table.Field("standingsText", &FirstResult::standingsText);
}

}  // namespace zr
