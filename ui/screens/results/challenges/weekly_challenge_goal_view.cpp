/*
 * Paints one goal row from its model. The icon is requested by name and arrives later through a
 * callback, while the texts, colours and completed mark are set at once. Both outcomes of
 * isCompleted are written on each repaint, so a row that is reused for another goal keeps no
 * colour or mark from the last one.
 */
#include "ui/screens/results/challenges/weekly_challenge_goal_view.h"

#include "foundation/localization/label_localizator.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/text/label.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<WeeklyChallengeGoalView>;

void WeeklyChallengeGoalView::Repaint(const WeeklyChallengeGoalModel& model) {
  IconManager::GetCampaignGoalIconAsync(model.iconName, IconInto(_goalIcon));
  _goalLabel->text = model.desc;
  _pointsLabel->SetText(model.points);
  // The description and the points share one colour, chosen once, so the two labels cannot drift
  // apart.
  _goalLabel->color = _pointsLabel->TextLabel()->color =
      model.isCompleted ? _completedTextColor : _normalTextColor;
  SetActiveSafe(_completedMark, model.isCompleted);
}

void WeeklyChallengeGoalView::Describe(FieldTable& table) {
  table.Field("goalIcon", &WeeklyChallengeGoalView::_goalIcon);
  table.Field("goalLabel", &WeeklyChallengeGoalView::_goalLabel);
  table.Field("pointsLabel", &WeeklyChallengeGoalView::_pointsLabel);
  table.Field("completedMark", &WeeklyChallengeGoalView::_completedMark, "none");
  table.Field("normalTextColor", &WeeklyChallengeGoalView::_normalTextColor);
  table.Field("completedTextColor", &WeeklyChallengeGoalView::_completedTextColor);
}

}  // namespace zr
