/*
 * Lays out the car list as a horizontal row of tiers, each a separator followed by a group of
 * cards, and keeps track of the tier that is in view. Init hands the prototypes to the pools and
 * must come before Repaint; ResetView undoes it. Repaint builds the groups, records the content
 * position of each tier and then chooses one way to scroll. Later scroll events are compared with
 * the recorded positions, and a change of tier is reported through onEnterScrollTier.
 */
#include "ui/screens/garage/car_list/car_list_scroll_view.h"

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "platform/canvas/layout.h"
#include "platform/drawing/shader.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CarListSeparatorView>;
template struct Registered<CarListGroupView>;
template struct Registered<CarListScrollView>;

namespace {

float WidthOf(const Component& view) { return view.Get<AnchoredRect>()->Size().x; }

float LeftPaddingOf(const Component& view) { return float(view.Get<LayoutGroup>()->padding.left); }

}  // namespace

void CarListSeparatorView::Repaint(bool tierUnlocked, schema::CarTier tier) {
  constexpr const char* group = "all";
  // The controller and its group are made once and stay for the life of the view, so a separator
  // that comes back from the pool only has its grey switched.
  if (!_grayscaleController) {
    _grayscaleController.emplace().AddGroup(group, {_tierIcon, _line}, {}, _grayscaleShader, 1, true);
    SetGrayscaleSoftness(*_grayscaleController, group, _softness);
  }
  _grayscaleController->SetGrayscale(group, !tierUnlocked);
  _line->color = At(GameplaySettings::ColorSettings().tierColors, int(tier));
  IconManager::GetCarTierFlatIconAsync(tier, IconInto(_tierIcon));
}

void CarListSeparatorView::Describe(FieldTable& table) {
  using T = CarListSeparatorView;
  table.Field("tierIcon", &T::_tierIcon).Field("line", &T::_line);
  table.Field("grayscaleShader", &T::_grayscaleShader, "none").Field("softness", &T::_softness);
}

// Holders are added but never removed: with 5 holders, 3 cars switch off the last two, and 7 cars
// copy two more. Each new holder gives the pool a callback that fills a card when the pool
// provides one.
void CarListGroupView::Repaint(std::vector<CarListCardDesc> cars, OnCar onNewCarCardFullyVisible,
                               OnCar onCarSelect, ScrollRectPool<CarListCardView>& cardsPool) {
  _cars = std::move(cars);
  _onNewCarCardFullyVisible = std::move(onNewCarCardFullyVisible);
  _onCarSelect = std::move(onCarSelect);
  // The shift by 1 makes the group look moved, so the next late frame checks for new cars even
  // without scrolling, as long as updateThreshold is at most 1.
  _prevPos = Object().Position().x - 1;
  while (_holders.size() < _cars.size()) {
    const size_t index = _holders.size();
    _holders.push_back(Copy(_carCardHolder, Object()));
    // The callback captures the index and not the car, because _cars is replaced by each repaint
    // while the callback stays. It thus reads the description that is current when the card
    // arrives.
    cardsPool.AddHolder(_holders.back(), [this, index](Ref<AnchoredRect> holder, Ref<CarListCardView> card) {
      card->Object().SetParent(holder->Object(), false);
      card->Get<AnchoredRect>()->Stretch();
      card->Repaint(_cars.at(index), _onCarSelect);
    });
  }
  for (size_t i = 0; i < _holders.size(); i++) SetActiveSafe(_holders[i], i < _cars.size());
}

// _prevPos stays as it is when the move is too small, so slow scrolling adds up until it passes
// the threshold. The isNewCar flag isn't cleared here, so the same car can be reported again and
// the receiver must accept repeats.
void CarListGroupView::OnLateFrame() {
  const float x = Object().Position().x;
  if (std::fabs(x - _prevPos) < updateThreshold) return;
  _prevPos = x;
  for (size_t i = 0; i < _cars.size(); i++)
    if (_cars[i].isNewCar && IsFullyVisible(*_holders[i])) _onNewCarCardFullyVisible(_cars[i].baseId);
}

void CarListGroupView::Describe(FieldTable& table) {
  table.Field("carCardHolder", &CarListGroupView::_carCardHolder);
}

void CarListScrollView::OnCreated() {
  AnchoredRect& content = *_scroll->content;
  // Both anchors get the same x, so anchoredPosition.x is measured from the point of the viewport
  // on which targets are centred.
  content.anchorMin.x = content.anchorMax.x = _autoScrollAnchor;
  _scroll->onValueChanged.Add(this, [this](Vec2) {
    // Events before the first Repaint and after ResetView are ignored, so they can't overwrite the
    // remembered position.
    if (!_isOnScrollEnabled) return;
    _scrollPosX = _scroll->content->anchoredPosition.x;
    UpdateScrollPosTier(*_scrollPosX, false);
  });
}

// Further calls do nothing until ResetView, and the callbacks they bring are dropped.
void CarListScrollView::Init(const Callbacks& callbacks) {
  if (std::exchange(_isInitialized, true)) return;
  _carListSeparatorsPool.Init(_separatorItemProto, Object());
  _carListGroupsPool.Init(_groupViewProto, Object());
  _carListCardsPool.Init(_carCardProto, _carCardsRoot);
  _callbacks = callbacks;
}

void CarListScrollView::Repaint(const CarListViewModel& model) {
  if (model.needRepaintCarList || _groupViews.empty()) RepaintGroups(model.allCarGroupDesc);
  _isOnScrollEnabled = true;
  // With no remembered position the list starts at the viewport's left edge: a width of 1000 and
  // an anchor of 0.5 give -500.
  if (!_scrollPosX) _scrollPosX = -_scroll->Viewport().Size().x * _autoScrollAnchor;
  const std::optional<Target> focus = GetCardTargetTransformAndScrollShift(model.focusCarBaseId);
  // Only the first case that applies is carried out: a jump to the focus car, a smooth scroll to
  // it, a smooth scroll to the tier, or a return to the remembered position. Focus is empty only
  // when there are no groups.
  if (model.instantScroll && focus)
    SetScrollPos(PositionOf(*focus, true));
  else if (model.needScrollToFocusCar)
    InvokeCenterScroll(focus, model.selectedTier);
  else if (model.needScrollToSelectedTier)
    InvokeCenterScroll(GetTierTarget(model.selectedTier), model.selectedTier);
  else if (model.needSetScrollPos)
    SetScrollPos(*_scrollPosX);
}

void CarListScrollView::RepaintGroups(const CarListService::Groups& groups) {
  CarListService::Groups shown = groups;
  // Tiers that a filter has emptied get no separator. GetCardTargetTransformAndScrollShift also
  // relies on each group having a first card.
  std::erase_if(shown, [](const CarListGroupDesc& group) { return group.cars.empty(); });
  SceneObject& content = _scroll->content->Object();
  _separatorViews =
      _carListSeparatorsPool.ReleaseAllExtraAndGetRangeIncludingActive(int(shown.size()), content);
  _groupViews = _carListGroupsPool.ReleaseAllExtraAndGetRangeIncludingActive(int(shown.size()), content);
  _tiers.clear();
  for (size_t i = 0; i < shown.size(); i++) {
    _tiers.push_back(shown[i].tier);
    // Moving each view to the end in turn gives separator, group, separator, group, whatever order
    // the pools returned them in.
    _separatorViews[i]->Object().SetSiblingIndex(content.ChildCount());
    _separatorViews[i]->Repaint(std::ranges::any_of(shown[i].cars, &CarListCardDesc::haveCar), shown[i].tier);
    _groupViews[i]->Object().SetSiblingIndex(content.ChildCount());
    _groupViews[i]->Repaint(shown[i].cars, _callbacks.onNewCarCardFullyVisible, _callbacks.onSelectCar,
                            _carListCardsPool);
  }
  // The positions below are measured from the rectangles, so the layout has to be settled first.
  LayoutGroup::Rebuild(*_scroll->content);
  _carListCardsPool.ReleaseContent();
  _scrollPosXByIntTier.clear();
  // The positions aren't clamped to the content. Clamped, the last tiers could share one end
  // position, and the search by position couldn't tell them apart.
  for (const schema::CarTier tier : _tiers)
    _scrollPosXByIntTier[tier] = PositionOf(*GetTierTarget(tier), false);
}

// A card in its group's first column keeps the separator in view. A car that the list lacks leads to the first card.
std::optional<CarListScrollView::Target> CarListScrollView::GetCardTargetTransformAndScrollShift(
    schema::CarBaseId car) const {
  constexpr size_t cardsInColumn = 2;
  if (_groupViews.empty()) return {};
  size_t group = 0, card = 0;
  // The test comes before the decrement, so the unsigned index can't wrap: three groups are
  // visited as 2, 1, 0. If nothing matches, group and card stay 0.
  for (size_t i = _groupViews.size(); i-- > 0;) {
    const std::vector<CarListCardDesc>& cars = _groupViews[i]->Cars();
    if (const CarListCardDesc* found = FindEntry(cars, &CarListCardDesc::baseId, car))
      group = i, card = size_t(found - cars.data());
  }
  const Ref<AnchoredRect> slot = _groupViews[group]->Holder(card);
  // Cards 0 and 1 form the first column. With a slot of 300, a content padding of 20, a separator
  // of 60 and a group padding of 10 their shift is 150 + 20 + 70 = 240; for card 2 it is 170.
  const float separator =
      card < cardsInColumn ? WidthOf(*_separatorViews[group]) + LeftPaddingOf(*_groupViews[group]) : 0;
  return Target{slot, slot->Size().x / 2 + LeftPaddingOf(*_scroll->content) + separator};
}

std::optional<CarListScrollView::Target> CarListScrollView::GetTierTarget(schema::CarTier tier) const {
  if (_separatorViews.empty()) return {};
  // For a tier that isn't shown, find gives the end, the index equals the size, and At falls back
  // on the first separator.
  const int index = int(std::ranges::find(_tiers, tier) - _tiers.begin());
  const Ref<CarListSeparatorView> separator = At(_separatorViews, index, _separatorViews.front());
  return Target{separator->Get<AnchoredRect>(), WidthOf(*separator) / 2 + LeftPaddingOf(*_scroll->content)};
}

float CarListScrollView::PositionOf(const Target& target, bool clampToContent) const {
  return UIHelper::GetScrollCenterPosition(target.rectangle, _scroll, _autoScrollAnchor, true,
                                           {target.shift, 0}, clampToContent)
      .x;
}

// Needs _scrollPosX, which Repaint sets beforehand. The content is put back there first, so the
// movement starts from the remembered place and not from wherever a rebuild left it.
void CarListScrollView::InvokeCenterScroll(const std::optional<Target>& target, schema::CarTier tier) {
  if (!target) return;
  _scroll->velocity = {};
  _centring.Stop();
  _scroll->content->anchoredPosition.x = *_scrollPosX;
  CenterOnOptions options;
  options.isHorizontal = _scroll->horizontal;
  options.shift = {target->shift, 0};
  options.anchor = _autoScrollAnchor;
  options.delay = _autoScrollDelay;
  // Tiers passed on the way aren't reported, because UpdateScrollPosTier returns while the
  // centring runs. The target tier is reported once, at the end.
  options.onComplete = [this, tier] { _callbacks.onEnterScrollTier(_scrollPosIntTier = tier); };
  _centring = StartRoutine(UIHelper::CenterOn(_scroll, target->rectangle, options));
}

void CarListScrollView::SetScrollPos(float x) {
  _scroll->velocity = {};
  _scroll->content->anchoredPosition.x = x;
  // Forced, so the listener hears of the tier even if it is the same as before the jump.
  UpdateScrollPosTier(x, true);
}

// The content moves to the left, so the positions fall from tier to tier.
void CarListScrollView::UpdateScrollPosTier(float x, bool force) {
  constexpr float tolerance = 0.1f;
  if (_centring.IsRunning()) return;
  schema::CarTier current = schema::CarTier::Tier1;
  // With tiers at 0, -800 and -1500, an x of -900 passes the first two and stops at the third,
  // which gives the second tier. The tolerance makes an x of exactly -800 count as the second tier
  // too. The loop needs the map to run in the order of the tiers.
  for (const auto& [tier, position] : _scrollPosXByIntTier) {
    if (x - tolerance >= position) break;
    current = tier;
  }
  // The exchange stands first, so the new tier is stored even when the call is forced.
  if (std::exchange(_scrollPosIntTier, current) != current || force) _callbacks.onEnterScrollTier(current);
}

// _scrollPosX is kept on purpose of the next Repaint, which can return to it. The lowered flags
// let Init take new callbacks and silence scroll events until then.
void CarListScrollView::ResetView() {
  _centring.Stop();
  _carListSeparatorsPool.ReleaseAll();
  _carListGroupsPool.ReleaseAll();
  _scrollPosIntTier = schema::CarTier::None;
  _scrollPosXByIntTier.clear();
  _tiers.clear();
  _separatorViews.clear();
  _groupViews.clear();
  _isOnScrollEnabled = _isInitialized = false;
}

void CarListScrollView::Describe(FieldTable& table) {
  using T = CarListScrollView;
  table.Field("groupViewProto", &T::_groupViewProto).Field("separatorItemProto", &T::_separatorItemProto);
  table.Field("carCardProto", &T::_carCardProto)
      .Field("carCardsRoot", &T::_carCardsRoot)
      .Field("scroll", &T::_scroll);
  table.Field("autoScrollAnchor", &T::_autoScrollAnchor).Field("autoScrollDelay", &T::_autoScrollDelay);
}

}  // namespace zr
