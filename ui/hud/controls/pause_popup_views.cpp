/*
 * Draws the pause popup from a ready-made view model and passes its button presses and slider
 * moves to callbacks. PausePopupView is the entry point: Init wires the background part and shows
 * the panel of the race's mode, Repaint hands each part its own piece of the model, and ResetView
 * removes what a repaint created. Nothing here computes game data; the race's mode is the one
 * thing asked for directly. Icons are requested asynchronously, so an image can change after
 * Repaint has returned.
 */
#include "ui/hud/controls/pause_popup_views.h"

#include "foundation/localization/label_localizator.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/controls/slider.h"
#include "platform/core/format.h"
#include "race/session/scene/race.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/challenges/weekly/weekly_challenge_cells.h"

namespace zr {

template struct Registered<PausePopupBackgroundView>;
template struct Registered<PausePopupChampaignView>;
template struct Registered<PausePopupDailyChallengeView>;
template struct Registered<GoalsItemView>;
template struct Registered<PausePopupWeeklyChallengeView>;
template struct Registered<PausePopupView>;

// Pairs the image with a callback that puts the loaded icon into it. The callback holds its own
// Ref, as it may run after the caller has returned. An empty icon changes nothing, so the former
// sprite stays.
static OnIcon IntoImage(Ref<Image> image) {
  return {image.Get(), [image](const Icon& icon) {
            if (icon) image->sprite = icon;
          }};
}

// The popup can be left by several close buttons as well as by the continue button, and all of
// them run onContinue.
void PausePopupBackgroundView::Init(const Actions& actions) {
  UIHelper::SetAction(closeBtn, this, actions.onContinue);
  UIHelper::SetAction(continueBtn, this, actions.onContinue);
  UIHelper::SetAction(quitRaceBtn, this, actions.onQuit);
  // onRestart is copied into the lambda because actions is only a reference, which may be gone by
  // the time of the press. The button stays disabled until the next Repaint sets it from the
  // model.
  UIHelper::SetAction(restartBtn, this, [this, onRestart = actions.onRestart] {
    restartBtn->interactable = false;  // a second press would pay a second time
    onRestart();
  });
  // Only the first pair names its type; the second takes it from the first, so both entries need a
  // slider and an action of the same types.
  for (const auto& [slider, action] :
       {std::pair{soundSlider, actions.onSoundVolume}, {musicSlider, actions.onMusicVolume}}) {
    // Clears every listener of the slider, not just this view's, so that after a second Init one
    // move of the slider still runs its action once.
    slider->onValueChanged.RemoveAll();
    slider->onValueChanged.Add(this, action);
  }
}

// The sliders use the silent setter because Init has put the volume actions on onValueChanged, and
// showing a stored volume is not a change by the player.
void PausePopupBackgroundView::Repaint(const PausePopupViewModel::BackgroundModel& model) {
  soundSlider->SetValueSilently(model.soundVolume);
  musicSlider->SetValueSilently(model.musicVolume);
  // Undoes the lock that a press on restart has set, if the model allows a restart.
  restartBtn->interactable = model.isRestartInteractable;
  ticketsLabel->SetText(model.tickets);
  cityName->text = model.cityName;
  challengeName->text = model.challengeName;
  raceName->text = model.raceName;
  trackName->text = model.trackName;
  // Without an image or an icon name nothing is requested, and the image keeps the sprite it had.
  if (cityImage && !model.cityIcon.empty())
    IconManager::GetCityIconAsync(model.cityIcon, IntoImage(cityImage));
}

// A main race shows stars, the hidden object and tricks; an additional race shows only its single
// goal. The two holders are exact opposites, so one of them is visible at a time.
void PausePopupChampaignView::Repaint(const PausePopupViewModel::CampaignModel& model) const {
  mainRaceHolder->SetActive(model.isMainRace);
  addRaceHolder->SetActive(!model.isMainRace);
  mainGoal->text = model.mainGoalDesc;
  // The labels and icons below belong to the main race, so an additional race leaves them as they
  // were.
  if (!model.isMainRace) return;
  // Grey means not yet achieved, hence the negation.
  hiddenIconGrayscale->SetGrayscale(!model.isHiddenObjectCompleted);
  tricksIconGrayscale->SetGrayscale(!model.isTricksCompleted);
  // Entry i stands for the goal of i + 1 stars and holds several images, which are coloured
  // together. With 2 stars won, entries 0 and 1 get wonStarColor and entry 2 gets openStarColor;
  // with 0, all are open.
  for (size_t i = 0; i < starIcons.size(); ++i)
    for (const Ref<Image>& star : starIcons[i]->GetAllInChildren<Image>(true))
      star->color = int(i) < model.stars ? wonStarColor : openStarColor;
  oneStarGoal->text = model.oneStarGoalDesc;
  twoStarGoal->text = model.twoStarGoalDesc;
  threeStarGoal->text = model.threeStarGoalDesc;
  hiddenDesc->text = model.hiddenObjectGoalDesc;
  tricksDesc->text = model.tricksGoalDesc;
}

void PausePopupDailyChallengeView::Repaint(const PausePopupViewModel::DailyChallengeModel& model) {
  raceGoalDescriptionLabel->text = model.goalDescription;
  raceBestResultLabel->text = model.bestResult;
  // The order of the arguments matters to the label's format: first what is earned now, then the
  // maximum.
  raceRewardBonusLabel->SetText(model.rewardBonuseCurrent, model.rewardBonuseMax);
  if (raceGoalIcon) IconManager::GetCampaignGoalIconAsync(model.goalIconName, IntoImage(raceGoalIcon));
}

void GoalsItemView::Repaint(const std::string& text) const { goalsDescriprion->text = text; }

// The car views are a fixed set, while the goal lines are made anew at each repaint. With 3 views
// and 2 cars, the first two are painted and the third is hidden; cars beyond the number of views
// are not shown.
void PausePopupWeeklyChallengeView::Repaint(const PausePopupViewModel::WeeklyChallengeModel& model) {
  for (size_t i = 0; i < bestScoreCarViews.size(); ++i) {
    bestScoreCarViews[i]->Object().SetActive(i < model.cars.size());
    if (i < model.cars.size()) bestScoreCarViews[i]->Repaint(model.cars[i]);
  }
  // Must come before the assignment below: overwriting the list would drop the references to the
  // old lines without destroying them, and they would stay on screen beside the new ones.
  ResetView();
  // The copies go under the template's own parent, so they take their place where the template
  // stands.
  _goalsItems =
      InstantiateGroup(goalsItem, int(model.goalDescription.size()), goalsItem->Object().Parent(), true);
  for (size_t i = 0; i < _goalsItems.size(); ++i) _goalsItems[i]->Repaint(model.goalDescription[i]);
}

// Destroys only the copies. The template goalsItem is not in the list, so a later Repaint can copy
// it again.
void PausePopupWeeklyChallengeView::ResetView() { DestroyAndClear(_goalsItems); }

// The three mode checks are the same as in Repaint, so the panel that is shown is the one that
// gets painted. If none holds, only the background part is visible.
void PausePopupView::Init(const PausePopupBackgroundView::Actions& actions) const {
  backgroundView->Init(actions);
  SetActiveSafe(champaignView, Race::IsCampaign());
  SetActiveSafe(dailyChallengeView, Race::IsDailyChallenge());
  SetActiveSafe(weeklyChallengeView, Race::IsEvent());
}

// Requires the panel of the current mode to be set. Panels of other modes are not touched, so a
// layout may lack them.
void PausePopupView::Repaint(const PausePopupViewModel& model) const {
  backgroundView->Repaint(model.background);
  if (Race::IsCampaign()) champaignView->Repaint(model.campaign);
  if (Race::IsDailyChallenge()) dailyChallengeView->Repaint(model.dailyChallenge);
  if (Race::IsEvent()) weeklyChallengeView->Repaint(model.weeklyChallenge);
}

// Only the weekly panel creates objects while painting; the others just change what they already
// have, so there is nothing to take back from them.
void PausePopupView::ResetView() const {
  if (weeklyChallengeView) weeklyChallengeView->ResetView();
}

// Ties each name to a member. A member added to the class stays unknown to the table until it gets
// an entry here, and this holds for the other Describe functions too.
void PausePopupBackgroundView::Describe(FieldTable& table) {
  table.Field("soundSlider", &PausePopupBackgroundView::soundSlider);
  table.Field("musicSlider", &PausePopupBackgroundView::musicSlider);
  table.Field("closeBtn", &PausePopupBackgroundView::closeBtn);
  table.Field("quitRaceBtn", &PausePopupBackgroundView::quitRaceBtn);
  table.Field("continueBtn", &PausePopupBackgroundView::continueBtn);
  table.Field("restartBtn", &PausePopupBackgroundView::restartBtn);
  table.Field("ticketsLabel", &PausePopupBackgroundView::ticketsLabel);
  table.Field("cityImage", &PausePopupBackgroundView::cityImage);
  table.Field("cityName", &PausePopupBackgroundView::cityName);
  table.Field("trackName", &PausePopupBackgroundView::trackName);
  table.Field("challengeName", &PausePopupBackgroundView::challengeName);
  table.Field("raceName", &PausePopupBackgroundView::raceName);
}

void PausePopupChampaignView::Describe(FieldTable& table) {
  table.Field("hiddenIconGrayscale", &PausePopupChampaignView::hiddenIconGrayscale);
  table.Field("tricksIconGrayscale", &PausePopupChampaignView::tricksIconGrayscale);
  table.Field("starIcons", &PausePopupChampaignView::starIcons);
  table.Field("wonStarColor", &PausePopupChampaignView::wonStarColor);
  table.Field("openStarColor", &PausePopupChampaignView::openStarColor);
  table.Field("hiddenDesc", &PausePopupChampaignView::hiddenDesc);
  table.Field("tricksDesc", &PausePopupChampaignView::tricksDesc);
  table.Field("oneStarGoal", &PausePopupChampaignView::oneStarGoal);
  table.Field("twoStarGoal", &PausePopupChampaignView::twoStarGoal);
  table.Field("threeStarGoal", &PausePopupChampaignView::threeStarGoal);
  table.Field("mainGoal", &PausePopupChampaignView::mainGoal);
  table.Field("mainRaceHolder", &PausePopupChampaignView::mainRaceHolder);
  table.Field("addRaceHolder", &PausePopupChampaignView::addRaceHolder);
}

void PausePopupDailyChallengeView::Describe(FieldTable& table) {
  table.Field("raceGoalDescriptionLabel", &PausePopupDailyChallengeView::raceGoalDescriptionLabel);
  table.Field("raceBestResultLabel", &PausePopupDailyChallengeView::raceBestResultLabel);
  table.Field("raceRewardBonusLabel", &PausePopupDailyChallengeView::raceRewardBonusLabel);
  table.Field("raceGoalIcon", &PausePopupDailyChallengeView::raceGoalIcon);
}

void GoalsItemView::Describe(FieldTable& table) {
  table.Field("goalsDescriprion", &GoalsItemView::goalsDescriprion);
}

// _goalsItems has no entry because Repaint fills it at run time.
void PausePopupWeeklyChallengeView::Describe(FieldTable& table) {
  table.Field("goalsItem", &PausePopupWeeklyChallengeView::goalsItem);
  table.Field("bestScoreCarViews", &PausePopupWeeklyChallengeView::bestScoreCarViews);
}

void PausePopupView::Describe(FieldTable& table) {
  table.Field("dailyChallengeView", &PausePopupView::dailyChallengeView);
  table.Field("weeklyChallengeView", &PausePopupView::weeklyChallengeView);
  table.Field("champaignView", &PausePopupView::champaignView);
  table.Field("backgroundView", &PausePopupView::backgroundView);
}

}  // namespace zr
