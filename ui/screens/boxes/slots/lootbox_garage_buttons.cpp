/*
 * Picks one box out of the slots and shows its icon with either a message or a countdown, in two
 * variants over a shared base. The base repaints on enabling and subscribes to the events that
 * repaint again; each variant's Repaint hides the timer, chooses a slot and hands it to BoxReady,
 * BoxInProgress or BoxCanOpen. Icons are fetched asynchronously, so the picture may change later
 * than the text. The counter variant can also play a one-off arrival, requested while it is hidden
 * and started by the next OnEnabled.
 */
#include "ui/screens/boxes/slots/lootbox_garage_buttons.h"

#include "foundation/containers/lists.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/boxes/slots/lootbox_scene_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/lootboxes/lootbox_timer.h"

namespace zr {

template struct Registered<LootboxGarageButton>;
template struct Registered<LootboxGarageButtonV2>;

namespace {

// Searches from the last slot down and gives -1 when no slot has the state. With new boxes in
// slots 0 and 2 the answer is 2.
int LastSlotIn(LootboxStatus::State state) {
  int slot = LootboxStatus::slotsNumber - 1;
  while (slot >= 0 && LootboxStatus::StatusFor(slot).state != state) slot--;
  return slot;
}

}  // namespace

void LootboxSummary::OnEnabled() {
  // Changes go unnoticed while the component is disabled, so the state is read afresh here.
  Repaint();
  LootboxTimer::onFinish.Add(this, &LootboxSummary::Repaint);
  Profile::onProfileUpdate.Add(this, &LootboxSummary::Repaint);
}

void LootboxSummary::OnDisabled() {
  LootboxTimer::onFinish.Remove(this, &LootboxSummary::Repaint);
  Profile::onProfileUpdate.Remove(this, &LootboxSummary::Repaint);
}

void LootboxSummary::BoxEmpty(bool isEmpty) {
  SetActiveSafe(_emptyIcon, isEmpty);
  SetActiveSafe(_boxIcon, !isEmpty);
}

// The switch from the empty picture to the box waits until the icon has arrived, so the box image
// isn't turned on before there is something to put in it. An answer that comes after the widget
// was hidden is dropped.
void LootboxSummary::ShowIconOf(int slot) {
  if (!_boxIcon) return;
  IconManager::GetLootboxIconAsync(LootboxStatus::LootboxIconAt(slot), OnIcon(this, [this](const Icon& icon) {
                                     if (!IsActiveAndEnabled()) return;
                                     BoxEmpty(false);
                                     ShowIcon(_boxIcon, icon);
                                   }));
}

void LootboxSummary::ShowMessage(const std::string& key, const std::string& color) {
  SetTextSafe(_label, ColoredIf(Localize(key), color));
}

void LootboxSummary::ShowTimer(const LootboxStatus::Status& status) {
  SetActiveSafe(_timerRoot, true);
  if (_timer) _timer->Init(status);
  // The countdown takes the place of the message, so a text left by an earlier state is blanked.
  SetTextSafe(_label, "");
}

void LootboxSummary::Describe(FieldTable& table) {
  using T = LootboxSummary;
  table.Field("emptyIcon", &T::_emptyIcon, "none").Field("boxIcon", &T::_boxIcon, "none");
  table.Field("label", &T::_label, "none").Field("timer", &T::_timer, "none");
  table.Field("timerRoot", &T::_timerRoot, "none").Field("getMoreChestsMsg", &T::_getMoreChestsMsg);
  table.Field("readyToOpenMsg", &T::_readyToOpenMsg).Field("readyToLootMsg", &T::_readyToLootMsg);
}

// --- with an icon for each slot ---

void LootboxGarageButton::Repaint() {
  const auto slots = LootboxStatus::GetAllSlots();
  SetActiveSafe(_smallIconsObjects, false);
  DestroyAndClear(_smallIconsObjects);
  for (const LootboxStatus::Status& slot : slots)
    if (const SmallIconData* data = FindEntry(_smallIcons, &SmallIconData::state, slot.state))
      _smallIconsObjects.push_back(Copy(data->icon, _smallIconContainer));
  // Switched on explicitly, so that copies of an inactive template show too.
  SetActiveSafe(_smallIconsObjects, true);

  // Hidden for every outcome; BoxInProgress turns it on again through ShowTimer.
  SetActiveSafe(_timerRoot, false);
  // Slot order decides here, not urgency: with slot 0 unlocking and slot 1 ready, the countdown of
  // slot 0 is featured. New boxes count only when no slot is in either state, and then the last of
  // them is taken.
  for (size_t i = 0; i < slots.size(); i++) {
    if (slots[i].state == LootboxStatus::State::InProgress) return BoxInProgress(int(i), slots[i]);
    if (slots[i].state == LootboxStatus::State::ReadyToLoot) return BoxReady(int(i));
  }
  if (const int slot = LastSlotIn(LootboxStatus::State::NewBox); slot >= 0) return BoxCanOpen(slot);
  ShowMessage(_getMoreChestsMsg, UIColor::Gray);
  BoxEmpty(true);
}

void LootboxGarageButton::BoxReady(int slot) {
  ShowIconOf(slot);
  ShowMessage(_readyToLootMsg, UIColor::Yellow);
}

void LootboxGarageButton::BoxInProgress(int slot, const LootboxStatus::Status& status) {
  ShowIconOf(slot);
  ShowTimer(status);
}

void LootboxGarageButton::BoxCanOpen(int slot) {
  ShowIconOf(slot);
  ShowMessage(_readyToOpenMsg, UIColor::LightBlue);
}

void LootboxGarageButton::SmallIconData::Describe(FieldTable& table) {
  table.Field("state", &SmallIconData::state).Field("icon", &SmallIconData::icon);
}

void LootboxGarageButton::Describe(FieldTable& table) {
  LootboxSummary::Describe(table);
  table.Field("smallIconContainer", &LootboxGarageButton::_smallIconContainer);
  table.Field("smallIcons", &LootboxGarageButton::_smallIcons);
}

// --- with a counter ---

void LootboxGarageButtonV2::OnClick() { LootboxSceneScreen::Open(true); }

void LootboxGarageButtonV2::OnEnabled() {
  UIHelper::SetAction(_button, this, OnClick);
  LootboxSummary::OnEnabled();
  // Comes after the base has repainted, because the arrival blanks the label and the timer that
  // the repaint may have filled. The exchange clears the flag, so one request plays once.
  if (std::exchange(_animationLeagueLottbox, false)) StartRoutine(AnimateNewLootbox());
}

void LootboxGarageButtonV2::Repaint() {
  using enum LootboxStatus::State;
  ShowCount(LootboxStatus::GetFilledSlotsCount());
  SetActiveSafe(_timerRoot, false);
  // A ready box beats a running countdown, which beats a box still to be unlocked. With slot 0
  // unlocking and slot 1 ready, slot 1 is featured, unlike in LootboxGarageButton.
  if (const int slot = LastSlotIn(ReadyToLoot); slot >= 0) return BoxReady(slot);
  if (const int slot = LastSlotIn(InProgress); slot >= 0)
    return BoxInProgress(slot, LootboxStatus::StatusFor(slot));
  if (const int slot = LastSlotIn(NewBox); slot >= 0) return BoxCanOpen(slot);
  ShowMessage(_getMoreChestsMsg, "");
  BoxEmpty(true);
  ShowLook(UIColor::Blue, "idle");
}

void LootboxGarageButtonV2::BoxReady(int slot) {
  ShowIconOf(slot);
  ShowMessage(_readyToLootMsg, UIColor::DarkYellow);
  ShowLook(UIColor::Pink, "open");
}

void LootboxGarageButtonV2::BoxInProgress(int slot, const LootboxStatus::Status& status) {
  ShowIconOf(slot);
  // On the league screen an unlocking box changes just the icon here. Label, badge colour and
  // animator stay as they are, so this repaint doesn't set a trigger over that of the arrival
  // animation.
  if (ScreenController::Instance().IsTop<LeagueScreenV4>()) return;
  ShowTimer(status);
  ShowLook(UIColor::Blue, "unlocking");
}

void LootboxGarageButtonV2::BoxCanOpen(int slot) {
  ShowIconOf(slot);
  ShowMessage(_readyToOpenMsg, UIColor::LightBlue);
  ShowLook(UIColor::Blue, "ready");
}

void LootboxGarageButtonV2::BoxEmpty(bool isEmpty) {
  LootboxSummary::BoxEmpty(isEmpty);
  if (isEmpty) UIColor::SetColor(_countBack, UIColor::Blue);
}

void LootboxGarageButtonV2::ShowCount(int filled) {
  _countLabel->text = Format("{0}/{1}", filled, LootboxStatus::GetMaxAvailableSlotsCount());
}

void LootboxGarageButtonV2::ShowLook(const char* countColor, std::string_view trigger) {
  UIColor::SetColor(_countBack, countColor);
  if (_animator) _animator->SetTrigger(trigger);
}

// Works by way of OnEnabled: the flag is set before the object is activated, and the enabling
// starts the animation. On an object that is already active the flag would wait for the next
// enabling. AnimateNewLootbox relies on the animator check made here.
void LootboxGarageButtonV2::ShowLeagueNewLootbox() {
  if (!_animator) return;
  StopAllRoutines();
  _animationLeagueLottbox = true;
  Object().SetActive(true);
}

Routine LootboxGarageButtonV2::AnimateNewLootbox() {
  constexpr float arrivalSeconds = 0.75f, staySeconds = 1.5f;
  SetActiveSafe(_timerRoot, false);
  SetTextSafe(_label, "");
  _animator->SetTrigger("leagues");
  // The filled count already includes the new box. With 3 filled slots the label starts at 2 and
  // steps up to 3 after the 0.75 seconds of the arrival.
  ShowCount(LootboxStatus::GetFilledSlotsCount() - 1);
  _appearBoxSound.Play();
  co_await Seconds(arrivalSeconds);

  LeagueScreenV4::SetHasNewLootbox(false);
  ShowCount(LootboxStatus::GetFilledSlotsCount());
  _addCountSound.Play();
  co_await Seconds(staySeconds);

  _disappearBoxSound.Play();
  Object().SetActive(false);
}

void LootboxGarageButtonV2::Describe(FieldTable& table) {
  using T = LootboxGarageButtonV2;
  LootboxSummary::Describe(table);
  table.Field("button", &T::_button).Field("countBack", &T::_countBack).Field("countLabel", &T::_countLabel);
  table.Field("animator", &T::_animator).Field("appearBoxSound", &T::_appearBoxSound);
  table.Field("addCountSound", &T::_addCountSound).Field("disappearBoxSound", &T::_disappearBoxSound);
}

}  // namespace zr
