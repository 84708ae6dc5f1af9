#pragma once

#include <functional>
#include <string>

#include "ui/framework/widgets/base_widget.h"

namespace zr {

class Button;
class FormatLabel;
class LayoutElement;
class UITimer;

// Every amount is one of Coin.
struct ShopDailyVaziruruViewModel : WidgetViewModel {
  enum class Status { NotBought, Ready, Claimed };

  int dailyRewardVaziruru = 0;
  int currentRewardVaziruru = 0;  // of all days that wait to be claimed
  int dailyRewardVaziruruTotal = 0;
  int countDays = 0;
  int secToClaim = 0, secToExpiration = 0;  // only while the delivery runs
  Status status = Status::NotBought;
};

class ShopDailyVaziruruViewModelHelper : public WidgetViewModelHelper<ShopDailyVaziruruViewModel> {
 public:
  void UpdateModel(ShopDailyVaziruruViewModel& model) override;
};

class ShopDailyVaziruruView : public WidgetViewOf<ShopDailyVaziruruViewModel> {
 public:
  void Init(std::function<void()> onClaim, std::function<void()> onInfoPopup,
            const std::function<void()>& onTimerEnd);
  void Repaint(const ShopDailyVaziruruViewModel& model) override;
  SceneObject& ChromerPoint() const;  // from where the claimed amount flies

  static void Describe(FieldTable& table);

 private:
  Ref<Button> _claimButton, _infoPopupButton;
  Ref<UITimer> _remainingTimer;
  Ref<FormatLabel> _getVaziruruByDaysText, _totalAmountText, _rewardText;
  Ref<SceneObject> _notBoughtStatus, _claimStatus;
  Ref<UITimer> _nextRewardTimer;
};

// The offer that delivers Coin every day, beside the packs of that currency. Its button takes the offer, and from then
// on claims the days that have passed. The section is wider while the offer is there.
class ShopDailyVaziruruWidget
    : public BaseAutoInitWidget<ShopDailyVaziruruViewModel, ShopDailyVaziruruViewModelHelper,
                                ShopDailyVaziruruView> {
 public:
  void Setup() override;
  void OnClaim();
  void OnInfoPopup();
  void UpdateExpand();
  void UpdateExpandDelayed();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void TakeOffer();
  void ClaimReward();
  Routine UpdateExpandAfterPause();

  // --- settings ---
  Ref<LayoutElement> _content;
  float _foldWidth = 1280, _expandWidth = 1760;  // canvas units
  // Text keys.
  std::string _titlePopupLocale = "Daily Delivery";
  std::string _descriptionPopupLocale =
      "You get {0} Glintgold every day for {1} days. What you miss waits for you here.";
  std::string _okPopupLocale = "OK";

  // --- state ---
  bool _isAsking = false;  // a call is on its way
};

}  // namespace zr
