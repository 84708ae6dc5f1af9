/*
 * Instantiates Registered once for each of these six widget types, so that this translation unit
 * holds their definitions.
 */
#include "ui/framework/widgets/widgets_of_parts.h"

namespace zr {

template struct Registered<WidgetEmotions>;
template struct Registered<WidgetHUDTopInfo>;
template struct Registered<WidgetRaceProgress>;
template struct Registered<WidgetTrapFX>;
template struct Registered<WidgetRadarFixedArrows>;
template struct Registered<WidgetCampaignInfo>;

}  // namespace zr
