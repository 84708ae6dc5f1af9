/*
 * Writes a collector level and its points into labels and a progress bar bound through the
 * settings.
 */
#include "ui/screens/profile/collector_level_labels.h"

#include "foundation/localization/localization.h"
#include "foundation/text/text.h"
#include "meta/collections/collections_manager.h"
#include "meta/registry/services_manager.h"
#include "platform/canvas/text/label.h"

namespace zr {

void CollectorLevelLabels::Describe(FieldTable& table) {
  table.Field("expLabel", &CollectorLevelLabels::expLabel);
  table.Field("expLabelTemplate", &CollectorLevelLabels::expLabelTemplate);
  table.Field("levelLabel", &CollectorLevelLabels::levelLabel);
  table.Field("nextLevelLabel", &CollectorLevelLabels::nextLevelLabel);
  table.Field("levelProgressBar", &CollectorLevelLabels::levelProgressBar);
}

void CollectorLevelLabels::ShowCollectorLevel(int level, int points) {
  // The highest level has no next one: with a MaxLevel of 10, level 9 shows 10 as the next and a
  // bar clamped to 0..1, while level 10 shows an empty next label and a full bar.
  const bool hasNext = level < ServicesManager::GetCollectionsManager()->CollectorLevels().MaxLevel();
  expLabel->text = Format(Localize(expLabelTemplate), points);
  levelLabel->text = GetDigits(level);
  nextLevelLabel->text = hasNext ? GetDigits(level + 1) : "";
  levelProgressBar->fillAmount =
      hasNext ? Clamp01(CollectorLevelManager::GetProgressAtLevel(level, points)) : 1;
}

}  // namespace zr
