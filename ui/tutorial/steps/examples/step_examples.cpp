#include "ui/examples/screen_examples.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"

namespace zr {
namespace {

// ui/tutorial/lessons/tests/lesson_player.h makes pictures of all steps.
const bool stepExamplesAdded = AddScreenExamples({
    {"DynamicTutorialPopup", "",
     []() -> Routine {
       co_return DynamicTutorialPopup::Open(DynamicTutorialBlockType::CampaignSimple, "campaign_first_car");
     }},
});

}  // namespace
}  // namespace zr
