/*
 * Declares the view side of the pause popup: a root view that owns no texts itself, a background
 * part for every race and one panel per game mode. The root is given callbacks once through Init
 * and a complete model at each Repaint, and it forwards the matching part to each child. Only the
 * weekly panel keeps state between repaints, namely the goal lines it has created, which is why
 * ResetView exists there and on the root.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "meta/challenges/weekly_challenge_screen_model.h"
#include "platform/scene/object.h"
#include "ui/hud/controls/pause_popup_model.h"

namespace zr {

class Button;
class FormatLabel;
class WeeklyChallengeBestScoreCarView;
class Image;
class Label;
class Slider;
class UIGrayscale;

// The parts of the pause popup: what every race shows, and one panel for each mode.

class PausePopupBackgroundView : public Component {
 public:
  // What the popup asks its owner to do. The views only report the player's input; resuming,
  // quitting, paying for a restart and applying a volume are left to these callbacks.
  struct Actions {
    std::function<void()> onContinue, onQuit, onRestart;
    std::function<void(float)> onSoundVolume, onMusicVolume;
  };

  Ref<Slider> soundSlider, musicSlider;
  std::vector<Ref<Button>> closeBtn;
  Ref<Button> quitRaceBtn, continueBtn, restartBtn;
  Ref<FormatLabel> ticketsLabel;
  // May be left out; Repaint then requests no city icon.
  Ref<Image> cityImage;
  Ref<Label> cityName, trackName, challengeName, raceName;

  // Call before the player can use the popup, since the buttons and sliders get their actions
  // here.
  void Init(const Actions& actions);
  void Repaint(const PausePopupViewModel::BackgroundModel& model);

  static void Describe(FieldTable& table);
};

class PausePopupChampaignView : public Component {
 public:
  Ref<UIGrayscale> hiddenIconGrayscale, tricksIconGrayscale;
  std::vector<Ref<SceneObject>>
      starIcons;  // of the goals for one, two and three stars, with an image for each star
  // Colours of a goal's stars: the first once earlier runs have reached it, the second until then.
  Color wonStarColor, openStarColor;
  Ref<Label> hiddenDesc, tricksDesc, oneStarGoal, twoStarGoal, threeStarGoal, mainGoal;
  // Exactly one of these is active after a Repaint, chosen by isMainRace.
  Ref<SceneObject> mainRaceHolder, addRaceHolder;

  void Repaint(const PausePopupViewModel::CampaignModel& model) const;

  static void Describe(FieldTable& table);
};

class PausePopupDailyChallengeView : public Component {
 public:
  Ref<Label> raceGoalDescriptionLabel, raceBestResultLabel;
  Ref<FormatLabel> raceRewardBonusLabel;
  Ref<Image> raceGoalIcon;

  void Repaint(const PausePopupViewModel::DailyChallengeModel& model);

  static void Describe(FieldTable& table);
};

// One line that describes a goal.
class GoalsItemView : public Component {
 public:
  Ref<Label> goalsDescriprion;

  void Repaint(const std::string& text) const;

  static void Describe(FieldTable& table);
};

class PausePopupWeeklyChallengeView : public Component {
 public:
  Ref<GoalsItemView> goalsItem;  // copied for each goal
  // Their number limits how many cars can be shown; views without a car are hidden.
  std::vector<Ref<WeeklyChallengeBestScoreCarView>> bestScoreCarViews;

  void Repaint(const PausePopupViewModel::WeeklyChallengeModel& model);
  // Destroys the lines made by Repaint; the next Repaint also does this first.
  void ResetView();

  static void Describe(FieldTable& table);

 private:
  // The live copies of goalsItem, in the order of the model's descriptions.
  std::vector<Ref<GoalsItemView>> _goalsItems;
};

class PausePopupView : public Component {
 public:
  Ref<PausePopupDailyChallengeView> dailyChallengeView;
  Ref<PausePopupWeeklyChallengeView> weeklyChallengeView;
  Ref<PausePopupChampaignView> champaignView;
  Ref<PausePopupBackgroundView> backgroundView;

  // Also shows the panel of the race's mode.
  void Init(const PausePopupBackgroundView::Actions& actions) const;
  // Asks for the race's mode anew, so the mode must still be the one for which Init chose the
  // panel.
  void Repaint(const PausePopupViewModel& model) const;
  void ResetView() const;

  static void Describe(FieldTable& table);
};

}  // namespace zr
