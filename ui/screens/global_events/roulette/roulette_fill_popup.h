#pragma once

#include <memory>
#include <string>
#include <vector>

#include "meta/global_events/roulette/roulette_prizes.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class GlobalEventRouletteCurrencyView;
class IGlobalEventRoulette;
class Image;
class Label;

// Explains a roulette's guarantees. Its left side counts the draws to the next guaranteed prize, and its right side
// shows the good and the best prize in turn.
class GlobalEventRouletteFillPopup : public SimpleScreen<GlobalEventRouletteFillPopup> {
 public:
  struct FilledImage {
    Ref<SceneObject> root;
    Ref<Image> fillSolid, fillImage;  // up to the next guarantee, and up to now
    static void Describe(FieldTable& table);
  };
  struct Data {
    Ref<Label> counterLabel;
    std::string counterText = "{0}/{1}";  // a text key
    Ref<GlobalEventRouletteCurrencyView> reward;
    std::vector<FilledImage> images;  // one for each roulette
    static void Describe(FieldTable& table);
  };

  static void Open(int rouletteIndex);  // of the first running event
  void Repaint();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  static constexpr const char *RoulettePopUp_50 = "RoulettePopUp_50",
                              *RoulettePopUp_100 = "RoulettePopUp_100";

  void RepaintRightSide();
  void RepaintLeftSide();
  const FilledImage& ShowImage(const Data& side) const;
  Routine Showcase();

  // --- settings ---
  std::vector<Ref<Button>> _closeButtons;
  Ref<Label> _nextPrizeLabel;
  std::string _nextPrizeText = "Spins until a guaranteed prize: {0}";  // a text key
  Data _nextReward, _maxReward;
  Ref<Animator> _anim;

  // --- state ---
  std::shared_ptr<IGlobalEventRoulette> _controller;
  int _rouletteIndex = 0;
  RouletteCell _bestCell, _goodCell;
  Routine _showcase;
};

}  // namespace zr
