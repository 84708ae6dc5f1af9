#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/screens/race_pass/popups/season_sale_popup.h"

namespace zr {

class Button;
class UIItemCost;
class UIViewPager;

enum class BuySeasonPass { Standart, VIP, UpgradeVip };

struct SeasonsPopupModel : ScreenViewModel {
  std::vector<std::string> sprites;
  bool buyState = false;  // the player has a pass already
};

struct SeasonsPopupHelper {
  static void UpdateModel(SeasonsPopupModel& model);
};

class SeasonsPopupView : public Component {
 public:
  void Init(const std::function<void(BuySeasonPass)>& onBuy, std::function<void()> onInfo,
            const std::function<void()>& onClose);
  void Repaint(const SeasonsPopupModel& model);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Button>> _close;
  Ref<Button> _buyStandard, _buyVIP, _buyUpVIP, _seasonPopupInfo;
  Ref<SceneObject> _buyStateDefault, _buyStateOnlyVIP;
  Ref<UIItemCost> _buyStandart, _buyVIPCost, _buyUpVIPCost;
  Ref<UIItemCost> _buyVIPCost2;  // beside the upgrade's price, for comparison
  Ref<UIViewPager> _viewPager;
};

// Sells the season's pass, its VIP form, and the upgrade from the one to the other.
class SeasonsPopupScreen : public SeasonSalePopup<SeasonsPopupScreen> {
 public:
  static void Open(std::function<void()> onBuy);
  static void Open() { OpenAsync(); }  // keeps the last callback

  using SimpleScreen::OnShow;
  void OnShow() override;
  Routine RepaintAsync() override;
  IScreenEntityViewModel* GetViewModel() override { return &_viewModel; }
  static void Describe(FieldTable& table);

 private:
  void Buy(BuySeasonPass tier);

  Ref<SeasonsPopupView> _popupView;
  SeasonsPopupModel _viewModel;
  std::function<void()> _onBuy;
  bool _isPaying = false;
};

}  // namespace zr
