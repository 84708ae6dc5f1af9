/*
 * Keeps a contest title in step with CompetitionManager. The start and finish events fill one of
 * two sets of labels and icons and fire the animator trigger that belongs to it, while OnFrame
 * polls the time left to fill the waiting icon and to begin the blinking. Both handlers clear
 * _wasBlinkingEnabled, which lets OnFrame fire a blink trigger once per phase. Pictures come from
 * the matcher singleton, colours from the title's own list.
 */
#include "ui/hud/gauges/competition_title.h"

#include <utility>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "race/session/modes/competition.h"
#include "race/session/modes/competition_manager.h"

namespace zr {

template struct Registered<HUDCompetitionImagesMatcher>;
template struct Registered<HUDCompetitionTitle>;

HUDCompetitionImagesMatcher::CompetitionImages HUDCompetitionTitle::GetCompetitionImages(
    CompetitionType type) {
  using Images = HUDCompetitionImagesMatcher::CompetitionImages;
  const auto matcher = HUDCompetitionImagesMatcher::Instance();
  // Without a matcher, or for a type that it doesn't list, the result is a default entry whose
  // icon is null, so callers can read it without a test.
  const Images* images = matcher ? FindEntry(matcher->data, &Images::competitionType, type) : nullptr;
  return images ? *images : Images();
}

void HUDCompetitionTitle::OnEnabled() {
  CompetitionManager& contests = *CompetitionManager::Instance();
  contests.onCompetitionStart.Add(this, &HUDCompetitionTitle::OnCompetitionStart);
  contests.onCompetitionFinish.Add(this, &HUDCompetitionTitle::OnCompetitionFinish);
  // A contest that began before this was enabled sends no start event any more, so the handler for
  // the present state is called directly.
  contests.GetCompetition() ? OnCompetitionStart() : OnCompetitionFinish();
}

void HUDCompetitionTitle::OnDisabled() {
  const Ref<CompetitionManager> contests = CompetitionManager::Instance();
  // The manager may already be gone when this is disabled, and then there is nothing to
  // unsubscribe from.
  if (!contests) return;
  contests->onCompetitionStart.Remove(this, &HUDCompetitionTitle::OnCompetitionStart);
  contests->onCompetitionFinish.Remove(this, &HUDCompetitionTitle::OnCompetitionFinish);
}

void HUDCompetitionTitle::OnCompetitionStart() {
  // Dereferenced without a test: this handler may run only while a contest exists, which OnEnabled
  // checks before its own call.
  const Competition& contest = *CompetitionManager::Instance()->GetCompetition();
  _isCompetitionActive = true;
  _wasBlinkingEnabled = false;
  // The plain and the blinking version get the same picture and text, so that switching to the
  // blink changes only the look.
  endInIcon->sprite = endInRedBlinkIcon->sprite = GetCompetitionImages(contest.GetCompetitionType()).icon;
  endInLabel->text = endInRedBlinkLabel->text = Localize(contest.Name());
  // A type without an entry leaves the timer in the colour that it had before.
  if (const auto* entry =
          FindEntry(competitionsColors, &CompetitionColor::competitionType, contest.GetCompetitionType()))
    endInTimerLabel->color = entry->color;
  SetOnlyTrigger("EndIn");
}

void HUDCompetitionTitle::OnCompetitionFinish() {
  const CompetitionType next = CompetitionManager::Instance()->NextCompetitionType();
  const auto* names = CompetitionNameTypeMatcher::Instance()->NameByType(next);
  _isCompetitionActive = _wasBlinkingEnabled = false;
  // A type without a name entry shows an empty text.
  startInLabel->text = startInYellowBlinkLabel->text = names ? Localize(names->name) : "";
  for (const Ref<Image>& icon :
       {startInIconBack, startInIconFront, startInYellowBlinkIconBack, startInYellowBlinkIconFront})
    icon->sprite = GetCompetitionImages(next).icon;
  // Starts empty, so that the fill of an earlier wait isn't seen before the next OnFrame.
  startInIconFront->fillAmount = startInYellowBlinkIconFront->fillAmount = 0;
  SetOnlyTrigger("StartIn");
}

void HUDCompetitionTitle::OnFrame() {
  const float left = CompetitionManager::Instance()->GetTimeLeftValueSeconds();
  // The flag is set only once the time is short, because && skips the exchange until then. With a
  // blinkingTime of 5, 5.2 seconds left does nothing, 4.9 fires the trigger, and 4.8 finds the
  // flag already set.
  if (left <= blinkingTime && !std::exchange(_wasBlinkingEnabled, true))
    SetOnlyTrigger(_isCompetitionActive ? "RedBlink" : "YellowBlink");
  // The limits are reversed so that the icon fills as the time runs out: with a cooldown of 20
  // seconds, 20 left gives 0, 15 gives 0.25 and 0 gives 1.
  if (!_isCompetitionActive)
    startInIconFront->fillAmount = startInYellowBlinkIconFront->fillAmount =
        InverseLerp(GameplaySettings::Competition().cooldownSeconds, 0, left);
}

void HUDCompetitionTitle::SetOnlyTrigger(std::string_view trigger) const {
  // A trigger stays set until a transition uses it, so a leftover one could start the wrong state
  // after the new one.
  for (const char* each : {"RedBlink", "YellowBlink", "EndIn", "StartIn"}) titleAnimator->ResetTrigger(each);
  titleAnimator->SetTrigger(trigger);
}

void HUDCompetitionImagesMatcher::CompetitionImages::Describe(FieldTable& table) {
  table.Field("competitionType", &CompetitionImages::competitionType);
  table.Field("icon", &CompetitionImages::icon);
  table.Field("background", &CompetitionImages::background);
}

void HUDCompetitionImagesMatcher::Describe(FieldTable& table) {
  table.Field("data", &HUDCompetitionImagesMatcher::data);
}

void HUDCompetitionTitle::CompetitionColor::Describe(FieldTable& table) {
  table.Field("competitionType", &CompetitionColor::competitionType);
  table.Field("color", &CompetitionColor::color);
}

// Only the public fields are described; the two private flags are set by the handlers and OnFrame.
void HUDCompetitionTitle::Describe(FieldTable& table) {
  table.Field("titleAnimator", &HUDCompetitionTitle::titleAnimator);
  table.Field("blinkingTime", &HUDCompetitionTitle::blinkingTime);
  table.Field("startInLabel", &HUDCompetitionTitle::startInLabel);
  table.Field("startInYellowBlinkLabel", &HUDCompetitionTitle::startInYellowBlinkLabel);
  table.Field("startInIconBack", &HUDCompetitionTitle::startInIconBack);
  table.Field("startInIconFront", &HUDCompetitionTitle::startInIconFront);
  table.Field("startInYellowBlinkIconBack", &HUDCompetitionTitle::startInYellowBlinkIconBack);
  table.Field("startInYellowBlinkIconFront", &HUDCompetitionTitle::startInYellowBlinkIconFront);
  table.Field("endInLabel", &HUDCompetitionTitle::endInLabel);
  table.Field("endInTimerLabel", &HUDCompetitionTitle::endInTimerLabel);
  table.Field("endInRedBlinkLabel", &HUDCompetitionTitle::endInRedBlinkLabel);
  table.Field("endInIcon", &HUDCompetitionTitle::endInIcon);
  table.Field("endInRedBlinkIcon", &HUDCompetitionTitle::endInRedBlinkIcon);
  table.Field("competitionsColors", &HUDCompetitionTitle::competitionsColors);
}

}  // namespace zr
