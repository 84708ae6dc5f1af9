/*
 * Paints the popup from its model, with one block for each resource and, inside a block, one row
 * for each feature. The popup view draws its blocks from a pool, so a block may have shown another
 * resource before, and its Repaint must set everything afresh. Within the loop a block is
 * initialised before it is painted. The rows decide for themselves whether they have something to
 * show; the block only tells them what is allowed and sums up their answers.
 */
#include "ui/screens/garage/ways_to_earn/ways_to_earn_view.h"

#include "ui/screens/garage/ways_to_earn/earn_resource_widgets.h"
#include "ui/widgets/reward_cells/universal_reward.h"

namespace zr {

template struct Registered<WaysToEarnResourceDescriptionWidget>;
template struct Registered<WaysToEarnResourceView>;
template struct Registered<WaysToEarnResourcePopupView>;

void WaysToEarnResourceDescriptionWidget::Repaint(const WaysToEarnResourceViewModel& model) {
  _resourceView->Set(model.resourceId, model.resourceCount);
  // The title stands in for a missing description, so the label isn't left blank while there is a
  // name to show.
  _labelDescription->text =
      model.resourceDescription.empty() ? model.resourceTitle : model.resourceDescription;
}

void WaysToEarnResourceDescriptionWidget::Describe(FieldTable& table) {
  table.Field("resourceView", &WaysToEarnResourceDescriptionWidget::_resourceView);
  table.Field("labelDescription", &WaysToEarnResourceDescriptionWidget::_labelDescription);
}

// The one list that Init and Repaint go through. A new row has to be added here as well as in
// Describe, or it is neither initialised nor asked.
std::vector<Ref<BaseWidget>> WaysToEarnResourceView::Widgets() const {
  return {_earnResourceCampaignWidget,        _earnResourceDailyChallengeWidget,
          _earnResourceWeeklyChallengeWidget, _earnResourceLeaguesWidget,
          _earnResourceCareerWidget,          _earnResourceDailyDealsWidget,
          _earnResourceVehicleBoxWidget,      _earnResourceSupplyBoxWidget};
}

void WaysToEarnResourceView::Init(int index) {
  // Separates a block from the one above it, so the first, with index 0, has none.
  _separator->SetActive(index > 0);
  for (const Ref<BaseWidget>& widget : Widgets()) widget->Init();
}

void WaysToEarnResourceView::Repaint(const WaysToEarnResourceViewModel& model) {
  const bool isStarUp = model.resourcePurpose == WaysToEarnResourcePurpose::StarUp;
  const bool isLevelUp = model.resourcePurpose == WaysToEarnResourcePurpose::LevelUp;
  _resourceDescription->Repaint(model);
  // Must come before the loop, in which the campaign row is asked with this mode.
  if (isStarUp || isLevelUp) _earnResourceCampaignWidget->SetFindMode(isLevelUp);
  bool isAnyShown = false;
  for (const Ref<BaseWidget>& widget : Widgets()) {
    // A cast to a reference throws std::bad_cast on failure, so each widget in the list has to
    // implement this interface.
    auto& feature = dynamic_cast<IEarnResourceFeatureWidget&>(*widget);
    // A level up rules out the vehicle box and nothing else. The flag is set for every row each
    // time, since a reused block may still carry the answer for another purpose.
    feature.SetAllowed(!(isLevelUp && widget == _earnResourceVehicleBoxWidget));
    // The operator doesn't stop at the first true, so TryShow runs for every row. With a short
    // circuit the later rows would keep what they showed for an earlier resource.
    isAnyShown |= feature.TryShow(model.resourceId);
  }
  _noWaysNotice->SetActive(!isAnyShown);
}

void WaysToEarnResourceView::Describe(FieldTable& table) {
  using T = WaysToEarnResourceView;
  table.Field("separator", &T::_separator).Field("noWaysNotice", &T::_noWaysNotice);
  table.Field("resourceDescription", &T::_resourceDescription);
  table.Field("earnResourceCampaignWidget", &T::_earnResourceCampaignWidget);
  table.Field("earnResourceDailyChallengeWidget", &T::_earnResourceDailyChallengeWidget);
  table.Field("earnResourceWeeklyChallengeWidget", &T::_earnResourceWeeklyChallengeWidget);
  table.Field("earnResourceLeaguesWidget", &T::_earnResourceLeaguesWidget);
  table.Field("earnResourceCareerWidget", &T::_earnResourceCareerWidget);
  table.Field("earnResourceDailyDealsWidget", &T::_earnResourceDailyDealsWidget);
  table.Field("earnResourceVehicleBoxWidget", &T::_earnResourceVehicleBoxWidget);
  table.Field("earnResourceSupplyBoxWidget", &T::_earnResourceSupplyBoxWidget);
}

void WaysToEarnResourcePopupView::Init(const std::function<void()>& onClose) {
  // Both buttons share one action, so a tap on either closes the popup.
  UIHelper::SetAction(std::vector{_buttonClose, _buttonFade}, this, onClose);
}

void WaysToEarnResourcePopupView::Repaint(const WaysToEarnResourcePopupViewModel& model) {
  const Ref<SceneObject> list = _waysToEarnResourceViewProto->Object().Parent();
  const std::vector<WaysToEarnResourceViewModel>& resources = model.waysToEarnResourceViewModels;
  _items.Init(_waysToEarnResourceViewProto, list);
  // The loop below indexes resources by block, so it relies on getting no more blocks than the
  // number asked for.
  const auto blocks = _items.ReleaseAllExtraAndGetRangeIncludingActive(int(resources.size()), list);
  for (size_t i = 0; i < blocks.size(); i++) {
    // Moves each block to the end in turn, so the blocks finally stand in the order of the
    // resources, whatever order the pool gave them in.
    blocks[i]->Object().SetSiblingIndex(list->ChildCount());
    blocks[i]->Init(int(i));
    blocks[i]->Repaint(resources[i]);
  }
  _labelTitle->text = model.title;
}

void WaysToEarnResourcePopupView::Describe(FieldTable& table) {
  using T = WaysToEarnResourcePopupView;
  table.Field("labelTitle", &T::_labelTitle)
      .Field("buttonClose", &T::_buttonClose)
      .Field("buttonFade", &T::_buttonFade);
  table.Field("waysToEarnResourceViewProto", &T::_waysToEarnResourceViewProto);
}

}  // namespace zr
