#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

class Button;
class CarRankView;
class FormatLabel;
class Label;
class TooltipRankView;
class UICarParameterView;
class UICarSlot;
class UICarStarsView;
class UIComplexPriceView;
class UIStarsView;
class UpgradeScreen;
struct UpgradeScreenViewModel;

// The upgrade screen's controls. Of the buttons for a level it shows the one that applies.
class UpgradeScreenView : public Component {
 public:
  void Init(UpgradeScreen& screen);  // binds the buttons to it
  void Repaint(const UpgradeScreenViewModel& model);

  static void Describe(FieldTable& table);

 private:
  void RepaintParameters(const UpgradeScreenViewModel& model);
  void RepaintUpgradePanel(const UpgradeScreenViewModel& model);
  void SetButton(const UpgradeScreenViewModel& model);
  std::string LockReason(schema::CarBaseId car) const;

  Ref<CarRankView> _rankView;
  Ref<TooltipRankView> _tooltipRankView;
  Ref<UICarStarsView> _carStarsView;
  Ref<UICarSlot> _carSlot;
  std::vector<Ref<UICarParameterView>> _parameters;
  Ref<SceneObject> _upgradePanel, _fullyImprovedHolder, _levelToggle;
  Ref<UIComplexPriceView> _levelPriceView;
  Ref<UIStarsView> _upgradeStars;
  Ref<FormatLabel> _starsUpgradePriceLabel;
  Ref<Button> _starsUpgradePriceButton;
  Color _canUpgradeStarColor, _canNotUpgradeStarColor;
  Ref<Button> _enhancementBtn, _skinsBtn, _selectBtn, _upgradeLevelBtn, _confirmLevelupBtn, _wayToEarnBtn,
      _getBtn, _starUpBtn;
  Ref<Button> _upgradeStarsBtn, _confirmStarupBtn;  // never shown: a star goes through the popup

  // Why a car can't race that the player doesn't own. The texts of events get the event's name.
  Ref<Label> _lockReasonLabel;
  std::string _fromBoxesText, _currentUniqueEventText, _pastUniqueEventText;

  Ref<UpgradeScreen> _screen;
};

}  // namespace zr
