/*
 * Declares the rows that tell a player where a resource can be had now, one group of types for
 * each source, from the campaign to the boxes of the shop. A group consists of a view model, a
 * helper whose Find reports whether there is something to offer, and a widget that joins them with
 * a view and decides where its button leads. Sources with data of their own add a model and a
 * view; the weekly challenge and the leagues make do with the common ones. The campaign and
 * lootbox helpers also hold settings, which must be in place before Find runs.
 */
#pragma once

#include <memory>
#include <string>

#include "foundation/localization/label_localizator.h"
#include "platform/content/resources.h"
#include "schema/enumerations/challenges.h"
#include "ui/features/feature_handlers.h"
#include "ui/screens/garage/ways_to_earn/earn_resource_feature_widget.h"
#include "ui/screens/shop/daily/shop_daily_pack_model.h"

namespace zr {

// Forward declarations are enough here, because the two classes appear only inside Ref. A source
// file that calls their members needs the full headers.
class ShopDailyItem;
class UIIconLootbox;

// --- a race or a chapter of the campaign ---

class EarnResourceCampaignLocalization : public Asset {
 public:
  std::string raceDescriptionText = "Chapter {0}: win the {1} {2}";
  std::string chapterDescriptionText = "Collect {0} stars in chapter {1}";
  std::string mainRaceText = "main race", additionRaceText = "side race";

  static void Describe(FieldTable& table);
};

struct EarnResourceCampaignViewModel : EarnResourceFeatureViewModel {
  // The widget has one model for both cases, so code that reads it must look at raceId first and
  // must not take an empty one for an error.
  std::string raceId, chapterId;  // without a race, a reward of the chapter is meant
  std::string description, chapterBackSpriteId;
};

struct EarnResourceCampaignViewModelHelper
    : EarnResourceFeatureViewModelHelper<EarnResourceCampaignViewModel> {
  // Find is const and can't change this, so the mode must be set before the search. It stays as it
  // is until the next SetFindMode.
  bool findWonMainRace = false;  // prefers a race that can be won again
  // Null until it is assigned. The helper is a plain struct without a Describe, while the widget
  // has both a Describe and a pointer of the same type.
  std::shared_ptr<EarnResourceCampaignLocalization> localization;

  bool Find(EarnResourceCampaignViewModel& model) const override;
};

class EarnResourceCampaignView : public EarnResourceFeatureViewOf<EarnResourceCampaignViewModel> {
 public:
  void Repaint(const EarnResourceCampaignViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _description;
  Ref<Image> _chapterBack;
};

class EarnResourceCampaignWidget
    : public BaseEarnResourceFeatureWidget<EarnResourceCampaignView, EarnResourceCampaignViewModel,
                                           EarnResourceCampaignViewModelHelper> {
 public:
  // Writes into the helper and repaints nothing by itself. WaysToEarnResourceView::Repaint
  // therefore calls it before TryShow, with true for a level up and false for a star up. For the
  // other purposes it isn't called, and the last mode remains.
  void SetFindMode(bool findWonMainRace) { ViewModelHelper().findWonMainRace = findWonMainRace; }

  void Setup() override;
  void OnClickGo() override;
  static void Describe(FieldTable& table);

 private:
  std::shared_ptr<EarnResourceCampaignLocalization> _localization;
};

// --- a race of the daily challenge ---

struct EarnResourceDailyChallengeViewModel : EarnResourceFeatureViewModel {
  // Held by value in the model, so the view and the button work from the race that the search
  // settled on and needn't search again.
  DailyChallengeRaceData race;
};

struct EarnResourceDailyChallengeViewModelHelper
    : EarnResourceFeatureViewModelHelper<EarnResourceDailyChallengeViewModel> {
  bool Find(EarnResourceDailyChallengeViewModel& model) const override;
};

class EarnResourceDailyChallengeView : public EarnResourceFeatureViewOf<EarnResourceDailyChallengeViewModel> {
 public:
  void Repaint(const EarnResourceDailyChallengeViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _description;
  LocalizationEnum<schema::DailyChallengeDifficulty> _difficultyLocalization;
};

class EarnResourceDailyChallengeWidget
    : public BaseEarnResourceFeatureWidget<EarnResourceDailyChallengeView,
                                           EarnResourceDailyChallengeViewModel,
                                           EarnResourceDailyChallengeViewModelHelper> {
 public:
  void OnClickGo() override;
};

// --- today's race of the weekly challenge ---

struct EarnResourceWeeklyChallengeViewModelHelper
    : EarnResourceFeatureViewModelHelper<EarnResourceFeatureViewModel> {
  // The common model has no field for a particular race, so the returned bool is the whole answer
  // that is special to this source.
  bool Find(EarnResourceFeatureViewModel&) const override;
};

class EarnResourceWeeklyChallengeWidget
    : public BaseEarnResourceFeatureWidget<EarnResourceFeatureView, EarnResourceFeatureViewModel,
                                           EarnResourceWeeklyChallengeViewModelHelper> {
 public:
  // Needs nothing from the model: the feature handler itself knows what is current. The rows of
  // the leagues and the daily deals lead on in the same way.
  void OnClickGo() override { FeaturesManager::weeklyChallenge.OpenActual(); }
};

// --- the leagues ---

struct EarnResourceLeaguesViewModelHelper : EarnResourceFeatureViewModelHelper<EarnResourceFeatureViewModel> {
  bool Find(EarnResourceFeatureViewModel&) const override;
};

// Has no view or model of its own, so anything special to leagues that should appear in the row
// would first need a type derived from the common ones.
class EarnResourceLeaguesWidget
    : public BaseEarnResourceFeatureWidget<EarnResourceFeatureView, EarnResourceFeatureViewModel,
                                           EarnResourceLeaguesViewModelHelper> {
 public:
  void OnClickGo() override { FeaturesManager::leagues.OpenActual(); }
};

// --- an achievement ---

struct EarnResourceCareerViewModel : EarnResourceFeatureViewModel {
  std::string achievementId, achievementIconName, achievementDescription;
  // Progress as two whole numbers, the count reached and the next one to reach. Both start at
  // zero, so a share worked out from them has to allow for a zero target.
  int achievementCount = 0, achievementNextCount = 0;
  bool isTransitionAllowed = false;  // it can be claimed
};

struct EarnResourceCareerViewModelHelper : EarnResourceFeatureViewModelHelper<EarnResourceCareerViewModel> {
  bool Find(EarnResourceCareerViewModel& model) const override;
};

class EarnResourceCareerView : public EarnResourceFeatureViewOf<EarnResourceCareerViewModel> {
 public:
  void Repaint(const EarnResourceCareerViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon, _progressBar;
  Ref<Label> _description, _progressLabel;
};

class EarnResourceCareerWidget
    : public BaseEarnResourceFeatureWidget<EarnResourceCareerView, EarnResourceCareerViewModel,
                                           EarnResourceCareerViewModelHelper> {
 public:
  void OnClickGo() override;
};

// --- a deal of the day ---

struct EarnResourceDailyDealsViewModel : EarnResourceFeatureViewModel {
  // A nested type can't be declared ahead, and a member held by value needs the complete type.
  // That is why this header includes the model of the daily pack, while ShopDailyItem is only
  // declared.
  ShopDailyPackModel::DailyItem item;
};

struct EarnResourceDailyDealsViewModelHelper
    : EarnResourceFeatureViewModelHelper<EarnResourceDailyDealsViewModel> {
  bool Find(EarnResourceDailyDealsViewModel& model) const override;
};

class EarnResourceDailyDealsView : public EarnResourceFeatureViewOf<EarnResourceDailyDealsViewModel> {
 public:
  void Repaint(const EarnResourceDailyDealsViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<ShopDailyItem> _item;
};

class EarnResourceDailyDealsWidget
    : public BaseEarnResourceFeatureWidget<EarnResourceDailyDealsView, EarnResourceDailyDealsViewModel,
                                           EarnResourceDailyDealsViewModelHelper> {
 public:
  void OnClickGo() override { FeaturesManager::shopDailyDeals.OpenActual(); }
};

// --- a box of the shop ---

enum class EarnResourceLootboxType { Material, Vehicle };

class EarnResourceLootboxLocalization : public Asset {
 public:
  // One pair of title and description for each EarnResourceLootboxType. The pair named supply
  // belongs to the value Material.
  std::string supplyText = "Material", supplyDescriptionText = "Holds materials and tools";
  std::string vehicleText = "Vehicle", vehicleDescriptionText = "Holds cars and their parts";

  static void Describe(FieldTable& table);
};

struct EarnResourceLootboxViewModel : EarnResourceFeatureViewModel {
  // The lootbox type isn't part of the model, so the title and description must already be the
  // right ones for the box when the view receives them.
  std::string title, description, boxId;
};

struct EarnResourceLootboxViewModelHelper : EarnResourceFeatureViewModelHelper<EarnResourceLootboxViewModel> {
  // Starts with the same value as the field of the widget, so the two agree even before anything
  // is set.
  EarnResourceLootboxType lootboxType = EarnResourceLootboxType::Material;
  std::shared_ptr<EarnResourceLootboxLocalization> localization;

  bool Find(EarnResourceLootboxViewModel& model) const override;
};

class EarnResourceLootboxView : public EarnResourceFeatureViewOf<EarnResourceLootboxViewModel> {
 public:
  void Repaint(const EarnResourceLootboxViewModel& model) override;
  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _title;
  Ref<Label> _description;
  Ref<UIIconLootbox> _lootboxIcon;
};

class EarnResourceLootboxWidget
    : public BaseEarnResourceFeatureWidget<EarnResourceLootboxView, EarnResourceLootboxViewModel,
                                           EarnResourceLootboxViewModelHelper> {
 public:
  void Setup() override;
  void OnClickGo() override;
  static void Describe(FieldTable& table);

 private:
  // Chooses the kind of box, so that one widget class can serve a row for either. The helper has
  // its own copy, and Find sees that one, not this.
  EarnResourceLootboxType _lootboxType = EarnResourceLootboxType::Material;
  std::shared_ptr<EarnResourceLootboxLocalization> _localization;
};

}  // namespace zr
