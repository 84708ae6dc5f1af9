/*
 * Looks up, for one resource, where each feature gives it, and fills the rows of the ways-to-earn
 * popup with what it finds. TryShow of the base widget drives it: the helper gets the resource id,
 * the model is cleared, and Find fills it. The row is shown and its view painted if Find returns
 * true. A later click reads the same model, so it leads to the place that the row describes. Setup
 * has to run before the first TryShow, because the campaign and lootbox helpers get their texts
 * there and use them in Find.
 */
#include "ui/screens/garage/ways_to_earn/earn_resource_widgets.h"

#include "foundation/scenes/deep_link_manager.h"
#include "foundation/text/text.h"
#include "meta/achievements/collection_achievement.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/campaign/active_campaign_tier.h"
#include "meta/challenges/daily_challenge_table.h"
#include "meta/leagues/league_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/find_record.h"
#include "schema/types/achievements.h"
#include "schema/types/campaign.h"
#include "schema/types/collections.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "schema/types/shop.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/campaign/tiers/campaign_main_screen.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/shop/daily/shop_daily_items.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<EarnResourceFeatureView>;
template struct Registered<EarnResourceCampaignLocalization>;
template struct Registered<EarnResourceCampaignView>;
template struct Registered<EarnResourceCampaignWidget>;
template struct Registered<EarnResourceDailyChallengeView>;
template struct Registered<EarnResourceDailyChallengeWidget>;
template struct Registered<EarnResourceWeeklyChallengeWidget>;
template struct Registered<EarnResourceLeaguesWidget>;
template struct Registered<EarnResourceCareerView>;
template struct Registered<EarnResourceCareerWidget>;
template struct Registered<EarnResourceDailyDealsView>;
template struct Registered<EarnResourceDailyDealsWidget>;
template struct Registered<EarnResourceLootboxLocalization>;
template struct Registered<EarnResourceLootboxView>;
template struct Registered<EarnResourceLootboxWidget>;

// --- the campaign ---

void EarnResourceCampaignLocalization::Describe(FieldTable& table) {
  using T = EarnResourceCampaignLocalization;
  table.Field("raceDescriptionText", &T::raceDescriptionText)
      .Field("chapterDescriptionText", &T::chapterDescriptionText);
  table.Field("mainRaceText", &T::mainRaceText).Field("additionRaceText", &T::additionRaceText);
}

// Tries one source after another, from the most useful race to a bare chapter, and stops at the
// first that exists. The resource's own races go first, then those of the car its parts belong to,
// and last a chapter that gives it for stars.
bool EarnResourceCampaignViewModelHelper::Find(EarnResourceCampaignViewModel& model) const {
  using Campaign = CampaignFeatureHandler;
  CampaignRacePtr race;
  if (findWonMainRace && Campaign::IsAnyOpeningMainRaceWonForResource(resourceId)) {
    race = Campaign::GetLastWonMainRaceForResource(resourceId);
    // In this mode a won race is the sole answer: without one the row stays hidden, and the
    // fallbacks below aren't tried.
    if (!race) return false;
  }
  // A race not played yet is preferred to repeating a won one.
  if (!race) race = Campaign::GetFirstNonPlayedRaceForResource(resourceId);
  if (!race) race = Campaign::GetLastWonMainRaceForResource(resourceId);  // it pays the most
  if (!race) race = Campaign::GetFirstRaceForResource(resourceId);
  // The resource may be the parts of a car model; a race that gives the car itself then counts
  // too. An empty name means there is no such car.
  if (const std::string car = DefaultCarOfModelResource(resourceId); !race && !car.empty())
    race = Campaign::GetFirstRaceForResource(car);
  // With a race the stars stay at their default, as just the text without a race uses them.
  const auto [chapter, stars] = race ? Campaign::ChapterAndStars{race->Chapter()}
                                     : Campaign::GetFirstChapterAndStarsForResource(resourceId);
  if (!chapter) return false;
  if (race) {
    const std::string& kind =
        race->IsMainRace() ? localization->mainRaceText : localization->additionRaceText;
    // Set in this branch alone. OnClickGo takes an empty race id as the sign to open the chapter
    // instead.
    model.raceId = race->Id();
    model.description = Format(Localize(localization->raceDescriptionText), chapter->Number(), Localize(kind),
                               race->RaceSerialId());
  } else {
    model.description = Format(Localize(localization->chapterDescriptionText), stars, chapter->Number());
  }
  model.chapterId = chapter->Id();
  // The picture's id joins the tier and the class, so a chapter of tier 3 gets an id that begins
  // with "3_".
  model.chapterBackSpriteId = Format("{0}_{1}", *chapter->Tier()->Prefab().carTier, chapter->Class());
  return true;
}

void EarnResourceCampaignView::Repaint(const EarnResourceCampaignViewModel& model) {
  // The text may hold the placeholder "#color", which becomes the label's own colour, such as
  // "#FFCC00", so that marked words match the label.
  _description->text = ReplaceAll(model.description, "#color", "#" + ToHexRGB(_description->color));
  IconManager::GetCampaignBackAsync(model.chapterBackSpriteId, IconInto(_chapterBack));
}

void EarnResourceCampaignView::Describe(FieldTable& table) {
  // A static method doesn't chain by itself: without this call the go button of the base view
  // would be left out of the table.
  EarnResourceFeatureViewOf::Describe(table);
  table.Field("description", &EarnResourceCampaignView::_description);
  table.Field("chapterBack", &EarnResourceCampaignView::_chapterBack);
}

void EarnResourceCampaignWidget::Setup() {
  // The base binds the go button, so an override that skipped it would leave the click without
  // effect.
  BaseEarnResourceFeatureWidget::Setup();
  ViewModelHelper().localization = _localization;
}

void EarnResourceCampaignWidget::OnClickGo() {
  // The ids are passed on by reference. The copy keeps them alive and unchanged even if opening
  // the screen alters the row's model.
  const EarnResourceCampaignViewModel model = ViewModel();
  model.raceId.empty() ? CampaignMainScreen::OpenChapter(model.chapterId)
                       : CampaignMainScreen::OpenRace(model.raceId, false);
}

void EarnResourceCampaignWidget::Describe(FieldTable& table) {
  BaseEarnResourceFeatureWidget::Describe(table);
  table.Field("localization", &EarnResourceCampaignWidget::_localization);
}

// --- the challenges and the leagues ---

bool EarnResourceDailyChallengeViewModelHelper::Find(EarnResourceDailyChallengeViewModel& model) const {
  const std::vector<DailyRacePtr> races = FeaturesManager::dailyChallenge.GetAllRaceForResource(resourceId);
  // Besides hiding the row, this guards the use of the first race below.
  if (races.empty()) return false;
  // Prefers the first race whose class the player has a car for. With races of two classes and a
  // car for the second alone, the second is chosen; with no fitting car, the first race is still
  // shown.
  const auto drivable = std::ranges::find_if(
      races, [](const DailyRacePtr& race) { return Profile::Instance()->HasCarClass(race->Class()); });
  const DailyRacePtr& race = drivable != races.end() ? *drivable : races.front();
  model.race = {race->Class(), race->difficulty};
  return true;
}

void EarnResourceDailyChallengeView::Repaint(const EarnResourceDailyChallengeViewModel& model) {
  _description->SetText(_difficultyLocalization.GetLocalize(model.race.difficulty));
}

void EarnResourceDailyChallengeView::Describe(FieldTable& table) {
  EarnResourceFeatureViewOf::Describe(table);
  table.Field("description", &EarnResourceDailyChallengeView::_description);
  table.Field("difficultyLocalization", &EarnResourceDailyChallengeView::_difficultyLocalization);
}

void EarnResourceDailyChallengeWidget::OnClickGo() {
  // The class and difficulty found go along, so the screen can tell which race was meant.
  DeepLinkManager::OpenScreenAndScene("DailyChallengeScreen", ViewModel().race);
}

bool EarnResourceWeeklyChallengeViewModelHelper::Find(EarnResourceFeatureViewModel&) const {
  // The row shows nothing but its button, so a yes or no is enough and the model needs no filling.
  return FeaturesManager::weeklyChallenge.IsTodayRaceForResource(resourceId);
}

// The daily reward of the leagues is parts for any car. Only some materials are in the boxes of the player's league.
static bool DoLeagueBoxesHold(const std::string& resourceId) {
  // Other kinds of resources pass without a search, and so do the parts of a car model on the next
  // line.
  if (DropItemsInfo::GetDropItemType(resourceId) != DropType::UpgradePart) return true;
  if (!DefaultCarOfModelResource(resourceId).empty()) return true;
  const auto& templates = RemotePrefabsManager::Prefabs().lootboxTemplates;
  return std::ranges::any_of(LeagueManager::GetRewardPoolBoxesWithWeight(), [&](const auto& entry) {
    // A box without a template counts as not holding the resource.
    const auto box = FindRecord(templates, &schema::TLootbox::boxId, entry.id);
    return box && std::ranges::any_of(*box->items, [&](const std::string& item) {
             // The boxes list items, so their names are turned into item ids before comparing.
             // Both sides are put in lower case, which makes the case of the letters irrelevant.
             return ToLower(ItemRegistry::GetItemId(item)) == ToLower(resourceId);
           });
  });
}

bool EarnResourceLeaguesViewModelHelper::Find(EarnResourceFeatureViewModel&) const {
  // Gear is refused outright. The search through the boxes comes last, so it is skipped for gear
  // and while the leagues are locked.
  return ToLower(resourceId) != ToLower(ToText(schema::TCashType::Gear)) &&
         FeaturesManager::leagues.IsUnlocked() && DoLeagueBoxesHold(resourceId);
}

// --- an achievement ---

// One that can be claimed goes first, then the one that is nearest to its stage, then the one that pays most.
bool EarnResourceCareerViewModelHelper::Find(EarnResourceCareerViewModel& model) const {
  const auto records = FeaturesManager::collections.GetAllAchievementResourceData(resourceId);
  // The search for the minimum needs at least one record, since its result is dereferenced at
  // once.
  if (records.empty()) return false;
  // Tuples compare from left to right, and false comes before true, so anything claimable wins.
  // Next comes the smallest remainder: 8 of 10 beats 7 of 10, whatever they pay. On a tie the
  // negated amount puts the larger reward first, as -50 is less than -5. Several claimable ones
  // are equal here, and the first in the list is taken.
  const CollectionAchievement& best =
      *std::ranges::min_element(records, {}, [](const auto& record) {
         const CollectionAchievement& each = *record.achievement;
         return each.CanBeClaimed()
                    ? std::tuple(false, 0, 0)
                    : std::tuple(true, each.Stage().count - each.Count(), -record.resourceCount);
       })->achievement;
  model.achievementId = best.Id();
  model.achievementIconName = best.Prefab().iconName;
  model.achievementDescription = BonusTexts::GetUIStringForAchievementDescription(&best);
  model.achievementCount = best.Count();
  model.achievementNextCount = best.Stage().count;
  model.isTransitionAllowed = best.CanBeClaimed();
  return true;
}

void EarnResourceCareerView::Repaint(const EarnResourceCareerViewModel& model) {
  IconManager::GetAchievementIconAsync(model.achievementIconName, IconInto(_icon));
  _description->text = model.achievementDescription;
  // The bar runs from zero to the stage's goal, so 3 of 12 fills a quarter of it.
  _progressBar->fillAmount = InverseLerp(0, float(model.achievementNextCount), float(model.achievementCount));
  _progressLabel->text = Format("{0}/{1}", model.achievementCount, model.achievementNextCount);
  // Until the achievement can be claimed the row shows its progress without a button.
  SetActiveSafe(_buttonGo, model.isTransitionAllowed);
}

void EarnResourceCareerView::Describe(FieldTable& table) {
  using T = EarnResourceCareerView;
  EarnResourceFeatureViewOf::Describe(table);
  table.Field("icon", &T::_icon).Field("description", &T::_description);
  table.Field("progressBar", &T::_progressBar).Field("progressLabel", &T::_progressLabel);
}

void EarnResourceCareerWidget::OnClickGo() {
  CollectionsMainScreen::OpenAchievementTab(ViewModel().achievementId);
}

// --- the shop ---

bool EarnResourceDailyDealsViewModelHelper::Find(EarnResourceDailyDealsViewModel& model) const {
  const auto deal = FeaturesManager::shopDailyDeals.FindDailyItemForResource(resourceId);
  // Without a deal the item keeps its default, which is never painted because the row stays
  // hidden.
  if (deal) model.item = ShopDailyPackModel::CreateFromGeneratedItem(deal);
  return deal != nullptr;
}

void EarnResourceDailyDealsView::Repaint(const EarnResourceDailyDealsViewModel& model) {
  _item->Repaint(model.item);
}

void EarnResourceDailyDealsView::Describe(FieldTable& table) {
  EarnResourceFeatureViewOf::Describe(table);
  table.Field("item", &EarnResourceDailyDealsView::_item);
}

void EarnResourceLootboxLocalization::Describe(FieldTable& table) {
  using T = EarnResourceLootboxLocalization;
  table.Field("supplyText", &T::supplyText).Field("supplyDescriptionText", &T::supplyDescriptionText);
  table.Field("vehicleText", &T::vehicleText).Field("vehicleDescriptionText", &T::vehicleDescriptionText);
}

bool EarnResourceLootboxViewModelHelper::Find(EarnResourceLootboxViewModel& model) const {
  // A type other than Vehicle is treated as the material box, here and in the choice of the shop's
  // tab.
  const bool isVehicle = lootboxType == EarnResourceLootboxType::Vehicle;
  // The resource itself is tried first, then the car that its parts belong to, so a box that gives
  // the car can stand in for one with the parts.
  for (const std::string& id : {resourceId, DefaultCarOfModelResource(resourceId)}) {
    // The box has to give the resource and also be of this row's type; a match of the other type
    // is left to the row set up for it.
    const auto box = FindRecord(
        ShopLootboxFeatureHandler::FindAllLootboxPrefabForResource(id), &schema::LootboxWithUnifiedDrop::type,
        isVehicle ? schema::LootboxType::VehicleBox : schema::LootboxType::MaterialBox);
    if (!box) continue;
    model.boxId = box->boxId;
    model.title = Localize(isVehicle ? localization->vehicleText : localization->supplyText);
    // Unlike the title, the description stays a key here and is localized when the view paints it.
    // Localizing it in both places would look up a text that is already translated.
    model.description =
        isVehicle ? localization->vehicleDescriptionText : localization->supplyDescriptionText;
    return true;
  }
  return false;
}

void EarnResourceLootboxView::Repaint(const EarnResourceLootboxViewModel& model) {
  _title->SetText(model.title);
  _description->text = Localize(model.description);
  _lootboxIcon->Set(model.boxId);
}

void EarnResourceLootboxView::Describe(FieldTable& table) {
  using T = EarnResourceLootboxView;
  EarnResourceFeatureViewOf::Describe(table);
  table.Field("title", &T::_title)
      .Field("description", &T::_description)
      .Field("lootboxIcon", &T::_lootboxIcon);
}

void EarnResourceLootboxWidget::Setup() {
  BaseEarnResourceFeatureWidget::Setup();
  // The type and the texts come from the widget's own fields, so one class serves both kinds of
  // box. Find reads both, and it dereferences the texts as soon as a box is found.
  ViewModelHelper().lootboxType = _lootboxType;
  ViewModelHelper().localization = _localization;
}

void EarnResourceLootboxWidget::OnClickGo() {
  using Tab = ShopScreens::CenteredOn;
  // The shop opens at the tab for the row's type; the box that was found isn't passed on.
  ShopScreenWithTabs::Open(_lootboxType == EarnResourceLootboxType::Vehicle ? Tab::VehicleLootbox
                                                                            : Tab::MaterialLootbox);
}

void EarnResourceLootboxWidget::Describe(FieldTable& table) {
  // Keeps the base widget's fields in the table beside the two added here.
  BaseEarnResourceFeatureWidget::Describe(table);
  table.Field("lootboxType", &EarnResourceLootboxWidget::_lootboxType);
  table.Field("localization", &EarnResourceLootboxWidget::_localization);
}

}  // namespace zr
