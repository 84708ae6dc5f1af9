#pragma once

#include "platform/scene/object.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

class HUDCampaignMainRaceView;
class HUDDailyChallengeRaceView;
class HUDEventRaceProgress;
class HUDInputButtons;
class HUDKnockout;
class HUDLeaguePlayersMessages;
class HUDMainMessages;
class HUDMultiplayerBarV2;
class HUDNitroAbilityBarV2;
class HUDPauseButton;
class HUDPlayerMessages;
class HUDPositionList;
class HUDRaceBar;
class HUDRaceEnd;
class HUDRaceGoalState;
class HUDRaceIntro;
class HUDRadar;
class HUDSpeedometerV2;
class HUDTachometer;
class HUDTimerMultiplayer;
class HUDTimerSinglePlayer;
class HUDWrongConnection;
class HudCountdown;
class HudMap;
class HudMiniMapV2;
class PausePopup;
class UIIP;
class UISkipStartTimerMP;
class WaitingMessage;

// Every widget of the race screen, and the one place that says which of them a race shows. Any may be left unset.
struct HUDContent {
  // --- shown while the player drives ---
  Ref<HUDSpeedometerV2> speedometer;
  Ref<HUDTimerMultiplayer> timerMultiplayer;
  Ref<HUDTimerSinglePlayer> timerSingleplayer;
  Ref<HUDMultiplayerBarV2> multiplayerBar;
  Ref<HUDNitroAbilityBarV2> nitroBar;
  Ref<HUDPauseButton> pauseBtn;
  Ref<HudMiniMapV2> minimap;
  Ref<HudMap> cityMap;
  Ref<HUDRadar> radar;
  Ref<HUDKnockout> knockout;
  Ref<HUDRaceGoalState> goalState;
  Ref<SceneObject> testGoalStates;  // for developers; no race shows it
  Ref<HUDPositionList> positionsList;
  Ref<HUDPlayerMessages> playerMessages;
  Ref<HUDLeaguePlayersMessages> leaguePlayerMessages;
  Ref<HUDEventRaceProgress> hudEventRaceProgress;
  Ref<HUDRaceBar> raceBar;
  Ref<HUDCampaignMainRaceView> campaign;
  Ref<HUDDailyChallengeRaceView> dailyChallenge;

  // --- with times of their own ---
  Ref<HUDTachometer> tachometer;
  Ref<HudCountdown> countdown;
  Ref<HUDRaceIntro> raceIntro;
  Ref<HUDMainMessages> mainMessages;
  Ref<HUDRaceEnd> raceEndBanner;
  Ref<PausePopup> pausePopup;
  Ref<HUDInputButtons> inputButtons;
  Ref<UISkipStartTimerMP> skipTimer;
  Ref<WaitingMessage> waitingMessage;
  Ref<HUDWrongConnection> wrongConnection;
  Ref<UIIP> screenIP;

  void Reset() const;  // as before a race
  void DeactivateRace() const;
  void ActivateRace(schema::TRaceMode mode, GoalType goal) const;  // hides nothing but the intro

  void ActivateLeague(GoalType goal) const;
  void ActivateCampaign(GoalType goal) const;
  void ActivateEvent(GoalType goal) const;
  void ActivateDailyChallenge(GoalType goal) const;

  static void Describe(FieldTable& table);
};

}  // namespace zr
