#include "ui/screens/global_events/bingo/bingo_tabs.h"

#include "meta/achievements/achievement_mechanic.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/bingo/seasonal_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "platform/core/format.h"
#include "schema/types/global_events.h"
#include "ui/screens/global_events/bingo/bingo_cells.h"
#include "ui/screens/global_events/bingo/bingo_claims.h"
#include "ui/screens/global_events/bingo/global_event_bingo_popup.h"
#include "ui/widgets/reward_cells/reward_cells.h"

namespace zr {

template struct Registered<UIGlobalEventBingo>;
template struct Registered<HalloweenBingoTab>;

// --- the global event's ---

void UIGlobalEventBingo::OnEnabled() {
  UpdateEvent();
  OnUpdateBingo();
  ShowTipsCells();
}

void UIGlobalEventBingo::OnFrame() {
  if (!_event) return;
  _event->Bingo().Update();
  BingoView::OnFrame();
}

void UIGlobalEventBingo::UpdateEvent() {
  Release();
  _event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  if (!_event) return;
  _event->Bingo().onUpdate.Add(this, &UIGlobalEventBingo::OnUpdateBingo);
  _event->Bingo().CheckSeeNewTasks();
}

void UIGlobalEventBingo::Release() {
  if (_event) _event->Bingo().onUpdate.Remove(this, &UIGlobalEventBingo::OnUpdateBingo);
  _event = nullptr;
}

Ref<BingoBoard> UIGlobalEventBingo::Board() const { return _event ? &_event->Bingo() : nullptr; }

void UIGlobalEventBingo::CreateTaskCells() {
  for (const BingoBoard::Task& task : Board()->Tasks()) {
    const Ref<UIBingoTaskCell> cell = Copy(_templateTaskCell, _templateTaskCell->Object().Parent());
    cell->Set(task, _event, [this, index = int(_taskCells.size())] { OnClickCell(index); });
    _taskCells.push_back(cell);
  }
}

void UIGlobalEventBingo::UpdateTaskCells() {
  for (size_t i = 0; i < _taskCells.size(); i++)
    _taskCells[i]->Get<UIBingoTaskCell>()->Repaint(Board()->Tasks()[i], _event);
}

Ref<UIRewardCurrency> UIGlobalEventBingo::CurrencyTemplate(const std::string& id) const {
  return GlobalEvents::IsCurrency(id) ? _currencyEvent : _currencyBase;
}

void UIGlobalEventBingo::CollectReward(const BingoLineReward& reward, Ref<SceneObject> icon,
                                       const std::string& analyticsId) {
  if (!_event) return;
  if (_event->Bingo().CanCollectCellsReward(reward.type))
    GECollectReward(reward, icon, {}, analyticsId);
  else
    ShowTipsCells(reward.type);
}

void UIGlobalEventBingo::OnClickCell(int index) {
  if (!_event) return;
  const Ref<UIBingoTaskCell> cell = _taskCells[index]->Get<UIBingoTaskCell>();
  bool wasCollected = false;
  if (_event->Bingo().CanCollectTaskReward(index, wasCollected)) {
    const GlobalEventBingo::CellReward row = _event->Bingo().GetRewardForTask(index);
    GECollectReward(
        {row->type, row->rewards.empty() ? std::string() : row->rewards[0]}, cell->Object(),
        [cell] { cell->Repaint(); }, Format("bingo_cell_{0}", index + 1));
  } else if (!wasCollected && cell->Task() && !cell->Task()->IsFinished()) {
    GlobalEventBingoPopup::Open(cell->Task());
  }
}

void UIGlobalEventBingo::GECollectReward(const BingoLineReward& reward, Ref<SceneObject> icon,
                                         std::function<void()> followUp, const std::string& analyticsId) {
  if (auto onEnd = BeginClaim(reward, icon, analyticsId, std::move(followUp)))
    ClaimBingoReward(_event->Bingo(), reward.type, this, std::move(onEnd));
}

void UIGlobalEventBingo::Describe(FieldTable& table) {
  BingoView::Describe(table);
  table.Field("templateTaskCell", &UIGlobalEventBingo::_templateTaskCell);
  table.Field("currencyBase", &UIGlobalEventBingo::_currencyBase);
  table.Field("currencyEvent", &UIGlobalEventBingo::_currencyEvent);
}

// --- the seasonal event's ---

void HalloweenBingoTab::OnEnabled() {
  OnUpdateBingo();
  ShowTipsCells();
  Bingo::onUpdateBingo.Add(this, &HalloweenBingoTab::OnUpdateBingo);
}

void HalloweenBingoTab::OnDisabled() { Bingo::onUpdateBingo.Remove(this, &HalloweenBingoTab::OnUpdateBingo); }

Ref<BingoBoard> HalloweenBingoTab::Board() const { return &GlobalEventManager::Halloween().Bingo(); }

void HalloweenBingoTab::CreateTaskCells() {
  for (const BingoBoard::Task& task : Board()->Tasks()) {
    const Ref<HalloweenBingoTaskCell> cell = Copy(_templateTaskCell, _templateTaskCell->Object().Parent());
    cell->Set(task, [this, index = int(_taskCells.size())] { OnClickCell(index); });
    _taskCells.push_back(cell);
  }
}

void HalloweenBingoTab::UpdateTaskCells() {
  for (size_t i = 0; i < _taskCells.size(); i++)
    _taskCells[i]->Get<HalloweenBingoTaskCell>()->Repaint(Board()->Tasks()[i]);
}

void HalloweenBingoTab::OnClickCell(int index) {
  Hints hints;
  GetAllCrossCells(index, hints);
  AnimationCells(hints);
}

void HalloweenBingoTab::CollectReward(const BingoLineReward& reward, Ref<SceneObject> icon,
                                      const std::string& analyticsId) {
  if (!Board()->CanCollectCellsReward(reward.type)) return;
  if (auto onEnd = BeginClaim(reward, icon, analyticsId))
    ClaimSeasonalBingoReward(reward.type, this, std::move(onEnd));
}

void HalloweenBingoTab::Describe(FieldTable& table) {
  BingoView::Describe(table);
  table.Field("templateTaskCell", &HalloweenBingoTab::_templateTaskCell);
  table.Field("currency", &HalloweenBingoTab::_currency);
}

}  // namespace zr
