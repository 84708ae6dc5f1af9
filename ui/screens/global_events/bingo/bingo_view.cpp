#include "ui/screens/global_events/bingo/bingo_view.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "meta/achievements/achievement_mechanic.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/core/log.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/global_events/bingo/bingo_card_rewards.h"
#include "ui/screens/global_events/bingo/bingo_cells.h"
#include "ui/screens/global_events/widgets/event_balances.h"
#include "ui/widgets/reward_cells/reward_cells.h"

namespace zr {

// In the order of the widgets in _rowsReward, _colsReward and _diagReward.
const std::array<const BingoView::Cells*, 8>& BingoView::AllLines() {
  static const std::array lines{&Row1Cells, &Row2Cells, &Row3Cells,      &Col1Cells,
                                &Col2Cells, &Col3Cells, &Diagonal1Cells, &Diagonal2Cells};
  return lines;
}

// --- painting ---

// The card may arrive or be replaced, and tasks may be finished, while the player looks at it.
void BingoView::OnFrame() {
  if (GetCardState() != _paintedCardState) OnUpdateBingo();
}

BingoView::CardState BingoView::GetCardState() const {
  const Ref<BingoBoard> board = Board();
  if (!board || board->Tasks().empty()) return {};
  return {board->Tasks().front(),
          std::ranges::count_if(TotalCells, [&](int cell) { return board->IsTaskFinished(cell); })};
}

void BingoView::OnUpdateBingo() {
  _paintedCardState = GetCardState();
  if (const Ref<BingoBoard> board = Board()) {
    if (_taskCells.empty())
      CreateTaskCells();
    else if (board->Tasks().size() >= _taskCells.size())
      UpdateTaskCells();
  }
  UpdateRewardCells();
}

std::optional<BingoLineReward> BingoView::GetReward(const Cells& cells) const {
  const Ref<BingoBoard> board = Board();
  return board ? board->GetReward(cells) : std::nullopt;
}

void BingoView::UpdateRewardCells() {
  _rowsReward = AddReward(*_rewardVertical, "bingo_row", {Row1Cells, Row2Cells, Row3Cells});
  _colsReward = AddReward(*_rewardHorizontal, "bingo_column", {Col1Cells, Col2Cells, Col3Cells});
  _diagReward = {AddReward(*_rewardBackSlash, "bingo_diagonal_1", {Diagonal1Cells}).front(),
                 AddReward(*_rewardSlash, "bingo_diagonal_2", {Diagonal2Cells}).front()};
  _rewardBingo->Repaint(Board(), GetReward(TotalCells));
}

BingoView::Widgets BingoView::AddReward(SceneObject& container, const std::string& lineId,
                                        const std::vector<Cells>& lines) {
  for (SceneObject* old : container.Children()) {
    old->SetActive(false);
    Destroy(Ref(old));
  }
  Widgets widgets(lines.size());
  for (size_t i = 0; i < lines.size(); i++) {
    const std::optional<BingoLineReward> reward = GetReward(lines[i]);
    if (!reward) continue;
    const std::string analyticsId = lines.size() == 1 ? lineId : Format("{0}_{1}", lineId, i + 1);
    widgets[i] =
        CreateReward(container, *reward, Board()->IsCollected(reward->type),
                     [=, this](Ref<SceneObject> icon) { CollectReward(*reward, icon, analyticsId); });
  }
  return widgets;
}

Ref<UIRewardAnimation> BingoView::CreateReward(SceneObject& container, const BingoLineReward& reward,
                                               bool collected,
                                               std::function<void(Ref<SceneObject>)> onClick) {
  using enum UIRewardAnimation::AnimationReward;
  const std::optional<DropItem> item = DropItemsInfo::GetOneDropItemInfo(reward.item);
  if (!item) return {};
  const bool canCollect = Board()->CanCollectCellsReward(reward.type);
  const auto tapAction = [&](Ref<UIRewardAnimation> widget, Ref<SceneObject> icon) {
    return [=] {
      if (canCollect) widget->RunAnimation(Hide);
      onClick(icon);
    };
  };

  Ref<UIRewardAnimation> widget;
  if (item->type == DropType::Currency) {
    const Ref<UIRewardCurrency> currency = Copy(CurrencyTemplate(item->id), container);
    currency->Set(item->id, item->count, collected, tapAction(currency, currency->Object()));
    widget = currency;
  } else if (item->type == DropType::Lootbox) {
    const Ref<UIRewardLootbox> box = Copy(_box, container);
    box->Set(item->id, collected, tapAction(box, nullptr));
    widget = box;
  } else {
    LogInfo(UnknownRewardText(), item->type, item->id, item->count);
    return {};
  }
  widget->Object().SetActive(true);
  if (!canCollect) return widget;
  widget->RunAnimation(Selected);
  if (const Ref<ClipPlayer> pulse = widget->Get<ClipPlayer>()) pulse->Play();
  return widget;
}

// --- claiming ---

std::function<void(bool)> BingoView::BeginClaim(const BingoLineReward& reward, Ref<SceneObject> icon,
                                                const std::string& analyticsId,
                                                std::function<void()> followUp) {
  if (!_claims.insert(reward.type).second) return {};
  return [=, this](bool granted) {
    _claims.erase(reward.type);
    if (!granted) return UpdateRewardCells();  // brings back the prize that faded when it was tapped
    AnalyticEventContentUnlock::SpecialEvent::Global::BingoLinePickUp(analyticsId);
    if (icon) {
      if (!_rewardFlySource) _rewardFlySource = SceneObject::Create("RewardFlySource", Object());
      _rewardFlySource->SetPosition(icon->Position());
      FlyToBalance(*_rewardFlySource, reward.item);
    }
    UpdateRewardCells();
    LootboxOpeningScreen::OpenIfHaveInstantBox(true);
    if (followUp) followUp();
  };
}

// --- hints ---

void BingoView::ShowTipsCells() {
  const Ref<BingoBoard> board = Board();
  if (!board) return;
  const std::vector<BingoBoard::Task>& tasks = board->Tasks();
  Hints hints;
  for (int cell = 0; cell < std::ssize(tasks); cell++)
    if (board->IsTaskFinished(cell)) GetAllCrossCells(cell, hints);
  if (hints.cells.empty())
    for (int cell = 0; cell < std::ssize(tasks); cell++)
      if (tasks[cell] && tasks[cell]->Progress() > 0) GetAllCrossCells(cell, hints);
  AnimationCells(hints);
}

void BingoView::ShowTipsCells(const std::string& type) {
  const Cells cells = Board()->GetCellsForReward(type);
  AnimationCells({.cells = {cells.begin(), cells.end()}, .rewards = {GetUIRewardByCells(cells)}});
}

void BingoView::GetAllCrossCells(int index, Hints& hints) const {
  for (const Cells* line : AllLines())
    if (AddCellsIfNeed(*line, index, hints)) hints.rewards.push_back(GetUIRewardByCells(*line));
}

// Only a line that is still to be won.
bool BingoView::AddCellsIfNeed(const Cells& line, int index, Hints& hints) const {
  if (std::ranges::count(line, index) == 0) return false;
  const std::optional<BingoLineReward> reward = GetReward(line);
  if (!reward || Board()->IsCollected(reward->type) || Board()->CanCollectCellsReward(reward->type))
    return false;
  hints.cells.insert(line.begin(), line.end());
  return true;
}

Ref<UIRewardAnimation> BingoView::GetUIRewardByCells(const Cells& cells) const {
  auto line = AllLines().begin();
  for (const Widgets* widgets : {&_rowsReward, &_colsReward, &_diagReward})
    for (const Ref<UIRewardAnimation>& widget : *widgets)
      if (IsSameCells(**line++, cells)) return widget;
  return {};
}

void BingoView::AnimationCells(const Hints& hints) {
  for (const int cell : hints.cells)
    if (cell >= 0 && cell < std::ssize(_taskCells)) _taskCells[cell]->Blink();
  for (const Ref<UIRewardAnimation>& reward : hints.rewards)
    if (reward) reward->RunAnimation(UIRewardAnimation::AnimationReward::Show);
}

void BingoView::Describe(FieldTable& table) {
  table.Field("box", &BingoView::_box);
  table.Field("rewardHorizontal", &BingoView::_rewardHorizontal);
  table.Field("rewardVertical", &BingoView::_rewardVertical);
  table.Field("rewardSlash", &BingoView::_rewardSlash);
  table.Field("rewardBackSlash", &BingoView::_rewardBackSlash);
  table.Field("rewardBingo", &BingoView::_rewardBingo);
}

}  // namespace zr
