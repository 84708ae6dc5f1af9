#pragma once

#include "ui/screens/global_events/bingo/bingo_view.h"

namespace zr {

class HalloweenBingoTaskCell;
class UIBingoTaskCell;
class UniqueGlobalEvent;

// The bingo tab of the global event's hub. While it is shown it updates the board in every frame, so that tasks finish
// and the day turns before the player's eyes.
class UIGlobalEventBingo : public BingoView {
 public:
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { Release(); }
  static void Describe(FieldTable& table);

 private:
  void UpdateEvent();
  void Release();
  void OnClickCell(int index);
  void GECollectReward(const BingoLineReward& reward, Ref<SceneObject> icon, std::function<void()> followUp,
                       const std::string& analyticsId);

  Ref<BingoBoard> Board() const override;
  void CreateTaskCells() override;
  void UpdateTaskCells() override;
  Ref<UIRewardCurrency> CurrencyTemplate(const std::string& id) const override;
  const char* UnknownRewardText() const override {
    return "Unknown bingo reward type: {0}, id: {1}, count: {2}";
  }
  void CollectReward(const BingoLineReward& reward, Ref<SceneObject> icon,
                     const std::string& analyticsId) override;

  // Hidden templates.
  Ref<UIBingoTaskCell> _templateTaskCell;
  Ref<UIRewardCurrency> _currencyBase, _currencyEvent;

  Ref<UniqueGlobalEvent> _event;
};

// The bingo tab of the seasonal event. A tap on a cell only shows its lines.
class HalloweenBingoTab : public BingoView {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnClickCell(int index);

  Ref<BingoBoard> Board() const override;
  void CreateTaskCells() override;
  void UpdateTaskCells() override;
  Ref<UIRewardCurrency> CurrencyTemplate(const std::string&) const override { return _currency; }
  const char* UnknownRewardText() const override {
    return "Unknown halloween reward type: {0}, id: {1}, count: {2}";
  }
  void CollectReward(const BingoLineReward& reward, Ref<SceneObject> icon,
                     const std::string& analyticsId) override;

  // Hidden templates.
  Ref<HalloweenBingoTaskCell> _templateTaskCell;
  Ref<UIRewardCurrency> _currency;
};

}  // namespace zr
