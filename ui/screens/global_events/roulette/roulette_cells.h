#pragma once

#include <memory>
#include <string>

#include "meta/global_events/roulette/halloween_roulette_controller.h"
#include "platform/animation/tween.h"
#include "platform/maths/curve.h"
#include "platform/scene/object.h"

// The cells of a roulette's board, for global events and for the seasonal one. The seasonal cells point to that event's
// controller, which outlives every screen.
namespace zr {

class Button;
class IGlobalEventRoulette;
class Image;
class Label;
class UIIconCurrency;
class UIIconLootbox;
class UIThreeStars;

// The flash of an outer cell when the light passes it.
class HalloweenRouletteCellGlow : public Component {
 public:
  void SparkAnim();
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _glowImg;
  Ref<SceneObject> _glowAnimation;  // plays its clip whenever it is switched on
  Tween _tween;  // A fade of the picture. The spin starts none, because the clip does the flashing.
};

// An amount of a currency, with one star for a good prize and three for the best.
class GlobalEventRouletteCurrencyView : public Component {
 public:
  void Repaint(const RouletteCell& cell) { Repaint(cell.reward, cell.cellRarity); }
  void Repaint(const std::string& rewardId, RouletteCell::Rarity rarity);
  static void Describe(FieldTable& table);

 private:
  virtual const char* InvalidItemError() const { return "Roulette currency invalid item"; }

  Ref<UIThreeStars> _stars;
  int _goodStarIndex = 1;
  Ref<UIIconCurrency> _currency;
};

class HalloweenRouletteCurrencyView : public GlobalEventRouletteCurrencyView {
 public:
  void Repaint(const RouletteCell& cell, const IHalloweenRouletteController& controller);

 private:
  const char* InvalidItemError() const override { return "Halloween roulette currency invalid item"; }

  const IHalloweenRouletteController* _controller = nullptr;
};

class RouletteLootboxView : public Component {
 public:
  static void Describe(FieldTable& table);

 protected:
  void Show(const RouletteCell& cell);

 private:
  Ref<UIIconLootbox> _lootboxIcon;
};

class GlobalEventRouletteLootboxView : public RouletteLootboxView {
 public:
  void Repaint(const RouletteCell& cell, std::shared_ptr<IGlobalEventRoulette> roulette);

 private:
  std::shared_ptr<IGlobalEventRoulette> _controller;
};

class HalloweenRouletteLootboxView : public RouletteLootboxView {
 public:
  void Repaint(const RouletteCell& cell, const IHalloweenRouletteController& controller);

 private:
  const IHalloweenRouletteController* _controller = nullptr;
};

// The centre of a board: how near the guaranteed best prize is.
class RouletteCenterView : public Component {
 public:
  static void Describe(FieldTable& table);

 protected:
  void Show(int current, int max, int shownMax);
  void Fill(float attempts, int max);

  int _prevAttemptsCount = 0;  // what the bar showed last

 private:
  Ref<Image> _progress;
  Ref<Label> _countLabel;
  std::string _countText = "{0}/{1}";
  float _fillSpeed = 0;                      // only stored
  Curve _curve = Curve::Linear(0, 0, 1, 1);  // from the share of the draws to the fill
};

// A tap on it explains the guarantees.
class GlobalEventRouletteCenterView : public RouletteCenterView {
 public:
  void Init(std::shared_ptr<IGlobalEventRoulette> roulette, int rouletteIndex);
  void Repaint();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _fx;  // shown while the best prize is near
  Ref<Button> _btn;

  std::shared_ptr<IGlobalEventRoulette> _controller;
  int _rouletteIndex = 0;
};

class HalloweenRouletteCenterView : public RouletteCenterView {
 public:
  // The bar moves from the count that the player saw last to the one of now.
  void Init(IHalloweenRouletteController::RouletteCell cell, const IHalloweenRouletteController& controller,
            int lastSeenCount);
  void Repaint();

 private:
  const IHalloweenRouletteController* _controller = nullptr;
  IHalloweenRouletteController::RouletteCell _cell;
};

}  // namespace zr
