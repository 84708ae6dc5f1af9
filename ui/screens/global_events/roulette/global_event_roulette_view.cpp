/*
 * Shows one roulette of the first active global event and carries a draw from the tap to the prize
 * screens. Enabling looks up the roulette, and Repaint rebuilds the cells and labels from it. A
 * draw blocks input, asks the controller for prizes, spins the ring to them and then opens the
 * screens that present them. Collecting there runs the completion and repaints the board if the
 * view still exists. Without a roulette the board has no cells and its buttons are hidden.
 */
#include "ui/screens/global_events/roulette/global_event_roulette_view.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/roulette/global_event_roulette.h"
#include "meta/global_events/roulette/global_event_roulette_controller.h"
#include "platform/canvas/quick_taps.h"
#include "platform/canvas/text/label.h"
#include "schema/types/global_events_calls.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/input_blocking.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/boxes/opening/lootbox_select_reward_screen.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/global_events/roulette/roulette_cells.h"
#include "ui/screens/global_events/roulette/roulette_info_popups.h"
#include "ui/screens/global_events/seasonal/halloween_reward_sequence_screen.h"
#include "ui/screens/rewards/rewards_screen.h"

namespace zr {

// An explicit instantiation, so that the members of Registered for this view are generated here
// although no other line in the file uses them.
template struct Registered<GlobalEventRouletteView>;

std::shared_ptr<IGlobalEventRoulette> RunningEventRoulette(int index) {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  return event ? event->Roulette().GetRoulette(index) : nullptr;
}

std::string GlobalEventRouletteView::GetRouletteName(int index) {
  // Only the first two have side names. Later ones count from one, so index 2 gives "roulette_3".
  return index == 0 ? "roulette_left" : index == 1 ? "roulette_right" : Format("roulette_{0}", index + 1);
}

void GlobalEventRouletteView::OnEnabled() {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  // Looked up afresh on each enabling, since another event, or none, may be active by now.
  _rouletteController = event ? &event->Roulette() : nullptr;
  _controller = event ? _rouletteController->GetRoulette(_rouletteIndex) : nullptr;
  _btnHelp->onClick.Add(this, &GlobalEventRouletteView::ShowHelp);
  _btnDrawSingle->onClick.Add(this, &GlobalEventRouletteView::DrawSingle);
  _btnDrawMulti->onClick.Add(this, &GlobalEventRouletteView::DrawMulti);
  Repaint();
}

void GlobalEventRouletteView::OnDisabled() {
  RouletteView::OnDisabled();
  // Undoes the subscriptions of OnEnabled, so that handlers do not pile up as the tab is shown
  // again. RemoveAll drops every listener of these buttons, not just those of this view.
  for (const Ref<Button>& button : {_btnHelp, _btnDrawSingle, _btnDrawMulti})
    if (button) button->onClick.RemoveAll();
}

void GlobalEventRouletteView::Repaint() {
  SetActiveSafe(_cellObjects, false);  // They leave the grid now, not at the end of the frame.
  DestroyAndClear(_cellObjects);
  // The ring must not keep entries for the cells just destroyed.
  _cells.clear();
  if (_controller) FillCells();
  // No roulette means no cells, so this also keeps taps away from DrawMulti and Draw, which use
  // _controller without a null check.
  for (const Ref<Button>& button : {_btnHelp, _btnDrawSingle, _btnDrawMulti})
    SetActiveSafe(button, !_cells.empty());
  if (_controller) RepaintLabels();
}

void GlobalEventRouletteView::FillCells() {
  for (const RouletteCell& cell : _controller->GetRouletteCells()) {
    // Captures the loop's cell by reference, which works because add is called only within the
    // same pass.
    const auto add = [&](Ref<SceneObject> prototype) {
      return AddCell(prototype, _cellsRoot, cell.reward, _cells);
    };
    switch (cell.cellType) {
      case RouletteCell::Type::Center:
        add(_centerCellProto)->Get<GlobalEventRouletteCenterView>()->Init(_controller, _rouletteIndex);
        break;
      case RouletteCell::Type::Currency:
        add(_currencyCellProto)->Get<GlobalEventRouletteCurrencyView>()->Repaint(cell);
        break;
      // Same view class as for plain currency; only the prototype differs.
      case RouletteCell::Type::EventCurrency:
        add(_eventCurrencyCellProto)->Get<GlobalEventRouletteCurrencyView>()->Repaint(cell);
        break;
      case RouletteCell::Type::Lootbox:
        add(_lootboxCellProto)->Get<GlobalEventRouletteLootboxView>()->Repaint(cell, _controller);
        break;
      // Stops the repaint with the ring half filled, so a new cell type needs its own case here.
      default: throw std::logic_error("Wrong cell type");
    }
  }
  // Comes after the loop, because the order in the ring can only be settled once all cells are
  // there.
  SortIntoRing(_cells);
}

// A free attempt changes the single draw's text only; the multi draw shows its price regardless.
void GlobalEventRouletteView::RepaintLabels() {
  const int draws = _controller->MultiDrawCount();
  _btnDrawMultiLabel->text = Format(Localize(_drawBtnText), draws);
  _drawMultiPriceLabel->text = PriceText(_drawPriceText, draws, _controller->IsEnoughTickets(true));
  _drawSinglePriceLabel->text = _controller->HasFreeAttempt()
                                    ? Localize(_drawFreePriceText)
                                    : PriceText(_drawPriceText, 1, _controller->IsEnoughTickets(false));
}

void GlobalEventRouletteView::ShowHelp() { GlobalEventRouletteInfoPopup::Open(_rouletteIndex); }

void GlobalEventRouletteView::DrawMulti() { Draw(_controller->MultiDrawCount()); }

void GlobalEventRouletteView::Draw(int ticketsToUse) {
  const Ref<UIBlockInput> blocker = GlobalEventScreen::InputBlocker();
  if (blocker->IsBlocked()) return;  // A second finger was down before the block began.
  // The controller is asked about a single or a multi draw, not a number: 1 asks with false,
  // anything above with true.
  if (!_controller->IsEnoughTickets(ticketsToUse > 1)) return GlobalEventScreen::ShowTab(EventTab::Shop);
  // Set before the request goes out, so that a second tap cannot start another draw while the
  // reply is pending.
  SetIsDrawing(*blocker, true);
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforeRoulettePickUp();

  const auto onDrawn = [this](const schema::TGEDrawRouletteResponse& reply) {
    // When the player has left meanwhile, the spin is over at once and the prizes are shown all the same.
    CoroutineStarter::StartOn(
        IsActiveAndEnabled() ? this : nullptr,
        PlayRouletteAnimation(reply.rewards,
                              Completion(reply.serverProfile, GetRouletteName(_rouletteIndex))));
  };
  // One callback gets the reply and starts the spin. The other gets none and only lifts the block,
  // so it is tied to the blocker instead of this view.
  _controller->Draw(ticketsToUse, LateCallback<const schema::TGEDrawRouletteResponse&>(this, onDrawn),
                    LateCallback<>(blocker.Get(), [blocker] { SetIsDrawing(*blocker, false); }));
}

// The prizes are taken by value because the routine outlives the call that delivered the reply. A
// reference would dangle after the first wait.
Routine GlobalEventRouletteView::PlayRouletteAnimation(Prizes prizes, std::function<void()> completion) {
  // With no roulette the list is empty, and a multi draw then goes straight to the full sequence.
  const Prizes uncommon = _controller ? _controller->GetUncommonRewards(prizes) : Prizes();
  // The completion runs even if the view is gone. It comes before Repaint, so that the board is
  // drawn from the state it leaves behind.
  const auto onCollect = [view = Ref(this), completion] {
    completion();
    if (view) view->Repaint();
  };
  co_await Spin(GlobalEventScreen::InputBlocker(), _cells, prizes, _glowColor);
  CoroutineStarter::StartCoroutine(ShowPrizes(prizes, uncommon, onCollect));
}

// One prize opens the rewards screen, then any instant box. Ten prizes with two uncommon ones show
// those two first, then all ten in the sequence. Ten with none uncommon go directly to the
// sequence, without the wait.
Routine GlobalEventRouletteView::ShowPrizes(Prizes prizes, Prizes uncommon, std::function<void()> onCollect) {
  const bool isMulti = prizes.size() > 1;
  if (!isMulti || !uncommon.empty()) {
    RewardsScreen::Open({.rewards = isMulti ? uncommon : prizes,
                         .onCollect = onCollect,
                         .desc = {.onlyFirstStep = isMulti},
                         .filterCars = isMulti});
    // The rewards screen hands a box that it has shown on to the opening screen, which first waits for the server, and that may
    // leave the player a choice.
    co_await While([] {
      return RewardsScreen::InStack() || WaitPopupScreen::InStack() || LootboxOpeningScreen::InStack() ||
             LootboxSelectRewardScreen::InStack();
    });
    // If the player has left the event screen during the wait, neither the box opening nor the
    // sequence follows.
    if (!GlobalEventScreen::InStack()) co_return;
  }
  if (!isMulti) co_return LootboxOpeningScreen::OpenIfHaveInstantBox(true);
  HalloweenRewardSequenceScreen::Open(prizes, onCollect);
  if (!uncommon.empty()) QuickTaps::GoOn();  // from the best prizes to all of them
}

void GlobalEventRouletteView::Describe(FieldTable& table) {
  using T = GlobalEventRouletteView;
  RouletteView::Describe(table);
  table.Field("rouletteIndex", &T::_rouletteIndex).Field("cellsRoot", &T::_cellsRoot);
  table.Field("currencyCellProto", &T::_currencyCellProto)
      .Field("eventCurrencyCellProto", &T::_eventCurrencyCellProto);
  table.Field("lootboxCellProto", &T::_lootboxCellProto).Field("centerCellProto", &T::_centerCellProto);
  table.Field("btnHelp", &T::_btnHelp).Field("btnDrawSingle", &T::_btnDrawSingle);
  table.Field("btnDrawMulti", &T::_btnDrawMulti).Field("btnDrawMultiLabel", &T::_btnDrawMultiLabel);
  table.Field("drawMultiPriceLabel", &T::_drawMultiPriceLabel)
      .Field("drawSinglePriceLabel", &T::_drawSinglePriceLabel);
  table.Field("glowColor", &T::_glowColor).Field("drawPriceText", &T::_drawPriceText);
}

}  // namespace zr
