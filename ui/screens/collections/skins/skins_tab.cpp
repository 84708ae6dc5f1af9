/*
 * Builds the view model of the skins tab from the collection and the car data, and handles its
 * taps. GetSkinDesc first settles which skin is selected, then groups the skins by car model,
 * sorts the groups by tier, and derives the tier starts and notifications from that order. The
 * handlers write each selection both to the tab's own fields and to the screen's current model, so
 * that it shows at once and survives the next rebuild. A tap on a skin either claims it or
 * rebuilds the model, while picking a tier edits the current model in place.
 */
#include "ui/screens/collections/skins/skins_tab.h"

#include "foundation/containers/lists.h"
#include "meta/collections/collections_manager.h"
#include "schema/enumerations/common.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_utils.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/collections/main/collections_main_screen_view.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/garage/skins/skin_select_screen.h"
#include "ui/screens/rewards/receiving_rewards_popup.h"

namespace zr {

namespace {

SkinsCollection& CollectedSkins() { return CollectionsManager::Instance().Skins(); }

std::string BadgeOfSkin(schema::CarBaseId skin) {
  // The first entry that lists the skin wins. A skin in none of them gets an empty badge.
  for (const auto& unique : RemotePrefabsManager::Prefabs().carUniqueSkins)
    if (Contains(*unique->skins, skin)) return *unique->badge;
  return {};
}

}  // namespace

// --- the view model ---

SkinsTabViewModel CollectionsSkinsTab::GetSkinDesc() {
  // This has to come first, because the selected skin is copied into the model and described
  // below.
  MakeSureSelectedSkinIsValid();
  SkinsTabViewModel model;
  model.selectedTier = _selectedSkinsTier;
  model.selectedSkin = _selectedSkin;
  model.skinGroups = GetSkinGroupViewModels();
  // This is the first group of the selected tier, which need not be the group that holds the
  // selected skin.
  model.selectedGroup = _selectedSkinsGroup = GetSkinGroupIndexByTier(model.skinGroups, model.selectedTier);
  if (_selectedSkin != schema::CarBaseId::None)
    model.skinDescription = GetSkinDescriptionViewModel(_selectedSkin);
  model.skinsCount = GetSkinsCount();
  model.maxSkinsCount = CollectedSkins().TotalSkinsCount();
  // Until the player has picked or scrolled to a tier, the list may open at a skin that waits to
  // be claimed.
  model.newCarScrollPriority = !alreadyOpenSkins;
  // The lookups need the finished, sorted groups. A tier without groups gets 0 as its start, which
  // the list view tells apart from a real one.
  for (size_t tier = 0; tier < model.groupByTier.size(); tier++) {
    model.groupByTier[tier] = GetSkinGroupIndexByTier(model.skinGroups, schema::CarTier(tier));
    model.tierNotifications[tier] =
        IsSkinGroupsByTierHasNotification(model.skinGroups, schema::CarTier(tier));
  }
  return model;
}

void CollectionsSkinsTab::MakeSureSelectedSkinIsValid() {
  // With nothing selected, the player's current car is tried first. If the collection doesn't hold
  // the result, its first skin is taken, and an empty collection leaves None.
  if (_selectedSkin == schema::CarBaseId::None)
    if (const Profile::CarPtr car = Profile::Instance()->GetPlayerSelectedCar())
      _selectedSkin = car->BaseId();
  if (CollectedSkins().Find(_selectedSkin)) return;
  const SkinsCollection::ItemPtr first = At(CollectedSkins().Collection(), 0);
  _selectedSkin = first ? first->carBaseId : schema::CarBaseId::None;
}

std::vector<CollectionsSkinsTab::Skins> CollectionsSkinsTab::GetSkinGroupsData() {
  std::vector<Skins> groups;
  std::map<schema::CarModel, size_t> groupOfModel;
  for (const SkinsCollection::ItemPtr& skin : CollectedSkins().Collection()) {
    const CarInfo::DataPtr data = CarInfo::GetDataById(skin->carBaseId);
    // Skins without car data are left out here, so the code that builds the groups can use the
    // data of each group's first skin without a test.
    if (!data) {
      LogError("Skip car skin collection for: {0}", skin->carBaseId);
      continue;
    }
    // The map holds each model's place in the list. The size is read before the new group is
    // added, so it is that group's index. Skins of models A, B, A give places 0, 1, 0 and the
    // groups {A, A} and {B}. A group is created only together with its first skin, so none is
    // empty.
    const auto [place, isNew] = groupOfModel.try_emplace(data->model, groups.size());
    if (isNew) groups.emplace_back();
    groups[place->second].push_back(skin);
  }
  return groups;
}

CollectionsSkinsTab::Groups CollectionsSkinsTab::GetSkinGroupViewModels() {
  Groups groups;
  for (Skins& skins : GetSkinGroupsData()) {
    // Read before the sort, so the title, rarity and class come from the skin that is first in the
    // collection, not from the one shown first.
    const CarInfo::DataPtr first = CarInfo::GetDataById(skins.front()->carBaseId);
    std::ranges::stable_sort(skins, {}, [this](const SkinsCollection::ItemPtr& skin) {
      return GetSkinSortIndex(skin->carBaseId);
    });
    // The index is the number of the car model, so it stays the same wherever the group lands in
    // the list.
    groups.push_back({.index = int(first->model),
                      .name = first->title,
                      .isRare = first->rarity == schema::CarRarity::Rare,
                      .groupCarClass = first->carClass,
                      .skins = GetSkinGroupSkinsDesc(skins),
                      .tier = first->tier});
  }
  // Puts the groups of a tier next to each other, which lets a single start index per tier
  // describe the list. Groups of equal tier keep the collection's order.
  std::ranges::stable_sort(groups, {}, &Groups::value_type::tier);
  return groups;
}

// Base skins come first, the others by price.
int CollectionsSkinsTab::GetSkinSortIndex(schema::CarBaseId skin) {
  // A new entry is filled at once and then reused, so a later change of price doesn't move a skin
  // while the cache lives. Base skins get -1 to stand before even a skin with price 0.
  const auto [cached, isNew] = _skinSortIndexCache.try_emplace(skin);
  if (isNew) cached->second = CarInfo::IsBaseSkin(skin) ? -1 : CarListService::GetCarSkinDesc(skin).price;
  return cached->second;
}

// The lesson points at the first car's own skin, so no other may ask for a tap meanwhile.
std::vector<SkinsTabViewModel::SkinsGroupSkinDesc> CollectionsSkinsTab::GetSkinGroupSkinsDesc(
    const Skins& skins) {
  std::vector<SkinsTabViewModel::SkinsGroupSkinDesc> descs;
  for (const SkinsCollection::ItemPtr& skin : skins) {
    // During the lesson this ignores whether the skin can really be claimed. The points are looked
    // up only for a skin marked here, the others carry 0.
    const bool canClaim = CollectionsMainScreen::IsTutorial()
                              ? skin->carBaseId == CarUtils::GetDefaultBaseId(schema::CarModel::Slugward)
                              : skin->CanBeClaimed();
    descs.push_back({skin->carBaseId, skin->isOwned, canClaim,
                     canClaim ? CollectedSkins().GetCollectorPointsBySkin(skin->carBaseId) : 0});
  }
  return descs;
}

SkinsTabViewModel::SkinDescriptionViewModel CollectionsSkinsTab::GetSkinDescriptionViewModel(
    schema::CarBaseId skin) {
  const SkinsCollection::ItemPtr item = CollectedSkins().Find(skin);
  // An unknown skin is logged and gets a default description, so callers need no test of their
  // own.
  if (!item) {
    LogError("Collection skin not found, for::{0}", skin);
    return {};
  }
  const schema::CarModel model = CarInfo::TryGetModelByBaseId(skin);
  const CarSkinDesc offer = CarListService::GetCarSkinDesc(skin);
  // Buying needs a shop offer, a skin not yet owned, and the car that the skin belongs to. The
  // affected car is the model's default one, not the skin itself.
  return {.rarity = item->rarity,
          .car = skin,
          .affectedCar = CarUtils::GetDefaultBaseId(model),
          .affectedCarName = CarInfo::Instance().GetTitleByCarModel(model),
          .collectorPointsCount = item->collectorPoints,
          .upgradeParts = offer.upgradeParts,
          .price = offer.price,
          .bonus = GetBonusModel(*item),
          .canBuy = !offer.shopItemId.empty() && !item->isOwned &&
                    CarListService::IsHaveCar(CarInfo::GetBaseIdBySkin(skin)),
          .isClaimed = item->isClaimed,
          .collectionLabel = BadgeOfSkin(skin)};
}

int CollectionsSkinsTab::GetSkinsCount() {
  // A skin that is owned but not yet claimed doesn't count. With five owned and two of them
  // unclaimed, the result is 3.
  return int(std::ranges::count_if(CollectedSkins().Collection(),
                                   [](const auto& skin) { return skin->isOwned && skin->isClaimed; }));
}

int CollectionsSkinsTab::GetSkinGroupIndexByTier(const Groups& groups, schema::CarTier tier) {
  // A failed search gives -1, which becomes 0 to keep the index usable. The result 0 can thus mean
  // the first group or no match.
  return std::max(0, IndexOf(groups, &Groups::value_type::tier, tier));
}

int CollectionsSkinsTab::GetSkinGroupIndexBySkinBaseId(const Groups& groups, schema::CarBaseId skin) {
  // Searches the skins inside each group, so it finds the exact group where the lookup by tier
  // gives only the tier's first. No match gives 0 here too.
  return std::max(0, IndexWhere(groups, [skin](const auto& group) {
                    return FindEntry(group.skins, &SkinsTabViewModel::SkinsGroupSkinDesc::skinId, skin) !=
                           nullptr;
                  }));
}

bool CollectionsSkinsTab::IsSkinGroupsByTierHasNotification(const Groups& groups, schema::CarTier tier) {
  return std::ranges::any_of(
      groups, [tier](const auto& group) { return group.tier == tier && group.HasSkinToClaim(); });
}

bool CollectionsSkinsTab::SkinsTabHasNotification(const SkinsTabViewModel& model) {
  return std::ranges::any_of(model.skinGroups, &Groups::value_type::HasSkinToClaim);
}

// --- selecting ---

void CollectionsSkinsTab::SelectSkinTabGroup(schema::CarBaseId skin) {
  _screen.View().ResetSkinsTab();
  // The current model is edited rather than rebuilt, so the group is looked up among the groups
  // already on the screen.
  SkinsTabViewModel& model = _screen.CurrentViewModel()->skins;
  model.selectedSkin = _selectedSkin = skin;
  model.selectedTier = _selectedSkinsTier = CarInfo::GetTierByCarBaseId(skin);
  model.selectedGroup = _selectedSkinsGroup = GetSkinGroupIndexBySkinBaseId(model.skinGroups, skin);
  model.skinDescription = GetSkinDescriptionViewModel(skin);
  _screen.RepaintCurrentDescription();
}

void CollectionsSkinsTab::OnSelectSkin(int /*groupIndex*/, schema::CarBaseId skin,
                                       Ref<IActionWithCallback> effect) {
  // Checked before anything is stored, so a tap during a claim can't move the selection away from
  // the skin being claimed.
  if (_screen.IsClaimingReward()) return;
  _selectedSkin = skin;
  const SkinsCollection::ItemPtr item = CollectedSkins().Find(skin);
  if (!item || !item->CanBeClaimed()) {
    // The rebuilt model would let a waiting skin draw the scroll to itself. Priority is switched
    // off after the rebuild, so the list doesn't jump away from the skin just tapped.
    SkinsTabViewModel& model = _screen.CurrentViewModel()->skins = GetSkinDesc();
    model.newCarScrollPriority = false;
    return _screen.RepaintCurrentModel();
  }
  // The item and the effect are captured by value because they are needed after this method has
  // returned. FinishClaim gets both the effect and the step that opens the reward popup. The tab
  // itself is captured as a plain pointer and must outlive the claim.
  _screen.ClaimBehindWaitPopup(
      [skin](ClaimCallbacks callbacks) { CollectedSkins().ClaimCar(skin, std::move(callbacks)); },
      [this, item, effect] {
        _screen.FinishClaim(
            effect, [item](std::function<void()> onClose) { ReceivingRewardsPopup::Open(*item, onClose); });
      });
}

void CollectionsSkinsTab::OnBuySkin(schema::CarBaseId skin) {
  // Nothing is bought here. The skin select screen opens with a car object created for this skin.
  SkinSelectScreen::Open(OwnedCar::CreateServerCar(Profile::Server(), skin));
}

void CollectionsSkinsTab::OnSelectSkinsTier(schema::CarTier tier) {
  _screen.View().ResetSkinsTab();
  // Stores the tier and its first group in the same way as scrolling does. Only the flags below
  // make a picked tier move the list.
  OnScrollToSkinsTier(tier);
  SkinsTabViewModel& model = _screen.CurrentViewModel()->skins;
  model.scrollToTier = true;
  // A waiting skin would otherwise come before the picked tier when the list chooses its target.
  // Both flags have to be set before the repaint reads them.
  model.newCarScrollPriority = false;
  _screen.RepaintCurrentDescription();
}

// Asks for no repaint, as the list is already at this tier when the player scrolls to it.
void CollectionsSkinsTab::OnScrollToSkinsTier(schema::CarTier tier) {
  // Models built from now on no longer give priority to a skin that waits to be claimed.
  alreadyOpenSkins = true;
  SkinsTabViewModel& model = _screen.CurrentViewModel()->skins;
  model.selectedTier = _selectedSkinsTier = tier;
  model.selectedGroup = _selectedSkinsGroup = GetSkinGroupIndexByTier(model.skinGroups, tier);
}

}  // namespace zr
