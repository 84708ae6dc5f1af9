#include "foundation/scenes/loading_scene_manager.h"
#include "meta/leagues/league_slot_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/team_competition_manager.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/loading/bg_screen.h"

namespace zr {
namespace {

Routine ShowBackdrop() {
  BgScreen::OpenBeforeShowScreen<BgScreen>();
  BgScreen::ShowWaitingForPlayersMessage();
  co_await Seconds(1);
}

const bool loadingExamplesAdded = AddScreenExamples({
    {"LeagueBackgroundScreen", "", &ShowBackdrop},
});

}  // namespace

}  // namespace zr
