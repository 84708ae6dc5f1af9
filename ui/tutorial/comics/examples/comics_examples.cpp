/*
 * Adds examples of the comics popup, each opened for one comic and leafed to a page through the
 * right arrow, as a player would do it.
 */
#include "platform/controls/button.h"
#include "ui/examples/screen_examples.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/tutorial/comics/comics_tutorial_popup.h"

namespace zr {
namespace {

template <DynamicTutorialComicsType comic, int page>
Routine ReadUpTo() {
  ComicsTutorialPopup::Show(comic);
  // The count starts at page 1, so page 3 takes two clicks and page 1 none. Each click waits for a
  // new frame.
  for (int shown = 1; shown < page; ++shown) {
    co_await NextFrame();
    NamedControls::Find("ComicsTutorialView.btnRightArrow")->Get<Button>()->Click();
  }
}

using ComicsType = DynamicTutorialComicsType;

const bool comicsExamplesAdded = AddScreenExamples({
    {"ComicsTutorial_Popup", "low_rank", &ReadUpTo<ComicsType::CarLowRank, 1>},
    {"ComicsTutorial_Popup", "upgrade", &ReadUpTo<ComicsType::CarUpgrade, 2>},
    {"ComicsTutorial_Popup", "collections", &ReadUpTo<ComicsType::Collections, 3>},
    {"ComicsTutorial_Popup", "vehicle_box", &ReadUpTo<ComicsType::VehicleBox, 2>},
});

}  // namespace
}  // namespace zr
