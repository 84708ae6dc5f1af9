#include "ui/screens/leagues/party/party_top_bar.h"

#include "ui/framework/common/common_screens_manager.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/widgets/top_bar/top_info_controller.h"

namespace zr {

Routine LetPartyBlockTopBar(Ref<BaseScreen> screen) {
  // The screen that is being left clears the blocker when it is hidden, which is after this one is shown.
  do co_await NextFrame();
  while (!screen->TryGetWidget<WidgetsTopInfoController>() || screen->IsRepaint());

  UnblockTopBar(*screen);
  FriendGroup& party = *FriendGroup::Instance();
  if (party.IsCreated() && party.GetGroupSize() > 1)
    party.SetBlocker(*screen->TryGetWidget<WidgetsTopInfoController>());
}

void UnblockTopBar(const BaseScreen& screen) {
  if (!CommonScreensManager::Instance()) return;  // the program is ending
  if (const Ref<WidgetsTopInfoController> topBar = screen.TryGetWidget<WidgetsTopInfoController>())
    topBar->SetBlocker(false);
}

}  // namespace zr
