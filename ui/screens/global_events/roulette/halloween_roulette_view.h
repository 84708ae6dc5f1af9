#pragma once

#include <map>

#include "schema/enumerations/seasonal_event_calls.h"
#include "ui/screens/global_events/roulette/roulette_view.h"

namespace zr {

class BaseScreen;
class Button;
class IHalloweenRouletteController;
class Label;

// The seasonal event's roulette tab, with the pumpkin and the ghost roulette.
class HalloweenRouletteView : public RouletteView {
 public:
  void Repaint();
  // Without enough tickets it leads to the shop tab.
  void Draw(schema::TRouletteType type, schema::TDrawAttemptType attempt);
  Routine PlayRouletteAnimation(schema::TRouletteType type, Prizes prizes, std::function<void()> completion);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // The fields of one of the two roulettes.
  struct Board {
    Ref<SceneObject> holder, currency, lootbox, center;
    Ref<Button> btnHelp, btnDrawSingle, btnDrawMulti;
    Ref<Label> btnDrawMultiLabel, drawMultiPriceLabel, drawSinglePriceLabel;
    Color glowColor;
    std::string drawPriceText;
    Ring& cells;
  };

  Board BoardOf(schema::TRouletteType type);
  bool IsFree(schema::TRouletteType type) const;
  void FillCells(schema::TRouletteType type);
  void RepaintLabels(schema::TRouletteType type);

  // --- settings ---
  Ref<SceneObject> _pumpkinRoulette, _ghostRoulette;                                  // hold the cells
  Ref<SceneObject> _pCurrency, _pLootbox, _pCenter, _gCurrency, _gLootbox, _gCenter;  // prototypes
  Ref<Button> _btnHelpPumpkin, _btnDrawSinglePumpkin, _btnDrawMultiPumpkin;
  Ref<Button> _btnHelpGhost, _btnDrawSingleGhost, _btnDrawMultiGhost;
  Ref<Label> _btnDrawMultiPumpkinLabel, _drawMultiPumpkinPriceLabel, _drawSinglePumpkinPriceLabel;
  Ref<Label> _btnDrawMultiGhostLabel, _drawMultiGhostPriceLabel, _drawSingleGhostPriceLabel;
  Color _glowPumpkinColor, _glowGhostColor;
  std::string _drawPumpkinPriceText, _drawGhostPriceText;

  // --- state ---
  Ring _pumpkinCells, _ghostCells;
  std::map<schema::TRouletteType, int> _seenBestCounts;  // of the draws since the best prize, when last shown
  IHalloweenRouletteController* _controller = nullptr;   // the seasonal event's, which outlives every screen
  Ref<BaseScreen> _halloweenScreen;
};

}  // namespace zr
