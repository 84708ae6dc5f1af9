/*
 * Fills the goal panel with a title, an icon and, for a full goal, a description. The painting
 * methods all pass through Show, which clears the description, so Repaint with a full goal must
 * write its text afterwards.
 */
#include "ui/screens/leagues/modes/ui_race_goal.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "race/session/definitions/race_goal.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<UIRaceGoal>;

void UIRaceGoal::Repaint(const RaceGoal& goal) {
  Repaint(goal.type);
  descLabel->text = goal.ObjectiveText();
}

void UIRaceGoal::Repaint(schema::TRaceGoalType type) {
  Show(Localize(RaceGoal::TypeToText(type)), "icn_" + ToText(type));
  SetColorSafe(bkg, GameplaySettings::ColorSettings().GetRaceTypeColor(type));
}

// The background is left alone and keeps the colour of the goal type painted before.
void UIRaceGoal::RepaintLocked(const std::string& message) { Show(message, "icn_mode_lock"); }

void UIRaceGoal::Show(const std::string& title, const std::string& iconName) {
  titleLabel->text = title;
  descLabel->text.clear();
  // The title changes at once, while the icon may follow later.
  IconManager::GetRaceModeIconAsync(iconName, icon);
}

void UIRaceGoal::Describe(FieldTable& table) {
  table.Field("titleLabel", &UIRaceGoal::titleLabel).Field("descLabel", &UIRaceGoal::descLabel);
  table.Field("icon", &UIRaceGoal::icon).Field("bkg", &UIRaceGoal::bkg, "none");
}

}  // namespace zr
