#pragma once

#include <map>
#include <memory>
#include <vector>

#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/common/collections_view_model.h"

namespace zr {

class CollectionsMainScreen;
struct SkinsCollectionItem;

// The collections' tab of skins, in one group for each car model. A tap selects a skin, and claims it when it waits.
class CollectionsSkinsTab {
 public:
  explicit CollectionsSkinsTab(CollectionsMainScreen& screen) : _screen(screen) {}

  bool alreadyOpenSkins =
      false;  // Until the player picks a tier, the list scrolls to the first skin that waits.

  SkinsTabViewModel GetSkinDesc();
  static bool SkinsTabHasNotification(const SkinsTabViewModel& model);
  void SelectSkinTabGroup(schema::CarBaseId skin);

  void OnSelectSkin(int groupIndex, schema::CarBaseId skin, Ref<IActionWithCallback> effect);
  static void OnBuySkin(schema::CarBaseId skin);  // shows it on its car, where it is bought
  void OnSelectSkinsTier(schema::CarTier tier);
  void OnScrollToSkinsTier(schema::CarTier tier);

 private:
  using Skins = std::vector<std::shared_ptr<SkinsCollectionItem>>;
  using Groups = std::vector<SkinsTabViewModel::SkinsGroupViewModel>;

  void MakeSureSelectedSkinIsValid();
  static std::vector<Skins> GetSkinGroupsData();  // by model, in the order of first appearance
  Groups GetSkinGroupViewModels();
  static std::vector<SkinsTabViewModel::SkinsGroupSkinDesc> GetSkinGroupSkinsDesc(const Skins& skins);
  int GetSkinSortIndex(schema::CarBaseId skin);
  static SkinsTabViewModel::SkinDescriptionViewModel GetSkinDescriptionViewModel(schema::CarBaseId skin);
  static int GetSkinsCount();

  // Both are 0 when there is no such group.
  static int GetSkinGroupIndexByTier(const Groups& groups, schema::CarTier tier);
  static int GetSkinGroupIndexBySkinBaseId(const Groups& groups, schema::CarBaseId skin);
  static bool IsSkinGroupsByTierHasNotification(const Groups& groups, schema::CarTier tier);

  CollectionsMainScreen& _screen;
  int _selectedSkinsGroup = 0;
  schema::CarBaseId _selectedSkin = schema::CarBaseId::None;
  schema::CarTier _selectedSkinsTier = schema::CarTier::Tier1;
  std::map<schema::CarBaseId, int> _skinSortIndexCache;
};

}  // namespace zr
