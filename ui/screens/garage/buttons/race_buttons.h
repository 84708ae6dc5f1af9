/*
 * Declares the view models, helpers, views and widgets of the garage's race buttons. Each widget
 * ties the other three together through its base class: the helper writes the model, the view
 * paints it, the widget supplies the actions. The leagues split their view into a locked and an
 * unlocked half that read one model, while the challenges keep both buttons in a single view and
 * report taps through an observer. The play button's model also carries what a tap must do with
 * the rotation.
 */
#pragma once

#include <string>
#include <vector>

#include "foundation/localization/label_localizator.h"
#include "foundation/upward/features.h"
#include "ui/features/feature_handlers.h"
#include "ui/screens/garage/buttons/menu_button.h"

// The main menu's ways to a race: the campaign, the leagues, the challenges, and the play button that chooses among them.

namespace zr {

// Forward declarations suffice here because the views hold these types through Ref; the source
// file includes the full ones.
class UICampaignComplexityLabel;
class UITimer;
class UnitedRewards;

// --- the campaign: the stars towards its next tier, here called a block ---

struct CampaignButtonViewModel : WidgetViewModel {
  // Belongs to the last unlocked tier, whereas the progress, the stars and the second icon belong
  // to the tier after it.
  Color highestUnlockedBlockColor;
  std::string highestUnlockedBlockComplexityIcon, nextBlockComplexityIcon;
  // May exceed 1 when the player has more stars than the tier needs; the view clamps it.
  float nextBlockProgress = 0;
  // Says that a locked tier remains, not that its stars have been reached. The fields about the
  // next block have a meaning only while this is true.
  bool canUnlockNextBlock = false;
  int starsCount = 0, starsToUnlockNextBlock = 0;
  int backgroundImageIndex = 0;  // 1 to 5, drawn once in a run of the program
  int notificationsCount = 0;
};

struct CampaignButtonViewModelHelper : WidgetViewModelHelper<CampaignButtonViewModel> {
  void UpdateModel(CampaignButtonViewModel& model) override;
};

class CampaignButtonView : public MenuButtonView<CampaignButtonViewModel> {
 public:
  void Repaint(const CampaignButtonViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<UICampaignComplexityLabel> _complexityLabel;
  Ref<SceneObject> _progressBarContainer;
  Ref<Image> _progressBarImage, _backgroundImage;
  Ref<Label> _starsCountText;
  std::vector<Ref<Image>> _tintedImages;              // in the colour of the block
  std::vector<std::string> _chapterBackgroundImages;  // names of the campaign's small backgrounds
};

// A race may be counted while the garage is open.
class CampaignButtonWidget : public BaseAutoUpdateWidget<CampaignButtonViewModel,
                                                         CampaignButtonViewModelHelper, CampaignButtonView> {
 public:
  void Setup() override;
};

// --- the leagues ---

struct LeaguesButtonViewModel : WidgetViewModel {
  bool isUnlocked = false;
  // The first is the short label on the locked button, the second the message shown when a tap
  // comes too early.
  std::string lockedText, lockedNotificationText;
  // Chooses between the two parts of the unlocked button: the bar while false, the countdown once
  // true.
  bool isCollectedProgressReward = false;
  float progress = 0;  // towards the day's reward
  std::string progressReward;
  // Never negative, and shown only after the reward has been collected.
  int nextRewardTimeLeft = 0;  // seconds
  // Stands for rewards waiting in the league slots, while the count below is 1 for an uncollected
  // progress reward and otherwise 0.
  bool hasAnyNewNotification = false;
  int regularNotificationCount = 0;
};

struct LeaguesButtonViewModelHelper : WidgetViewModelHelper<LeaguesButtonViewModel> {
  // Empty until the widget's Setup copies its own strings in; an update before that would give
  // empty locked texts.
  std::string lockedFormatText, lockedFormatNotificationText;

  void UpdateModel(LeaguesButtonViewModel& model) override;
};

// A plain component without a model of its own; the unlocked view passes it the two values it
// needs, and only while the bar shows.
class LeaguesButtonProgressView : public Component {
 public:
  void Repaint(float progress, const std::string& reward);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _barImage;
  Ref<UnitedRewards> _uiReward;
};

// Inherits a button and a badge separate from those of the locked half, so each half can show or
// hide its own.
class LeaguesButtonUnlockedView : public MenuButtonView<LeaguesButtonViewModel> {
 public:
  void Repaint(const LeaguesButtonViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<LeaguesButtonProgressView> _progressView;
  Ref<UITimer> _nextLeagueUiTimer;
};

class LeaguesButtonLockedView : public MenuButtonView<LeaguesButtonViewModel> {
 public:
  void Repaint(const LeaguesButtonViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _lockedLabel;
};

// Has no button itself and so doesn't derive from MenuButtonView; it passes both the actions and
// the model on to its halves.
class LeaguesButtonView : public WidgetViewOf<LeaguesButtonViewModel> {
 public:
  void Init(std::function<void()> onClick, std::function<void()> onClickLocked);
  void Repaint(const LeaguesButtonViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<LeaguesButtonUnlockedView> _unlockedView;
  Ref<LeaguesButtonLockedView> _lockedView;
};

class LeaguesButtonWidget
    : public BaseAutoUpdateWidget<LeaguesButtonViewModel, LeaguesButtonViewModelHelper, LeaguesButtonView> {
 public:
  void Setup() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // Repaints at once when the leagues open, without waiting for the next automatic update.
  void OnNewUnlock(Feature feature);

  // Defaults for the fields of the same names in Describe. The place {0} takes the race's serial
  // id and has to survive translation.
  std::string _lockedFormatText = "Win race {0}";
  std::string _lockedFormatNotificationText = "Win race {0} of the campaign to enter the leagues";
};

// --- the challenges ---

struct ChallengesButtonViewModel : WidgetViewModel {
  bool isEventUnlocked = false;
  // Fills the locked label and the message of a tap that comes too early.
  int requiredCarLevelToUnlock = 0;
  int notificationsCount = 0;
};

struct ChallengesButtonViewModelHelper : WidgetViewModelHelper<ChallengesButtonViewModel> {
  void UpdateModel(ChallengesButtonViewModel& model) override;
};

class ChallengesButtonView : public MenuButtonView<ChallengesButtonViewModel> {
 public:
  // Lets the view report taps without knowing the widget. The widget implements it and passes
  // itself to Init.
  class IObserver {
   public:
    virtual ~IObserver() = default;
    virtual void OnClick() = 0;
    virtual void OnClickLocked() = 0;
  };

  void Init(IObserver& observer);  // which lives as long as the view
  void Repaint(const ChallengesButtonViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  // Shown in place of the inherited button while the events are locked; the badge is shared by
  // both states.
  Ref<Button> _lockedButton;
  Ref<FormatLabel> _lockedLabel;
};

class ChallengesButtonWidget
    : public BaseAutoUpdateWidget<ChallengesButtonViewModel, ChallengesButtonViewModelHelper,
                                  ChallengesButtonView>,
      public ChallengesButtonView::IObserver {
 public:
  void Setup() override { View()->Init(*this); }
  void OnClick() override;
  void OnClickLocked() override;
  static void Describe(FieldTable& table);

 private:
  std::string _lockedFormatText = "Bring a car to level {0} to enter the challenges";
};

// --- the play button: the first mode that has something for the player, else the unlocked ones in turn ---

struct PlayButtonViewModel : WidgetViewModel {
  // The default matters: it stays when no mode can be raced in, so the button then leads to the
  // campaign.
  FeatureHandlerType playFeatureType = FeatureHandlerType::Campaign;
  // True when the mode came from the rotation and not from priority; a tap then moves the count on
  // by one.
  bool incrementRotation = false;
};

struct PlayButtonViewModelHelper : WidgetViewModelHelper<PlayButtonViewModel> {
  // Returns a reference so that the widget's tap can raise the count which UpdateModel reads.
  static int& RotationModes();
  static std::vector<const BaseFeatureHandler*> PlayFeatureHandlerByPriority();

  void UpdateModel(PlayButtonViewModel& model) override;
};

class PlayButtonView : public MenuButtonView<PlayButtonViewModel> {
 public:
  void Repaint(const PlayButtonViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _textDescription;
  // Maps the mode's type to its text, so a new type needs an entry here.
  LocalizationEnum<FeatureHandlerType> _localizationPlayMode;
};

class PlayButtonWidget
    : public BaseAutoInitWidget<PlayButtonViewModel, PlayButtonViewModelHelper, PlayButtonView> {
 public:
  void Setup() override;
};

}  // namespace zr
