#include "ui/screens/global_events/roulette/halloween_roulette_view.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/time/late_callback.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "platform/canvas/label.h"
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

constexpr TRouletteType seasonalRoulettes[] = {TRouletteType::pumpkin, TRouletteType::ghost};

}  // namespace

void HalloweenRouletteView::OnEnabled() {
  _controller = &GlobalEventManager::Halloween().Roulette();
  for (const TRouletteType type : seasonalRoulettes) {
    const Board& board = BoardOf(type);
    board.btnHelp->onClick.Add(this, [type] { HalloweenRouletteInfoPopup::Open(type); });
    board.btnDrawSingle->onClick.Add(this, [this, type] { Draw(type, TDrawAttemptType::single); });
    board.btnDrawMulti->onClick.Add(this, [this, type] { Draw(type, TDrawAttemptType::multi); });
  }
  _halloweenScreen = ScreenController::Instance().TryGetScreen(HalloweenScreen::ScreenType());
  Repaint();
}

void HalloweenRouletteView::OnDisabled() {
  for (const Board* board : {&_pumpkin, &_ghost})
    for (const Ref<Button>& button : {board->btnHelp, board->btnDrawSingle, board->btnDrawMulti})
      if (button) button->onClick.RemoveAll();
}

void HalloweenRouletteView::Repaint() {
  SetActiveSafe(_cellObjects, false);  // They leave the grids now, not at the end of the frame.
  DestroyAndClear(_cellObjects);
  for (const TRouletteType type : seasonalRoulettes) {
    FillCells(type);
    RepaintLabels(type);
  }
}

void HalloweenRouletteView::FillCells(TRouletteType type) {
  Board& board = BoardOf(type);
  board.cells.clear();
  for (const auto& cell : _controller->GetRouletteCells(type)) {
    const auto add = [&](Ref<SceneObject> prototype) {
      return AddCell(prototype, board.roulette, cell.reward, board.cells);
    };
    if (cell.cellType == RouletteCell::Type::Lootbox)
      add(board.lootbox)->Get<HalloweenRouletteLootboxView>()->Repaint(cell);
    else if (cell.cellType == RouletteCell::Type::Center)
      add(board.center)->Get<HalloweenRouletteCenterView>()->Init(cell, *_controller);
    else
      add(board.currency)->Get<HalloweenRouletteCurrencyView>()->Repaint(cell);
  }
  SortIntoRing(board.cells);
}

bool HalloweenRouletteView::IsFree(TRouletteType type) const {
  return type == TRouletteType::pumpkin && _controller->HasFreeAttempt();
}

void HalloweenRouletteView::RepaintLabels(TRouletteType type) {
  const Board& board = BoardOf(type);
  const int draws = _controller->MultiDrawCount();
  board.btnDrawMultiLabel->text = Format(Localize(_drawBtnText), draws);
  board.drawMultiPriceLabel->text =
      PriceText(board.drawPriceText, draws, _controller->IsEnoughTickets(type, true));
  board.drawSinglePriceLabel->text =
      IsFree(type) ? _drawFreePriceText
                   : PriceText(board.drawPriceText, 1, _controller->IsEnoughTickets(type, false));
}

void HalloweenRouletteView::Draw(TRouletteType type, TDrawAttemptType attempt) {
  const bool isMulti = attempt == TDrawAttemptType::multi;
  if (!_controller->IsEnoughTickets(type, isMulti) && (isMulti || !IsFree(type))) {
    if (_halloweenScreen) HalloweenScreen::ShowTab(EventTab::Shop);
    return;
  }
  const Ref<UIBlockInput> blocker = HalloweenScreen::InputBlocker();
  blocker->SetIsBlocked(true);
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforePickUp();

  const auto onDrawn = [this, type](const schema::TDrawRouletteResponse& reply) {
    // When the player has left meanwhile, the spin is over at once and the prizes are shown all the same.
    CoroutineStarter::StartOn(
        IsActiveAndEnabled() ? this : nullptr,
        PlayRouletteAnimation(type, reply.rewards,
                              Completion(reply.serverProfile, "roulette_" + ToText(type))));
  };
  _controller->Draw(type, attempt, LateCallback<const schema::TDrawRouletteResponse&>(this, onDrawn),
                    LateCallback<>(blocker.Get(), [blocker] { blocker->SetIsBlocked(false); }));
}

Routine HalloweenRouletteView::PlayRouletteAnimation(TRouletteType type, Prizes prizes,
                                                     std::function<void()> completion) {
  const auto onCollect = [view = Ref(this), completion] {
    completion();
    if (view) view->Repaint();
  };
  co_await Spin(HalloweenScreen::InputBlocker(), BoardOf(type).cells, prizes, BoardOf(type).glowColor);
  if (prizes.size() > 1)
    HalloweenRewardSequenceScreen::Open(prizes, onCollect);
  else
    RewardsScreen::Open({.rewards = prizes, .onCollect = onCollect});
}

void HalloweenRouletteView::Board::Describe(FieldTable& table) {
  table.Field("roulette", &Board::roulette);
  table.Field("currency", &Board::currency).Field("lootbox", &Board::lootbox).Field("center", &Board::center);
  table.Field("btnHelp", &Board::btnHelp).Field("btnDrawSingle", &Board::btnDrawSingle);
  table.Field("btnDrawMulti", &Board::btnDrawMulti).Field("btnDrawMultiLabel", &Board::btnDrawMultiLabel);
  table.Field("drawMultiPriceLabel", &Board::drawMultiPriceLabel);
  table.Field("drawSinglePriceLabel", &Board::drawSinglePriceLabel);
  table.Field("glowColor", &Board::glowColor).Field("drawPriceText", &Board::drawPriceText);
}

void HalloweenRouletteView::Describe(FieldTable& table) {
  RouletteView::Describe(table);
  table.Field("pumpkin", &HalloweenRouletteView::_pumpkin).Field("ghost", &HalloweenRouletteView::_ghost);
}

}  // namespace zr
