/*
 * Draws the skins as a scrolling list of groups and keeps the list and the chosen tier in step.
 * The list takes a pooled view for each group, which takes a pooled item for each skin, and a tap
 * travels back up through the callbacks that Init passed down. Work that needs the finished layout
 * is put off for some frames: first the glide to a group, then the measuring of where each tier
 * begins. OnScroll compares the scroll position with those heights to find the tier in view.
 * Repaints and scrolling share one tier index, so a tier is reported only when it changes.
 */
#include "ui/screens/collections/skins/skin_group_views.h"

#include <cmath>
#include <limits>
#include <utility>

#include "foundation/containers/lists.h"
#include "platform/animation/animator.h"
#include "ui/framework/loading/ui_shader_state.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

template struct Registered<CollectionsSkinsGroupItemView>;
template struct Registered<CollectionsSkinsGroupView>;
template struct Registered<CollectionsSkinsGroupsView>;

namespace {

constexpr int framesUntilScroll = 2, framesUntilMeasured = 3;  // for the layout to settle
constexpr float tierTolerance =
    1;  // canvas units, so that a glide to a tier's first group ends inside that tier

// The groups are sorted by tier, so only the first tier can begin at 0.
bool TierHasGroups(const ByCarTier<int>& groupByTier, size_t tier) {
  // A tier without groups carries 0, the same number as the first group. In {0, 4, 0, 9} the third
  // tier is therefore empty.
  return tier == 0 || groupByTier[tier] > 0;
}

}  // namespace

// --- a skin ---

void CollectionsSkinsGroupItemView::Repaint(const SkinsTabViewModel::SkinsGroupSkinDesc& skin,
                                            bool isSelected) {
  _carBaseId = skin.skinId;
  _collectorPoints = skin.collectorPints;
  _carIcon->Repaint(skin.skinId);
  _frameAdd->SetActive(skin.canClaim);
  _frameSelection->SetActive(isSelected);
  // An owned skin that still waits to be claimed isn't shown in color yet.
  ShowInColor(*_stateController, skin.isOwned && !skin.canClaim);
}

void CollectionsSkinsGroupItemView::OnEnabled() {
  UIHelper::SetAction(_button, this, [this] { OnClick(); });
}

void CollectionsSkinsGroupItemView::OnClick() {
  // The frame's active flag, set by the last Repaint, doubles as the record that the skin can be
  // claimed. Without it the skin is selected with no effect.
  if (!_frameAdd->IsActive()) return _onSelectSkin(_carBaseId, {});
  _animator->SetTrigger(clickTrigger);
  // The item passes itself on as the effect, so that the receiver can call PlayAction when the
  // claim is done.
  _onSelectSkin(_carBaseId, Ref<IActionWithCallback>(this, Life()));
}

void CollectionsSkinsGroupItemView::PlayAction(std::function<void()> onComplete) {
  // The amount comes from the last Repaint, so it must still be the one for the claimed skin when
  // the effect starts.
  LaunchFrom(*_coinsVfxStart, collectorPointType, _collectorPoints, std::move(onComplete));
}

void CollectionsSkinsGroupItemView::Describe(FieldTable& table) {
  using T = CollectionsSkinsGroupItemView;
  table.Field("carIcon", &T::_carIcon).Field("frameSelection", &T::_frameSelection);
  table.Field("frameAdd", &T::_frameAdd).Field("labelIcon", &T::_labelIcon, "none");
  table.Field("button", &T::_button).Field("animator", &T::_animator);
  table.Field("coinsVfxStart", &T::_coinsVfxStart).Field("stateController", &T::_stateController);
}

// --- a group ---

void CollectionsSkinsGroupView::Init(OnSelectSkin onSelectSkin) {
  _onSelectSkin = std::move(onSelectSkin);
  InitPoolBeside(_skinsPool, _itemPrototype);
}

void CollectionsSkinsGroupView::Repaint(const SkinsTabViewModel::SkinsGroupViewModel& group,
                                        schema::CarBaseId selectedSkin) {
  _rareIcon->SetActive(group.isRare);
  _carClassIcon->Set(group.groupCarClass);
  _titleLabel->text = group.name;
  const auto items = TakeInOrder(_skinsPool, group.skins.size(), _itemPrototype->Object().Parent());
  for (size_t i = 0; i < items.size(); i++) {
    // The group's own index is bound in front, so the item needs to know only its skin. The index
    // comes from the model and isn't the group's place in the list.
    items[i]->Init(std::bind_front(_onSelectSkin, group.index));
    items[i]->Repaint(group.skins[i], group.skins[i].skinId == selectedSkin);
  }
}

void CollectionsSkinsGroupView::Describe(FieldTable& table) {
  using T = CollectionsSkinsGroupView;
  table.Field("itemPrototype", &T::_itemPrototype).Field("rareIcon", &T::_rareIcon);
  table.Field("carClassIcon", &T::_carClassIcon).Field("titleLabel", &T::_titleLabel);
}

// --- the list ---

void CollectionsSkinsGroupsView::Init(OnSelectSkin onSelectSkin, OnTier onSwitchTier, OnTier onScrollToTier) {
  _onSelectSkin = std::move(onSelectSkin);
  _onSwitchTier = std::move(onSwitchTier);
  _onScrollToTier = std::move(onScrollToTier);
  // The pool's state tells whether this is the first call. The test has to come before the pool is
  // set up, or the scroll listener would never be added.
  if (!_groupsPool.IsInitialized()) _scroll->onValueChanged.Add(this, &CollectionsSkinsGroupsView::OnScroll);
  InitPoolBeside(_groupsPool, _groupPrototype);
}

Routine CollectionsSkinsGroupsView::Repaint(const SkinsTabViewModel& model) {
  const Views views = TakeInOrder(_groupsPool, model.skinGroups.size(), _groupPrototype->Object().Parent());
  for (size_t i = 0; i < views.size(); i++) {
    views[i]->Init(_onSelectSkin);
    views[i]->Repaint(model.skinGroups[i], model.selectedSkin);
  }
  // The views and tier starts are captured by value, because the model is only a reference and may
  // be gone when this runs.
  CoroutineStarter::InvokeAfterFrames(
      this, framesUntilMeasured,
      [this, views, groupByTier = model.groupByTier] { GenerateHeightByTier(views, groupByTier); });

  // The first group with a skin to claim, or -1.
  const int waiting = IndexWhere(model.skinGroups, &SkinsTabViewModel::SkinsGroupViewModel::HasSkinToClaim);
  // ResetView sets the remembered group to -1, which no selected group equals, so the next repaint
  // passes this test.
  if (waiting >= 0 || _prevTierSelectedGroup != model.selectedGroup) {
    size_t tier = 0;
    // Finds the last non-empty tier that begins at or before the selected group. With starts {0,
    // 4, 0, 9} and group 5, tiers 0 and 1 match, tier 2 is passed over as empty, and 9 ends the
    // loop, which leaves tier 1.
    for (size_t i = 0; i < model.groupByTier.size() && model.groupByTier[i] <= model.selectedGroup; i++)
      if (TierHasGroups(model.groupByTier, i)) tier = i;
    _prevTierSelectedGroup = model.groupByTier[tier];
    SetTierIndex(int(tier));

    // A skin to claim wins if the model gives it priority, then a tier that the player picked.
    // Otherwise the target is -1 and the list stays where it is.
    const int target = model.newCarScrollPriority && waiting >= 0 ? waiting
                       : model.scrollToTier                       ? model.selectedGroup
                                                                  : -1;
    if (const Ref<CollectionsSkinsGroupView> group = At(views, target))
      CoroutineStarter::InvokeAfterFrames(this, framesUntilScroll,
                                          [this, group] { CenterScrollOnSelectedGroup(group); });
  }
  // This wait is shorter than both delays above, so the routine can end before the glide begins
  // and the heights are known.
  co_await NextFrame();
}

void CollectionsSkinsGroupsView::GenerateHeightByTier(const Views& views, const ByCarTier<int>& groupByTier) {
  // An empty tier keeps an infinite height, which no scroll position can reach, so OnScroll steps
  // past it.
  _heightByTier.assign(groupByTier.size(), std::numeric_limits<float>::infinity());
  for (size_t tier = 0; tier < groupByTier.size(); tier++)
    if (const Ref<CollectionsSkinsGroupView> first = At(views, groupByTier[tier]);
        first && TierHasGroups(groupByTier, tier))
      _heightByTier[tier] = UIHelper::GetScrollCenterPosition(first->Get<AnchoredRect>(), _scroll, 0, false,
                                                              GetScrollShift(*first))
                                .y;
}

void CollectionsSkinsGroupsView::CenterScrollOnSelectedGroup(Ref<CollectionsSkinsGroupView> group) {
  // The group was there when the glide was scheduled, but may have gone in the frames since.
  if (!group) return;
  // Leftover speed or an earlier glide would pull the content away from the new target.
  _scroll->velocity = {};
  _centerScroll.Stop();
  CenterOnOptions options;
  // The shift and the anchor match those in GenerateHeightByTier, so the glide ends at the height
  // measured for that group. Change them together.
  options.shift = GetScrollShift(*group);
  options.anchor = 0;
  options.skipFrames = 0;
  _centerScroll = CoroutineStarter::StartCoroutine(
      UIHelper::CenterOn(_scroll, group->Get<AnchoredRect>(), std::move(options)));
}

void CollectionsSkinsGroupsView::OnScroll(Vec2) {
  // During a glide the tiers passed on the way must not be reported as the player's choice.
  if (_heightByTier.empty() || IsCenterScrollInProgress()) return;
  // Goes down from the last tier to the first one whose start has been reached. With heights {0,
  // 400, infinity, 900} and the content at 400, 401 fails 900 and infinity but passes 400, so tier
  // 1 is chosen. Without the tolerance, 400 would count as not reached and give tier 0.
  size_t tier = _heightByTier.size() - 1;
  while (tier > 0 && _scroll->content->anchoredPosition.y + tierTolerance <= std::abs(_heightByTier[tier]))
    tier--;
  ScrollToTierIndex(int(tier));
}

// Used by repaints, while ScrollToTierIndex serves scrolling. Both store the new index before
// calling out, so a callback that leads back here with the same tier does nothing.
void CollectionsSkinsGroupsView::SetTierIndex(int tier) {
  if (std::exchange(_tierIndex, tier) != tier) _onSwitchTier(tier);
}

void CollectionsSkinsGroupsView::ScrollToTierIndex(int tier) {
  if (std::exchange(_tierIndex, tier) != tier) _onScrollToTier(tier);
}

void CollectionsSkinsGroupsView::Describe(FieldTable& table) {
  using T = CollectionsSkinsGroupsView;
  table.Field("groupPrototype", &T::_groupPrototype).Field("scroll", &T::_scroll);
}

}  // namespace zr
