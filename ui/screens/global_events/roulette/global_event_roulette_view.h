#pragma once

#include "ui/screens/global_events/roulette/roulette_view.h"

namespace zr {

class Button;
class IGlobalEventRoulette;
class IGlobalEventRouletteController;
class Label;

// That roulette of the first running event; null when there is none.
std::shared_ptr<IGlobalEventRoulette> RunningEventRoulette(int index);

// One of the two boards on a global event's roulette tab, with its buttons. Without settings for it, it stays empty.
class GlobalEventRouletteView : public RouletteView {
 public:
  static std::string GetRouletteName(int index);  // for analytics

  void Repaint();
  void DrawSingle() { Draw(1); }
  void DrawMulti();
  void Draw(int ticketsToUse);  // without enough tickets it leads to the shop tab
  void ShowHelp();
  Routine PlayRouletteAnimation(Prizes prizes, std::function<void()> completion);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void FillCells();
  void RepaintLabels();
  // Runs on the shared host, because the reward screens hide the tab.
  static Routine ShowPrizes(Prizes prizes, Prizes uncommon, std::function<void()> onCollect);

  // --- settings ---
  int _rouletteIndex = 0;
  Ref<SceneObject> _cellsRoot;
  Ref<SceneObject> _currencyCellProto, _eventCurrencyCellProto, _lootboxCellProto, _centerCellProto;
  Ref<Button> _btnHelp, _btnDrawSingle, _btnDrawMulti;
  Ref<Label> _btnDrawMultiLabel, _drawMultiPriceLabel, _drawSinglePriceLabel;
  Color _glowColor;
  std::string _drawPriceText = "<color=#{1}>{0}</color>";

  // --- state ---
  IGlobalEventRouletteController* _rouletteController = nullptr;  // dies with its event; only read on showing
  std::shared_ptr<IGlobalEventRoulette> _controller;
  Ring _cells;
};

}  // namespace zr
