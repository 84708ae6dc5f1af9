#include "ui/screens/race_entry/start_page.h"

#include "meta/modes/start_request.h"
#include "platform/core/world_state.h"
#include "ui/framework/popups/wait_popup_screen.h"

namespace zr {
namespace {

struct StartPage : Living {
  Ref<BaseScreen> page;

  StartPage() {
    ScreenController& screens = ScreenController::Instance();
    screens.onScreenStackChanged.Add(this, &StartPage::GiveUpOnceLeft);
    screens.onScreenStackChangedAndRepainted.Add(this, &StartPage::StayTouchable);
  }

  // Popups such as that of the wait, an invitation or a lesson come and go above the page.
  void GiveUpOnceLeft() {
    const Ref<BaseScreen> top = ScreenController::Instance().Top();
    if (!page || page == top ||
        (top && top->IsPopUp() && ScreenController::Instance().ScreenInStack(page->Type())))
      return;
    page = nullptr;
    StartRequest::Current().GiveUp();
  }

  // So that the player can leave the page also while the wait popup lies above it.
  void StayTouchable() {
    const Ref<BaseScreen> top = ScreenController::Instance().Top();
    if (!page || !StartRequest::Current().IsAwaited() || !dynamic_cast<WaitPopupScreen*>(top.Get())) return;
    top->SetAcceptInput(false);
    page->SetAcceptInput(true);
  }
};

}  // namespace

void SetStartPage(BaseScreen& page) { WorldState<StartPage>().page = page; }

}  // namespace zr
