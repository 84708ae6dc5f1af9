/*
 * Gives each sound effect a number by its place in one list, so that code can name an effect, for
 * instance to look up the sources that play it, while content holds just the number.
 */
#pragma once

#include "platform/core/enumeration.h"

namespace zr {

// The kinds of sound effects. Content stores the values, so the order is fixed.
// clang-format off
enum class SFXType {
  // No entry has an explicit value, so they count up from None = 0: ButtonClick is 1, GearShift 2,
  // Blowoff 3. An entry put in before GearShift would take over 2, and content that stored 2 would
  // play the wrong effect. Removing an entry shifts the later ones in the same way, so new entries
  // go after PlaceDown.
  None, ButtonClick, GearShift, Blowoff, CrashOnRoad, CrashOnCar, GrabCoin, GrabMagnetBonus, GrabBoosterBonus,
  GrabShieldBonus, CarTurnOnLine, CarTurnEscape, WoodCrash, WoodDrop, Firework, EngineStartRattlecrag,
  EngineStartDuskrover, EngineStartTearspoke, EngineStartVexdrifter, EngineStartGillrider,
  EngineStartBorewing, PlayerPositionIncreased, PlayerPositionDecreased, CompetitionStarted, CompetitionEnded,
  CompetitionCountdown, UnpackingTap, UnpackingHudFlight, ButtonBackClick, MenuTransition, MenuRaceClick,
  MainMenuCarSelecting, UnpackingDiscovery, UnpackingCarNameAppear, UnpackingCarNameLightAppear,
  UnpackingCollectButtonAppear, UnpackingCollectButtonClick, UnpackingConfetiStart, UnpackingCheers,
  UnpackingStarAppear1, UnpackingStarAppear2, UnpackingStarAppear3, UnpackingStarAppear4,
  UnpackingStarAppear5, UnpackingCameraZoomIn, UnpackingCameraZoomOut, FireRingPassBy, EmodjiDisappear,
  EmodjiMenuClick, EmodjiSelect, CompetitionCountdown3Sec, PowerUpCantPickUp, CarLanding, NitroReady,
  NitroFull, CarPlayerCrashed, CarCollision, CarCollisionIntensive, ZoneAcceleration, MagnetActivation,
  MagnetDeactivation, ShieldActivation, ShieldDeactivation, ShieldDeflectOpponent, NitroActivation,
  NitroDeactivation, SuperNitroActivation, MessageAppear, CreakWheelStart, ResultScreenShow,
  ResultScreenCarCardAppear, ResultScreenContinueButtonAppear, ResultScreenCoinPickup,
  ResultScreenBonusCollect, CarBadLanding, NitroActivationFail, ButtonClickDisabled, TooltipAppears,
  CarUpgrade, CollectionShowNext, CollectionComplete, GearFly, CoinFly, CarOpponentDestroyed,
  CarTaxiDestroyed, PlaceUp, PlaceDown,
};
// clang-format on

}  // namespace zr
