#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/scene/object.h"
#include "schema/enumerations/achievements.h"
#include "schema/enumerations/events.h"

namespace zr {

class ActiveCampaignRace;
class ActiveGameEvent;
class CarController;
class Participant;
class RaceGoal;

using GoalType = schema::TRaceGoalType;

// Whether the value is one of the others.
template <class T, class... Others>
bool IsOneOf(T value, Others... others) {
  return ((value == others) || ...);
}

bool IsKnockoutRace();
// Equal scores share the last of their places, because they are knocked out together; -1 without a score.
int KnockoutPlaceOf(const Participant& racer);
bool IsPositionGoal(GoalType type);  // to finish first or among the first
bool IsCarAlive(Ref<CarController> car);
bool IsPlayersTeam(int team);
bool DoRectsMeet(const Rect& a, const Rect& b);
float CoveredPercent(const Participant& racer);  // of the race's distance; 0 until the racer is ranked
bool IsTutorialIntro();  // the scripted tutorial prepares its first race or shows its intro

// The race of the weekly challenge while that runs, else the current game event; none without either.
std::shared_ptr<ActiveGameEvent> RunningEvent();
std::shared_ptr<ActiveCampaignRace> RunningCampaignRace();  // none before the first
const RaceGoal* RunningDailyChallengeGoal();                // likewise

std::string ClockText(float seconds);      // "01:15.250", rounded to milliseconds; hours are dropped
std::string GoalTimeText(float seconds);   // the same form, truncated
std::string HexColor(const Color& color);  // "RRGGBB"

// Fades `alpha`, a part of the owner, in and out until it is killed.
Tween BlinkAlpha(const Living* owner, float& alpha, float secondsPerFade);

// Leaves its object shown only in some races. Lets the layout give a widget to fewer races than the group it is in.
class HUDRaceFilter : public Component {
 public:
  std::vector<schema::TRaceMode> modes;  // empty: all
  std::vector<GoalType> goals;           // empty: all

  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
