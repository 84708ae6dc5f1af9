#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/localization/localization.h"
#include "foundation/upward/drop_item_facts.h"
#include "platform/content/resources.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/collections.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"
#include "schema/enumerations/tasks.h"

namespace zr {

class Sprite;

// What the screens show: colours, texts and the ranges of numbers. Texts are keys of the language tables.

struct ColorSettings : Asset {
  struct EventColor {
    schema::TGameEventType eventType{};
    Color color;
    static void Describe(FieldTable& table);
  };
  struct RaceGoalColor {
    schema::TRaceGoalType type = schema::TRaceGoalType::None;
    Color color;
    static void Describe(FieldTable& table);
  };
  std::vector<Color> cardRarityColors;
  std::vector<Color> tierColors;
  std::vector<Color> campaignTierColors;  // the colours of the campaign map's blocks
  Color universalTierColor;               // the colour of tiers beyond that list
  std::vector<Color> teamColors;          // the first also marks the player
  std::vector<EventColor> eventColors;
  std::vector<RaceGoalColor> raceGoalColors;
  std::vector<Color> rarityColors;  // without effect

  Color GetEventColor(schema::TGameEventType type) const;  // white when not listed
  Color GetRaceTypeColor(schema::TRaceGoalType type) const;
  static void Describe(FieldTable& table);
};

struct SkinSettings : Asset {
  struct SkinRarityColor {
    schema::CarSkinRarity rarity = schema::CarSkinRarity::Base;
    Color color;
    std::string background;  // path of the picture behind such a skin
    static void Describe(FieldTable& table);
  };
  LocalizationEnum<schema::CarSkinRarity> skinRarityLocalization;
  std::vector<SkinRarityColor> colorsRarity;

  std::string GetRarityLocalize(schema::CarSkinRarity rarity) const;
  Color GetColorRarity(schema::CarSkinRarity rarity) const;  // white when not listed
  std::shared_ptr<Sprite> GetBgRarity(schema::CarSkinRarity rarity) const;
  static void Describe(FieldTable& table);
};

// Bonuses of car sets.
struct SynergySettings : Asset {
  struct Data {
    schema::SynergyType type = schema::SynergyType::DriftPower;
    std::string name, description;
    Color color;
    std::string unit, unitMultiple;  // behind a value that ends in 1, and behind any other
    static void Describe(FieldTable& table);
  };
  std::vector<Data> settings;
  static void Describe(FieldTable& table);
};

struct CurrencySettings : Asset {
  struct Item {
    std::string name;                             // item id: "coin", "gear", "ticket", ...
    std::vector<int> requiredAmountPerIconLevel;  // amounts from which the next, bigger picture is shown
    std::string localizedName;
    static void Describe(FieldTable& table);
  };
  std::vector<Item> list;

  const std::vector<int>& GetRequiredAmountIcon(std::string_view name) const;  // empty when not listed
  static void Describe(FieldTable& table);
};

struct AdditionalLocalizedIds : Asset {
  struct LocData {
    ExplicitDropType dropType = ExplicitDropType::Unknown;
    std::string name, description;
    static void Describe(FieldTable& table);
  };

  std::vector<std::string> teamNames;
  std::string freePrice;
  std::string waitingForServerMessage, waitingForPlayersMessage;
  std::vector<std::string> placeNumberDeclensions;  // "1st", "2nd", ...
  std::string timeScoreText, pointScoreText;
  std::string materialsDesc;   // {0} name, {1} car class, {2} first and {3} last level that needs it
  std::string blueprintsDesc;  // {0} name, {1} car tier, {2} and {3} levels
  std::string toolsDesc;       // {0} name, {1} and {2} levels
  std::string carDesc;         // {0} title, {1} tier, {2} class
  std::string buyBattlePassDesc = "Buy a Race Pass to get the reward";
  std::string facebookWLButton = "CONTINUE";  // the notice that the social login was lost
  std::string facebookWLDescription =
      "Seems like your Facebook account was logged out. Please, tap connect to log in and continue with "
      "your profile. Otherwise you will start from the beginning and will be able to load your account "
      "from Facebook on Settings screen later.";
  std::string facebookWLTitle = "Facebook login";
  std::string waysToGetPopupTitle = "Ways to get";
  std::vector<LocData> locStrings;
  LocalizationEnum<schema::TCashType> cashTypeLocalization;
  std::string childTextTimer = "End date: {0}";  // for a child, in place of a countdown
  std::string childFormatTimer = "MM-dd HH:mm";
  std::string campaignTierEasy = "Easy", campaignTierMedium = "Medium", campaignTierHard = "Hard",
              campaignTierExpert = "Expert", campaignTierLegend = "Legend";
  // The game does not read these fields; they are kept for the settings files:
  std::string leagueUnlockTier;
  std::vector<std::string> yearLocaleDeclensions = std::vector<std::string>(3);

  AdditionalLocalizedIds();

  std::string GetPositionText(int position) const;  // from 0
  struct NameAndDescription {
    std::string name, description;
  };
  // Describes a reward item string. A count other than 1 replaces the string's own. Returns nothing for kinds of item
  // that have no text.
  std::optional<NameAndDescription> GetDropItemNameWithDescription(std::string_view item,
                                                                   int itemCount = 1) const;
  static void Describe(FieldTable& table);
};

// How the parameters of cars are shown.
struct CarUpgradeSettings : Asset {
  struct CarStatData {
    schema::UpgradeParameter statType = schema::UpgradeParameter::MaxSpeed;
    std::string stateName;
    float min = 0, max = 0;          // mph, seconds or units, as the parameter has it
    float viewMin = 0, viewMax = 0;  // what is shown for them
    bool visible = false;            // has a row of its own
    std::vector<schema::UpgradeParameter> additionalStatType;  // parameters that are folded into this row
    static void Describe(FieldTable& table);
  };
  Vec2 minMaxCoef{84, 205};  // the scale on which all parameters are drawn
  std::vector<CarStatData> data;
  static void Describe(FieldTable& table);
};

struct MailSettings : Asset {
  std::string seasonEndMaxLeagueText =
      "You have completed the League Name season! Your trophies have been reset to 8000. Do your best in "
      "the upcoming season!\nHere's your reward:";
  std::string weeklyResourcePackZeroDaysLeftText;
  float updateMailTimeout = 5;  // seconds between two looks for new mail
  static void Describe(FieldTable& table);
};

// What daily tasks ask for; {0} is the count.
struct LocalizationTaskType : Asset {
  LocalizationEnum<schema::TDailyTaskType> texts;

  std::string GetLocalize(schema::TDailyTaskType type) const { return texts.GetLocalize(type); }
  static void Describe(FieldTable& table);
};

// --- without effect on the game so far ---

// The highest car level of each rarity.
struct UpgradeSettings : Asset {
  struct RarityLevelCap {
    schema::CarRarity rarity = schema::CarRarity::None;
    int levelCap = 0;
    static void Describe(FieldTable& table);
  };
  std::vector<RarityLevelCap> rarityLevelCap;
  static void Describe(FieldTable& table);
};

// The price of speeding up a lootbox.
struct LootboxSettings : Asset {
  float speedUpPriceCoef = 0;
  schema::TCashType speedUpCashType = schema::TCashType::Coin;
  static void Describe(FieldTable& table);
};

// Parts of which player names are made.
struct PlayerNameVariants : Asset {
  std::vector<std::string> nameParts;
  static void Describe(FieldTable& table);
};

}  // namespace zr
