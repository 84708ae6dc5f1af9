/*
 * Shows the prize for a full bingo card and lets the player collect it. Repaint stores the board
 * and the reward, picks one of three states and passes its texts and flags to a common painter. A
 * tap locks the button and calls Claim, which each subclass sends to its own kind of event. When
 * the claim ends the panel is painted again from the board, and a granted prize is then
 * celebrated.
 */
#include "ui/screens/global_events/bingo/bingo_card_rewards.h"

#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/core/log.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/global_events/bingo/bingo_claims.h"
#include "ui/screens/global_events/widgets/event_balances.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<UIBingoReward>;
template struct Registered<HalloweenBingoReward>;

void BingoCardReward::Repaint(Ref<BingoBoard> board, std::optional<BingoLineReward> reward) {
  _bingo = board;
  _reward = std::move(reward);
  // Without a board or a reward the panel is hidden and nothing below may run, as it reads both.
  Object().SetActive(_bingo && _reward);
  if (!_bingo || !_reward) return;
  // Repaint runs many times, also after each claim; handlers left in place would make one tap
  // collect repeatedly.
  _buttonCollect->onClick.RemoveAll();
  _buttonCollect->onClick.Add(this, &BingoCardReward::OnCollect);
  // Collected is tested first, so a prize already taken can't appear as ready.
  if (_bingo->IsCollected(_reward->type))
    RepaintCollected();
  else if (_bingo->CanCollectCellsReward(_reward->type))
    RepaintReady();
  else
    RepaintInProgress();
}

void BingoCardReward::RepaintCollected() { RepaintReawrd({}, Localize(_claimedText), false, true); }

void BingoCardReward::RepaintReady() {
  RepaintReawrd(UIColor::GetColoredString(_readyCollectText, _readyColor), Localize(_collectText), true,
                false);
}

void BingoCardReward::RepaintInProgress() {
  int finished = 0;
  // Each finished task adds 1, as true converts to 1. With three finished, the default text shows
  // 3 before the slash and MAX_TASK after it.
  for (int cell = 0; cell < BingoBoard::MAX_TASK; cell++) finished += _bingo->IsTaskFinished(cell);
  RepaintReawrd(Format(Localize(_infoCollectText), BingoBoard::MAX_TASK),
                Format(Localize(_progressText), finished, BingoBoard::MAX_TASK), false, false);
}

// Grey takes precedence over ready in the panel's colour, while the button and the ready images
// follow isReady alone. Neither flag set means in progress.
void BingoCardReward::RepaintReawrd(std::string title, std::string progress, bool isReady, bool isGray) {
  _grayscale->SetGrayscale(isGray ? 1.0f : 0.0f);
  _buttonCollect->interactable = isReady;
  UIColor::SetColor(_imgPanel, isGray ? _claimedPanelColor : isReady ? _readyColor : _normalPanelColor);
  SetActiveSafe(_imgBgNormal, !isReady);
  SetActiveSafe(_imgBgReady, isReady);
  SetActiveSafe(_imgFrameReady, isReady);
  _labelTitle->text = std::move(title);
  _labelProgress->text = std::move(progress);
  RepaintSpecialReward();
}

void BingoCardReward::RepaintSpecialReward() {
  // A reward that yields no item hides both icons. A box uses the box icon, and anything else goes
  // to the currency icon with its count.
  const std::optional<DropItem> item = DropItemsInfo::GetOneDropItemInfo(_reward->item);
  const bool isBox = item && item->type == DropType::Lootbox;
  SetActiveSafe(_box, isBox);
  SetActiveSafe(_currency, item && !isBox);
  if (isBox)
    _box->Set(item->id);
  else if (item)
    _currency->Set(item->id, item->count);
}

void BingoCardReward::OnCollect() {
  // Asked again at the tap, because the board may have changed since the last painting.
  if (!_bingo || !_bingo->CanCollectCellsReward(_reward->type)) return;
  // Blocks a second tap while the claim is under way; the Repaint at its end decides whether the
  // button works again.
  _buttonCollect->interactable = false;
  // The item is copied now, as _reward may be replaced by another Repaint before the claim ends.
  Claim(_reward->type, [this, item = _reward->item](bool granted) {
    // Comes before the test of granted, so a refused claim gets its button back if the prize can
    // still be collected.
    Repaint(_bingo, _reward);
    if (!granted) return;
    // These steps are for a granted prize only; a refused one must not fly to the balance or be
    // counted as picked up.
    FlyToBalance(Object(), item);
    AnalyticEventContentUnlock::SpecialEvent::Global::BingoCompletePickUp();
    LootboxOpeningScreen::OpenIfHaveInstantBox(true);
  });
}

void BingoCardReward::Describe(FieldTable& table) {
  table.Field("grayscale", &BingoCardReward::_grayscale);
  table.Field("currency", &BingoCardReward::_currency);
  table.Field("box", &BingoCardReward::_box);
  table.Field("labelTitle", &BingoCardReward::_labelTitle);
  table.Field("labelProgress", &BingoCardReward::_labelProgress);
  table.Field("imgBgNormal", &BingoCardReward::_imgBgNormal);
  table.Field("imgBgReady", &BingoCardReward::_imgBgReady);
  table.Field("imgFrameReady", &BingoCardReward::_imgFrameReady);
  table.Field("imgPanel", &BingoCardReward::_imgPanel);
  table.Field("buttonCollect", &BingoCardReward::_buttonCollect);
  table.Field("claimedText", &BingoCardReward::_claimedText);
  table.Field("progressText", &BingoCardReward::_progressText);
  table.Field("collectText", &BingoCardReward::_collectText);
  table.Field("infoCollectText", &BingoCardReward::_infoCollectText);
  table.Field("readyCollectText", &BingoCardReward::_readyCollectText);
  table.Field("readyColor", &BingoCardReward::_readyColor);
  table.Field("claimedPanelColor", &BingoCardReward::_claimedPanelColor);
  table.Field("normalPanelColor", &BingoCardReward::_normalPanelColor);
}

void UIBingoReward::Claim(const std::string& type, std::function<void(bool granted)> onEnd) {
  LogInfo("====>>>>>Collection bingo reward: {0}", type);
  // The cast is to a reference and throws std::bad_cast for another kind of board, so this panel
  // must be given a GlobalEventBingo.
  ClaimBingoReward(dynamic_cast<const GlobalEventBingo&>(*_bingo), type, this, std::move(onEnd));
}

// Needs only the type of the line, not the board, so there is no cast here.
void HalloweenBingoReward::Claim(const std::string& type, std::function<void(bool granted)> onEnd) {
  ClaimSeasonalBingoReward(type, this, std::move(onEnd));
}

}  // namespace zr
