/*
 * Runs three popups about full lootbox slots: one before another race, one after a race whose box
 * found no slot, and a warning that offers a box from the slots. They share the way a box is shown
 * and priced, and mostly act inside AnimateOut. The popup after the race takes its box from world
 * state, which Open must fill before the popup is shown. The warning looks for its box anew each
 * time it is enabled. Opening a box leads either to the reward screen here or to the lootbox
 * screens.
 */
#include "ui/screens/race_entry/no_free_slot_popups.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/mail/inbox_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/types/lootboxes.h"
#include "schema/types/lootboxes_calls.h"
#include "server/calls/lootbox_calls.h"
#include "server/facade/behind_wait_popup.h"
#include "server/upward/reward_screens.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/league_results/reward/league_reward_screen.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/race_entry/price_text.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_lists/copied_reward_lists.h"

namespace zr {

template struct Registered<NoFreeSlotBeforeRacePopup>;
template struct Registered<NoFreeSlotAfterRacePopup>;
template struct Registered<LeagueNoFreeSlotWarning>;

namespace {

// Kept in world state rather than in the popup, because the static Open and CanOpen work without
// an instance, and the box's name is still needed after the popup has closed.
struct BoxWithoutSlot {
  std::shared_ptr<schema::TLootbox> lootbox;
  DateTime lastTimeOpened;
};

// The icon is passed as a Ref because it is loaded asynchronously and may arrive after this
// function has returned. The text is set at once, with the box's localized name in place of {0}.
void ShowOfferedBox(const schema::TLootbox& box, Ref<Image> icon, Label& message,
                    const std::string& messageText) {
  message.text = Format(Localize(messageText), Localize(box.boxName));
  IconManager::GetLootboxIconAsync(box.iconId, IconInto(icon));
}

}  // namespace

// --- before the race ---

// The result below takes the reward of its race first. It doesn't ask again.
void NoFreeSlotBeforeRacePopup::OnRace() {
  AnimateOut([] {
    Close();
    ScreenController::Instance().GetScreen<LeaguesRewardScreen_V2>()->PlayAgain();
  });
}

// The prize may just take the last slot. A garage that starts would claim it, but this popup may stand in the garage.
void NoFreeSlotBeforeRacePopup::OnBoxes() {
  AnimateOut([] {
    // Nothing waits for this answer: the callback is empty, and the way to the garage starts right
    // away.
    InboxManager::Utils::ValidateOnlineRaceReward([] {});
    CommonScreensManager::Instance()->GotoGarage("LootboxSceneScreen");
    Close();
  });
}

void NoFreeSlotBeforeRacePopup::OnEnabled() {
  UIHelper::SetAction(_raceBtn, this, [this] { OnRace(); });
  UIHelper::SetAction(_boxesBtn, this, [this] { OnBoxes(); });
  UIHelper::SetAction(_closeBtns, this, [this] { OnCancel(); });
}

void NoFreeSlotBeforeRacePopup::Describe(FieldTable& table) {
  AnimatedPopup::Describe(table);
  table.Field("raceBtn", &NoFreeSlotBeforeRacePopup::_raceBtn);
  table.Field("boxesBtn", &NoFreeSlotBeforeRacePopup::_boxesBtn);
  table.Field("closeBtns", &NoFreeSlotBeforeRacePopup::_closeBtns);
}

// --- after the race ---

void NoFreeSlotAfterRacePopup::Open(std::shared_ptr<schema::TLootbox> lootbox) {
  // Must be stored before Show, since OnEnabled paints from it. The time starts the pause that
  // CanOpen checks.
  WorldState<BoxWithoutSlot>() = {std::move(lootbox), UnbiasedTime::Now()};
  Show();
}

bool NoFreeSlotAfterRacePopup::CanOpen() {
  constexpr std::chrono::seconds pause{30};
  // The comparison is strict: after an opening at 12:00:00 the answer is still no at 12:00:30
  // exactly, and yes from just after that.
  return UnbiasedTime::Now() - WorldState<BoxWithoutSlot>().lastTimeOpened > pause;
}

void NoFreeSlotAfterRacePopup::Repaint() {
  // Relies on Open having stored a box; a null one would be dereferenced here.
  const schema::TLootbox& box = *WorldState<BoxWithoutSlot>().lootbox;
  const int price = LootboxStatus::GetBoxSpeedUpCost(box);
  _priceLabel->text = PriceText(_priceText, price);
  ShowOfferedBox(box, _lootboxIcon, *_messageLabel, _messageText);
  // Having exactly the price is enough: with a price of 120, 120 coins enable the button and 119
  // don't. The balance is read only while painting, so a later change needs another Repaint.
  _openBtn->interactable = Profile::Coins() >= price;
}

// The reply to the pick-up doesn't say what was in the box, so that is asked for first.
void NoFreeSlotAfterRacePopup::OnOpen() {
  // Input stays off across both calls, so a second tap can't send a second pick-up. Each way out
  // of the calls has to turn it on again: onError does so for both of them, and the inner handler
  // for a reply.
  SetAcceptInput(false);
  const auto onError = [this](const std::exception& error) {
    SetAcceptInput(true);
    LogError("{0}", error.what());
  };
  BehindWaitPopup(server::PreviewLootbox(
                      {.boxIdx = 0, .attemptIndex = 0, .slotType = schema::TLootboxSlotType::auxiliary}))
      .OnResult(this,
                [this, onError](const schema::TGetLootboxPreviewResponse& preview) {
                  // Sent only once the preview has arrived. If the preview fails, the box hasn't
                  // been picked up and the player can try again.
                  BehindWaitPopup(server::PickUpAuxiliaryLootbox())
                      .OnResult(this,
                                [this, contents = preview.firstLootbox](
                                    const schema::TPickUpLootboxResponse& reply) {
                                  SetAcceptInput(true);
                                  // Any code but 0 leaves the popup open with its buttons working,
                                  // so the player may try again or cancel.
                                  if (int(*reply.code) == 0) OnPickedUp(contents);
                                })
                      .OnError(this, onError);
                })
      .OnError(this, onError);
}

void NoFreeSlotAfterRacePopup::OnPickedUp(const std::shared_ptr<schema::LootboxInfo>& contents) {
  // Set before the check for contents: the box has been picked up even when there is nothing to
  // show for it.
  LeaguesRewardScreen_V2::SetLootboxPickedUp(true);
  Close();
  if (!contents) return;
  Upward<RewardScreens>::Get().Open(
      {.rewards = UIRewardList::GetItemsFromLootbox(*contents),
       .desc = {.additionalText = Localize(WorldState<BoxWithoutSlot>().lootbox->boxName)}});
}

void NoFreeSlotAfterRacePopup::OnCancel() {
  // Starts the effect if there is an animator but closes in the same call, where the other two
  // popups close from within AnimateOut.
  if (_animator) _animator->SetTrigger(outEffect);
  SetAcceptInput(true);
  Close();
}

void NoFreeSlotAfterRacePopup::OnEnabled() {
  UIHelper::SetAction(_openBtn, this, [this] { OnOpen(); });
  UIHelper::SetAction(_closeBtns, this, [this] { OnCancel(); });
  Repaint();
}

void NoFreeSlotAfterRacePopup::Describe(FieldTable& table) {
  AnimatedPopup::Describe(table);
  table.Field("lootboxIcon", &NoFreeSlotAfterRacePopup::_lootboxIcon);
  table.Field("dropBtn", &NoFreeSlotAfterRacePopup::_dropBtn);
  table.Field("openBtn", &NoFreeSlotAfterRacePopup::_openBtn);
  table.Field("closeBtns", &NoFreeSlotAfterRacePopup::_closeBtns);
  table.Field("priceLabel", &NoFreeSlotAfterRacePopup::_priceLabel);
  table.Field("messageLabel", &NoFreeSlotAfterRacePopup::_messageLabel);
  table.Field("messageText", &NoFreeSlotAfterRacePopup::_messageText);
  table.Field("priceText", &NoFreeSlotAfterRacePopup::_priceText);
  table.Field("lootobxIndex", &NoFreeSlotAfterRacePopup::_lootobxIndex);
}

// --- the warning ---

void LeagueNoFreeSlotWarning::OnRace() {
  AnimateOut([] {
    LeagueScreenV4::GoToMatch(false);
    Close();
  });
}

void LeagueNoFreeSlotWarning::OnBoxes() {
  AnimateOut([] {
    Upward<LootboxScreens>::Get().OpenScene(true);
    Close();
  });
}

void LeagueNoFreeSlotWarning::OnOpen() {
  // The index is -1 when OnEnabled found no box. The button is hidden then, and this guards
  // against a call from elsewhere.
  if (_lootboxIndex < 0) return LogError("Incorrect lootbox index");
  AnimateOut([this] {
    // Captures the slot by value and nothing of the popup, because it may run later, after a
    // payment, and closes the popup itself before going on.
    const auto toOpening = [slot = _lootboxIndex] {
      Close();
      Upward<LootboxScreens>::Get().OpenOpening(slot, schema::TLootboxSlotType::delayed, true);
    };
    // A ready box has nothing to pay, so it goes straight to its opening.
    if (!_needSpeedup) return toOpening();
    ComeBack();  // the payment may fail, or lead to the shop
    Upward<LootboxScreens>::Get().SpeedUp(_lootboxIndex, toOpening,
                                          LateCallback<>(this, [this] { _openBtn->interactable = true; }));
  });
}

void LeagueNoFreeSlotWarning::OnEnabled() {
  UIHelper::SetAction(_raceBtn, this, [this] { OnRace(); });
  UIHelper::SetAction(_boxesBtn, this, [this] { OnBoxes(); });
  UIHelper::SetAction(_openBtn, this, [this] { OnOpen(); });
  UIHelper::SetAction(_closeBtns, this, [this] { OnCancel(); });

  LootboxStatus::FoundSlot offer = LootboxStatus::GetLootboxWithState(LootboxStatus::State::ReadyToLoot);
  // Has to be taken between the first and the second search, because a later find overwrites the
  // index. With nothing ready and slot 2 unlocking, the first search gives a negative index, this
  // becomes true, the second gives 2, and the third is skipped.
  _needSpeedup = offer.index < 0;
  if (offer.index < 0) offer = LootboxStatus::GetLootboxWithState(LootboxStatus::State::InProgress);
  if (offer.index < 0) offer = LootboxStatus::GetCheapLootbox();
  _lootboxIndex = offer.index;

  // Points into the local offer, so it must not be kept beyond this method; OnOpen works from the
  // stored index instead. It is null when there is no box to offer.
  const schema::TLootbox* box = offer.status.cfg.get();
  // A ready box costs 0, and so does a missing one, which has no cost to ask for.
  const int price = box && _needSpeedup ? offer.status.SpeedUpCost() : 0;
  // Without a box its icon, text and button are hidden, while the buttons for racing, for the
  // boxes and for closing remain.
  SetActiveSafe(std::vector<Ref<Component>>{_lootboxIcon, _messageLabel, _openBtn}, box != nullptr);
  SetActiveSafe(_priceLabel, _needSpeedup);
  _priceLabel->text = PriceText(Localize(_priceText), price);
  _openBtn->interactable = Profile::Coins() >= price;
  if (box) ShowOfferedBox(*box, _lootboxIcon, *_messageLabel, _messageText);
}

// The slot index and the need to pay aren't listed, since OnEnabled works them out each time.
void LeagueNoFreeSlotWarning::Describe(FieldTable& table) {
  AnimatedPopup::Describe(table);
  table.Field("lootboxIcon", &LeagueNoFreeSlotWarning::_lootboxIcon);
  table.Field("raceBtn", &LeagueNoFreeSlotWarning::_raceBtn);
  table.Field("boxesBtn", &LeagueNoFreeSlotWarning::_boxesBtn);
  table.Field("openBtn", &LeagueNoFreeSlotWarning::_openBtn);
  table.Field("closeBtns", &LeagueNoFreeSlotWarning::_closeBtns);
  table.Field("priceLabel", &LeagueNoFreeSlotWarning::_priceLabel);
  table.Field("messageLabel", &LeagueNoFreeSlotWarning::_messageLabel);
  table.Field("messageText", &LeagueNoFreeSlotWarning::_messageText);
  table.Field("priceText", &LeagueNoFreeSlotWarning::_priceText);
}

}  // namespace zr
