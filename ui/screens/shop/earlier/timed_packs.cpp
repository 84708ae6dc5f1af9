/*
 * Runs two shop sections that follow a timer, and sells the one item of the first. FollowPackTimer
 * ties a timer to a label and returns the owner of that tie, which a section drops when it is
 * disabled, while the timer is held elsewhere. The special pack gets its data from outside and
 * hides when its time is up; the monthly pack takes its data from the timer itself.
 */
#include "ui/screens/shop/earlier/timed_packs.h"

#include "foundation/containers/lists.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/timers/timer_kinds.h"
#include "meta/timers/timer_manager.h"
#include "platform/controls/button.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/purchase/shop_approve_popup.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

template struct Registered<ShopCustomPack>;
template struct Registered<ShopMonthlyPack>;

namespace {

// Keeps the time that is left in the label, for as long as what it returns lives.
std::unique_ptr<Living> FollowPackTimer(TimerAbstract& timer, Ref<Label> label,
                                        std::function<void()> onFinish) {
  const auto showTime = [label](TimerAbstract& running) {
    SetTextSafe(label, TimerManager::GetTimeString(running.TimeLeft(), TimerManager::ViewType::Hour));
  };
  // Both subscriptions are made in the name of this object, so they end when the caller resets the
  // pointer, with no call to Remove.
  auto listener = std::make_unique<Living>();
  timer.onTimeElapsed.Add(listener.get(), showTime);
  timer.onFinish.Add(listener.get(), [onFinish](TimerAbstract&) { onFinish(); });
  // Fills the label at once, or it would show its old text until the next tick.
  showTime(timer);
  return listener;
}

}  // namespace

// --- the special pack ---

void ShopCustomPack::SetData(std::shared_ptr<schema::CustomPack> data, ShopSection section) {
  _data = std::move(data);
  // Only the first id counts. If it leads to no item, the cost stays a default one, and Repaint
  // and OnClick return early.
  _shopItem = ShopItems::GetItem(At(*_data->shopItemsIds, 0));
  _itemCost = _shopItem ? ShopItemCost(_shopItem, section) : ShopItemCost();
  SetUpTimer();
}

void ShopCustomPack::SetUpTimer() {
  constexpr float tickSeconds = 1;
  if (!_data) return;
  _timerListener = nullptr;
  // A timer that already runs for this type is taken up again, so hiding and showing the section
  // does not restart the countdown. A new one is made only if none is found and endTime is above
  // 0; with endTime 0, _timer stays null and Repaint hides the timer panel.
  _timer = TimerShopCustomPack::GetTimer(_data->type);
  if (!_timer && _data->endTime > 0) {
    const auto timer =
        TimerManager::Instance().AddTimer<TimerShopCustomPack>(tickSeconds, float(_data->endTime));
    timer->SetPack(_data->type);
    _timer = timer;
  }
  if (_timer) _timerListener = FollowPackTimer(*_timer, _timeLeft, [this] { Object().SetActive(false); });
}

void ShopCustomPack::Repaint() {
  if (!_shopItem) return;
  SetTextSafe(_title, Localize(*_shopItem->name));
  SetTextSafe(_description, Localize(*_shopItem->description));
  if (_cost) _cost->Set(_itemCost);
  SetActiveSafe(_timerPanel, _timer != nullptr);
}

void ShopCustomPack::RepaintAvailability() {
  if (_button) _button->interactable = _itemCost.CanSpend(1);
}

void ShopCustomPack::OnStarted() {
  if (_button) _button->onClick.Add(this, &ShopCustomPack::OnClick);
}

// The game server grants the rewards. Their handlers only show what the profile has to show at once.
void ShopCustomPack::OnClick() {
  if (!_shopItem) return;
  // The item and the animator are captured by value instead of the section, so an approval that
  // comes late still shows the rewards of the item that was approved, even if SetData has since
  // put another in its place.
  ShopApprovePopUp::Approve(_itemCost, [item = _shopItem, animator = _animator] {
    DropItemsInfo::DropItemsAndLuanch(*item->dropItemsIds, *item->rndItemsIds);
    TriggerIfRunning(animator, "success");
  });
}

void ShopCustomPack::Describe(FieldTable& table) {
  using Self = ShopCustomPack;
  table.Field("title", &Self::_title, "none").Field("description", &Self::_description, "none");
  table.Field("timeLeft", &Self::_timeLeft, "none").Field("cost", &Self::_cost, "none");
  table.Field("button", &Self::_button, "none").Field("timerPanel", &Self::_timerPanel, "none");
  table.Field("animator", &Self::_animator, "none");
}

// --- the monthly pack ---

void ShopMonthlyPack::SetUpTimer() {
  _timerListener = nullptr;
  const std::shared_ptr<TimerShopMonthlyPack> timer = TimerShopMonthlyPack::GetTimer();
  // Without a timer the section keeps the data it had and follows nothing.
  if (!timer) return;
  _timerListener = FollowPackTimer(*timer, _timeLeft, [this] {
    SetUpTimer();
    Repaint();
  });
  SetData(timer->CurrentPack(), ShopSection::None);
}

void ShopMonthlyPack::Repaint() {
  // Repaint can come before there is a pack, so the icon is then null, and GetItems likewise
  // returns an empty list.
  ShowIcon(_image, _data ? IconManager::GetShopIcon(*_data->imageId) : nullptr);
  ShopPackAbstract::Repaint();
}

std::vector<ShopItemPtr> ShopMonthlyPack::GetItems() const {
  return _data ? ShopItems::GetItems(*_data->shopItemsIds) : std::vector<ShopItemPtr>();
}

void ShopMonthlyPack::Describe(FieldTable& table) {
  AutoCreateInstances::Describe(table);
  table.Field("timeLeft", &ShopMonthlyPack::_timeLeft).Field("image", &ShopMonthlyPack::_image);
}

}  // namespace zr
