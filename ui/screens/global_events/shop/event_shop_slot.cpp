/*
 * Draws one shop slot and runs its countdown. ShowVideo and ShowPrice both start with ShowReward
 * and then set every panel of the other look, so a slot can change from one to the other. SetTimer
 * starts a cooldown, OnFrame feeds it with frame time, and OnTimerEnd lets the derived slot work
 * out its state again. That usually ends in SetTimer once more, so the timer code has to stand
 * being called from within itself.
 */
#include "ui/screens/global_events/shop/event_shop_slot.h"

#include "foundation/time/calendar.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/core/log.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/global_events/widgets/event_balances.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

void EventShopSlot::ShowReward(const std::string& reward, bool isEnabled, const Color& foreground,
                               const Color& background) {
  Object().SetActive(true);  // A slot that never had an item stays hidden.
  // If the reward cannot be read, the slot keeps the icon and the count it had.
  if (const auto item = DropItemsInfo::GetOneDropItemInfo(reward)) _currency->Set(item->id, item->count);
  SetGrayScale(isEnabled ? 0 : 1);
  _foregroundImage->color = foreground;
  _freeImageBkg->color = _costImageBkg->color = background;
  _button->interactable = isEnabled;
  // Set at each painting, so that the button leads to the derived slot's OnClick.
  UIHelper::SetAction(_button, this, [this] { OnClick(); });
}

void EventShopSlot::ShowVideo(const std::string& reward, int cooldownSeconds) {
  // A cooldown of 0 or below is ready, one of 1 is not. Callers may therefore pass an end time
  // minus the current time without clamping it.
  const bool isReady = cooldownSeconds < 1;
  const Color color = isReady ? _colorFree : _colorStandard;
  ShowReward(reward, isReady, color, color);
  _costPanel->SetActive(false);
  _oldCostPanel->SetActive(false);
  SetDiscountCounter(0);
  SetFree(isReady);
  SetAd(isReady);
  SetTimer(float(cooldownSeconds));
}

void EventShopSlot::ShowPrice(const std::string& reward, const Price& price) {
  ShowReward(reward, true, _colorStandard, _colorCost);
  SetFree(false);
  SetAd(false);
  SetTimer(0);
  SetDiscountCounter(price.discountsLeft);
  _costPanel->SetActive(true);
  if (price.now == 0 || price.withoutDiscount == 0) return LogError("incorrect price!");
  _costLabel->text = Format(Localize(_costFormat), price.now, price.icon);
  // The old price is shown only if it differs: 80 instead of 100 shows both, 100 and 100 just the
  // one.
  _oldCostPanel->SetActive(price.withoutDiscount != price.now);
  _oldCostItem->text = Format(Localize(_oldCostFormat), price.withoutDiscount, price.icon);
}

void EventShopSlot::SetFree(bool on) {
  _freePanel->SetActive(on);
  _freeLabel->text = UIColor::GetColoredOswaldString(UIColor::White, Localize(_freeFormat));
}

void EventShopSlot::SetAd(bool on) {
  _watchAdPanel->SetActive(on);
  _watchAdLabel->text = UIColor::GetColoredOswaldString(AdColor(), Localize(_watchAdFormat));
}

void EventShopSlot::SetGrayScale(float amount) {
  for (const Ref<UIGrayscale>& effect : _grayscale) effect->SetGrayscale(amount);
}

void EventShopSlot::SetDiscountCounter(int purchasesLeft) {
  _discountPanel->SetActive(purchasesLeft > 0);
  _discountLabel->text = Format(Localize(_discountFormat), purchasesLeft);
}

void EventShopSlot::SetTimer(float seconds) {
  _timeLeft = seconds;
  // OnFrame does not read the clock while no cooldown runs. This call drops what has gathered
  // since then, or an earlier sleep would count against the new cooldown.
  _clockJump.SinceLastCall();
  _timerPanel->SetActive(seconds > 0);
  // The counter starts full, so that UpdateTimer(0) passes its check and writes the label now
  // instead of one period later.
  _timeToUpdateTimer = _timeUpdatePeriod;
  UpdateTimer(0);
}

void EventShopSlot::UpdateTimer(float seconds) {
  // Also stops SetTimer(0) from calling OnTimerEnd, which would otherwise repaint a ready slot
  // without end.
  if (_timeLeft <= 0) return;
  _timeToUpdateTimer += seconds;
  if (_timeToUpdateTimer < _timeUpdatePeriod) return;
  // The whole sum is taken off, not just one period. With a period of 0.5 and frames of 0.2
  // seconds, the third frame brings 0.6, and 0.6 is subtracted, so no time is lost.
  _timeLeft -= std::exchange(_timeToUpdateTimer, 0.0f);
  const std::string text = GetLongTimerText(std::chrono::seconds(ToInt(_timeLeft)));
  _timerLAbel->text = _timerFormat.empty() ? text : Format(Localize(_timerFormat), text);
  // Comes last, since the repaint it causes may set a new time.
  if (_timeLeft <= 0) OnTimerEnd();
}

void EventShopSlot::FlyReward(const std::string& reward) {
  FlyToBalance(Object(), reward);
  // Switching it off first restarts the clip if it is still on from the last reward.
  _anim->SetActive(false);
  _anim->SetActive(true);
}

// Keeps the clip from playing just because the slot's tab is shown.
void EventShopSlot::OnEnabled() { _anim->SetActive(false); }

void EventShopSlot::OnFrame() {
  // Frame time does not cover a sleep, so the derived slot computes its cooldown anew before the
  // countdown goes on.
  if (_timeLeft > 0 && _clockJump.SinceLastCall() > TimeSpan()) OnTimerEnd();  // The machine has slept.
  UpdateTimer(Time::Delta());
}

void EventShopSlot::Describe(FieldTable& table) {
  using T = EventShopSlot;
  table.Field("button", &T::_button).Field("currency", &T::_currency).Field("grayscale", &T::_grayscale);
  table.Field("freePanel", &T::_freePanel)
      .Field("freeLabel", &T::_freeLabel)
      .Field("freeFormat", &T::_freeFormat);
  table.Field("watchAdPanel", &T::_watchAdPanel).Field("watchAdLabel", &T::_watchAdLabel);
  table.Field("watchAdFormat", &T::_watchAdFormat).Field("timerPanel", &T::_timerPanel);
  table.Field("timerLAbel", &T::_timerLAbel).Field("timerFormat", &T::_timerFormat);
  table.Field("costPanel", &T::_costPanel)
      .Field("costLabel", &T::_costLabel)
      .Field("costFormat", &T::_costFormat);
  table.Field("oldCostPanel", &T::_oldCostPanel).Field("oldCostItem", &T::_oldCostItem);
  table.Field("oldCostFormat", &T::_oldCostFormat).Field("discountPanel", &T::_discountPanel);
  table.Field("discountLabel", &T::_discountLabel).Field("discountFormat", &T::_discountFormat);
  table.Field("foregroundImage", &T::_foregroundImage).Field("freeImageBkg", &T::_freeImageBkg);
  table.Field("costImageBkg", &T::_costImageBkg).Field("colorFree", &T::_colorFree);
  table.Field("colorStandard", &T::_colorStandard).Field("colorCost", &T::_colorCost);
  table.Field("anim", &T::_anim).Field("timeUpdatePeriod", &T::_timeUpdatePeriod);
}

}  // namespace zr
