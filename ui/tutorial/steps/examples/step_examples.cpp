/*
 * Registers two sample scenes of the tutorial popup during static initialization, each a coroutine
 * that opens it for a block type and a step's uid.
 */
#include "ui/examples/screen_examples.h"
#include "ui/screens/race_pass/seasons_screen.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"

namespace zr {
namespace {

// ui/tutorial/lessons/tests/lesson_player.h makes pictures of all steps.
const bool stepExamplesAdded = AddScreenExamples({
    {"DynamicTutorialPopup", "",
     []() -> Routine {
       co_return DynamicTutorialPopup::Open(DynamicTutorialBlockType::CampaignSimple, "campaign_intro");
     }},
    {"DynamicTutorialPopup", "daily_tasks",
     []() -> Routine {
       SeasonsScreen::Open(SeasonsScreen::Tab::DailyTasks);
       // The popup belongs on top of the seasons screen, so it's opened a second later.
       co_await Seconds(1);
       DynamicTutorialPopup::Open(DynamicTutorialBlockType::DailyTasks, "daily_tasks");
     }},
});

}  // namespace
}  // namespace zr
