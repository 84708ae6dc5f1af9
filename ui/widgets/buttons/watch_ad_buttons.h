#pragma once

#include "foundation/localization/label_localizator.h"
#include "schema/enumerations/ads.h"
#include "ui/widgets/buttons/watch_ad_action_button.h"

namespace zr {

// A button that repaints itself once a second.
class TickingAdButton : public Component {
 public:
  virtual void Repaint() = 0;
  void OnFrame() override;

 private:
  float _timer = 0;  // seconds since the last repaint
};

// Offers an ad that may be watched a number of times in each interval, and tells how long to wait after that. The
// reward itself is granted by the success action.
class WatchAdButton : public TickingAdButton {
 public:
  // An alternative action runs in place of the ad; the click action just before the ad.
  void Init(AdsManager::ShowFor showFor, AdsManager::OnAdSuccessShown onAdSuccessShown,
            std::function<void()> onAdAlternative = {}, std::function<void()> onClick = {});
  void UpdateAdPlacement();
  static bool IsOnCooldown(int attemptsLeft, int secondsToRefresh) {
    return secondsToRefresh > 0 && attemptsLeft < 1;
  }
  void Repaint() override;

  void OnStarted() override { _button->onClick.Add(this, &WatchAdButton::OnClick); }
  static void Describe(FieldTable& table);

 protected:
  bool RepaintAvailability();  // false while it cools down, and then the labels are written too
  void ShowMainText(const std::string& key);

  Ref<Label> _secondLabel;
  Ref<SceneObject> _activeIfHasAttempts;
  std::string _adBtnMainText = "WATCH";  // a text key

 private:
  void OnClick();

  // --- settings ---
  Ref<Button> _button;
  Ref<Label> _mainLabel;
  AdsManager::Placement _placement = AdsManager::Placement::None;
  std::string _adBtnTriesText;  // a text key; {0} is the attempts that are left
  std::string _adBtnRefreshTimeText;
  std::string _adBtnPrefixText = "<sprite=\"Atlas_for_tags\" name=\"icn_ads\"> ";
  Ref<SceneObject> _viewsCountHolder;
  Ref<FormatLabel> _viewsCountLabel;  // {0} views used, {1} allowed

  // --- state ---
  AdsManager::ShowFor _showFor = {};
  AdsManager::OnAdSuccessShown _onAdSuccessShown;
  std::function<void()> _onAdAlternative, _onClick;
  int _viewsLimit = 0;
};

// Speeds up the box in the selected slot, and tells by how much.
class WatchAdLootboxButton : public WatchAdButton {
 public:
  void Init(AdsManager::OnAdSuccessShown onAdSuccessShown, std::function<void()> onAdAlternative = {},
            std::function<void()> onClick = {}) {
    WatchAdButton::Init(AdsManager::ShowFor::LootboxSpeedup, std::move(onAdSuccessShown),
                        std::move(onAdAlternative), std::move(onClick));
  }
  void Repaint() override;
  static void Describe(FieldTable& table);

 private:
  std::string _adBtnMainOpenText = "OPEN NOW";  // a text key, for when one ad is enough
  Ref<Label> _showAdButtonTimer;
};

// Offers an ad whose reward the ad service claims itself, again and again after a pause.
class WatchAdLimitButton : public TickingAdButton {
 public:
  void Init(schema::AdsType type, std::function<void()> onAdShow, AdsManager::OnAdShown onAdShown,
            AdsManager::OnAdSuccessClaimed onAdSuccessClaimed);
  void Repaint() override;

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnClick();

  Ref<Button> _button;
  Ref<Label> _mainLabel;
  std::string _adBtnMainText = "WATCH";

  schema::AdsType _adsType = schema::AdsType::Garage;
  std::function<void()> _onAdShow;
  AdsManager::OnAdShown _onAdShown;
  AdsManager::OnAdSuccessClaimed _onAdSuccessClaimed;
  AdClickGuard _clicks;
};

}  // namespace zr
