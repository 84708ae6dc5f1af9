/*
 * Declares the tile of a city and the tab that holds the tiles beside a pooled list of
 * achievements. The tab receives its callbacks once through Init and passes them on at each
 * repaint; a tap on a tile reports the tile's city id through them.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/scenes/scene_name.h"
#include "platform/canvas/text/label.h"
#include "ui/screens/collections/achievements/achievement_cells.h"

namespace zr {

using OnSelectCity = std::function<void(const std::string& cityId)>;

// A city's tile: the layout ui/collections/city. Its user names the city.
class CollectionsExplorerCityView : public Component {
 public:
  struct CityImageOverCityId {
    std::string cityId, cityImage;
    static void Describe(FieldTable& table);
  };

  // Called by the tab at each repaint, so the stored callback can be replaced while a tap is still
  // being handled.
  void Init(OnSelectCity onSelectCity) { _onSelectCity = std::move(onSelectCity); }
  void Repaint(const ExplorerTabViewModel::City& city);
  void SetSelected(bool isSelected);
  // The tab compares this text with the ids in the view model, so the enumerator's text has to
  // equal the city's id there.
  std::string CityId() const { return ToText(_cityId); }

  static void Describe(FieldTable& table);

 private:
  // Set in the layout for each tile; the default applies where the layout names no city.
  SceneName _cityId = SceneName::NY_BIG;
  Ref<Label> _titleLabel;
  Ref<SceneObject> _selectionFrame;
  Color _normalTextColor, _selectionTextColor;
  // These four may be missing.
  Ref<Label> _progressLabel;
  Ref<SceneObject> _notification;
  Ref<Button> _btn;
  Ref<Image> _icon;
  // Any other city keeps the picture of its layout.
  std::vector<CityImageOverCityId> _cityImageOverId{{"NY_BIG", "NY_BIG_LastCoilerStandingGates"},
                                                    {"LONDON_test", "London_test_RaceCup_MP"},
                                                    {"TOKYO", "Tokyo_RaceCup"}};

  OnSelectCity _onSelectCity;
};

// The cities that have achievements, and those of the selected one.
class CollectionsExplorerTabView : public CollectionsTabView {
 public:
  void Init(OnCollectAchievement onCollect, OnSelectCity onSelectCity);
  Routine Repaint(const ExplorerTabViewModel& model);
  static void CenterScroll(Ref<ScrollView> scroll, const Component& item) { GlideToItem(scroll, item); }

  static void Describe(FieldTable& table);

 private:
  // Gives null when none of the tiles is the selected city.
  Ref<CollectionsExplorerCityView> RepaintCities(
      const ExplorerTabViewModel& model);  // gives the selected one

  // Tiles placed in the layout; they are shown or hidden, never created here.
  std::vector<Ref<CollectionsExplorerCityView>> _cities;
  Ref<SceneObject> _achievementsHolder;
  Ref<CollectionsExplorerAchievementView> _achievementViewPrefab;
  Ref<ScrollView> _achievementViewScroll, _citiesViewScroll;

  // Filled from the prefab above, so it can be used only after Init.
  UIPool<CollectionsExplorerAchievementView> _achievementViewPool;
  OnCollectAchievement _onCollect;
  OnSelectCity _onSelectCity;
};

}  // namespace zr
