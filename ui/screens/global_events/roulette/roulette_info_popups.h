#pragma once

#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/seasonal_event_calls.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/reported_screens.h"

namespace zr {

class Button;
class IGlobalEventRoulette;
class IHalloweenRouletteController;
class Image;
class Label;
class UIThreeStars;

// One prize of a roulette's table, with its chance.
class HalloweenRoulettePopupRewardItem : public Component {
 public:
  void Repaint(const std::string& reward, double chancePercent, int stars);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
  Ref<Label> _label, _amount;
  Ref<SceneObject> _amountHolder;
  std::string _chanceText = "{0}%";
  Ref<UIThreeStars> _stars;
};

// What the info popups of both kinds of event share: the rules of one roulette, and its prizes from the last to the
// first.
template <class T>
class RouletteInfoPopup : public SimpleScreen<T> {
 public:
  // Text keys. The options take the draws within which a good prize and the best one come.
  struct Desc {
    std::string title, top1;
    std::string firstOption = "A good prize or better at least once in {0} spins";
    std::string secondOption = "The top prize at least once in {0} spins";
    std::string bottom = "Each spin has the chances above. A guarantee starts again when you win its prize.";
    static void Describe(FieldTable& table);
  };

  virtual void Repaint() = 0;

  void OnShow() override;
  void OnHide() override;
  static void Describe(FieldTable& table);

 protected:
  using Row = HalloweenRoulettePopupRewardItem;

  void RepaintTexts(const Desc& desc, int goodWindow, int bestWindow);
  void RepaintRows(const std::vector<std::string>& rewards, const std::vector<double>& chances);
  virtual Ref<Row> RowPrototype(const std::string& reward) const = 0;
  virtual int Stars(const std::string& reward) const = 0;

 private:
  std::vector<Ref<Button>> _closeBtns;
  Ref<Label> _titleLabel, _top1Label, _firstOptionLabel, _secondOptionLabel, _bottomLabel;
  std::vector<Ref<Row>> _itemsCache;
};

class GlobalEventRouletteInfoPopup : public RouletteInfoPopup<GlobalEventRouletteInfoPopup> {
 public:
  static Ref<GlobalEventRouletteInfoPopup> Open(
      int rouletteIndex);  // of the first running event; null without one
  void Repaint() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Row> RowPrototype(const std::string& reward) const override;
  int Stars(const std::string& reward) const override;

  Ref<Row> _rewardCurrencyItemProto, _rewardEventCurrencyItemProto, _rewardLootboxItemProto;
  std::vector<Desc> _descriptions;  // one for each roulette

  std::shared_ptr<IGlobalEventRoulette> _controller;
  int _rouletteIndex = 0;
};

class HalloweenRouletteInfoPopup : public RouletteInfoPopup<HalloweenRouletteInfoPopup>,
                                   public IActiveGameEventScreen {
 public:
  static void Open(schema::TRouletteType type);
  void OnShow() override;
  void Repaint() override;
  std::string ActiveGameEvent() const override { return "Halloween"; }
  static void Describe(FieldTable& table);

 private:
  Ref<Row> RowPrototype(const std::string&) const override { return _rewardItemProto; }
  int Stars(const std::string& reward) const override;

  Ref<Row> _rewardItemProto;
  Desc _descPumpkin, _descGhost;

  schema::TRouletteType _rouletteType = {};
  const IHalloweenRouletteController* _controller = nullptr;  // outlives every screen
};

}  // namespace zr
