#pragma once

#include <array>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "meta/global_events/bingo/bingo_board.h"
#include "platform/scene/object.h"

namespace zr {

class BingoCardReward;
class BingoCell;
class UIRewardAnimation;
class UIRewardCurrency;
class UIRewardLootbox;

// What the bingo tabs of both kinds of event share: nine cells, a prize at the end of each row, column and diagonal,
// the panel for the full card, and the hints, in which the cells of a line blink together with its prize. The cells
// live as long as the view; the prizes are made anew with every repaint.
class BingoView : public Component {
 public:
  using Cells = BingoBoard::Cells;
  static inline const Cells Row1Cells{0, 1, 2}, Row2Cells{3, 4, 5}, Row3Cells{6, 7, 8};
  static inline const Cells Col1Cells{0, 3, 6}, Col2Cells{1, 4, 7}, Col3Cells{2, 5, 8};
  static inline const Cells Diagonal1Cells{0, 4, 8}, Diagonal2Cells{2, 4, 6};
  static inline const Cells TotalCells{0, 1, 2, 3, 4, 5, 6, 7, 8};

  void OnUpdateBingo();
  void UpdateRewardCells();
  std::optional<BingoLineReward> GetReward(const Cells& cells) const;

  void ShowTipsCells();  // the lines that the player has begun
  void ShowTipsCells(const std::string& type);

  void OnFrame() override;
  static void Describe(FieldTable& table);

 protected:
  struct Hints {
    std::set<int> cells;
    std::vector<Ref<UIRewardAnimation>> rewards;
  };

  virtual Ref<BingoBoard> Board() const = 0;  // none without an event
  virtual void CreateTaskCells() = 0;
  virtual void UpdateTaskCells() = 0;
  virtual Ref<UIRewardCurrency> CurrencyTemplate(const std::string& id) const = 0;
  virtual const char* UnknownRewardText() const = 0;
  // `icon` is where the reward's icons fly from; none for a box.
  virtual void CollectReward(const BingoLineReward& reward, Ref<SceneObject> icon,
                             const std::string& analyticsId) = 0;

  // Gives what handles the server's answer to a claim, or nothing while that reward is being claimed already.
  std::function<void(bool granted)> BeginClaim(const BingoLineReward& reward, Ref<SceneObject> icon,
                                               const std::string& analyticsId,
                                               std::function<void()> followUp = {});
  void GetAllCrossCells(int index, Hints& hints) const;
  void AnimationCells(const Hints& hints);

  std::vector<Ref<BingoCell>> _taskCells;  // by cell; made once there is a card

 private:
  using Widgets = std::vector<Ref<UIRewardAnimation>>;  // null for a line without a prize to show
  static const std::array<const Cells*, 8>& AllLines();

  Widgets AddReward(SceneObject& container, const std::string& lineId, const std::vector<Cells>& lines);
  Ref<UIRewardAnimation> CreateReward(SceneObject& container, const BingoLineReward& reward, bool collected,
                                      std::function<void(Ref<SceneObject> icon)> onClick);
  bool AddCellsIfNeed(const Cells& line, int index, Hints& hints) const;
  Ref<UIRewardAnimation> GetUIRewardByCells(const Cells& cells) const;
  static bool IsSameCells(const Cells& a, const Cells& b) { return a == b; }
  // The card, by its first task, and the number of finished ones.
  using CardState = std::pair<BingoBoard::Task, int>;
  CardState GetCardState() const;

  // --- settings ---
  Ref<UIRewardLootbox> _box;  // a hidden template
  Ref<SceneObject> _rewardHorizontal, _rewardVertical, _rewardSlash, _rewardBackSlash;
  Ref<BingoCardReward> _rewardBingo;

  // --- state ---
  Widgets _rowsReward, _colsReward, _diagReward;
  Ref<SceneObject> _rewardFlySource;  // outlives the prize that was tapped
  std::set<std::string> _claims;      // reward types whose answers are outstanding
  CardState _paintedCardState;
};

}  // namespace zr
