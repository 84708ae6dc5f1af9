/*
 * Runs the menu's button for rewarded videos, from the wait to the collected reward. The widget's
 * Update reads the advert manager into the model, has the view repaint and sets the time of the
 * next update; between updates the view advances the wait by itself. A click plays a video, then
 * ShowRewards and ShowBonus open their screens in turn. _disableUpdate holds the regular updates
 * meanwhile, and Update releases them.
 */
#include "ui/screens/garage/buttons/garage_ads_widget.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/rewards/item_handlers.h"
#include "platform/core/world_state.h"
#include "services/ads/ads_manager.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<GarageAdsView>;
template struct Registered<GarageAdsWidget>;

namespace {

// It outlasts the widget, so that the ready effect plays once for each video.
struct GarageAdAvailability {
  // Whether a video was ready at the last repaint; false at first, so the first ready video plays
  // the effect.
  bool isNewAvailableAd = false;
};

}  // namespace

void GarageAdsViewModelHelper::UpdateModel(GarageAdsViewModel& model) {
  std::tie(model.reward, model.bonus) = AdsManager::GetAdReward(model.typeAd);
  model.bonusLocalization = CurrencyItemsHandler::LocalizeCurrency(model.bonus);
  UpdateProgress(model);
}

// Reads just the numbers and leaves the reward and the bonus as they are, which ShowRewards relies
// on.
void GarageAdsViewModelHelper::UpdateProgress(GarageAdsViewModel& model) {
  const AdsManager::Progress progress = AdsManager::GetProgressForNextTimeAdRewards(model.typeAd);
  // The flag makes the difference: false asks whether videos are left today, true whether one can
  // be watched now.
  model.isActive = AdsManager::CanGetAdReward(model.typeAd, false);
  model.isEnable = AdsManager::CanGetAdReward(model.typeAd, true);
  model.currentSeconds = progress.elapsed;
  model.totalSeconds = progress.needed;
  model.claimsRewards = progress.claims;
  model.countRewards = progress.allowed;
  // After 40 of 60 seconds, 20 are left.
  model.timeUpdate = std::chrono::seconds(progress.needed - progress.elapsed);
}

void GarageAdsView::Repaint(const GarageAdsViewModel& model) {
  if (model.isActive) {
    Object().SetActive(true);
    UpdateDayBar(model.claimsRewards, model.countRewards, false);
    RepaintReward(model);
  } else if (_firstRepaint) {
    // The day's videos were used up before the widget was first painted, so it vanishes without a
    // fade.
    Object().SetActive(false);
  } else if (Object().IsActive()) {
    // The last video was watched while the button was visible: the bar fills up first, then the
    // button fades out.
    UpdateDayBar(model.claimsRewards, model.countRewards, true);
  }
  // Cleared last, because UpdateDayBar still reads it to choose between setting the bar and
  // animating it.
  _firstRepaint = false;
}

void GarageAdsView::UpdateDayBar(int claims, int count, bool fade) {
  // Five videos need four separators. The maximum keeps a count of 0 from becoming a huge unsigned
  // number.
  const size_t separators = size_t(std::max(count - 1, 0));
  for (; _progressCells.size() > separators; _progressCells.pop_back()) Destroy(_progressCells.back());
  while (_progressCells.size() < separators) {
    _progressCells.push_back(Copy(_progressBarCell, _progressBarCell->Parent()));
    _progressCells.back()->SetActive(true);
  }
  // Two of five videos fill 0.4 of the bar; a count of 0 must not divide.
  const float fill = count > 0 ? Clamp01(float(claims) / float(count)) : 0;
  if (_firstRepaint) {
    _progressBarCounter->fillAmount = fill;
    return;
  }
  // Otherwise the old tween and the new one would both write the fill.
  _progressBarTweener.Kill();
  _progressBarTweener = Tween::Run(this, _progressBarCounter->fillAmount, fill, animationTimeProgressBar,
                                   [this](float amount) { _progressBarCounter->fillAmount = amount; })
                            .SetEase(Ease::Linear)
                            .OnComplete([this, fade] {
                              // The tween ends half a second later, and the widget may have been
                              // disabled by then.
                              if (fade && IsActiveAndEnabled()) StartRoutine(FadeOut());
                            });
}

Routine GarageAdsView::FadeOut() {
  _animation->Stop();
  _animation->Play(_animationFadeID);
  co_await RealSeconds(animationTimeFade);
  _animation->Stop();
  _animation->SetTime(0, _animationFadeID);  // It is whole again when tomorrow's videos bring it back.
  Object().SetActive(false);
}

void GarageAdsView::RepaintReward(const GarageAdsViewModel& model) {
  // The exchange stores the new reward and returns the old one, so the icon is set only on a
  // change. An empty reward leaves both the icon and the stored name alone.
  if (!model.reward.empty() && std::exchange(_cachedReward, model.reward) != model.reward)
    _reward->Set(model.reward);
  // Corrects the time that OnFrame has been adding up since the last repaint.
  _currentTime = float(model.currentSeconds);
  _totalTime = float(model.totalSeconds);
  if (!model.isEnable) {
    _animation->Stop();
    _fxReady->SetActive(false);
  } else if (!_animation->IsPlaying()) {
    _animation->Play(_animationReadyID);
  }
  // Plays the effect only when readiness goes from false to true. The exchange stands first so
  // that it runs on each repaint; behind the other condition, it would never store a false.
  if (!std::exchange(WorldState<GarageAdAvailability>().isNewAvailableAd, model.isEnable) && model.isEnable)
    _fxReady->SetActive(true);
}

void GarageAdsView::OnFrame() {
  _currentTime += Time::RealDelta();
  // The image shrinks as the wait passes: 15 of 60 seconds leave 0.75. Without a wait it is empty.
  _progressImage->fillAmount = _totalTime > 0 ? 1 - Clamp01(_currentTime / _totalTime) : 0;
}

void GarageAdsView::Describe(FieldTable& table) {
  using T = GarageAdsView;
  MenuButtonView::Describe(table);
  table.Field("reward", &T::_reward)
      .Field("progressImage", &T::_progressImage)
      .Field("fxReady", &T::_fxReady);
  table.Field("progressBarCounter", &T::_progressBarCounter).Field("progressBarCell", &T::_progressBarCell);
  table.Field("animation", &T::_animation).Field("animationReadyID", &T::_animationReadyID);
  table.Field("animationFadeID", &T::_animationFadeID);
}

void GarageAdsWidget::Setup() {
  View()->Init([this] { OnClick(); });
}

void GarageAdsWidget::OnFrame() {
  if (!_disableUpdate && Time::RealNow() > _nextUpdate) Update();
}

// The placement's status may arrive after the menu has opened, and that of a new day shortly after midnight. So the
// reward is read again too, and no pause is as long as the wait for tomorrow.
void GarageAdsWidget::Update() {
  // With 45 seconds left the next update comes after 10, with 4 left after 4, and with none left
  // after 1.
  constexpr int shortestPause = 1, longestPause = 10;  // seconds
  GarageAdsViewModel& model = ViewModel();
  ViewModelHelper().UpdateModel(model);
  View()->Repaint(model);
  _disableUpdate = false;
  _nextUpdate =
      Time::RealNow() + std::clamp(model.totalSeconds - model.currentSeconds, shortestPause, longestPause);
}

void GarageAdsWidget::OnClick() {
  // Asked afresh, since the model may be some seconds old. If the answer is no, Update runs first
  // so that the message names the current wait.
  if (!AdsManager::CanGetAdReward(ViewModel().typeAd, true)) {
    Update();
    const std::string wait = UITimer::GetFormatForTimer(ViewModel().timeUpdate, true);
    return NotificationService::Instance()->ShowMessage(Format(Localize(_adsRefreshLocalization), wait));
  }
  _disableUpdate = true;
  // However the video ends, the widget goes on; a reward that follows holds it again until it is collected.
  const auto onAdShown = [self = Ref(this)](const AdVideoResult&) {
    if (self) self->_disableUpdate = false;
  };
  const auto onClaimed = [self = Ref(this)](const Items& rewards, const Items& bonusRewards,
                                            AdsManager::Done done) {
    // Called before the check of self, so the claim is finished even if the widget is gone.
    done(nullptr);
    if (self) self->ShowRewards(rewards, bonusRewards);
  };
  AdsManager::PlayAdAndClaimRewards(ViewModel().typeAd, onAdShown, onClaimed);
}

void GarageAdsWidget::ShowRewards(const Items& rewards, const Items& bonusRewards) {
  // Set again, because onAdShown may already have released it.
  _disableUpdate = true;
  GarageAdsViewModel& model = ViewModel();
  GarageAdsViewModelHelper::UpdateProgress(model);
  // Counts the videos after this claim: with 5 of 5 watched it is 0, and the bonus screen then
  // speaks of tomorrow.
  const int remaining = model.countRewards - model.claimsRewards;
  if (rewards.empty()) return ShowBonus(bonusRewards, remaining < 1);
  RewardsScreen::Request request;
  request.rewards = rewards;
  // The bonus items are captured by value, since the references may no longer be valid when the
  // player collects.
  request.onCollect = [self = Ref(this), bonusRewards, remaining] {
    if (self) self->ShowBonus(bonusRewards, remaining < 1);
  };
  if (remaining > 0) {
    request.desc.additionalText =
        Format(Localize(_adsCollectMoreLocalization), remaining, model.bonusLocalization);
    // Still the bonus read by the last full update.
    request.desc.additionalCurrencyReward = model.bonus;
  }
  RewardsScreen::Open(std::move(request));
}

void GarageAdsWidget::ShowBonus(const Items& bonusRewards, bool isAllClaimed) {
  // With or without a bonus the chain ends in Update, which releases the hold and repaints the new
  // progress.
  if (bonusRewards.empty()) return Update();
  RewardsScreen::Request request;
  request.rewards = bonusRewards;
  request.onCollect = [self = Ref(this)] {
    if (self) self->Update();
  };
  if (isAllClaimed) request.desc.additionalText = Localize(_adsBackTomorrowLocalization);
  RewardsScreen::Open(std::move(request));
}

void GarageAdsWidget::Describe(FieldTable& table) {
  using T = GarageAdsWidget;
  BaseAutoInitWidget::Describe(table);
  table.Field("adsRefreshLocalization", &T::_adsRefreshLocalization);
  table.Field("adsCollectMoreLocalization", &T::_adsCollectMoreLocalization);
  table.Field("adsBackTomorrowLocalization", &T::_adsBackTomorrowLocalization);
}

}  // namespace zr
