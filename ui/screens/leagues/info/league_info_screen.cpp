/*
 * Shows the leagues as pages with name, icon, trophies and cars, opened at a chosen league. Show
 * leaves the index in the world state; OnStarted hands it to the scroll loader, and OnShow scrolls
 * to it. The loader calls Init on a page whenever it puts that page in a place, so one page object
 * can serve several leagues in turn. Init therefore clears away the cars and rows of the league
 * before, and Repaint builds new ones from LeagueManager and CarInfo.
 */
#include "ui/screens/leagues/info/league_info_screen.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "meta/leagues/league_manager.h"
#include "platform/controls/button.h"
#include "platform/controls/scroll_view.h"
#include "platform/core/world_state.h"
#include "server/cars/car_info.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

template struct Registered<LeagueScreenContentItem>;
template struct Registered<LeagueInfoScrollItem>;
template struct Registered<LeagueInfoScreen>;

namespace {

struct LeagueInfoPage {
  int index = 0;
};

}  // namespace

void LeagueScreenContentItem::Repaint(schema::CarBaseId car, const std::string& name) {
  _image->Repaint(car);
  _nameLabel->text = name;
}

void LeagueScreenContentItem::Deactivate() {
  if (!IsActive()) return;  // the pool calls this too
  SetActiveSafe(_button, false);
  if (_button) _button->onClick.RemoveAll();
  // Switched off before the pool gets it: a call back from the pool then finds the item inactive
  // and returns at once.
  Object().SetActive(false);
  SceneObjectPool::Destroy(this);
}

void LeagueScreenContentItem::Describe(FieldTable& table) {
  using Self = LeagueScreenContentItem;
  table.Field("image", &Self::_image)
      .Field("nameLabel", &Self::_nameLabel)
      .Field("button", &Self::_button, "none");
}

// --- a page ---

bool LeagueInfoScrollItem::RarityComparer::operator()(schema::CarBaseId a, schema::CarBaseId b) const {
  const auto rarity = [](schema::CarBaseId car) {
    // A car without data ranks as None, so the sort can still place it.
    const CarInfo::DataPtr data = CarInfo::GetDataById(car);
    return data ? data->rarity : schema::CarRarity::None;
  };
  return rarity(a) < rarity(b);
}

void LeagueInfoScrollItem::Init(int scrollIndex) {
  // The cars sit inside the rows, so they go back to the pool before the rows are destroyed;
  // otherwise they would be destroyed with them.
  for (const Ref<LeagueScreenContentItem>& item : std::exchange(_itemsAttached, {}))
    if (item) item->Deactivate();
  DestroyAndClear(_cellsAttached);
  _scrollRect->SetNormalizedPosition(Axis::Vertical, 1);
  Repaint(scrollIndex);
}

void LeagueInfoScrollItem::Repaint(int leagueIndex) {
  const LeaguePtr league = LeagueManager::GetLeague(leagueIndex);
  _leagueName->text = Localize(league->leagueName);
  SetActiveSafe(_stageCounter, false);
  IconManager::GetLeagueIconAsync(*league->iconId,
                                  OnIcon(this, [this](const Icon& icon) { OnIconLoaded(icon); }));
  _leagueScore->text = std::to_string(LeagueManager::GetLeagueRating(leagueIndex));

  for (const Cars& skins : GetCarsSorted(leagueIndex)) AddItems(skins);
}

void LeagueInfoScrollItem::OnIconLoaded(const Icon& icon) {
  if (icon) _leagueIcon->sprite = icon;
}

std::vector<LeagueInfoScrollItem::Cars> LeagueInfoScrollItem::GetCarsSorted(int leagueIndex) {
  std::vector<Cars> models;
  for (const schema::CarModel model : LeagueManager::GetLeagueCarModels(leagueIndex)) {
    Cars skins = CarInfo::GetBaseIdsByModel(model);
    // Only the skins within a model are sorted, and equal rarities keep their order. The models
    // stay in the order LeagueManager gives, and one without skins gets no row.
    std::ranges::stable_sort(skins, RarityComparer());
    if (!skins.empty()) models.push_back(std::move(skins));
  }
  return models;
}

void LeagueInfoScrollItem::AddItems(const Cars& skins) {
  _cellsAttached.push_back(Copy(_cellPrototype, _itemContainer));
  _cellsAttached.back()->SetActive(true);
  std::vector<std::string> titles;  // most variants share their model's
  // The skins come sorted, so the first in that order stands for a shared title: titles A, A, B
  // give two items, the first A and B.
  for (const schema::CarBaseId car : skins)
    if (const CarInfo::DataPtr data = CarInfo::GetDataById(car); data && AddOnce(titles, data->title))
      AddItem(car, data->title);
}

void LeagueInfoScrollItem::AddItem(schema::CarBaseId car, const std::string& title) {
  const Ref<LeagueScreenContentItem> item = SceneObjectPool::Create(_itemPrefab);
  if (!item) return;

  // AddItems must have made the row already, since the item goes into the last one.
  item->Object().SetParent(_cellsAttached.back(), false);
  item->Object().SetLocalScale(Vec3::One());
  item->Activate();
  item->Repaint(car, title);
  // Remembered so that the next Init can give it back to the pool.
  _itemsAttached.push_back(item);
}

void LeagueInfoScrollItem::Describe(FieldTable& table) {
  using Self = LeagueInfoScrollItem;
  table.Field("scrollRect", &Self::_scrollRect).Field("leagueName", &Self::_leagueName);
  table.Field("stageCounter", &Self::_stageCounter, "none").Field("leagueScore", &Self::_leagueScore);
  table.Field("stageText", &Self::_stageText, "none")
      .Field("defaultCarSprite", &Self::_defaultCarSprite, "none");
  table.Field("leagueIcon", &Self::_leagueIcon).Field("itemPrefab", &Self::_itemPrefab);
  table.Field("itemContainer", &Self::_itemContainer).Field("cellPrototype", &Self::_cellPrototype);
}

// --- the screen ---

void LeagueInfoScreen::Show(int index) {
  // The index counts from the far end, while a page's own index counts from the first place: with
  // 10 leagues, 0 scrolls to place 9, whose page paints league 9.
  WorldState<LeagueInfoPage>().index = index;
  SimpleScreen::Show();
}

void LeagueInfoScreen::OnStarted() {
  _scrollLoader->Init(LeagueManager::LeaguesCount(), WorldState<LeagueInfoPage>().index);
}

// Without effect while the loader has no places yet; once it has them, this moves the existing
// list to the index of the latest Show.
void LeagueInfoScreen::OnShow() { _scrollLoader->ScrollTo(WorldState<LeagueInfoPage>().index); }

void LeagueInfoScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("scrollLoader", &LeagueInfoScreen::_scrollLoader);
}

}  // namespace zr
