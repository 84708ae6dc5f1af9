/*
 * Sends a typed promo code to the game server and leads the player to the rewards or to a warning.
 * Redeem locks the popup and hands the request to the wait popup, and both kinds of outcome unlock
 * it again. A success closes the popup and holds the new profile back until the rewards are
 * collected, or applies it at once if there is nothing to show. A refusal or a failed call ends in
 * ShowFailure, with the popup still open for another try.
 */
#include "ui/screens/settings/promocode_popup.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/controls/text_input.h"
#include "platform/core/log.h"
#include "schema/types/economy.h"
#include "schema/types/economy_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/late_server_half.h"
#include "server/profile/profile.h"
#include "server/upward/reward_screens.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/popups/warning_popup.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/settings/settings_popup.h"

namespace zr {

using schema::TPromoCodeUseResult;

void PromocodePopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("redeemBtn", &PromocodePopup::_redeemBtn);
  table.Field("closeBtns", &PromocodePopup::_closeBtns);
  table.Field("inputField", &PromocodePopup::_inputField);
  table.Field("waitingSpinnerDelay", &PromocodePopup::_waitingSpinnerDelay);
  table.Field("redeemFailedTitleText", &PromocodePopup::_redeemFailedTitleText);
  table.Field("redeemFailedMessageText", &PromocodePopup::_redeemFailedMessageText);
  table.Field("redeemFailedMessageText2", &PromocodePopup::_redeemFailedMessageText2);
  table.Field("redeemFailedMessageText3", &PromocodePopup::_redeemFailedMessageText3);
  table.Field("redeemFailedOkBtnText", &PromocodePopup::_redeemFailedOkBtnText);
}
template struct Registered<PromocodePopup>;

void PromocodePopup::OnCreated() {
  UIHelper::SetAction(_redeemBtn, this, [this] { Redeem(); });
  _inputField->enterButton = _redeemBtn;
  UIHelper::SetAction(_closeBtns, this, [] { Close(); });
}

// The popup starts empty each time it is pushed, without the code of the last visit.
void PromocodePopup::OnPush() { _inputField->SetText(""); }

// Blocks the redeem button and the screen's input together, so a code can't be sent twice while an
// answer is pending. Each path that sets it to true has to set it back.
void PromocodePopup::SetBusy(bool busy) {
  _redeemBtn->interactable = !busy;
  SetAcceptInput(!busy);
}

void PromocodePopup::Redeem() {
  SetBusy(true);
  const auto send = [this](std::shared_ptr<WaitPopupScreen::Timeout> wait) {
    // The two handlers without an owner finish the wait even if this popup is gone by then. They
    // hold the shared pointer by value, which keeps the timeout alive until the answer.
    server::UsePromoCode({.code = _inputField->Text()})
        .OnResult([wait] { wait->Done(); })
        .OnError([wait] { wait->Done(); })
        .OnResult(this,
                  [this](const schema::TPromoCodeRewardResponse& reply) {
                    // Unlocking comes before the outcome is shown, because ShowRewards closes the
                    // popup and it must be usable when it opens again.
                    SetBusy(false);
                    reply.rez == TPromoCodeUseResult::ok ? ShowRewards(reply) : ShowFailure(reply.rez);
                  })
        .OnError(this, [this](const std::exception& error) {
          // The player sees the message for an unknown code whatever went wrong, so the log is
          // where the actual cause can be found.
          LogError("{0}", error.what());
          SetBusy(false);
          ShowFailure(TPromoCodeUseResult::non_exists);
        });
  };
  WaitPopupScreen::TimeoutAware(send, _waitingSpinnerDelay);
}

// The balances change only when the player collects. Cars are left to the unboxing that the new profile starts.
void PromocodePopup::ShowRewards(const schema::TPromoCodeRewardResponse& reply) {
  Close();
  // The returned function puts the new server half in place. Every path below has to call it or
  // pass it on, or the profile would keep the old balances.
  const auto applyProfile = SetServerHalfLater(reply.serverProfile);

  const auto& allSeries = *RemotePrefabsManager::Prefabs().promoRewards;
  const auto series =
      std::ranges::find_if(allSeries, [&](const auto& s) { return *s->series == *reply.series; });
  // The configuration serves just to display the rewards. Without an entry for the series there is
  // nothing to show, but the grant still counts, so the profile is applied at once.
  if (series == allSeries.end()) {
    LogError("No reward description was found for the promo series '{0}'", *reply.series);
    return applyProfile();
  }

  // A copy, so that the erasing below leaves the shared configuration intact. Items that resolve
  // to a car are dropped: of two currencies and a car the two currencies remain, while a lone car
  // leaves the list empty and the profile is applied directly.
  ItemList rewards = *(*series)->rewards;
  std::erase_if(rewards, [](const std::string& item) {
    return !RewardsManager::TryGetRewardCarBaseIds({item}).empty();
  });
  if (rewards.empty())
    applyProfile();
  else
    Upward<RewardScreens>::Get().Open({.rewards = rewards, .onCollect = applyProfile, .filterCars = false});
  SettingsPopup::Close();
}

void PromocodePopup::ShowFailure(TPromoCodeUseResult result) const {
  // A result other than these three leaves the message key empty, while the title and the button
  // text stay the same.
  const std::string message = result == TPromoCodeUseResult::non_exists     ? _redeemFailedMessageText
                              : result == TPromoCodeUseResult::already_used ? _redeemFailedMessageText2
                              : result == TPromoCodeUseResult::used_other_same_series
                                  ? _redeemFailedMessageText3
                                  : "";
  WarningPopup::Open(WarningPopup::Desc{_redeemFailedTitleText, message, _redeemFailedOkBtnText}.Localized());
}

}  // namespace zr
