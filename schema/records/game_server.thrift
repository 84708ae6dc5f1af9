// Records that only the game server reads and stores. None of them travels to a client.

namespace * zr.schema

include "ads.thrift"
include "campaign.thrift"
include "challenges.thrift"
include "common.thrift"
include "lootboxes.thrift"
include "mail.thrift"
include "seasons.thrift"
include "tasks.thrift"

// A race that was started and paid for, and whose result has not arrived yet.
struct OpenRace {
  1: optional i32 kind,  // a RaceKind
  2: optional string id,
  3: optional common.CarBaseId car,
  4: optional i32 startedAt,  // Unix time in seconds
  5: optional string track,  // of ShortestRace
  6: optional bool isLesson,  // of the daily challenge, and free
  7: optional i32 tickets,  // paid for the start
  8: optional i32 earlierStart,  // of the run that this one has replaced; 0 when none was open
  9: optional binary device,  // on which it was started
}

// What a video after the last race adds.
struct RaceAdReward {
  1: optional string raceId,
  2: optional list<string> rewards,
  3: optional bool isTriple,  // it uses up one of the daily challenge's triple rewards
  4: optional bool claimed,
}

// The player's progress in one run of a game event or championship.
struct EventRun {
  1: optional string id,
  2: optional string prefabId,
  3: optional i32 endsAt,  // Unix time in seconds; 0 for an endless event
  4: optional bool viewed,
  5: optional map<string, i32> rewardsByGoal,  // how often each goal has paid
  6: optional string rewardMailId,  // of a championship that has ended
}

// The contents of a box that the player has looked into.
struct RolledBox {
  1: optional i64 seed,  // of the box's slot
  2: optional lootboxes.LootboxInfo contents,
  3: optional lootboxes.LootboxInfo contentsAfterAd,
}

// The server's own notes on a player.
struct Ledger {
  1: optional i32 day,  // of the last daily roll-over, counted from 1970
  2: optional campaign.TCampaignProgress campaign,
  3: optional OpenRace openRace,
  4: optional RaceAdReward raceAdReward,
  5: optional challenges.TDailyChallengeState dailyChallenge,
  6: optional i32 week,  // the day on which the week of `weeklyProgress` began
  7: optional map<i32, challenges.TWeeklyChallengeDailyProgress> weeklyProgress,
  8: optional list<EventRun> events,
  9: optional list<RolledBox> rolledBoxes,
  10: optional list<ads.TAdsInfo> ads,
  11: optional bool mayRenewSkinShop,
  12: optional list<string> ticketTokens,  // the latest ones, oldest first
  13: optional map<string, string> promoCodeBySeries,
  14: optional bool tutorialBoxOpened,
  15: optional i32 lastOnline,  // Unix time in seconds, of the last logout
  16: optional map<common.GlobalEvent, i32> globalEventRuns,  // the first day of the run that the state belongs to
  17: optional map<string, i32> bazaarPurchasesToday,
  19: optional i32 sessionStart,  // Unix time in seconds
  21: optional i32 airTimeRest,  // hundredths of a second that the tasks haven't counted yet
  22: optional OpenRace leagueRace,  // an offline one; `openRace` is any other
  23: optional list<binary> countedReports,  // hashes of the latest ones of races, oldest first
}

struct StoredMail {
  1: optional mail.Mail mail,
  2: optional list<string> grants,  // what reading it gives; the attachment may also show what was given before
}

// What a season pays, kept after it has left the configuration.
struct SeasonRewards {
  1: optional list<seasons.TSeasonReward> levels,  // of its pass
  2: optional list<tasks.TDailyTaskPrefab> dailyTasks,
  3: optional list<seasons.TSeasonTrialTaskPrefab> trialTasks,
}

struct PromoCode {
  1: optional string code,
  2: optional string series,
}

// A candidate for the shop's daily deals. One without a price is taken by watching a video.
struct DailyDeal {
  1: optional string item,
  2: optional list<string> price,
  3: optional i32 minLevel,
}

// A state of the game that developers reach with one call.
struct DeveloperKit {
  1: optional string id,
  2: optional list<string> items,
  3: optional list<string> completedChapters,
  4: optional i32 carLevel,
  5: optional i32 completedRaces,
  6: optional i32 carStars,
}

// A letter that every player gets once, on reaching a level. Its texts and items are those of its mail template.
struct LevelLetter {
  1: optional string templateKey,
  2: optional i32 level,
  3: optional string linkId,
  4: optional string linkParam,
}

// The least time that a race takes, also for the fastest car.
struct ShortestRace {
  1: optional string track,  // its code name; for the league the race's
  2: optional i32 seconds,
}

// Results of AI drivers, among whom a player is ranked who is alone on a board.
struct HouseResults {
  1: optional string board,  // "weekly" for the points of a week, or a championship for times in seconds
  2: optional list<double> results,
}

// The part of the configuration that clients don't get.
struct ServerRules {
  1: optional list<string> raceRewards,  // for every finished race
  2: optional list<string> leagueWinRewards,
  3: optional list<string> leagueDefeatRewards,
  4: optional i32 weeklyBonusPercent,  // of the points, for a race with a featured car
  5: optional list<string> regularBoxShopItems,  // each on sale for a week, in turn
  6: optional list<string> seasonBoxShopItems,
  7: optional i32 paidDailyDeals,
  8: optional list<DailyDeal> dailyDeals,
  9: optional i32 newUserTaskDays,
  10: optional list<PromoCode> promoCodes,
  11: optional list<DeveloperKit> developerKits,
  12: optional string adMaterialBox,  // the box that videos earn
  20: optional list<LevelLetter> levelLetters,
  21: optional list<ShortestRace> shortestRaces,
  22: optional list<HouseResults> houseResults,
}
