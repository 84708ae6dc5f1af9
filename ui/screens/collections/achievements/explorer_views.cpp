/*
 * Paints the Explorer tab from its view model: a cell for each achievement of the selected city,
 * and the tiles of the cities. Init has to come before Repaint, which takes cells from the pool
 * set up there and hands the stored callbacks on to cells and tiles. The tiles are fixed parts of
 * the layout and are matched to the model's cities by id, while the cells come and go with the
 * achievements.
 */
#include "ui/screens/collections/achievements/explorer_views.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CollectionsExplorerCityView>;
template struct Registered<CollectionsExplorerTabView>;

void CollectionsExplorerCityView::Repaint(const ExplorerTabViewModel::City& city) {
  // Without an entry for the city, or without an icon in the layout, no picture is loaded.
  if (const auto* picture = FindEntry(_cityImageOverId, &CityImageOverCityId::cityId, city.id);
      picture && _icon)
    IconManager::GetRaceModeIconAsync(picture->cityImage, _icon);
  _titleLabel->text = Localize(city.title);
  SetTextSafe(_progressLabel, PercentText(city.progress));
  SetActiveSafe(_notification, city.hasUnclaimedRewards);
  // A tile without a button still shows its city but can't be tapped.
  if (!_btn) return;
  UIHelper::SetAction(_btn, this, [this] {
    if (const OnSelectCity onSelect = _onSelectCity) onSelect(CityId());  // a copy: the repaint replaces it
  });
}

void CollectionsExplorerCityView::SetSelected(bool isSelected) {
  _titleLabel->color = isSelected ? _selectionTextColor : _normalTextColor;
  _selectionFrame->SetActive(isSelected);
}

void CollectionsExplorerCityView::CityImageOverCityId::Describe(FieldTable& table) {
  using T = CityImageOverCityId;
  table.Field("cityId", &T::cityId).Field("cityImage", &T::cityImage);
}

void CollectionsExplorerCityView::Describe(FieldTable& table) {
  using T = CollectionsExplorerCityView;
  table.Field("cityId", &T::_cityId).Field("titleLabel", &T::_titleLabel);
  // The fields given "none" are the ones that may be missing from a layout; Repaint checks each of
  // them before use or goes through a Safe call.
  table.Field("progressLabel", &T::_progressLabel, "none").Field("selectionFrame", &T::_selectionFrame);
  table.Field("normalTextColor", &T::_normalTextColor).Field("selectionTextColor", &T::_selectionTextColor);
  table.Field("notification", &T::_notification, "none").Field("btn", &T::_btn, "none");
  table.Field("icon", &T::_icon, "none").Field("cityImageOverId", &T::_cityImageOverId);
}

void CollectionsExplorerTabView::Init(OnCollectAchievement onCollect, OnSelectCity onSelectCity) {
  InitPoolBeside(_achievementViewPool, _achievementViewPrefab);
  _onCollect = std::move(onCollect);
  _onSelectCity = std::move(onSelectCity);
}

// The model is taken by reference, so it must stay alive until the painting is done.
Routine CollectionsExplorerTabView::Repaint(const ExplorerTabViewModel& model) {
  // One cell for each achievement in the model's order, so the same index fits both lists.
  const auto cells = TakeInOrder(_achievementViewPool, model.cityAchievements.size(), _achievementsHolder);
  for (size_t i = 0; i < cells.size(); i++) {
    cells[i]->Init(_onCollect);
    cells[i]->Repaint(model.cityAchievements[i]);
  }
  // Runs before the scrolling, which needs the tile of the selected city.
  const Ref<CollectionsExplorerCityView> selectedCity = RepaintCities(model);
  if (model.scrollToSelectedItem) {
    // The nearest item is dereferenced, so an empty list must be kept out.
    if (!cells.empty()) CenterScroll(_achievementViewScroll, *NearestItem(cells, model.selectedItem));
    if (selectedCity) CenterScroll(_citiesViewScroll, *selectedCity);
  }
  co_await NextFrame();
}

Ref<CollectionsExplorerCityView> CollectionsExplorerTabView::RepaintCities(
    const ExplorerTabViewModel& model) {
  Ref<CollectionsExplorerCityView> selected;
  for (const Ref<CollectionsExplorerCityView>& view : _cities) {
    // The layout decides which cities can appear: a tile without a city in the model is hidden,
    // and a city without a tile is not shown.
    const auto* city = FindEntry(model.cities, &ExplorerTabViewModel::City::id, view->CityId());
    SetActiveSafe(view, city != nullptr);
    if (!city) continue;
    view->Init(_onSelectCity);
    view->Repaint(*city);
    view->SetSelected(city->id == model.selectedCity);
    // Stays null when no visible tile is the selected city; the caller then leaves the list of
    // cities where it is.
    if (city->id == model.selectedCity) selected = view;
  }
  return selected;
}

void CollectionsExplorerTabView::Describe(FieldTable& table) {
  using T = CollectionsExplorerTabView;
  table.Field("cities", &T::_cities).Field("achievementsHolder", &T::_achievementsHolder);
  table.Field("achievementViewPrefab", &T::_achievementViewPrefab);
  table.Field("achievementViewScroll", &T::_achievementViewScroll);
  table.Field("citiesViewScroll", &T::_citiesViewScroll);
}

}  // namespace zr
