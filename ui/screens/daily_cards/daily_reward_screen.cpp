/*
 * Shows the daily rewards as a row of cards, lets the player collect those waiting and counts down
 * to the next. Open sets the service first, since RepaintAsync reads it; a repaint stops the old
 * timers, builds the cards anew and starts the countdowns. Collect asks the service, shows what
 * was granted and ends in OnCollected, or closes the screen if nothing came. The countdown can
 * itself bring about a repaint when a new day or a second reward is due.
 */
#include "ui/screens/daily_cards/daily_reward_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/calendar.h"
#include "foundation/time/late_callback.h"
#include "meta/login/daily_reward_service.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/core/log.h"
#include "schema/types/profile.h"
#include "server/profile/profile.h"
#include "server/upward/wait_popup.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/daily_cards/daily_reward_item.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<DailyRewardScreen>;

void DailyRewardScreen::Open() {
  ScreenController::Instance().GetScreen<DailyRewardScreen>()->_service =
      ServicesManager::GetDailyRewardService();
  // The repaint ends with a pause, after which the wait popup would flash up.
  constexpr bool withoutWaitPopup = true;
  OpenAsync({}, false, withoutWaitPopup);
}

Routine DailyRewardScreen::RepaintAsync() {
  // Without this, each repaint would add another set of countdowns that write to the same labels.
  for (Routine& timer : std::exchange(_timers, {})) timer.Stop();
  // A scroll still running would go on moving the content beneath the new cards.
  _scrollTween.Kill();
  if (_service->DaysRemain() < 1)
    _timers.push_back(StartRoutine(CountDownLastDay()));
  else
    _eventEndLabel->text = Format(Localize(_daysRemainText), _service->DaysRemain());
  RepaintDays();
  _timers.push_back(StartRoutine(CountDownToNextReward()));
  RepaintButtons();
  // This pause counts as part of the repaint, and CenterOn waits it out before it scrolls.
  co_await Seconds(_waitingForRewardsTimeout);
}

void DailyRewardScreen::RepaintButtons() {
  _buttonGet->interactable = true;
  SetActiveSafe(_buttonGet, _service->HasReward());
  SetActiveSafe(_buttonClose, !_service->HasReward());
}

void DailyRewardScreen::RepaintDays() {
  _rewardAndItems.clear();
  SetActiveSafe(_items, false);
  DestroyAndClear(_items);

  // These counts are compared with places from 0. With CollectedRewardsCount 4 and two waiting,
  // current is 4: places 3 and 4 can be collected, 0 to 2 are received. With none waiting, current
  // is 5: nothing can be collected, 0 to 4 are received and the list centres on 5, the next day.
  const int lastRewarded = _service->CollectedRewardsCount(), waiting = _service->RewardsCount();
  const int current = _service->HasReward() ? lastRewarded : lastRewarded + 1;
  Ref<DailyRewardItem> target;
  int index = -1;
  for (const DailyRewardService::Day& day : _service->DailyLoginPrefabs()) {
    // Counts skipped days too, so that the cards after them keep their day number.
    index++;
    if (day->rewards.empty()) continue;
    const std::string& reward = day->rewards[0];
    const Ref<DailyRewardItem> card = InstantiateDailyRewardItem(reward);
    if (!card) continue;
    const bool canCollect = current - waiting < index && index <= current;
    if (index == current) target = card;
    if (canCollect) _rewardAndItems.emplace_back(reward, card);
    card->Repaint(index + 1, index <= lastRewarded - waiting, reward, DropItemsInfo::GetDropItemType(reward),
                  canCollect);
    _items.push_back(card);
  }
  // If the day at current got no card, nothing is centred. A target is itself in _items, so back()
  // is valid here.
  if (target) _timers.push_back(StartRoutine(CenterOn(target, _items.back(), !_rewardAndItems.empty())));
}

Ref<DailyRewardItem> DailyRewardScreen::InstantiateDailyRewardItem(const std::string& reward) const {
  Ref<DailyRewardItem> prefab;
  switch (const DropType type = DropItemsInfo::GetDropItemType(reward)) {
    case DropType::Currency: prefab = _itemCurrencyPrefab; break;
    case DropType::Lootbox: prefab = _itemLootboxPrefab; break;
    case DropType::UpgradePart:
      // A part that is neither class material, tier blueprint nor tool leaves the prefab empty and
      // gets the car parts card.
      prefab = ByMaterialKind(GetItemTypeByName(reward, true), _itemClassMaterialPrefab,
                              _itemTierBlueprintPrefab, _itemToolPrefab);
      if (!prefab) prefab = _itemCarPartsPrefab;
      break;
    default: LogError("Unknown daily reward::{0}", type); return {};
  }
  const Ref<DailyRewardItem> card = Copy(prefab, _itemsHolder);
  SetActiveSafe(card, true);
  return card;
}

Routine DailyRewardScreen::CenterOn(Ref<DailyRewardItem> target, Ref<DailyRewardItem> side, bool animated) {
  // The rects of the new cards are read below, so the layout gets a few frames to place them.
  constexpr int layoutFrames = 3;
  for (int frame = 0; frame < layoutFrames; frame++) co_await NextFrame();
  const Vec2 end = CommonScreensManager::GetCenterPos(*target->Get<AnchoredRect>(), *_scroll, *_content);
  // With rewards to collect, the list starts at its last card and later scrolls to the target.
  _content->anchoredPosition =
      animated ? CommonScreensManager::GetCenterPos(*side->Get<AnchoredRect>(), *_scroll, *_content) : end;
  if (!animated) co_return;
  while (IsRepaint()) co_await NextFrame();  // the player sees the last day first
  co_await Seconds(_scrollDelay);
  // Moves x alone; the tween is kept in a field so that the next repaint can kill it.
  _scrollTween = Tween::Run(this, _content->anchoredPosition.x, end.x, _scrollDuration, [this](float x) {
                   _content->anchoredPosition.x = x;
                 }).SetEase(_scrollEase);
  co_await _scrollTween.End();
  for (const auto& [reward, card] : _rewardAndItems) card->PlayFxIdle();
}

Routine DailyRewardScreen::CountDownLastDay() {
  // Paints at once, then every second, until the routine is stopped.
  for (;; co_await Seconds(1))
    _eventEndLabel->text = UITimer::GetText(_hoursRemainText, GetTimeToMidnight(), false);
}

// At weekends a second reward comes after some time of play, unless midnight is sooner.
Routine DailyRewardScreen::CountDownToNextReward() {
  constexpr int quietSeconds = 10;  // after the second reward was given
  const bool hasSecondReward = _service->HasSecondReward();
  const LateCallback<> repaint(this, [this] {
    if (IsActiveAndEnabled()) StartRepaintAsync();
  });
  const auto show = [this](TimeSpan left) {
    _nextRewardLabel->text = UITimer::GetText(_nextRewardText, left, false);
  };
  for (;; co_await Seconds(1)) {
    // When the callback runs on an active screen, it starts a repaint, which replaces this very
    // countdown.
    if (_service->IsNewDay()) _service->CheckDailyLogin(repaint);
    // Weekends give two a day. Once the interval's last one is out, the next comes with the next interval.
    const bool isLastOut = _service->CollectedRewardsCount() + 1 >= std::ssize(_service->DailyLoginPrefabs());
    // With 5 hours to midnight, the last reward out and 2 days remaining, the wait is 53 hours.
    const TimeSpan toNextDay =
        GetTimeToMidnight() + std::chrono::days(isLastOut ? _service->DaysRemain() : 0);
    const TimeSpan toSecond = std::chrono::seconds(DailyRewardService::TimeToSecondReward());
    if (!hasSecondReward) {
      show(toNextDay);
    } else if (toSecond >= TimeSpan::zero()) {
      show(std::min(toSecond, toNextDay));
    } else {
      _nextRewardLabel->text.clear();  // it comes as soon as the first one is taken
      const int lastSecond = Profile::Server().dailyLogin->sessionLengthRewardTime;
      // The time is compared as Unix seconds: if it is 1000, the checks begin at 1011. None is
      // made while a reward is still waiting to be collected.
      if (!_service->HasReward() && UnbiasedTime::ToUnixSeconds() > lastSecond + quietSeconds)
        _service->CheckDailyLogin(repaint);
    }
  }
}

void DailyRewardScreen::Collect() {
  _buttonGet->interactable = false;
  for (const auto& [reward, card] : _rewardAndItems) card->PlayFxGet();
  const auto done = Upward<WaitPopup>::Get().TimeoutAware(_waitingForRewardsTimeout);
  // The reply may come after the screen is gone, so it holds a Ref and tests it both here and once
  // the rewards have been shown. It calls done before that test, so the wait popup is ended either
  // way.
  _service->Collect(
      [self = Ref(this), done](const ItemList& rewards) {
        done();
        if (!self) return;
        // Nothing was granted, so the call has failed.
        if (rewards.empty()) return self->SaveAndClose();
        RewardsManager::Instance()->ShowManyRewards(rewards, [self] { self ? self->OnCollected() : void(); });
      },
      _itemGetEffectDuration);
}

// Days whose mail the server has not granted keep waiting.
void DailyRewardScreen::OnCollected() {
  if (!IsActiveAndEnabled()) return;
  // Rewards still waiting need the whole screen rebuilt; otherwise it is enough to switch the
  // buttons and mark the cards.
  if (_service->HasReward()) return StartRepaintAsync();
  RepaintButtons();
  for (const Ref<DailyRewardItem>& card : _items) card->RepaintAsCollected();
}

void DailyRewardScreen::SaveAndClose() {
  // A failed Collect arrives here with the button still disabled.
  _buttonGet->interactable = true;
  Profile::Instance()->ForceSaveProfile();
  Close();
  LootboxOpeningScreen::OpenIfHaveInstantBox(true);
}

// Whichever way the player leaves, a box that was among the rewards opens next.
void DailyRewardScreen::HandleBackPressed(OnComplete onComplete) {
  SaveAndClose();
  if (onComplete) onComplete();
}

// The rewards screen has covered this one, which has stopped the timers.
void DailyRewardScreen::OnShow(bool backNavigation) {
  if (backNavigation) StartRepaintAsync();
}

void DailyRewardScreen::OnHide() { CommonScreensManager::Instance()->blockTopInfoUpdate = false; }

void DailyRewardScreen::OnEnabled() {
  UIHelper::SetAction(_buttonGet, this, [this] { Collect(); });
  UIHelper::SetAction(_buttonClose, this, [this] { SaveAndClose(); });
}

void DailyRewardScreen::OnDisabled() {
  // Undoes the binding of OnEnabled, and allows for a button that is already gone.
  for (const Ref<Button>& button : {_buttonGet, _buttonClose})
    if (button) button->onClick.RemoveAll();
}

void DailyRewardScreen::Describe(FieldTable& table) {
  using T = DailyRewardScreen;
  // The base screen's fields come first. The service, timers and cards are not listed, as they are
  // set while the screen runs.
  BaseScreen::Describe(table);
  table.Field("nextRewardLabel", &T::_nextRewardLabel).Field("eventEndLabel", &T::_eventEndLabel);
  table.Field("buttonGet", &T::_buttonGet).Field("buttonClose", &T::_buttonClose);
  table.Field("itemCurrencyPrefab", &T::_itemCurrencyPrefab)
      .Field("itemLootboxPrefab", &T::_itemLootboxPrefab);
  table.Field("itemCarPartsPrefab", &T::_itemCarPartsPrefab).Field("itemToolPrefab", &T::_itemToolPrefab);
  table.Field("itemClassMaterialPrefab", &T::_itemClassMaterialPrefab);
  table.Field("itemTierBlueprintPrefab", &T::_itemTierBlueprintPrefab);
  table.Field("itemsHolder", &T::_itemsHolder).Field("scroll", &T::_scroll).Field("content", &T::_content);
  table.Field("scrollDuration", &T::_scrollDuration).Field("scrollEase", &T::_scrollEase);
  table.Field("scrollDelay", &T::_scrollDelay).Field("itemGetEffectDuration", &T::_itemGetEffectDuration);
  table.Field("waitingForRewardsTimeout", &T::_waitingForRewardsTimeout)
      .Field("nextRewardText", &T::_nextRewardText);
  table.Field("daysRemainText", &T::_daysRemainText).Field("hoursRemainText", &T::_hoursRemainText);
}

}  // namespace zr
