/*
 * Lets the event engine in the meta layer open UI screens through the GlobalEventScreens
 * interface, so that it need not include them. Init offers this object as the implementation, and
 * the calls are then passed on to the screens.
 */
#include "foundation/startup/singletons.h"
#include "meta/upward/global_event_screens.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/screens/events/list/small_event_screens.h"

namespace zr {

// Opens screens for the engine of the limited-time events.
class GlobalEventScreensLink : public SingletonDontdestroy<GlobalEventScreensLink>,
                               public GlobalEventScreens {
 public:
  void Init() override {
    // The singleton is set up before it is offered to callers.
    SingletonDontdestroy::Init();
    Upward<GlobalEventScreens>::Offer(this);
  }

 private:
  void OpenEventsScreen(const std::string& gameEventId) override {
    // An empty id opens the screen without choosing an event.
    if (gameEventId.empty())
      EventsScreen::Show();
    else
      EventsScreen::Open(gameEventId);
  }

  std::function<void()> ShowWaitPopup() override {
    // The popup is requested here, when the closure is built, and the caller must run the returned
    // function to end it.
    return [wait = WaitPopupScreen::TimeoutAware([](auto) {}, 0)] { wait->Done(); };
  }

  bool IsEventEndingRewardOpen() const override { return EventEndingRewardScreen::InStack(); }

  void ShowEventEndingReward(const std::string& currency, int count) override {
    EventEndingRewardScreen::Show(currency, count);
  }
};

template struct Registered<GlobalEventScreensLink>;

}  // namespace zr
