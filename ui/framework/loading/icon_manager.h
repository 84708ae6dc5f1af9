#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "foundation/time/late_callback.h"
#include "platform/canvas/graphic.h"
#include "platform/maths/curve.h"
#include "schema/enumerations/common.h"
#include "ui/framework/loading/meta_game_art.h"

namespace zr {

using Icon = std::shared_ptr<Sprite>;
using OnIcon = LateCallback<const Icon&>;

// What a lookup does to the icon's mark as a picture of the loading screen.
enum class LoadingIcon { Keep, Mark, Unmark };

// The icons of one folder, called by id: at once, or later with a callback, or into an image.
struct IconFamily {
  const char* folder;

  Icon operator()(std::string_view id, LoadingIcon mark = LoadingIcon::Keep) const;
  Routine operator()(std::string_view id, OnIcon onIcon, LoadingIcon mark = LoadingIcon::Keep) const;
  Routine operator()(std::string_view id, Ref<Image> image, LoadingIcon mark = LoadingIcon::Keep) const;
};

// Every picture that the game finds by name: content/Icons/<folder>/<name>. Found ones stay in memory until the next
// change of scenes; those that the loading screen shows meanwhile are marked and stay longer. A missing icon reads as
// none. Callbacks are called at once when the icon is in memory; the routine can be stopped.
class IconManager : public SingletonDontdestroy<IconManager> {
 public:
  static constexpr IconFamily GetCarClassIcon{"CarClass"}, GetCarClassIconAsync{"CarClass"},
      GetCarClassCardAsync{"CarClassCards"}, GetCarSynergyIconAsync{"Synergy"}, GetCarTierIconAsync{"Tier"},
      GetAchievementIconAsync{"Achievements"}, GetEventIconAsync{"Events"},
      GetDailyTasksIconAsync{"DailyTasks"}, GetSeasonSlider{"Seasons/Sliders"}, GetTrackBackAsync{"Tracks"},
      GetHelmetIcon{"AvatarHelmets"}, GetHelmetIconAsync{"AvatarHelmets"}, GetAbilityIcon{"Ability"},
      GetAbilityIconAsync{"Ability"}, GetRarityIcon{"CarRarity"}, GetRarityIconAsync{"CarRarity"},
      GetCollectionIcon{"CollectionIcons"}, GetCollectionIconAsync{"CollectionIcons"},
      GetLootboxIcon{"Lootboxes"}, GetLootboxIconAsync{"Lootboxes"}, GetShopIcon{"ShopIcons"},
      GetShopIconAsync{"ShopIcons"}, GetLabelIconAsync{"Labels"}, GetCashPackIcon{"CashPackIcons"},
      GetCashPackIconAsync{"CashPackIcons"}, GetLeagueIconAsync{"Leagues"},
      GetRaceModeIconAsync{"LeagueMode"}, GetSurfaceIconAsync{"Surface"}, GetLanguageIcon{"Language"},
      GetMiniIconAsync{"MiniIcons"}, GetOfferIcon{"Offers"}, GetOfferIconAsync{"Offers"},
      GetOfferBonusIconAsync{"Offers/Bonus"}, GetBonusCategoryIconAsync{"BonusCategory"},
      GetCampaignBackAsync{"Campaign/Back"}, GetCampaignSmallBackAsync{"Campaign/SmallBack"},
      GetCampaignSectionAsync{"Campaign/Section"}, GetRewardBackAsync{"RewardBack"},
      GetPostcardAsync{"Postcards"};

  // --- with rules of their own ---
  static Icon GetCarIcon(std::string_view carId, bool loadingIcon = false, bool small = false);
  static Routine GetCarIconAsync(std::string_view carId, OnIcon onIcon, bool small = false);
  static Routine GetCarIconAsync(std::string_view carId, Ref<Image> image, bool loadingIcon = false);
  static void GetCarIconAsyncLoading(schema::CarBaseId car, Ref<Image> image);
  static void GetCarIconAsyncLoading(schema::CarBaseId car, OnIcon onIcon);
  static void GetCarTierFlatIconAsync(schema::CarTier tier, OnIcon onIcon);
  static Icon GetSpecialTierIcon(std::string_view id, bool mini);
  static Icon GetSpecialTierIcon(schema::CarTier tier);
  static Icon GetLoadingBack(std::string_view id);
  static Routine GetLoadingBackAsync(std::string id, OnIcon onIcon);  // for the caller to run
  static Icon GetWelcomeSeasonBack(std::string_view seasonId);
  static Icon GetRedirectingSeasonBack(std::string_view seasonId);
  static void GetCityIconAsync(std::string_view cityId, OnIcon onIcon);
  // The id for a race: it shows the route, or the city where the route has no picture.
  static std::string CityIconOf(std::string_view scene, std::string_view track);
  static Routine GetViewPagerImageAsync(std::string_view folder, std::string_view id, OnIcon onIcon);
  // A goal without an icon of its own has that of "None".
  static Icon GetCampaignGoalIcon(std::string_view goalId) { return GetGoalIcon("", goalId); }
  static Icon GetCampaignGoalMiniIcon(std::string_view goalId) { return GetGoalIcon("mini_", goalId); }
  static void GetCampaignGoalIconAsync(std::string_view goalId, OnIcon onIcon, bool loadingIcon = false);
  static void GetCampaignGoalMiniIconAsync(std::string_view goalId, OnIcon onIcon);

  // --- currencies: the more of them, the bigger the picture ---
  static std::string GetCurrencyIconId(std::string_view currencyId, int amount);  // "folder/name", or empty
  static std::string GetCurrencyIconId(std::string_view rewardItem);
  static void GetCurrencyIconAsync(std::string_view currencyId, int amount, OnIcon onIcon);
  static void GetShopItemIconAsyn(std::string_view iconId, OnIcon onIcon);

  int GetLaunchCount(int itemCount) const;  // icons that fly for a reward of so many

  void StoreLoadingIcon(const std::string& path);
  void RemoveFromLoadingIcons(const std::string& path);
  static void ClearLoadingIcons();        // the loading screen has closed
  static void ClearAllButLoadingIcons();  // a scene has gone
  static void Clear();

  static void Describe(FieldTable& table);
  void Init() override;
  void OnDestroyed() override;

 private:
  friend struct IconFamily;
  static Icon LoadSprite(std::string_view folder, std::string_view name,
                         LoadingIcon mark = LoadingIcon::Keep);
  static Routine LoadSpriteAsync(std::string_view folder, std::string_view name, OnIcon onIcon,
                                 LoadingIcon mark = LoadingIcon::Keep);
  static Icon GetGoalIcon(const std::string& prefix, std::string_view goalId);
  static Routine LoadInto(std::string_view folder, std::string_view id, Ref<Image> image, bool alsoNone,
                          LoadingIcon mark);
  void Mark(const std::string& path, LoadingIcon mark);
  Routine Load(std::string path, OnIcon onIcon);

  Curve _launchCountOverItemCount;
  std::map<std::string, Icon, std::less<>> spritesDict;  // by path; also what isn't there, as none
  std::vector<std::string> _loadingScreenImages;
  std::map<uint64_t, int> _imageRequests;  // the newest for each image: older ones come too late
  int _lastRequest = 0;
  MetaGameArt _metaGameArt;
};

// Icon objects by currency, for rewards that fly.
class IconRewardManager : public SingletonDestructible<IconRewardManager> {
 public:
  static void Describe(FieldTable& table);
  static Ref<SceneObject> GetPrefabByType(std::string_view type);
  static Ref<SceneObject> GetPrefabByType(schema::TCashType type) { return GetPrefabByType(ToText(type)); }
  static Ref<SceneObject> GetNewInstanceByType(schema::TCashType type);

 private:
  struct IconContainer {
    std::string type;
    Ref<SceneObject> Icon;  // a template
    float scale = 1;
    static void Describe(FieldTable& table);
  };
  static const IconContainer* Find(std::string_view type);
  std::vector<IconContainer> _iconPrefabs;
};

// Textures by id.
class IconIdMatche : public Asset {
 public:
  static void Describe(FieldTable& table);
  std::map<std::string, std::shared_ptr<Texture>, std::less<>> IconByIdDictionary;
  void OnRestored() override;

 private:
  struct IconById {
    std::string id;
    std::shared_ptr<Texture> icon;
    static void Describe(FieldTable& table);
  };
  std::vector<IconById> _iconsById;
};

}  // namespace zr
