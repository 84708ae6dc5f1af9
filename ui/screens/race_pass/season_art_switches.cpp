/*
 * Swaps common objects for seasonal ones and recolours an image once SeasonsManager reports that
 * the season's art is used. That may happen after creation, so both components ask on each frame
 * until their flag is set; from then on OnFrame returns without doing anything.
 */
#include "ui/screens/race_pass/season_art_switches.h"

#include "foundation/objects/object_extensions.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/canvas/graphic.h"
#include "rendering/materials/colors.h"

namespace zr {

template struct Registered<SeasonsGameObjectSwitcher>;
template struct Registered<SeasonsCustomColor>;

// Applied in either case, so that the two sets start out in opposite states.
void SeasonsGameObjectSwitcher::OnCreated() { Apply(SeasonsManager::IsSeasonsArtUsed()); }

void SeasonsGameObjectSwitcher::OnFrame() {
  if (!_switchApplied && SeasonsManager::IsSeasonsArtUsed()) Apply(true);
}

void SeasonsGameObjectSwitcher::Apply(bool isSeasonArt) {
  SetActiveSafe(commonGameObjects, !isSeasonArt);
  SetActiveSafe(seasonsGameObjects, isSeasonArt);
  _switchApplied = isSeasonArt;
}

void SeasonsGameObjectSwitcher::Describe(FieldTable& table) {
  table.Field("commonGameObjects", &SeasonsGameObjectSwitcher::commonGameObjects);
  table.Field("seasonsGameObjects", &SeasonsGameObjectSwitcher::seasonsGameObjects);
}

void SeasonsCustomColor::OnFrame() {
  if (_customColorApplied || !SeasonsManager::IsSeasonsArtUsed()) return;
  // Needs an Image on the same object and a colour asset that has been set.
  Get<Image>()->color = color->color;
  _customColorApplied = true;
}

void SeasonsCustomColor::Describe(FieldTable& table) { table.Field("color", &SeasonsCustomColor::color); }

}  // namespace zr
