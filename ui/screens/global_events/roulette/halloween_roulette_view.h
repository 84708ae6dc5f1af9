#pragma once

#include "schema/types/enumerations.h"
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
  // The controls of one roulette.
  struct Board {
    Ref<SceneObject> roulette;                   // holds the cells
    Ref<SceneObject> currency, lootbox, center;  // prototypes
    Ref<Button> btnHelp, btnDrawSingle, btnDrawMulti;
    Ref<Label> btnDrawMultiLabel, drawMultiPriceLabel, drawSinglePriceLabel;
    Color glowColor;
    std::string drawPriceText;
    Ring cells;

    static void Describe(FieldTable& table);
  };

  Board& BoardOf(schema::TRouletteType type) {
    return type == schema::TRouletteType::pumpkin ? _pumpkin : _ghost;
  }
  bool IsFree(schema::TRouletteType type) const;
  void FillCells(schema::TRouletteType type);
  void RepaintLabels(schema::TRouletteType type);

  Board _pumpkin, _ghost;
  IHalloweenRouletteController* _controller = nullptr;  // the seasonal event's, which outlives every screen
  Ref<BaseScreen> _halloweenScreen;
};

}  // namespace zr
