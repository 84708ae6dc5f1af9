#pragma once

#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "platform/animation/tween.h"
#include "schema/enumerations/ads.h"
#include "ui/screens/garage/buttons/menu_button.h"

namespace zr {

class UIIconCurrency;

struct GarageAdsViewModel : WidgetViewModel {
  schema::AdsType typeAd = schema::AdsType::Garage;
  bool isActive = false;                     // videos are left today
  bool isEnable = false;                     // and one can be watched now
  int currentSeconds = 0, totalSeconds = 0;  // of the wait for the next one
  int claimsRewards = 0, countRewards = 0;   // videos watched and allowed today
  std::string reward, bonus;                 // reward items; the bonus follows the day's last video
  std::string bonusLocalization;
  TimeSpan timeUpdate{};  // left to wait
};

struct GarageAdsViewModelHelper : WidgetViewModelHelper<GarageAdsViewModel> {
  void UpdateModel(GarageAdsViewModel& model) override;
  static void UpdateProgress(GarageAdsViewModel& model);
};

class GarageAdsView : public MenuButtonView<GarageAdsViewModel> {
 public:
  static constexpr float animationTimeProgressBar = 0.5f, animationTimeFade = 1;  // seconds

  void Repaint(const GarageAdsViewModel& model) override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void UpdateDayBar(int claims, int count, bool fade);
  void RepaintReward(const GarageAdsViewModel& model);
  Routine FadeOut();

  // --- settings ---
  Ref<UIIconCurrency> _reward;
  Ref<Image> _progressImage;       // the wait
  Ref<Image> _progressBarCounter;  // the day
  Ref<SceneObject> _progressBarCell;
  Ref<SceneObject> _fxReady;
  Ref<ClipPlayer> _animation;
  std::string _animationReadyID = "AdRewardReady", _animationFadeID = "AdRewardFadeOut";

  std::vector<Ref<SceneObject>> _progressCells;
  float _currentTime = 0, _totalTime = 0;  // seconds
  bool _firstRepaint = true;
  Tween _progressBarTweener;
  std::string _cachedReward;
};

// The main menu's rewarded video: a few a day with a wait between them, and a bonus for watching all.
class GarageAdsWidget
    : public BaseAutoInitWidget<GarageAdsViewModel, GarageAdsViewModelHelper, GarageAdsView> {
 public:
  void Setup() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  using Items = std::vector<std::string>;

  void Update();
  void OnClick();
  void ShowRewards(const Items& rewards, const Items& bonusRewards);
  void ShowBonus(const Items& bonusRewards, bool isAllClaimed);

  // --- settings: keys of the text table ---
  std::string _adsRefreshLocalization = "Next break: {0}";
  std::string _adsCollectMoreLocalization = "Breaks left until your bonus of {1}: {0}";
  std::string _adsBackTomorrowLocalization = "Come back tomorrow for more!";

  double _nextUpdate = 0;       // real time
  bool _disableUpdate = false;  // from the start of a video until its rewards are collected
};

}  // namespace zr
