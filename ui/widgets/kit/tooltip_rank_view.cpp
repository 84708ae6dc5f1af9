/*
 * Explains a car's rank as a tooltip in two steps: the numbers first become a TooltipViewModel of
 * titled blocks, and Repaint then draws it. The overload that takes a car collects the numbers and
 * passes them on, while SetRankWithStars adds a second block to the same default model. Repaint
 * takes titles and lines from two pools and puts each view at the end of its siblings, so under
 * one parent they stand in the order of appending.
 */
#include "ui/widgets/kit/tooltip_rank_view.h"

#include "foundation/localization/numbers.h"
#include "meta/bonuses/bonus_lists.h"
#include "platform/core/log.h"
#include "server/cars/rating_manager.h"
#include "server/profile/owned_car.h"
#include "ui/widgets/kit/change_arrows.h"

namespace zr {
namespace {

bool IsAboutZero(float value) { return std::abs(value) < 1e-6f; }

// A view from the pool, at the end of its prototype's siblings.
template <class View>
View& NextTooltipView(UIPool<View>& pool, const View& prototype) {
  const Ref<SceneObject> parent = prototype.Object().Parent();
  View& view = *pool.GetItem(parent);
  // A view from the pool may still stand where an earlier repaint put it, so it is moved to the
  // end each time.
  view.Object().SetSiblingIndex(parent->ChildCount() - 1);
  return view;
}

}  // namespace

// A value of 2.5 with sign 1 and percent gives "+2.5%"; -3 with sign -3 gives "-3", whose minus
// comes from the number. A format of "0.0" becomes "{0:0.0}".
std::string TooltipViewModel::ItemViewModel::ValueText() const {
  return LocalizeNumber((sign > 0 ? "+" : "") + Format(format.empty() ? "{0}" : "{0:" + format + "}", value) +
                        (percent ? "%" : ""));
}

TooltipViewModel& TooltipViewModel::AppendTitle(std::string title) {
  blocks.push_back({std::move(title)});
  return *this;
}

TooltipViewModel& TooltipViewModel::AppendValue(ItemViewModel item) {
  // This check comes first, so a line of about 0 is dropped without an error even when no title
  // was appended.
  if (IsAboutZero(item.value)) return *this;
  if (blocks.empty())
    LogError("Prepare tooltip blockwith title before append items");
  else
    blocks.back().items.push_back(std::move(item));
  return *this;
}

void TooltipItemView::Repaint(const TooltipViewModel::ItemViewModel& item, const Color& positive,
                              const Color& negative) {
  _descLabel->text = item.itemDesc;
  _valueLabel->SetText(item.ValueText());
  _valueLabel->TextLabel()->color = item.valueColor;
  SetChangeArrows(_arrows, item.arrowsDelta, positive, negative);
}

TooltipViewModel TooltipRankView::GetDefaultViewModel(const Ranks& ranks) const {
  return TooltipViewModel()
      .AppendTitle(Localize(_txtRankinfo))
      .AppendValue({Localize(_txtCurrent), float(ranks.current)})
      .AppendValue({Localize(_txtMax), float(ranks.max)})
      .AppendValue({.itemDesc = Localize(_txtTrackCompetence),
                    .value = float(ranks.bonus),
                    .sign = ranks.bonus,
                    .arrowsDelta = ranks.delta})
      .AppendValue({Localize(_txtCollectionBonus), float(ranks.collector)})
      .AppendValue({Localize(_txtUpgrade), float(ranks.add)});
}

void TooltipRankView::SetDefaultRank(const OwnedCar& car, schema::CarClass neededClass, int delta, int add,
                                     int collector) {
  // The collection bonus counts on both sides: its maximum is part of `max`, and `collector` is
  // added to the car's rating below, so a rating of 100 with a bonus of 5 shows 105.
  const int max = RatingManager::GetRankMinMax(car.ModelId(), car.data->tier).max +
                  CollectionsUtils::GetCarMaxBonusesRank(car.BaseId());
  // Without a class to compare with, the bonus is 0 and its line is left out.
  const int bonus =
      neededClass == schema::CarClass::None ? 0 : RatingManager::GetBonusRating(car.ModelId(), neededClass);
  SetDefaultRank({collector + RatingManager::GetRating(car), max, bonus, delta, add, collector});
}

void TooltipRankView::SetRankWithStars(const Ranks& ranks, float starsEffect, bool nextStar) {
  TooltipViewModel model = GetDefaultViewModel(ranks);
  // The title has to depend on the value here, since AppendTitle keeps its block even when
  // AppendValue drops the only line.
  if (!IsAboutZero(starsEffect))
    model.AppendTitle(Localize(nextStar ? _txtNextStarEffect : _txtStarEffect))
        .AppendValue(
            {.itemDesc = Localize(_txtAllParameters), .value = starsEffect, .percent = true, .sign = 1});
  Repaint(model);
}

void TooltipRankView::Repaint(const TooltipViewModel& model) {
  if (!_items.IsInitialized()) {
    _items.Init(_itemPrefab, _itemPrefab->Object().Parent());
    _titles.Init(_titlePrefab, _titlePrefab->Object().Parent());
    _itemPrefab->Object().SetActive(false);
    _titlePrefab->Object().SetActive(false);
  }
  // Both pools are emptied before the first view is taken, so that views are used again and no
  // line of the last model stays.
  _items.ReleaseAll();
  _titles.ReleaseAll();
  for (const TooltipViewModel::BlockViewModel& block : model.blocks) {
    NextTooltipView(_titles, *_titlePrefab).Repaint(block.title);
    for (const auto& item : block.items)
      NextTooltipView(_items, *_itemPrefab).Repaint(item, _positiveBonusColor, _negativeBonusColor);
  }
}

void TooltipTitleItemView::Describe(FieldTable& table) {
  table.Field("descLabel", &TooltipTitleItemView::_descLabel);
}
template struct Registered<TooltipTitleItemView>;

void TooltipItemView::Describe(FieldTable& table) {
  table.Field("descLabel", &TooltipItemView::_descLabel);
  table.Field("valueLabel", &TooltipItemView::_valueLabel);
  table.Field("arrows", &TooltipItemView::_arrows);
}
template struct Registered<TooltipItemView>;

// Content sets the fields by these names, as the kit's test does with titlePrefab and itemPrefab.
// A text key that is left out keeps its default from the class.
void TooltipRankView::Describe(FieldTable& table) {
  table.Field("itemPrefab", &TooltipRankView::_itemPrefab);
  table.Field("titlePrefab", &TooltipRankView::_titlePrefab);
  table.Field("positiveBonusColor", &TooltipRankView::_positiveBonusColor);
  table.Field("negativeBonusColor", &TooltipRankView::_negativeBonusColor);
  table.Field("txtRankinfo", &TooltipRankView::_txtRankinfo);
  table.Field("txtCurrent", &TooltipRankView::_txtCurrent);
  table.Field("txtMax", &TooltipRankView::_txtMax);
  table.Field("txtTrackCompetence", &TooltipRankView::_txtTrackCompetence);
  table.Field("txtCollectionBonus", &TooltipRankView::_txtCollectionBonus);
  table.Field("txtUpgrade", &TooltipRankView::_txtUpgrade);
  table.Field("txtAllParameters", &TooltipRankView::_txtAllParameters);
  table.Field("txtStarEffect", &TooltipRankView::_txtStarEffect);
  table.Field("txtNextStarEffect", &TooltipRankView::_txtNextStarEffect);
}
template struct Registered<TooltipRankView>;

}  // namespace zr
