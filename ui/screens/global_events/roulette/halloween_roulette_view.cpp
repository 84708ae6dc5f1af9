/*
 * Runs the two seasonal roulettes, pumpkin and ghost, on one tab with one controller. BoardOf
 * gathers the fields of either roulette, so that filling cells, painting labels and spinning share
 * the same code. Enabling fetches the controller, hooks up both sets of buttons and repaints. A
 * draw checks tickets or the free attempt, blocks input, waits for the reply, spins the ring and
 * opens a prize screen; collecting there runs the completion and repaints both boards if the view
 * still exists.
 */
#include "ui/screens/global_events/roulette/halloween_roulette_view.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "platform/canvas/text/label.h"
#include "schema/types/seasonal_event_calls.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/screens/input_blocking.h"
#include "ui/screens/global_events/roulette/roulette_cells.h"
#include "ui/screens/global_events/roulette/roulette_info_popups.h"
#include "ui/screens/global_events/seasonal/halloween_reward_sequence_screen.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"
#include "ui/screens/rewards/rewards_screen.h"

namespace zr {

template struct Registered<HalloweenRouletteView>;

namespace {

using schema::TDrawAttemptType;
using schema::TRouletteType;

// Drives the loops that hook up buttons and repaint. A roulette missing here would get neither
// handlers nor cells.
constexpr TRouletteType seasonalRoulettes[] = {TRouletteType::pumpkin, TRouletteType::ghost};

}  // namespace

// The values fill Board by position, so their order must match its declaration; two swapped
// buttons would still compile. Most members are copies, but cells refers to the view's own ring,
// so writing through even a const Board changes the view.
HalloweenRouletteView::Board HalloweenRouletteView::BoardOf(TRouletteType type) {
  // clang-format off
  if (type == TRouletteType::pumpkin)
    return {_pumpkinRoulette, _pCurrency, _pLootbox, _pCenter,
            _btnHelpPumpkin, _btnDrawSinglePumpkin, _btnDrawMultiPumpkin,
            _btnDrawMultiPumpkinLabel, _drawMultiPumpkinPriceLabel, _drawSinglePumpkinPriceLabel,
            _glowPumpkinColor, _drawPumpkinPriceText, _pumpkinCells};
  // Everything other than pumpkin lands here, so a third roulette would need its own branch.
  return {_ghostRoulette, _gCurrency, _gLootbox, _gCenter,
          _btnHelpGhost, _btnDrawSingleGhost, _btnDrawMultiGhost,
          _btnDrawMultiGhostLabel, _drawMultiGhostPriceLabel, _drawSingleGhostPriceLabel,
          _glowGhostColor, _drawGhostPriceText, _ghostCells};
  // clang-format on
}

void HalloweenRouletteView::OnEnabled() {
  _controller = &GlobalEventManager::Halloween().Roulette();
  for (const TRouletteType type : seasonalRoulettes) {
    const Board board = BoardOf(type);
    board.btnHelp->onClick.Add(this, [type] { HalloweenRouletteInfoPopup::Open(type); });
    // The type is captured by value, since the loop variable is gone when the tap comes.
    board.btnDrawSingle->onClick.Add(this, [this, type] { Draw(type, TDrawAttemptType::single); });
    board.btnDrawMulti->onClick.Add(this, [this, type] { Draw(type, TDrawAttemptType::multi); });
  }
  // May find no screen; Draw checks for that before it switches tabs.
  _halloweenScreen = ScreenController::Instance().TryGetScreen(HalloweenScreen::ScreenType());
  Repaint();
}

void HalloweenRouletteView::OnDisabled() {
  RouletteView::OnDisabled();
  // Lists the buttons of both boards by hand, so a button added to Board and OnEnabled must be
  // added here too.
  for (const Ref<Button>& button : {_btnHelpPumpkin, _btnDrawSinglePumpkin, _btnDrawMultiPumpkin,
                                    _btnHelpGhost, _btnDrawSingleGhost, _btnDrawMultiGhost})
    if (button) button->onClick.RemoveAll();
}

void HalloweenRouletteView::Repaint() {
  SetActiveSafe(_cellObjects, false);  // They leave the grids now, not at the end of the frame.
  // The cells of both roulettes share this list, so one board cannot be rebuilt without the other.
  DestroyAndClear(_cellObjects);
  for (const TRouletteType type : seasonalRoulettes) {
    FillCells(type);
    RepaintLabels(type);
  }
}

void HalloweenRouletteView::FillCells(TRouletteType type) {
  const Board board = BoardOf(type);
  board.cells.clear();
  const int bestCount = _controller->GetCurrentBestAttemptsCount(type);
  // Yields the count from the previous repaint and stores the new one. On the first showing with
  // 7, try_emplace inserts 7 and the result is 7. If the count is 17 next time, the stored 7
  // stays, is returned as the seen value and is replaced by 17. A further repaint returns 17, so
  // the center cell gets a differing old count only once per change.
  const int seenBestCount =
      std::exchange(_seenBestCounts.try_emplace(type, bestCount).first->second, bestCount);
  for (const auto& cell : _controller->GetRouletteCells(type)) {
    const auto add = [&](Ref<SceneObject> prototype) {
      return AddCell(prototype, board.holder, cell.reward, board.cells);
    };
    // Any type other than box and center is drawn as currency, event currency included; nothing is
    // rejected here.
    if (cell.cellType == RouletteCell::Type::Lootbox)
      add(board.lootbox)->Get<HalloweenRouletteLootboxView>()->Repaint(cell, *_controller);
    else if (cell.cellType == RouletteCell::Type::Center)
      add(board.center)->Get<HalloweenRouletteCenterView>()->Init(cell, *_controller, seenBestCount);
    else
      add(board.currency)->Get<HalloweenRouletteCurrencyView>()->Repaint(cell, *_controller);
  }
  SortIntoRing(board.cells);
}

// The controller's free attempt counts for the pumpkin roulette alone, so the ghost roulette is
// not free even while one is available.
bool HalloweenRouletteView::IsFree(TRouletteType type) const {
  return type == TRouletteType::pumpkin && _controller->HasFreeAttempt();
}

void HalloweenRouletteView::RepaintLabels(TRouletteType type) {
  const Board board = BoardOf(type);
  const int draws = _controller->MultiDrawCount();
  board.btnDrawMultiLabel->text = Format(Localize(_drawBtnText), draws);
  board.drawMultiPriceLabel->text =
      PriceText(board.drawPriceText, draws, _controller->IsEnoughTickets(type, true));
  // The free text wins over the price, even when there are enough tickets.
  board.drawSinglePriceLabel->text =
      IsFree(type) ? Localize(_drawFreePriceText)
                   : PriceText(board.drawPriceText, 1, _controller->IsEnoughTickets(type, false));
}

void HalloweenRouletteView::Draw(TRouletteType type, TDrawAttemptType attempt) {
  const Ref<UIBlockInput> blocker = HalloweenScreen::InputBlocker();
  if (blocker->IsBlocked()) return;  // A second finger was down before the block began.
  const bool isMulti = attempt == TDrawAttemptType::multi;
  // A free attempt stands in for tickets on a single pumpkin draw only. Without tickets, a multi
  // draw or a single ghost draw leads to the shop even if the free attempt is unused.
  if (!_controller->IsEnoughTickets(type, isMulti) && (isMulti || !IsFree(type))) {
    if (_halloweenScreen) HalloweenScreen::ShowTab(EventTab::Shop);
    return;
  }
  // From here on, a further tap stops at the check above until the block is lifted.
  SetIsDrawing(*blocker, true);
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforeRoulettePickUp();

  const auto onDrawn = [this, type](const schema::TDrawRouletteResponse& reply) {
    // When the player has left meanwhile, the spin is over at once and the prizes are shown all the same.
    CoroutineStarter::StartOn(
        IsActiveAndEnabled() ? this : nullptr,
        PlayRouletteAnimation(type, reply.rewards,
                              Completion(reply.serverProfile, "roulette_" + ToText(type))));
  };
  // The callback without a reply only releases the input, so it holds the blocker and needs
  // nothing from this view.
  _controller->Draw(type, attempt, LateCallback<const schema::TDrawRouletteResponse&>(this, onDrawn),
                    LateCallback<>(blocker.Get(), [blocker] { SetIsDrawing(*blocker, false); }));
}

Routine HalloweenRouletteView::PlayRouletteAnimation(TRouletteType type, Prizes prizes,
                                                     std::function<void()> completion) {
  // Holds a Ref and tests it, because the prize screen may be closed after this view is gone; the
  // completion still runs then.
  const auto onCollect = [view = Ref(this), completion] {
    completion();
    if (view) view->Repaint();
  };
  // Lives in the coroutine across the wait, with its cells still pointing into this view.
  const Board board = BoardOf(type);
  co_await Spin(HalloweenScreen::InputBlocker(), board.cells, prizes, board.glowColor);
  // Just one screen opens per draw, so there is nothing to wait for afterwards. An empty prize
  // list would take the second branch.
  if (prizes.size() > 1)
    HalloweenRewardSequenceScreen::Open(prizes, onCollect);
  else
    RewardsScreen::Open({.rewards = prizes, .onCollect = onCollect});
}

// Each roulette's settings are separate flat fields here; Board is put together from them at run
// time and is not described itself.
void HalloweenRouletteView::Describe(FieldTable& table) {
  using T = HalloweenRouletteView;
  RouletteView::Describe(table);
  table.Field("pumpkinRoulette", &T::_pumpkinRoulette).Field("ghostRoulette", &T::_ghostRoulette);
  table.Field("pCurrency", &T::_pCurrency).Field("gCurrency", &T::_gCurrency);
  table.Field("pLootbox", &T::_pLootbox).Field("gLootbox", &T::_gLootbox);
  table.Field("pCenter", &T::_pCenter).Field("gCenter", &T::_gCenter);
  table.Field("btnHelpPumpkin", &T::_btnHelpPumpkin).Field("btnHelpGhost", &T::_btnHelpGhost);
  table.Field("btnDrawSinglePumpkin", &T::_btnDrawSinglePumpkin)
      .Field("btnDrawSingleGhost", &T::_btnDrawSingleGhost);
  table.Field("btnDrawMultiPumpkin", &T::_btnDrawMultiPumpkin)
      .Field("btnDrawMultiGhost", &T::_btnDrawMultiGhost);
  table.Field("btnDrawMultiPumpkinLabel", &T::_btnDrawMultiPumpkinLabel)
      .Field("btnDrawMultiGhostLabel", &T::_btnDrawMultiGhostLabel);
  table.Field("drawMultiPumpkinPriceLabel", &T::_drawMultiPumpkinPriceLabel)
      .Field("drawMultiGhostPriceLabel", &T::_drawMultiGhostPriceLabel);
  table.Field("drawSinglePumpkinPriceLabel", &T::_drawSinglePumpkinPriceLabel)
      .Field("drawSingleGhostPriceLabel", &T::_drawSingleGhostPriceLabel);
  table.Field("glowPumpkinColor", &T::_glowPumpkinColor).Field("glowGhostColor", &T::_glowGhostColor);
  table.Field("drawPumpkinPriceText", &T::_drawPumpkinPriceText)
      .Field("drawGhostPriceText", &T::_drawGhostPriceText);
}

}  // namespace zr
