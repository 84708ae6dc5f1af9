#pragma once

#include <string>

#include "services/analytics/base_analytic_event.h"

namespace zr {

// Sends "race_start_denied" when the player taps a race that can't be started.
class AnalyticEventRaceStartDenied : public BaseAnalyticEvent<AnalyticEventRaceStartDenied> {
 public:
  struct Data {
    std::string reason, gameMode;  // nothing is sent without these two
    int campaignChapterIndex = 0;
    std::string campaignRaceId, campaignDifficulty;  // the campaign's fields are sent when there is a race id
  };

  static void Log(const Data& data, bool isDebug = false);
};

// Collects in a race-entry screen why the race is locked. The screen fills it on every repaint and calls SendEvent when
// the player taps the locked race.
class AnalyticsContextRaceStartDenied {
 public:
  void Reset() { _data = {}; }
  void InitForCampaign(bool isEnoughTickets, bool isCarAvailable, int chapterNumber,
                       std::string raceNumberText, int campaignTier);
  void InitForDailyChallenge(bool isEnoughTickets, bool isCarAvailable);
  void InitForWeeklyChallenge(bool isEnoughTickets, bool isCarAvailable);
  void SendEvent() const { AnalyticEventRaceStartDenied::Log(_data); }

 private:
  void SetReason(bool noTickets, bool wrongCarClass, bool wrongCarTier);
  static std::string GetCampaignComplexityText(int tier);

  AnalyticEventRaceStartDenied::Data _data;
};

}  // namespace zr
