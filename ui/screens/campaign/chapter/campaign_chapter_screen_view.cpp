/*
 * Spreads one chapter model over the nodes, roads and reward views of the map screen. Init stores
 * the race handler and must run before Repaint, which passes it on to the nodes. Repaint paints
 * the map at once and the rewards one frame later. A model without star rewards stands for a
 * missing chapter and hides the reward views.
 */
#include "ui/screens/campaign/chapter/campaign_chapter_screen_view.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/format.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/campaign/chapter/chapter_reward_views.h"

namespace zr {

template struct Registered<CampaignChapterScreenView>;

void CampaignChapterScreenView::Init(CampaignChapterRaceView::OnSelect onSelectRace,
                                     const std::function<void()>& onSelectReward) {
  _onSelectRace = std::move(onSelectRace);
  UIHelper::SetAction(_switchToggle, this,
                      [this] { NotificationService::Instance()->ShowMessage(_comingSoonProModeText, true); });
  for (const Ref<ChapterStarRewardView>& reward : _starProgressRewards) reward->Init(onSelectReward);
}

Routine CampaignChapterScreenView::Repaint(CampaignChapterScreenViewModel model) {
  // The model is taken by value because the routine is suspended below, and the caller's own model
  // could be replaced before the rewards are painted.
  RepaintMap(model);
  co_await NextFrame();
  RepaintRewards(model);
}

void CampaignChapterScreenView::RepaintMap(const CampaignChapterScreenViewModel& model) {
  // Road i joins races i and i + 1, so it is full once i + 2 races are unlocked: with three
  // unlocked, roads 0 and 1 are full and road 2 is empty. Roads go before races, because a race
  // with the new road effect empties its road again to let it grow.
  for (size_t i = 0; i < _roads.size(); ++i)
    if (_roads[i]) _roads[i]->fillAmount = model.unlockedRacesCount > int(i) + 1 ? 1 : 0;

  for (size_t i = 0; i < _races.size(); ++i) {
    SetActiveSafe(_races[i], i < model.races.size());
    // Nodes may be unset, and there may be more of them than races; the index test also keeps the
    // accesses below within the model.
    if (!_races[i] || i >= model.races.size()) continue;
    _races[i]->Init(_onSelectRace);
    _races[i]->Repaint(model.races[i], i == 0);
  }
}

void CampaignChapterScreenView::RepaintRewards(const CampaignChapterScreenViewModel& model) {
  const bool hasChapter = !model.starsProgress.empty();
  SetActiveSafe(_starProgressRewards, hasChapter);
  SetActiveSafe(std::vector<Ref<Component>>{_hiddenObjectsProgressReward, _tricksProgressReward,
                                            _chapterCompleteReward, _infoLabel},
                hasChapter);
  _starsLabel->text = Format(_countText, model.starsCount, model.starsMaxCount);
  if (!hasChapter) return;

  // The view and the model may hold different numbers of star rewards, so only the pairs that
  // exist on both sides are painted.
  for (size_t i = 0; i < std::min(_starProgressRewards.size(), model.starsProgress.size()); ++i)
    _starProgressRewards[i]->Repaint(model.starsProgress[i], _rewardProgressColor, _defaultProgressColor);
  _hiddenObjectsProgressReward->Repaint(model.hiddenObjectProgress, _countText);
  _tricksProgressReward->Repaint(model.tricksProgress, _countText);
  _chapterCompleteReward->Repaint(model.completedReward);
  _infoLabel->Repaint(model.info);
}

void CampaignChapterScreenView::Describe(FieldTable& table) {
  using Self = CampaignChapterScreenView;
  table.Field("switchToggle", &Self::_switchToggle).Field("starsLabel", &Self::_starsLabel);
  table.Field("defaultProgressColor", &Self::_defaultProgressColor);
  table.Field("rewardProgressColor", &Self::_rewardProgressColor);
  table.Field("races", &Self::_races).Field("roads", &Self::_roads).Field("infoLabel", &Self::_infoLabel);
  table.Field("starProgressRewards", &Self::_starProgressRewards);
  table.Field("hiddenObjectsProgressReward", &Self::_hiddenObjectsProgressReward);
  table.Field("tricksProgressReward", &Self::_tricksProgressReward);
  table.Field("chapterCompleteReward", &Self::_chapterCompleteReward).Field("countText", &Self::_countText);
  table.Field("comingSoonProModeText", &Self::_comingSoonProModeText);
}

}  // namespace zr
