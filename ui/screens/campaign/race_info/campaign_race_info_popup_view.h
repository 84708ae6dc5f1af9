/*
 * Declares the view of the race popup, which holds the widgets, their settings and the little
 * state that taps need between repaints. The popup calls Init() with its handlers, then
 * RepaintAsync() with a model, and ResetView() when it is disabled. The view decides nothing about
 * racing: it runs a stored handler or explains a lock.
 */
#pragma once

#include <functional>
#include <string>

#include "services/events/race/race_start_denied.h"
#include "ui/screens/campaign/race_info/campaign_race_info_view_model.h"

namespace zr {

class Image;

class CampaignRaceInfoPopUpView : public Component {
 public:
  // The view keeps three of these itself; goToCars goes to the car view and the timer's handler to
  // the rewards view.
  struct Actions {
    RaceInfoPlayerCarView::GoToCars goToCars;
    std::function<void()> onTodayTriesRefreshTimerElapsed, onClickRace, onClickAutoRace, onClickClose;
  };

  void Init(Actions actions);  // only the first call after ResetView counts
  Routine RepaintAsync(const CampaignRaceInfoPopUpViewModel& model);
  void ResetView();

  void OnClickRace() { Run(_onClickRace); }
  void OnClickLockedRace();
  void OnClickAutoRace() { Run(_onClickAutoRace); }
  void OnClickLockedAutoRace();
  void OnClickClose() { Run(_onClickClose); }
  // Sends what the last RepaintAsync() stored, so a repaint has to come first.
  void SendAnalyticEvent() { _analyticsContext.SendEvent(); }

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  using Model = CampaignRaceInfoPopUpViewModel;

  static void Run(std::function<void()> action);  // takes a copy, because the action may reset this view
  void RepaintStatus(Model::Status status);
  void RepaintGoals(const Model& model);
  void RepaintButtons(const Model& model);
  void PrepareToasts(const Model& model);
  void TellWhyRaceIsLocked();

  // --- settings; the texts are keys ---
  Ref<Image> _statusImage;
  Color _statusImageNewColor, _statusImageGoodColor, _statusImageGreatColor, _statusImageAllClearColor;
  Ref<Label> _statusLabel;
  std::string _statusLabelNewText = "NEW", _statusLabelGoodText = "IN PROGRESS",
              _statusLabelGreatText = "GREAT", _statusLabelAllClearText = "ALL CLEAR";
  Ref<FormatLabel> _titleLabel;  // {1} is the race's name
  Ref<CampaignMainGoalsView> _mainGoalsView;
  Ref<CampaignGoalView> _subGoalView;
  Ref<RaceInfoPlayerCarView> _carView;
  // {0} becomes the localized name of the required class.
  std::string _requiredCarClassNotificationFormatText = "This race needs a {0} car";
  Ref<UICampaignRaceInfoPopUp::RewardsView> _rewardsView;
  Ref<Label> _costInAutoTicketsLabel, _costInTicketsLabel;
  Ref<SceneObject> _autoRaceGo;
  Ref<Button> _autoRaceButton, _lockedAutoRaceButton, _raceButton, _lockedRaceButton, _closeButton,
      _closeAreaButton;
  std::string _raceLockedText = "No tries left today. Come back tomorrow!";
  // {0} becomes the number of required stars.
  std::string _autoRaceLockedFormatText = "Earn {0} stars in this race to auto race it";

  // --- state ---
  bool _isInitialized = false;
  std::function<void()> _onClickRace, _onClickAutoRace, _onClickClose;
  std::string _requiredCarClassNotificationText, _requiredAutoRaceStarsNotificationText;  // empty: none
  // Copies from the last model, so that a tap on a locked button can tell used-up tries from
  // missing stars.
  bool _isRaceAvaliable = false, _isAutoRaceAvaliable = false;
  AnalyticsContextRaceStartDenied _analyticsContext;
};

}  // namespace zr
