/*
 * Turns the achievements of the collections manager into view models for three tabs and remembers
 * which group, sub-group or city each tab shows. The builders read that remembered selection, so
 * whatever changes it has to do so before a model is built. A tap stores the new selection and
 * asks the screen to repaint; a jump to one achievement also writes a fresh model into the
 * screen's current one, with the place to scroll to. Collecting runs through the screen: the claim
 * is begun, the service claims, and the rewards popup opens when the claim is finished.
 */
#include "ui/screens/collections/achievements/achievement_tabs.h"

#include <tuple>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/collections/collections_manager.h"
#include "schema/types/achievements.h"
#include "server/cars/car_info.h"
#include "server/profile/profile.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/rewards/receiving_rewards_popup.h"

namespace zr {

namespace {

// A selected Coiler group is a place in this list, not a tier's value, so reordering it changes
// what a stored selection means.
const std::vector<schema::CarTier> carTiers{schema::CarTier::Tier1, schema::CarTier::Tier2,
                                            schema::CarTier::Tier3, schema::CarTier::Tier4,
                                            schema::CarTier::Tier5};
// Sub-groups are places in this list in the same way; -1 lies outside it and reads as
// CarClass::None, the whole tier.
const std::vector<schema::CarClass> carClasses{schema::CarClass::Racing, schema::CarClass::Sport,
                                               schema::CarClass::Muscle, schema::CarClass::Experimental,
                                               schema::CarClass::Truck};

AchievementsManager& AchievementsService() { return CollectionsManager::Instance().Achievements(); }

// The index counts from zero: with 3 stages, a claimed index of 2 gives 2 + 1 == 3, so nothing is
// left to collect.
bool IsFullyCollected(const CollectionAchievement& achievement) {
  return achievement.ClaimedStageIndex() + 1 == achievement.StagesCount();
}

bool AnyCanBeClaimed(const AchievementList& achievements) {
  return std::ranges::any_of(achievements, &CollectionAchievement::CanBeClaimed);
}

// Takes the list by value and sorts that copy, so a caller that still needs its own order keeps
// it.
AchievementList InDisplayOrder(AchievementList achievements) {
  // The sort must be stable: GetListOfCoilerAchievementModel puts owned cars first beforehand and
  // relies on equal keys staying in that order.
  std::ranges::stable_sort(achievements, {}, [](const AchievementPtr& achievement) {
    // Tuples compare from left to right and false comes before true, hence the negated
    // CanBeClaimed. The share is negated to put the largest first: 8 of 10 gives -0.8 and stands
    // before 5 of 10 with -0.5.
    return std::tuple(!achievement->CanBeClaimed(), IsFullyCollected(*achievement),
                      -ShareOf(achievement->Count(), *achievement->Stage().count));
  });
  return achievements;
}

// The member's own name where the list has no text for it.
template <class Item, class Value>
std::string NameOfSection(const std::vector<Item>& names, Value Item::*member, Value value) {
  // The entry is null when the list lacks the value; an entry with an empty key is treated the
  // same way.
  const Item* entry = FindEntry(names, member, value);
  return entry && !entry->localizationKey.empty() ? Localize(entry->localizationKey) : ToText(value);
}

// CarClass::None asks for the figures of the whole tier, any other class for its part of it. The
// index is the item's place among its siblings, which the caller takes from the list's size before
// adding it.
GroupViewModel::ItemWithProgress CoilerGroupItem(size_t index, std::string name, schema::CarTier tier,
                                                 schema::CarClass carClass) {
  const AchievementsManager& service = AchievementsService();
  return {.index = int(index),
          .name = std::move(name),
          .currentValue = service.GetCoilerGroupCurrentValue(tier, carClass),
          .targetValue = service.GetCoilerGroupMaxValue(tier, carClass),
          .notification = service.HasCoilerToClaim(tier, carClass),
          .forceDisable = !service.HasCoilerActiveAchievementsCars(tier, carClass)};
}

}  // namespace

void SectionsLocalizationItem::Describe(FieldTable& table) {
  using T = SectionsLocalizationItem;
  table.Field("section", &T::section).Field("localizationKey", &T::localizationKey);
}

void SubSectionsLocalizationItem::Describe(FieldTable& table) {
  using T = SubSectionsLocalizationItem;
  table.Field("subSection", &T::subSection).Field("localizationKey", &T::localizationKey);
}

// --- all three ---

bool CollectionsAchievementTabs::HasAchievementToClaim(schema::AchievementType type) {
  // Goes through the achievements of every group, not only the selected one, so a tab can show its
  // mark while another group is open.
  return std::ranges::any_of(AchievementsService().Achievements(), [type](const AchievementPtr& achievement) {
    return achievement->Prefab().type == type && achievement->CanBeClaimed();
  });
}

// Used by all three tabs, so a change here shows in each of their lists.
AchievementViewModel CollectionsAchievementTabs::GetAchievementModel(
    const CollectionAchievement& achievement) {
  // The target, the rewards and the points are all read from this one stage, so they belong
  // together on the cell.
  const schema::AchievementStage& stage = achievement.Stage();
  return {.achievementId = achievement.Id(),
          .icon = *achievement.Prefab().iconName,
          .description = BonusTexts::GetUIStringForAchievementDescription(&achievement),
          .currentStage = achievement.AvailableStageIndex() + 1,
          .maxStage = achievement.StagesCount(),
          .currentValue = achievement.Count(),
          .nextStageValue = *stage.count,
          .rewards = *stage.dropItemsIds,
          .isCollected = IsFullyCollected(achievement),
          .canCollect = achievement.CanBeClaimed(),
          .collectorPoints = *stage.collectorPoints};
}

// No achievement counts as a common one, and so does any type without a case of its own; the
// caller therefore gets a tab to open whatever it passes.
CollectorScreenTabs CollectionsAchievementTabs::GetTabForAchievement(
    const CollectionAchievement* achievement) {
  switch (achievement ? *achievement->Prefab().type : schema::AchievementType::COMMON) {
    case schema::AchievementType::CAR_MODEL: return CollectorScreenTabs::Coiler;
    case schema::AchievementType::CITY: return CollectorScreenTabs::Explorer;
    default: return CollectorScreenTabs::Common;
  }
}

// The tab decides which selection changes, so it should be the one that GetTabForAchievement gives
// for the achievement.
void CollectionsAchievementTabs::SelectAchievement(CollectorScreenTabs tab,
                                                   const CollectionAchievement* achievement) {
  if (achievement && tab == CollectorScreenTabs::Common) SelectCommonAchievement(*achievement);
  // The city and car selections dereference the filter, so an achievement without one leaves the
  // selection of those tabs as it was.
  if (achievement && achievement->Filter()) {
    if (tab == CollectorScreenTabs::Explorer) SelectCityAchievement(*achievement);
    if (tab == CollectorScreenTabs::Coiler) SelectCoilerAchievement(*achievement);
  }
  // Runs without an achievement too, and then shows the tab as it stands. It comes last because
  // the selection above has to put its model in place first.
  _screen.RepaintCurrentDescription();
}

// The repaint that follows in this frame sees the request to scroll; later ones don't.
template <class Tab>
void CollectionsAchievementTabs::ShowAndScrollOnce(Tab CollectionsMainScreenViewModel::*tab, Tab model,
                                                   int selectedItem) {
  // The item is a place in the list of the model passed in, so it must be looked up in that same
  // model and not in the service's list.
  model.selectedItem = selectedItem;
  model.scrollToSelectedItem = true;
  // The callback below shares ownership of this view model, so the flag is cleared on the very
  // object that was marked, even if the screen has taken another one within the frame.
  const std::shared_ptr<CollectionsMainScreenViewModel> whole = _screen.CurrentViewModel();
  (*whole).*tab = std::move(model);
  CoroutineStarter::InvokeAfterFrames(1, [whole, tab] { ((*whole).*tab).scrollToSelectedItem = false; });
}

void CollectionsAchievementTabs::OnCollectAchievement(const std::string& achievementId,
                                                      Ref<IActionWithCallback> cell) {
  // A tap during a running claim is dropped, and so is an id that the service doesn't know.
  if (_screen.IsClaimingReward() || !AchievementsService().GetAchievementById(achievementId)) return;
  // Begun before the service is asked, so the finish can't run ahead of it even if the answer
  // comes at once.
  _screen.BeginClaim();
  // The id is captured by value, since the caller's string may be gone when the answer arrives.
  AchievementsService().Claim(achievementId, _screen.WhenClaimed([this, achievementId, cell] {
    _screen.FinishClaim(cell, [achievementId](std::function<void()> onClose) {
      ReceivingRewardsPopup::Open(achievementId, onClose);
    });
  }));
}

// --- Coiler ---

CoilerTabViewModel CollectionsAchievementTabs::GetCoilerDesc() const {
  // The groups are built for all tiers, the achievements only for the selected tier and class.
  CoilerTabViewModel model;
  model.groups = GetCoilerAchievementGroups();
  model.selectedGroup = _selectedCoilerAchievementMainGroup;
  model.selectedSubGroup = _selectedCoilerAchievementSubGroup;
  model.achievements = GetListOfCoilerAchievementModel();
  // Only the tiers' own figures are added. The classes are parts of their tier and would be
  // counted twice: tiers at 3 of 10 and 2 of 5 give 5 of 15.
  for (const GroupViewModel& group : model.groups) {
    model.achievementsClaimedCount += group.mainGroup.currentValue;
    model.achievementsCount += group.mainGroup.targetValue;
    // One tier with something to collect is enough to mark the whole tab.
    model.notification |= group.mainGroup.notification;
  }
  return model;
}

// Builds the groups in the order of carTiers and carClasses, which keeps each index equal to the
// place that the selection stores.
std::vector<GroupViewModel> CollectionsAchievementTabs::GetCoilerAchievementGroups() {
  std::vector<GroupViewModel> groups;
  for (schema::CarTier tier : carTiers) {
    // The number shown is the tier's value plus one, so a value of 0 reads as 1. The size before
    // the push is the place that the new group will take.
    GroupViewModel group{CoilerGroupItem(groups.size(), Format("{0} {1}", Localize("Tier"), int(tier) + 1),
                                         tier, schema::CarClass::None)};
    for (schema::CarClass carClass : carClasses)
      group.subGroups.push_back(
          CoilerGroupItem(group.subGroups.size(), Localize(ToText(carClass)), tier, carClass));
    // The group is moved in only after its sub-groups are complete.
    groups.push_back(std::move(group));
  }
  return groups;
}

std::vector<CoilerTabViewModel::CoilerAchievementModel>
CollectionsAchievementTabs::GetListOfCoilerAchievementModel() const {
  // A selected place outside the list gives None, and the tab then has no achievements.
  const schema::CarTier tier = At(carTiers, _selectedCoilerAchievementMainGroup, schema::CarTier::None);
  if (tier == schema::CarTier::None) return {};
  AchievementList achievements = AchievementsService().GetCoilerActiveAchievements(
      tier, At(carClasses, _selectedCoilerAchievementSubGroup, schema::CarClass::None));
  // Owned cars come first only among achievements that InDisplayOrder ranks equal: of two at the
  // same share, the one for an owned car leads, but a claimable one still goes before both.
  std::ranges::stable_partition(achievements, [](const AchievementPtr& achievement) {
    return Profile::HasCarModel(achievement->Filter()->playerCarModel);
  });

  std::vector<CoilerTabViewModel::CoilerAchievementModel> models;
  for (const AchievementPtr& achievement : InDisplayOrder(std::move(achievements))) {
    // An achievement without details is logged and left out, so the models can be fewer than the
    // service's achievements.
    if (const auto details = GetCoilerDetailsAchievementModel(*achievement))
      models.push_back({GetAchievementModel(*achievement), *details});
    else
      LogError(
          "====> CollectionsMainScreen: skipping achievement {0} because detail model can't be inited (prefabs error?)",
          *achievement->Prefab().description);
  }
  return models;
}

std::optional<CoilerTabViewModel::DetailsAchievementViewModel>
CollectionsAchievementTabs::GetCoilerDetailsAchievementModel(const CollectionAchievement& achievement) {
  // The filter is dereferenced unchecked: only achievements that have one may be passed.
  const schema::AchievementFilter& filter = *achievement.Filter();
  const CarInfo::DataPtr car = CarInfo::GetDataByModel(filter.playerCarModel);
  // Without data for the car model there is no base id to show; the caller skips the achievement.
  if (!car) return std::nullopt;
  return CoilerTabViewModel::DetailsAchievementViewModel{car->baseId, *filter.carTier, *filter.carClass,
                                                         GetBonusModel(achievement)};
}

void CollectionsAchievementTabs::SelectCoilerAchievement(const CollectionAchievement& achievement) {
  // A tier missing from the list gives -1, which is raised to 0, because a main group, unlike a
  // sub-group, has no place that stands for all. Tier3 gives 2.
  _selectedCoilerAchievementMainGroup =
      std::max(0, IndexOf(carTiers, std::identity(), *achievement.Filter()->carTier));
  // Here -1 is kept on purpose: an achievement without a listed class opens the whole tier. Muscle
  // gives 2.
  _selectedCoilerAchievementSubGroup = IndexOf(carClasses, std::identity(), *achievement.Filter()->carClass);
  // Built after both selections are stored, as it lists only the achievements of the selected
  // group.
  const CoilerTabViewModel model = GetCoilerDesc();
  // The place is searched for in the finished model because sorting and skipped entries make it
  // differ from the service's order.
  ShowAndScrollOnce(&CollectionsMainScreenViewModel::coiler, model,
                    IndexWhere(model.achievements, [&](const auto& entry) {
                      return entry.achievementModel.achievementId == achievement.Id();
                    }));
}

void CollectionsAchievementTabs::OnSelectCoilerAchievementGroup(int group, int subGroup) {
  // A tap on what is already selected costs no repaint.
  if (group == _selectedCoilerAchievementMainGroup && subGroup == _selectedCoilerAchievementSubGroup) return;
  _selectedCoilerAchievementMainGroup = group;
  _selectedCoilerAchievementSubGroup = subGroup;
  _screen.Repaint();
}

// --- Explorer ---

ExplorerTabViewModel CollectionsAchievementTabs::GetExplorerDesc() const {
  // Each city with achievements gets a tile, but only the selected one fills the list of
  // achievements.
  ExplorerTabViewModel model;
  model.selectedCity = _selectedCityId;
  for (const auto& [cityId, achievements] : GetCityAchievements()) {
    // emplace_back gives back the new tile, so its flag can be joined to the tab's in the same
    // step.
    model.hasUnclaimedRewards |=
        model.cities.emplace_back(GetCityModel(cityId, achievements)).hasUnclaimedRewards;
    // Stands after the tile is added: the other cities keep their tiles and lose only their
    // achievements.
    if (cityId != _selectedCityId) continue;
    for (const AchievementPtr& achievement : achievements)
      model.cityAchievements.push_back(
          {GetAchievementModel(*achievement), cityId, GetBonusModel(*achievement)});
  }
  return model;
}

// Groups the achievements by city. They are sorted before grouping, so each city's list is in
// display order and the cities themselves follow their best achievement: a sorted run A, B, A
// gives A with two, then B with one.
std::vector<std::pair<std::string, AchievementList>> CollectionsAchievementTabs::GetCityAchievements() {
  using City = std::pair<std::string, AchievementList>;
  std::vector<City> cities;
  for (const AchievementPtr& achievement : InDisplayOrder(AchievementsService().GetCityAchievements({}))) {
    const std::string& cityId = *achievement->Filter()->city;
    // Looked up anew for each achievement, since adding a city may move the vector's elements and
    // leave older references dangling.
    const auto known = std::ranges::find(cities, cityId, &City::first);
    (known == cities.end() ? cities.emplace_back(cityId, AchievementList()) : *known)
        .second.push_back(achievement);
  }
  return cities;
}

// Progress is measured in stages, not in achievements, so a long achievement weighs more than a
// short one.
ExplorerTabViewModel::City CollectionsAchievementTabs::GetCityModel(const std::string& cityId,
                                                                    const Achievements& achievements) {
  int claimed = 0, stages = 0;
  for (const AchievementPtr& achievement : achievements) {
    // A claimed index is one less than the number claimed. Index 1 of 3 stages and index 0 of 5
    // make 2 + 1 = 3 of 8, a progress of 0.375.
    claimed += achievement->ClaimedStageIndex() + 1;
    stages += achievement->StagesCount();
  }
  return {cityId, Localize(cityId), ShareOf(claimed, stages), AnyCanBeClaimed(achievements)};
}

void CollectionsAchievementTabs::SelectCityAchievement(const CollectionAchievement& achievement) {
  // Stored first, because GetExplorerDesc fills the achievements of the selected city only and the
  // search below would otherwise go through another city's list.
  _selectedCityId = *achievement.Filter()->city;
  const ExplorerTabViewModel model = GetExplorerDesc();
  ShowAndScrollOnce(&CollectionsMainScreenViewModel::explorer, model,
                    IndexWhere(model.cityAchievements, [&](const auto& entry) {
                      return entry.achievement.achievementId == achievement.Id();
                    }));
}

// Unlike the taps on groups, a tap on the city already selected repaints as well.
void CollectionsAchievementTabs::OnSelectCity(const std::string& cityId) {
  _selectedCityId = cityId;
  _screen.Repaint();
}

// --- Common ---

CommonTabViewModel CollectionsAchievementTabs::GetCommonTabViewModel() const {
  CommonTabViewModel model;
  model.groups = GetAchievementGroups();
  model.selectedGroup = _selecedCommonAchievementMainGroup;
  model.selectedSubGroup = _selecedCommonAchievementSubGroup;
  // The selection holds enumerator values here, so it is cast straight back instead of being
  // looked up in a list; a sub-group of -1 asks for the whole section.
  for (const AchievementPtr& achievement : InDisplayOrder(AchievementsService().GetAchievements(
           Section(model.selectedGroup), schema::AchievementSubSection(model.selectedSubGroup))))
    model.achievements.push_back(GetAchievementModel(*achievement));
  // The totals cover all listed sections and so stay the same whichever one is selected.
  for (const GroupViewModel& group : model.groups) {
    model.achievementsStageCompletedCount += group.mainGroup.currentValue;
    model.achievementsStageCount += group.mainGroup.targetValue;
  }
  return model;
}

// Sets the order of the groups and also the order in which SelectCommonGroupToClaim looks for a
// reward. A section left out gets no group and no share in the tab's totals.
std::vector<schema::AchievementSection> CollectionsAchievementTabs::GetValidAchievementSections() {
  return {Section::SOCIAL, Section::DESTRUCTIONS, Section::COMPETITION, Section::COLLECTING,
          Section::TECH_ADVANCE};
}

std::vector<GroupViewModel> CollectionsAchievementTabs::GetAchievementGroups() const {
  const AchievementsManager& service = AchievementsService();
  std::vector<GroupViewModel> groups;
  // The index is the section's value, the form in which the selection is stored, and not a place
  // as in the Coiler groups.
  for (Section section : GetValidAchievementSections())
    groups.push_back(
        {{.index = int(section),
          .name = NameOfSection(_sectionsLocalization, &SectionsLocalizationItem::section, section),
          .currentValue = service.GetAchievementGroupCurrentValue(section),
          .targetValue = service.GetAchievementGroupMaxValue(section),
          .notification = service.GetAchievementGroupCanClaimValue(section) > 0},
         GetSubGroups(section, AchievementsManager::GetAchievementSubSections(section))});
  return groups;
}

std::vector<GroupViewModel::ItemWithProgress> CollectionsAchievementTabs::GetSubGroups(
    Section section, const std::vector<schema::AchievementSubSection>& subSections) const {
  const AchievementsManager& service = AchievementsService();
  std::vector<GroupViewModel::ItemWithProgress> items;
  // A section without sub-sections gives an empty list. The mark is worked out from the
  // sub-section's achievements, whereas the main group's uses the service's count.
  for (schema::AchievementSubSection subSection : subSections)
    items.push_back({.index = int(subSection),
                     .name = NameOfSection(_subSectionsLocalization, &SubSectionsLocalizationItem::subSection,
                                           subSection),
                     .currentValue = service.GetAchievementGroupCurrentValue(section, subSection),
                     .targetValue = service.GetAchievementGroupMaxValue(section, subSection),
                     .notification = AnyCanBeClaimed(service.GetAchievements(section, subSection))});
  return items;
}

void CollectionsAchievementTabs::SelectCommonAchievement(const CollectionAchievement& achievement) {
  // Both are stored before the model is built, so that its list contains the achievement to scroll
  // to.
  _selecedCommonAchievementMainGroup = int(*achievement.Prefab().section);
  _selecedCommonAchievementSubGroup = int(*achievement.Prefab().subSection);
  const CommonTabViewModel model = GetCommonTabViewModel();
  ShowAndScrollOnce(&CollectionsMainScreenViewModel::common, model,
                    IndexOf(model.achievements, &AchievementViewModel::achievementId, achievement.Id()));
}

// Changes the selection only and doesn't repaint, so it has an effect once the next model is
// built.
void CollectionsAchievementTabs::SelectCommonGroupToClaim() {
  const auto hasReward = [](Section section) {
    return AchievementsService().GetAchievementGroupCanClaimValue(section) > 0;
  };
  const std::vector<Section> sections = GetValidAchievementSections();
  const auto first = std::ranges::find_if(sections, hasReward);
  // Nothing changes when no section has a reward, or when the selected one has its own, even if it
  // is not the first.
  if (first == sections.end() || hasReward(Section(_selecedCommonAchievementMainGroup))) return;
  _selecedCommonAchievementMainGroup = int(*first);
  // The old sub-section belonged to another section; the whole new one is shown, so the reward is
  // not hidden by a sub-group.
  _selecedCommonAchievementSubGroup = -1;
}

void CollectionsAchievementTabs::OnSelectCommonAchievementGroup(int group, int subGroup) {
  // Both parts must match: going from a sub-group to its whole section is a change and repaints.
  if (group == _selecedCommonAchievementMainGroup && subGroup == _selecedCommonAchievementSubGroup) return;
  _selecedCommonAchievementMainGroup = group;
  _selecedCommonAchievementSubGroup = subGroup;
  _screen.Repaint();
}

}  // namespace zr
