/*
 * Runs the slots screen from its opening until a box is opened. Enabling it starts a coroutine
 * that waits for the ring, subscribes to the profile, the timers, the button and the ring, and
 * then selects a slot. From then on a profile update or a finished timer repaints everything,
 * while a turn of the ring hides the controls until a platform is selected. The button acts by the
 * selected slot's state: it starts the timer, pays or opens. A paid box, and one that a video has
 * made ready, go on to LootLootbox, and _isOpeningBox holds back repaints while the opening plays.
 */
#include "ui/screens/boxes/slots/lootbox_scene_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "graphics/cameras/menu/camera_state.h"
#include "meta/leagues/league_manager.h"
#include "platform/canvas/quick_taps.h"
#include "platform/drawing/camera.h"
#include "schema/types/analytics.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/profile.h"
#include "schema/types/sync.h"
#include "server/calls/lootbox_calls.h"
#include "server/profile/profile.h"
#include "server/upward/wait_popup.h"
#include "services/backend/messaging_manager.h"
#include "services/events/economy/analytic_event_expense.h"
#include "services/events/economy/analytic_event_in_app_purchase.h"
#include "services/events/first_run/analytic_event_onboarding_step.h"
#include "services/notifications/local_notifications_manager.h"
#include "ui/screens/boxes/slots/lootbox_platform.h"
#include "ui/screens/boxes/slots/lootbox_platform_carousel.h"
#include "ui/screens/boxes/slots/lootbox_side_panel.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/widgets/buttons/watch_ad_buttons.h"
#include "ui/widgets/lootboxes/lootbox_timer.h"

namespace zr {

template struct Registered<LootboxSceneScreen>;

namespace {

using SlotState = LootboxStatus::State;

// PayToOpen and LootLootbox report parts 2 and 3 of this tutorial step.
constexpr TutorialStepName timerLesson = TutorialStepName::Step6TimerLootbox;

// The payment for the rest of one slot's time.
struct SpeedUpPurchase {
  int slot = 0;
  std::string itemId;
  int price = 0;  // in Coin

  // Send calls this once for a refused purchase, or once when the server's answer or error
  // arrives. The price goes out as text.
  void Report(bool isPaid) const {
    (isPaid ? AnalyticEventInAppPurchase::OnBuyComplete : AnalyticEventInAppPurchase::OnBuyFailed)(
        itemId, std::to_string(price), "Coin", ShopSection::None, false);
  }

  // False when the money is short: then the shop opens, and `onEnd` is never called.
  bool Send(float waitPopupDelay, const std::function<void(bool isPaid)>& onEnd) const {
    // Checked before the wait popup is requested, so a refusal leaves no popup behind and sends
    // nothing to the server.
    if (!Profile::CanSpendCash(schema::TCashType::Coin, price)) {
      ShopScreenWithTabs::Open(ShopScreens::CenteredOn::Gold);
      Report(false);
      return false;
    }
    // Copies the whole purchase, because the object may be a temporary, as in SpeedUp, that is
    // gone when the reply comes. Both the reply and the error go through here, so done() ends the
    // wait in either case.
    const auto end = [*this, onEnd,
                      done = Upward<WaitPopup>::Get().TimeoutAware(waitPopupDelay)](bool isPaid) {
      Report(isPaid);
      if (isPaid) {
        std::vector<int32_t>& spent =
            Profile::Client().analyticsData.Edit().spentCoinsOnBoxTimerSpeedup.Edit();
        // Grows the list to one entry per slot and never shortens it. With an empty list and slot
        // 2, the resize creates the entries first, so that index 2 exists when the price is
        // written.
        spent.resize(std::max<size_t>(spent.size(), LootboxStatus::slotsNumber));
        spent[size_t(slot)] = price;
      }
      done();
      LocalNotificationsManager::UpdateLootboxNotification();
      onEnd(isPaid);
    };
    server::BuyOpenLootbox(slot, false)
        .OnResult([end](const schema::TPickUpLootboxResponse& reply) {
          // An answer with any code but ok counts as unpaid, just like a failed call.
          end(reply.code == schema::TLootboxPickUpResultCode::ok);
        })
        .OnError([end] { end(false); });
    return true;
  }
};

}  // namespace

// The flag has to be set before Show(), since enabling the screen starts the coroutine that reads
// and clears it.
void LootboxSceneScreen::Open(bool selectNonEmptySlot) {
  ScreenController::Instance().GetScreen<LootboxSceneScreen>()->_selectNonEmptySlotWhenOpened =
      selectNonEmptySlot;
  Show();
}

void LootboxSceneScreen::SpeedUp(int slot, std::function<void()> onSuccess, std::function<void()> onFail) {
  constexpr float waitPopupDelay = 0.5f;  // seconds
  const auto onEnd = [onSuccess, onFail](bool isPaid) {
    // Either callback may be left empty; then that outcome is passed over.
    if (const auto& outcome = isPaid ? onSuccess : onFail) outcome();
  };
  const LootboxStatus::Status status = LootboxStatus::StatusFor(slot);
  // A slot without a box has nothing to pay for, so onFail runs at once and no request is sent.
  if (!status.slot) return onEnd(false);
  SpeedUpPurchase{slot, status.slot->type, status.SpeedUpCost()}.Send(waitPopupDelay, onEnd);
}

// --- choosing a slot ---

int LootboxSceneScreen::SelectedIndex() { return LootboxPlatformCarousel::Instance()->SelectedPlatformIdx(); }

// Call this only while the ring is shown, because Instance() is null otherwise. The platform
// belongs to the ring, so don't keep the reference across a wait.
LootboxPlatform& LootboxSceneScreen::SelectedPlatform() {
  return *LootboxPlatformCarousel::Instance()->platforms.at(size_t(SelectedIndex()));
}

// Searches the copy in _slots from the end; the index runs down to -1 when no timer is running.
// The answer is as fresh as the last Repaint or OnSelectionChanged.
int LootboxSceneScreen::InProgressIndex() const {
  int index = int(_slots.size()) - 1;
  while (index >= 0 && _slots[size_t(index)].state != SlotState::InProgress) index--;
  return index;
}

// One pass collects a candidate of each kind, and the last line ranks the kinds. With a new box in
// slot 0, a running one in slot 1 and a ready one in slot 2, best is 0, running is 1 and ready is
// 2, so the result is 2. Among several ready boxes the last wins; among equal times left, the
// first.
int LootboxSceneScreen::MostInterestingIndex(const Slots& slots) {
  int ready = -1, running = -1, best = -1;
  for (int i = 0; i < int(slots.size()); i++) {
    const LootboxStatus::Status& slot = slots[size_t(i)];
    if (slot.state == SlotState::ReadyToLoot) ready = i;
    if (slot.state == SlotState::InProgress &&
        (running < 0 || slot.timeLeft < slots[size_t(running)].timeLeft))
      running = i;
    // New boxes without a cfg are skipped, so slots[best] has a cfg whenever the comparison reads
    // it.
    if (slot.state == SlotState::NewBox && slot.cfg &&
        (best < 0 || LootboxStatus::LootboxABetterThanB(*slot.cfg, *slots[size_t(best)].cfg)))
      best = i;
  }
  return ready >= 0 ? ready : running >= 0 ? running : best;
}

bool LootboxSceneScreen::HasControls() {
  return InStack() && !ScreenController::Instance().GetScreen<LootboxSceneScreen>()->_isOpeningBox;
}

void LootboxSceneScreen::SelectNonEmptySlot(bool animated) {
  constexpr int boxOfLesson = 0;
  // The tutorial insists on its own slot, whatever the others hold. An index of -1, when no slot
  // qualifies, leaves the ring where it is.
  const int index = LeagueManager::Instance()->IsTutorial()
                        ? boxOfLesson
                        : MostInterestingIndex(LootboxStatus::GetAllSlots());
  if (index >= 0 && LootboxPlatformCarousel::Instance())
    LootboxPlatformCarousel::Instance()->SelectPlatform(index, animated);
}

// Runs when the ring settles. It refreshes the statuses in the platforms before the panel and the
// controls, as both of those read them from the selected platform.
void LootboxSceneScreen::OnSelectionChanged(int index) {
  _lastSelectedPlatformIdx = index;  // kept here, because a screen on top may hide the ring before this one
  _slots = LootboxStatus::GetAllSlots();
  for (size_t i = 0; i < _slots.size(); i++)
    LootboxPlatformCarousel::Instance()->platforms.at(i)->status = _slots[i];
  _sidePanel->Repaint(SelectedPlatform().status);
  RepaintControls();
}

void LootboxSceneScreen::OnBoxClicked(int index) {
  // A tap on another box only turns the ring to it; opening takes a further tap on the box once it
  // is selected.
  if (index != SelectedIndex()) return LootboxPlatformCarousel::Instance()->SelectPlatform(index, true);
  if (SelectedPlatform().State() == SlotState::ReadyToLoot && !SelectedPlatform().DestroyAnimationPlaying())
    OnButton();
}

// --- showing ---

void LootboxSceneScreen::OnEnabled() {
  // The screen may have been disabled during a payment or an opening. A flag left over from then
  // would make PayToOpen or Repaint return without doing anything.
  _speedUpInProgress = _isOpeningBox = false;
  StartRoutine(StartWhenRingIsShown());
}

Routine LootboxSceneScreen::StartWhenRingIsShown() {
  while (!LootboxPlatformCarousel::Instance()) co_await NextFrame();
  LootboxPlatformCarousel& carousel = *LootboxPlatformCarousel::Instance();
  // Gives the platforms their statuses before a selection is made and its handler reads them.
  Repaint();

  // The subscriptions come before the selection at the end, so that OnSelectionChanged hears of
  // it.
  _listener = std::make_unique<Living>();
  Profile::onProfileUpdate.Add(_listener.get(), [this] { Repaint(); });
  LootboxTimer::onFinish.Add(_listener.get(), [this] { Repaint(); });
  _button->onClick.Add(_listener.get(), [this] { OnButton(); });
  // This handler isn't tied to _listener, so it checks for itself that the screen and the ring are
  // still there. If not, it finishes the ad button's request without asking the server.
  _watchAdButton->Init([self = Ref(this)](const AdsManager::Done& done) {
    self&& LootboxPlatformCarousel::Instance() ? self->OnAdWatched(done) : done(nullptr);
  });
  _rotator->onBoxClicked.Add(_listener.get(), [this](int index) { OnBoxClicked(index); });
  carousel.onSelectedPlatformChanged.Add(_listener.get(), [this](int index) { OnSelectionChanged(index); });
  carousel.onStartRotating.Add(_listener.get(), [this] { HideControls(); });

  // Only an opening chooses. Back from a collected box, the ring stays on it until it has vanished.
  if (std::exchange(_selectNonEmptySlotWhenOpened, false))
    SelectNonEmptySlot(false);
  else
    carousel.SelectPlatform(_lastSelectedPlatformIdx, false);
}

void LootboxSceneScreen::OnDisabled() { _listener = nullptr; }

// A popup that closes over an opening box doesn't bring the controls back.
void LootboxSceneScreen::OnShow() {
  if (!_isOpeningBox) ShowSides(true);
  Repaint();
}

// Also sets _isOpeningBox, which stops Repaint, HasControls and a second LootLootbox. The rotator
// goes off with the sides, so that swipes and taps can't turn the ring away from the box being
// opened.
void LootboxSceneScreen::ShowSides(bool shown) {
  _isOpeningBox = !shown;
  _rotator->SetEnabled(shown);
  SetActiveSafe(std::vector{_leftSide, _rightSide}, shown);
}

void LootboxSceneScreen::Repaint() {
  const Ref<LootboxPlatformCarousel> carousel = LootboxPlatformCarousel::Instance();
  // Profile updates can arrive while a box opens. Repainting then would pull the camera back and
  // redraw the platform in the middle of the animation; LootLootbox repaints when it has ended.
  if (!carousel || !IsActiveAndEnabled() || _isOpeningBox) return;
  _normalCameraState->MoveToState(Camera::Main());
  // Keeps the button off if a repaint falls within the pause that OnButton began.
  _button->interactable = !_isButtonPaused;
  _slots = LootboxStatus::GetAllSlots();
  // The platforms must have their new statuses before the panel and the controls read the selected
  // one.
  for (size_t i = 0; i < _slots.size(); i++) carousel->platforms.at(i)->Repaint(_slots[i], int(i));
  _sidePanel->Repaint(SelectedPlatform().status);
  RepaintControls();
}

void LootboxSceneScreen::HideControls() {
  SetActiveSafe(_button, false);
  SetActiveSafe(_watchAdButton, false);
  SetActiveSafe(std::vector{_unlockCostRoot, _noteMessageRoot, _openHint}, false);
}

// Hides everything first and then shows what the state calls for, so each early return leaves the
// controls hidden.
void LootboxSceneScreen::RepaintControls() {
  HideControls();
  const LootboxPlatform& platform = SelectedPlatform();
  const SlotState state = platform.State();
  if (LootboxPlatformCarousel::Instance()->IsRotating() || state == SlotState::Empty) return;

  // A new box can't start its timer while another runs, so it is offered for money. With slot 0 in
  // progress and a new box selected in slot 1, the player sees the note, the price and the
  // speed-up text; with no box in progress, just the unlock text.
  const bool waitsForAnother = state == SlotState::NewBox && InProgressIndex() >= 0;
  const bool costsMoney = waitsForAnother || state == SlotState::InProgress;
  _buttonLabel->text = Localize(costsMoney                   ? _speedUpButtonText
                                : state == SlotState::NewBox ? _unlockButtonText
                                                             : _lootButtonText);
  // A ready box that is already vanishing gets no button, so it can't be opened twice.
  SetActiveSafe(_button, state != SlotState::ReadyToLoot || !platform.DestroyAnimationPlaying());
  _noteMessageRoot->SetActive(waitsForAnother);
  _unlockCostRoot->SetActive(costsMoney);
  if (costsMoney) _unlockCost->text = SpeedUpPriceText();
  if (state == SlotState::InProgress) {
    _watchAdButton->Repaint();
    SetActiveSafe(_watchAdButton, true);
  }
}

std::string LootboxSceneScreen::SpeedUpPriceText() const {
  const int price = SelectedPlatform().status.SpeedUpCost();
  // A price of 0 reads as free only in the tutorial. With the default format, a price of 40 gives
  // the gold icon's tag, a space and 40.
  return price == 0 && LeagueManager::Instance()->IsTutorial() ? Localize(_freeText)
                                                               : Format(_costFormat, _icnGold, price);
}

// --- acting ---

void LootboxSceneScreen::OnButton() {
  constexpr float pause = 1;  // seconds in which a second tap does nothing
  QuickTaps::End();           // afterwards the button would pay for the box that it has begun to unlock
  _isButtonPaused = true;
  _button->interactable = false;
  CoroutineStarter::InvokeAfterDelay(this, pause, [this] {
    _isButtonPaused = false;
    _button->interactable = true;
  });
  switch (SelectedPlatform().State()) {
    case SlotState::Empty:
      if (InProgressIndex() >= 0)
        LootboxPlatformCarousel::Instance()->SelectPlatform(InProgressIndex(), true);
      return;
    case SlotState::NewBox: return InProgressIndex() < 0 ? StartUnlock() : PayToOpen();
    case SlotState::InProgress: return PayToOpen();
    case SlotState::ReadyToLoot: return LootLootbox();
  }
}

void LootboxSceneScreen::StartUnlock() {
  // The platform is remembered now, because the ring may have turned by the time the reply comes
  // and the timer belongs to the box that was asked for.
  const Ref<LootboxPlatform> platform = SelectedPlatform();
  const bool isTutorialBox = platform->status.cfg && *platform->status.cfg->tutorial;
  const auto done = Upward<WaitPopup>::Get().TimeoutAware(_requestTimeout);
  server::StartOpenLootbox(SelectedIndex())
      .OnResult([=] {
        if (platform) platform->StartTimer();
        if (!isTutorialBox) MessagingManager::RequestPermission();
        done();
        LocalNotificationsManager::UpdateLootboxNotification();
      })
      .OnError(done);
}

void LootboxSceneScreen::PayToOpen() {
  // Set until the answer to an earlier payment arrives, so that a box isn't paid for twice.
  if (_speedUpInProgress) return;
  if (Tutorial().CurrentStep() == timerLesson) {
    AnalyticEventOnboardingStep::EndStep(timerLesson, false, 2);
    AnalyticEventOnboardingStep::StartStep(timerLesson, 3);
  }
  AnalyticEventInAppPurchase::OnBuyBefore();
  AnalyticEventExpense::BeforeExpense();

  // Slot, box and price are fixed before sending. The reply and the expense then concern the box
  // that was paid for, even if the selection has changed.
  const int slot = SelectedIndex();
  const SpeedUpPurchase purchase{slot, SelectedPlatform().BoxModelId(),
                                 LootboxStatus::StatusFor(slot).SpeedUpCost()};
  // Send returns false when the money is short, and its callback never runs then, so the flag is
  // cleared here and the player can try again.
  _speedUpInProgress = purchase.Send(_requestTimeout, [self = Ref(this), purchase](bool isPaid) {
    if (self) self->_speedUpInProgress = false;
    if (!isPaid) return;
    // The player may have turned the ring meanwhile, or left.
    if (self && self->IsActiveAndEnabled() && LootboxPlatformCarousel::Instance()) {
      LootboxPlatformCarousel::Instance()->SelectPlatform(purchase.slot, true);
      self->LootLootbox();
    }
    // Recorded even if the screen has been left, since the coins are spent all the same.
    AnalyticEventExpense::Expense(AnalyticEventExpense::SourceType::league_box_open, purchase.itemId,
                                  schema::TCashType::Coin, purchase.price);
  });
}

void LootboxSceneScreen::OnAdWatched(const AdsManager::Done& done) {
  // A video may not use up all the time left, so opening follows only if the selected slot is
  // ready after the reply. On failure, done gets a pointer to the error.
  server::SpeedupLootboxForAds({.boxIdx = SelectedIndex()})
      .OnResult([self = Ref(this), done] {
        done(nullptr);
        LocalNotificationsManager::UpdateLootboxNotification();
        if (self && self->IsActiveAndEnabled() && LootboxPlatformCarousel::Instance() &&
            LootboxStatus::StatusFor(SelectedIndex()).state == SlotState::ReadyToLoot)
          self->LootLootbox();
      })
      .OnError([done](const std::exception& error) { done(&error); });
}

void LootboxSceneScreen::LootLootbox() {
  // The button, a tap, a payment and a video can all lead here; a second call during an opening is
  // ignored.
  if (_isOpeningBox) return;
  if (Tutorial().CurrentStep() == timerLesson) AnalyticEventOnboardingStep::EndStep(timerLesson, false, 3);
  ShowSides(false);
  _openedBoxCameraState->MoveToState(Camera::Main());
  // In the callback ShowSides has to come first, because Repaint returns early while _isOpeningBox
  // is set. Repaint then moves the camera back.
  StartRoutine(SelectedPlatform().AnimateBoxOpening(LateCallback<>(this, [this] {
    ShowSides(true);
    Repaint();
  })));
}

// A new setting has to be entered here as well as in the class. The run-time state is left out.
void LootboxSceneScreen::Describe(FieldTable& table) {
  using T = LootboxSceneScreen;
  BaseScreen::Describe(table);
  table.Field("button", &T::_button).Field("buttonLabel", &T::_buttonLabel);
  table.Field("unlockButtonText", &T::_unlockButtonText).Field("speedUpButtonText", &T::_speedUpButtonText);
  table.Field("lootButtonText", &T::_lootButtonText).Field("freeText", &T::_freeText);
  table.Field("unlockCostRoot", &T::_unlockCostRoot).Field("unlockCost", &T::_unlockCost);
  table.Field("costFormat", &T::_costFormat).Field("icnGold", &T::_icnGold);
  table.Field("noteMessageRoot", &T::_noteMessageRoot).Field("noteMessage", &T::_noteMessage);
  table.Field("openHint", &T::_openHint, "none").Field("watchAdButton", &T::_watchAdButton);
  table.Field("rotator", &T::_rotator).Field("sidePanel", &T::_sidePanel);
  table.Field("normalCameraState", &T::_normalCameraState)
      .Field("openedBoxCameraState", &T::_openedBoxCameraState);
  table.Field("rightSide", &T::_rightSide).Field("leftSide", &T::_leftSide);
  table.Field("requestTimeout", &T::_requestTimeout);
}

}  // namespace zr
