/*
 * Places league titles and separators above the road to match the current scroll position. Init
 * makes a title, a separator and an anchor for each milestone with a league, and OnScrollChanged
 * then positions them from the anchors' places on the screen. The four vectors run in parallel:
 * index i means the same league in each.
 */
#include "ui/screens/profile/road/roadmap_background_list.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/leagues/league_manager.h"
#include "platform/canvas/rectangle.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/profile/road/roadmap_segment.h"

namespace zr {

void RoadmapBackgroundList::Describe(FieldTable& table) {
  table.Field("bkgProto", &RoadmapBackgroundList::bkgProto);
  table.Field("bkgSeparatorProto", &RoadmapBackgroundList::bkgSeparatorProto);
  table.Field("hintText", &RoadmapBackgroundList::hintText);
  table.Field("logoWidth", &RoadmapBackgroundList::logoWidth);
  table.Field("logoXOffset", &RoadmapBackgroundList::logoXOffset);
}
template struct Registered<RoadmapBackgroundList>;

// The list is a copy, so the league given to its first milestone stays local. A milestone with a
// league must have its segment by now, since the anchor is taken from it.
void RoadmapBackgroundList::Init(std::vector<Roadmap::Milestone> milestones) {
  Clear();
  if (milestones.empty() || LeagueManager::LeaguesCount() == 0) return;
  milestones.front().leaguePrefab = LeagueManager::GetLeague(0);  // which has no milestone of its own
  for (const Roadmap::Milestone& milestone : milestones) {
    if (!milestone.leaguePrefab) continue;
    const Ref<SceneObject> title = Copy(bkgProto, Object());
    IconManager::GetLeagueIconAsync(milestone.leaguePrefab->id, title->GetInChildren<Image>(true));
    title->GetInChildren<Label>(true)->text = Localize(milestone.leaguePrefab->leagueName);
    title->SetActive(true);
    separators.push_back(Copy(bkgSeparatorProto, Object()));
    // Tested before the title is added, so the first league's separator stays hidden.
    separators.back()->SetActive(!backgrounds.empty());
    backgrounds.push_back(title);
    bkgRectList.push_back(title->Get<AnchoredRect>());
    anchors.push_back(milestone.segment->Get<AnchoredRect>());
  }
  OnScrollChanged();
}

void RoadmapBackgroundList::OnScrollChanged() {
  AnchoredRect& area = *Get<AnchoredRect>();
  // Kept at zero or more because std::clamp below needs an upper bound that isn't under its lower
  // one.
  const float roomForHint = std::max(area.Size().x - hintText->Size().x, 0.0f);
  for (size_t i = 0; i < anchors.size() && anchors[i]; i++) {
    // A league begins at its trophies, in the middle of its segment.
    const float x = area.FromScreen(anchors[i]->ScreenRect().Center()).x - area.LocalRect().x;
    if (i == 0) hintText->anchoredPosition.x = std::clamp(x, 0.0f, roomForHint);
    separators[i]->Get<AnchoredRect>()->anchoredPosition.x = x;
    bkgRectList[i]->anchoredPosition.x = std::max(i == 0 ? x : x + logoXOffset, 0.0f);
  }
  // With logoWidth 100, titles at 0, 0 and 250 end at -100, 0 and 250: the first is pushed out,
  // the second sticks.
  for (size_t i = 0; i + 1 < bkgRectList.size(); i++) {
    float& x = bkgRectList[i]->anchoredPosition.x;
    x = std::min(x, bkgRectList[i + 1]->anchoredPosition.x - logoWidth);
  }
}

void RoadmapBackgroundList::Clear() {
  DestroyAndClear(backgrounds);
  DestroyAndClear(separators);
  bkgRectList.clear();
  anchors.clear();
}

}  // namespace zr
