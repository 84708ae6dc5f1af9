/*
 * Pairs the start and the end of each rewarded video into analytics events. The start fills an
 * event and takes snapshots under a key made from the number of running videos; the end finds them
 * by the same key and adds the status, the time spent and the gains. This needs one end for each
 * start, with the latest start ending first.
 */
#include "services/ads/analytic_event_ad_end.h"

#include "server/calls/account_calls.h"
#include "services/ads/ads_manager.h"
#include "services/analytics/special_currency.h"
#include "services/attribution/attribution_service.h"

namespace zr {

void AnalyticEventAdEnd::OnCreated() {
  AdsManager::onVideoAdStart.Add(this, &AnalyticEventAdEnd::OnVideoAdStart);
  AdsManager::onVideoAdEnd.Add(this, &AnalyticEventAdEnd::OnVideoAdEnd);
}

void AnalyticEventAdEnd::OnVideoAdStart(const std::string& placement,
                                        std::optional<schema::UniqueEvent> uniqueEvent,
                                        const std::string& source) {
  // The first video gets key "1". A request made during it gets "2", fails and frees "2" again, so
  // the first one still ends as "1".
  const std::string key = std::to_string(++_runningVideos);
  Json& event = FillBeforeAndGetEventParams(key);
  event.Set("ad_type", "reward video");
  event.Set("location", placement);
  if (uniqueEvent && *uniqueEvent != schema::UniqueEvent::None) {
    event.Set("special_event_name", ToText(*uniqueEvent));
    AnalyticSupportSpecialCurrency::FillOwnedDict(event);
    AnalyticSupportSpecialCurrency::FillObtainedDict(event);
  }
  event.Set("comment", source);
  Analytics::FillPlayerProgressData(event);
  Analytics::FillCurrencyData(event);
  Analytics::FillLootboxStatusData(event);
  FillMaterialsOwned(event);
  AnalyticSupportSpecialCurrency::FillOwnedData();

  Cache(key).SaveStartTime();
  Cache(key).SaveTickets();
  Cache(key).SaveMaterials();
  Analytics::LogEvent("ad_start", event);  // the event and its snapshots stay pending for the end
}

void AnalyticEventAdEnd::OnVideoAdEnd(const AdVideoResult& result) {
  // The decrement comes after the read, so the key is that of the latest start.
  const std::string key = std::to_string(_runningVideos--);
  std::optional<Json> event = TryFillCompleteAndGetEventParams(key);
  if (!event) return;
  // A result without any flag also counts as "Failed".
  event->Set("status", result.isOk ? "Completed" : result.isCanceled ? "Canceled" : "Failed");
  Analytics::FillCurrencyObtainedData(*event);
  Cache(key).FillTimeSpent(*event);
  Cache(key).FillTicketsObtained(*event);
  Cache(key).FillMaterialsObtained(*event);
  LogEvent("ad_end", *event, key);

  // The result doesn't name its placement, so it is read back from what the start stored.
  const std::string& placement = (*event)["location"].AsText();
  AttributionService::TrackRichEvent(
      "video_watched", {{"customer_user_id", Analytics::PlayerTag()}, {"placement_id", placement}});
  server::ServerAdViewAnalytic(placement, result.isOk);
}

template struct Registered<AnalyticEventAdEnd>;

}  // namespace zr
