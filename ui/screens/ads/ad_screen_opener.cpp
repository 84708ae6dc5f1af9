#include "services/upward/ad_screens.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/ads/short_break_screen.h"

namespace zr {

// Opens the screens that the ads manager and the local ad network ask for. It stands beside the ads manager.
class AdScreenOpener : public Component, public AdScreens {
 public:
  void OnCreated() override { Upward<AdScreens>::Offer(this); }

 private:
  void OpenWaitPopup(bool showBackground) override { WaitPopupScreen::Open(showBackground); }
  void HideWaitPopup() override {
    if (WaitPopupScreen::InStack()) WaitPopupScreen::Hide();
    // The only screen of a stack can't be popped.
    if (WaitPopupScreen::InStack()) ScreenController::Instance().RemoveScreenFromStack<WaitPopupScreen>();
  }
  void OpenMessageBox(const std::string& text) override { MessageBox::Open(text); }
  bool ShowShortBreak(std::function<void()> onReward, std::function<void()> onHidden) override {
    HideWaitPopup();  // so that it doesn't stay under the video, where the video's close would return to it
    return ShortBreakScreen::Open(std::move(onReward), std::move(onHidden));
  }
};

template struct Registered<AdScreenOpener>;

}  // namespace zr
