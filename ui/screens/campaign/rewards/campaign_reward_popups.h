/*
 * Opens one popup for a reward, fills a view model from it and leads its button back to the code
 * that asked for the popup. Open stores the reward and the callback in the screen. When the screen
 * is shown or enabled, UpdateView has the helper turn them into the model, and RepaintAsync hands
 * that model to the view. The chapter and the tier variant share this path and differ in view,
 * model and helper.
 */
#pragma once

#include <functional>
#include <string>

#include "platform/canvas/quick_taps.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/campaign/rewards/campaign_reward_sequence.h"

// The popups that announce one claimable reward of a chapter or of a tier. Their button closes them and then claims.
namespace zr {

class Button;
class FormatLabel;
class Image;
class UICarSlot;
class UIRewardCarPart;
class UIRewardCurrency;

struct CampaignRewardViewModel : ScreenViewModel {
  std::function<void()> onClaim;
  std::string reward;
  DropType dropItemType = {};
  schema::CampaignProgressRewardType rewardType = {};
  bool isSkin = false;
};

struct CampaignChapterRewardViewModel : CampaignRewardViewModel {
  bool isStarReward = false;
  // The sequence passes 0 for a completed chapter. Star, hidden object and trick rewards bring the
  // count that was to be reached.
  int taskTargetCount = 0;
};

struct CampaignTierRewardViewModel : CampaignRewardViewModel {
  schema::CarTier carTier = schema::CarTier::None;
  int tierProgressPercent = 0;
};

struct CampaignChapterRewardViewModelHelper {
  static void UpdateModel(CampaignChapterRewardViewModel& model,
                          const CampaignRewardSequence::HotReward& reward, std::function<void()> onClaim);
};

struct CampaignTierRewardViewModelHelper {
  static void UpdateModel(CampaignTierRewardViewModel& model, const CampaignRewardSequence::HotReward& reward,
                          std::function<void()> onClaim);
  static int GetTierTargetProgress(schema::CampaignProgressRewardType rewardType);  // percent
};

// What both views show: the reward on its background, and the button.
class CampaignRewardView : public Component {
 public:
  void OnClaimPressed();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  void RepaintReward(const CampaignRewardViewModel& model);

 private:
  Ref<SceneObject> _backgroundCar, _backgroundResource;
  Ref<Button> _buttonClaim;
  Ref<UIRewardCurrency> _currencyHolder;
  Ref<UIRewardCarPart> _carPartsHolder;
  Ref<SceneObject> _carStateHolder, _skinLabel;
  Ref<UICarSlot> _carSlot;

  std::function<void()> _onClaim;
};

class CampaignChapterRewardView : public CampaignRewardView {
 public:
  void Init() { _isInitialized = true; }
  void Reset() { _isInitialized = false; }
  bool IsInitialized() const { return _isInitialized; }
  void Repaint(const CampaignChapterRewardViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _subtitleChapterComplete, _subtitleTaskComplete;
  Ref<FormatLabel> _subtitleTaskLabel;  // {0} is the count that was reached
  Ref<SceneObject> _subtitleTaskIconStar, _subtitleTaskIconHidden, _subtitleTaskIconTrick;

  bool _isInitialized = false;
};

class CampaignTierRewardView : public CampaignRewardView {
 public:
  void Repaint(const CampaignTierRewardViewModel& model);
  static std::string GetTierName(schema::CarTier tier);
  Color GetTierColor(schema::CarTier tier) const;

  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _tierDifficultyLabel;  // {0} the tier's name, {1} the percent
  Ref<Image> _tierDifficultyImage;
  Color _easyTierColor, _mediumTierColor, _hardTierColor, _expertTierColor, _legendTierColor;
};

// Popup is the derived class itself, so GetScreen finds the right screen and Open returns its
// exact type. ModelHelper needs a static UpdateModel that takes the model, the reward and a
// callback.
template <class Popup, class View, class Model, class ModelHelper>
class CampaignRewardPopup : public SimpleScreen<Popup> {
 public:
  // `followsClaim`: quick taps on the "Claim" before go on here.
  static Ref<Popup> Open(const CampaignRewardSequence::HotReward& hotReward, std::function<void()> onClaim,
                         bool followsClaim = false) {
    const Ref<Popup> popup = ScreenController::Instance().GetScreen<Popup>();
    // Both members must be set before OpenAsync, because OnShow builds the model from them.
    popup->_hotReward = hotReward;
    popup->_onClaim = std::move(onClaim);
    return SimpleScreen<Popup>::OpenAsync(followsClaim ? &QuickTaps::GoOn : nullptr);
  }

  void OnClaim() {
    // Taking the callback out of the member makes the claim happen once: if the back key follows a
    // tap on the button, the second call finds an empty function and only closes. The local copy
    // also stays intact if the callback opens this popup anew and sets the member.
    const std::function<void()> onClaim = std::exchange(_onClaim, {});
    SimpleScreen<Popup>::Close();
    if (onClaim) onClaim();
  }

  // As the only button: a reward that is merely closed would be missing for the next chapter, a car above all.
  void HandleBackPressed(std::function<void()> onComplete) override {
    OnClaim();
    // Runs after the claim has been started, not after it has been answered, and may be empty.
    if (onComplete) onComplete();
  }

  using BaseScreen::OnShow;
  void OnShow() override { UpdateView(); }
  void OnEnabled() override {
    if (this->IsRepaint()) return;
    // The model must be filled before the repaint starts, since RepaintAsync only reads it.
    UpdateView();
    this->StartRepaintAsync();
  }
  IScreenEntityViewModel* GetViewModel() override { return &_model; }
  Routine RepaintAsync() override { co_return _view->Repaint(_model); }
  static void Describe(FieldTable& table) {
    BaseScreen::Describe(table);
    table.Field("view", &CampaignRewardPopup::_view);
  }

 protected:
  virtual void UpdateView() {
    // The model gets a way into OnClaim rather than _onClaim itself, so that the button and the
    // back key share its protection against a second claim.
    ModelHelper::UpdateModel(_model, _hotReward, [this] { OnClaim(); });
  }

  Ref<View> _view;

 private:
  // A copy, but its status still points into the sequence that opened the popup and is valid only
  // as long as that sequence.
  CampaignRewardSequence::HotReward _hotReward;
  std::function<void()> _onClaim;
  Model _model;
};

class CampaignChapterRewardPopup
    : public CampaignRewardPopup<CampaignChapterRewardPopup, CampaignChapterRewardView,
                                 CampaignChapterRewardViewModel, CampaignChapterRewardViewModelHelper> {
 public:
  void OnDisabled() override;

 private:
  void UpdateView() override;
};

class CampaignTierRewardPopup
    : public CampaignRewardPopup<CampaignTierRewardPopup, CampaignTierRewardView, CampaignTierRewardViewModel,
                                 CampaignTierRewardViewModelHelper> {};

}  // namespace zr
