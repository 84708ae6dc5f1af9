/*
 * Shows the plea for a rating and leads its buttons and the back key into Answer, which logs the
 * choice, passes it to RateUsManager and closes the screen.
 */
#include "ui/screens/rate_us/rate_us_screen.h"

#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/rate_us/rate_us_manager.h"

namespace zr {

using ShowResult = AnalyticEventRate::ShowResult;

void RateUsScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("notNowBtn", &RateUsScreen::_notNowBtn);
  table.Field("rateBtn", &RateUsScreen::_rateBtn);
  table.Field("closeBtn", &RateUsScreen::_closeBtn);
  table.Field("areaCloseBtn", &RateUsScreen::_areaCloseBtn);
}
template struct Registered<RateUsScreen>;

void RateUsScreen::Open(AnalyticEventRate::ShowReason showReason) {
  SimpleScreen::Open()->_showReason = showReason;
  AnalyticEventRate::CompleteBefore(showReason);
}

void RateUsScreen::OnCreated() {
  UIHelper::SetAction(_rateBtn, this, [this] { Answer(ShowResult::Rate); });
  UIHelper::SetAction(_notNowBtn, this, [this] { Answer(ShowResult::NotNow); });
  UIHelper::SetAction({_closeBtn, _areaCloseBtn}, this, [this] { Answer(ShowResult::Cancel); });
}

void RateUsScreen::HandleBackPressed(OnComplete onComplete) {
  // Back counts as Cancel, and onComplete travels on to Close.
  Answer(ShowResult::Cancel, std::move(onComplete));
}

// Cancel and NotNow differ only in the analytics, since both end in the manager's NotNow(). The
// reason is logged before Close because OnPop sets it back to None.
void RateUsScreen::Answer(ShowResult result, OnComplete onComplete) {
  AnalyticEventRate::Complete(_showReason, result);
  result == ShowResult::Rate ? RateUsManager::Instance()->Rate() : RateUsManager::Instance()->NotNow();
  Close(false, std::move(onComplete));
}

}  // namespace zr
