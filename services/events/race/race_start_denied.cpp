/*
 * Turns the state of a locked race into a reason and sends it with the game mode. An Init call
 * replaces the whole context and picks the reason; SendEvent passes the result to Log, which drops
 * it if reason or mode is empty. A context that was never filled, or was reset, therefore sends
 * nothing.
 */
#include "services/events/race/race_start_denied.h"

#include "foundation/containers/lists.h"

namespace zr {

void AnalyticEventRaceStartDenied::Log(const Data& data, bool isDebug) {
  if (!Instance() || data.reason.empty() || data.gameMode.empty()) return;
  Json fields;
  Analytics::FillSelectedCarData(fields);
  UpdateFrom(fields, {{"reason", data.reason}, {"game_mode", data.gameMode}});
  // Other modes leave the race id empty, so their events lack the campaign's fields instead of
  // showing chapter 0.
  if (!data.campaignRaceId.empty())
    UpdateFrom(fields, {{"campaign_chapter", std::to_string(data.campaignChapterIndex)},
                        {"campaign_race_id", data.campaignRaceId},
                        {"campaign_difficulty", data.campaignDifficulty}});
  LogAtOnce("race_start_denied", fields.Members(), isDebug);
}

template struct Registered<AnalyticEventRaceStartDenied>;

void AnalyticsContextRaceStartDenied::InitForCampaign(bool isEnoughTickets, bool isCarAvailable,
                                                      int chapterNumber, std::string raceNumberText,
                                                      int campaignTier) {
  // Assigns the whole struct, so nothing of an earlier mode remains.
  _data = {.gameMode = "campaign",
           .campaignChapterIndex = chapterNumber,
           .campaignRaceId = std::move(raceNumberText),
           .campaignDifficulty = GetCampaignComplexityText(campaignTier)};
  SetReason(!isEnoughTickets, !isCarAvailable, false);
}

void AnalyticsContextRaceStartDenied::InitForDailyChallenge(bool isEnoughTickets, bool isCarAvailable) {
  _data = {.gameMode = "daily_challenge"};
  SetReason(!isEnoughTickets, !isCarAvailable, false);
}

void AnalyticsContextRaceStartDenied::InitForWeeklyChallenge(bool isEnoughTickets, bool isCarAvailable) {
  _data = {.gameMode = "weekly_challenge"};
  // Here an unavailable car is a matter of its tier, while the campaign and the daily challenge
  // report its type.
  SetReason(!isEnoughTickets, false, !isCarAvailable);
}

void AnalyticsContextRaceStartDenied::SetReason(bool noTickets, bool wrongCarClass, bool wrongCarTier) {
  // One reason is sent, and the car comes before the tickets: with neither tickets nor a fitting
  // car in the campaign it is "car_type".
  _data.reason = wrongCarTier ? "car_tier" : wrongCarClass ? "car_type" : noTickets ? "tickets" : "other";
}

std::string AnalyticsContextRaceStartDenied::GetCampaignComplexityText(int tier) {
  // Tiers count from 0, so 4 gives "legend".
  return At<std::string>({"easy", "medium", "hard", "expert", "legend"}, tier, "easy");
}

}  // namespace zr
