/*
 * Each tab paints itself in one go through the shared Paint, with its own model's pair of counts
 * for the title, and then waits a frame before its routine ends.
 */
#include "ui/screens/collections/achievements/achievement_tab_views.h"

namespace zr {

template struct Registered<CollectionsCommonTabView>;
template struct Registered<CollectionsCoilerTabView>;

Routine CollectionsCommonTabView::Repaint(const CommonTabViewModel& model) {
  Paint(model, model.achievementsStageCompletedCount, model.achievementsStageCount);
  co_await NextFrame();
}

Routine CollectionsCoilerTabView::Repaint(const CoilerTabViewModel& model) {
  Paint(model, model.achievementsClaimedCount, model.achievementsCount);
  co_await NextFrame();
}

}  // namespace zr
