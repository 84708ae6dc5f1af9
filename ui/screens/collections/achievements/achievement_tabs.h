#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "schema/enumerations/achievements.h"
#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/common/collections_view_model.h"

namespace zr {

class CollectionsMainScreen;

struct SectionsLocalizationItem {
  schema::AchievementSection section = schema::AchievementSection::NONE;
  std::string localizationKey;
  static void Describe(FieldTable& table);
};

struct SubSectionsLocalizationItem {
  schema::AchievementSubSection subSection = schema::AchievementSubSection::NONE;
  std::string localizationKey;
  static void Describe(FieldTable& table);
};

// The collections' three tabs of achievements. Coiler has those of car models, by tier and class; Explorer those of
// cities; Common all others, by section and sub-section. Every list begins with what can be collected, goes on with
// what is nearest to its target, and ends with what is done.
class CollectionsAchievementTabs {
 public:
  CollectionsAchievementTabs(CollectionsMainScreen& screen,
                             const std::vector<SectionsLocalizationItem>& sectionNames,
                             const std::vector<SubSectionsLocalizationItem>& subSectionNames)
      : _screen(screen), _sectionsLocalization(sectionNames), _subSectionsLocalization(subSectionNames) {}

  CoilerTabViewModel GetCoilerDesc() const;
  ExplorerTabViewModel GetExplorerDesc() const;
  CommonTabViewModel GetCommonTabViewModel() const;

  static bool CoilerTabHasNotification() { return HasAchievementToClaim(schema::AchievementType::CAR_MODEL); }
  static bool ExplorerTabHasNotification() { return HasAchievementToClaim(schema::AchievementType::CITY); }
  static bool CommonTabHasNotification() { return HasAchievementToClaim(schema::AchievementType::COMMON); }

  // The achievement may be null in both.
  static CollectorScreenTabs GetTabForAchievement(const CollectionAchievement* achievement);
  void SelectAchievement(CollectorScreenTabs tab, const CollectionAchievement* achievement);
  void SelectCommonGroupToClaim();  // the first one with a reward, unless the selected one has any

  // --- taps; a sub-group of -1 is the whole group ---
  void OnSelectCoilerAchievementGroup(int group, int subGroup);
  void OnSelectCommonAchievementGroup(int group, int subGroup);
  void OnSelectCity(const std::string& cityId);
  void OnCollectAchievement(const std::string& achievementId, Ref<IActionWithCallback> cell);

 private:
  using Achievements = std::vector<std::shared_ptr<CollectionAchievement>>;
  using Section = schema::AchievementSection;

  static bool HasAchievementToClaim(schema::AchievementType type);
  static AchievementViewModel GetAchievementModel(const CollectionAchievement& achievement);
  template <class Tab>
  void ShowAndScrollOnce(Tab CollectionsMainScreenViewModel::*tab, Tab model, int selectedItem);

  // --- Coiler ---
  static std::vector<GroupViewModel> GetCoilerAchievementGroups();
  std::vector<CoilerTabViewModel::CoilerAchievementModel> GetListOfCoilerAchievementModel() const;
  static std::optional<CoilerTabViewModel::DetailsAchievementViewModel> GetCoilerDetailsAchievementModel(
      const CollectionAchievement& achievement);
  void SelectCoilerAchievement(const CollectionAchievement& achievement);

  // --- Explorer ---
  static std::vector<std::pair<std::string, Achievements>> GetCityAchievements();
  static ExplorerTabViewModel::City GetCityModel(const std::string& cityId, const Achievements& achievements);
  void SelectCityAchievement(const CollectionAchievement& achievement);

  // --- Common ---
  static std::vector<Section> GetValidAchievementSections();
  std::vector<GroupViewModel> GetAchievementGroups() const;
  std::vector<GroupViewModel::ItemWithProgress> GetSubGroups(
      Section section, const std::vector<schema::AchievementSubSection>& subSections) const;
  void SelectCommonAchievement(const CollectionAchievement& achievement);

  CollectionsMainScreen& _screen;
  const std::vector<SectionsLocalizationItem>& _sectionsLocalization;  // the screen's
  const std::vector<SubSectionsLocalizationItem>& _subSectionsLocalization;

  // Places in the lists of tiers and classes.
  int _selectedCoilerAchievementMainGroup = 0, _selectedCoilerAchievementSubGroup = -1;
  std::string _selectedCityId = "NY_BIG";
  // The values of a section and a sub-section.
  int _selecedCommonAchievementMainGroup = 0, _selecedCommonAchievementSubGroup = -1;
};

}  // namespace zr
