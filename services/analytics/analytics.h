#pragma once

#include <ctime>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "platform/core/json.h"
#include "services/upward/progress_facts.h"

namespace zr::schema {
struct TFund;
}

namespace zr {

class OwnedCar;

// The game's entry to analytics, and the fields that many events share. An event is a JSON object whose values are
// flat: a list or map travels as a text that holds its JSON. In keys and texts "hc" is the cash type Coin and "sc" the
// cash type Gear. The fields that read the race are in analytics/race/race_fields.h.
class Analytics {
 public:
  static void LogEvent(std::string_view name, const Json& values = {}, bool isDebug = false);
  static void TutorialsComplete();  // tells the attribution service

  // --- values ---
  static std::string GetCorrectCurrency(std::string_view name);
  static std::string GetCorrectSpecialCurrency(std::string_view name);
  // The price's currencies and its amounts, each joined by ", ".
  static std::pair<std::string, std::string> FundToTupleString(const schema::TFund& price);
  static std::string JsonArray(Json::Array records) { return Json(std::move(records)).Write(); }
  // One record {nameKey: name, countKey: count} for each entry.
  static std::string JsonArray(const NamedCounts& counts, std::string_view nameKey,
                               std::string_view countKey);
  static std::string JsonDictionary(const NamedCounts& counts);
  static std::string ToStringExt(const Json& values);  // for the log
  static std::string FormatDate(const std::tm& date, const char* strftimePattern);
  static double Float(float value);    // with the digits that the float has, and no more
  static double Round2(double value);  // to two decimals, halves to the even neighbour
  // The index at which the running sum of a histogram passes half of its total.
  static int GetMedian(std::span<const int> histogram);

  // --- the player ---
  static std::string PlayerTag();
  static int Tickets();
  static int GetCarModelsNum();  // the different models among the player's cars
  static std::shared_ptr<OwnedCar> SelectedCar();
  static NamedCounts CarElements();  // upgrade parts by model name

  // --- fields; each replaces the values that are there ---
  static void FillCurrencyData(Json& event);
  static void FillCurrencyObtainedData(Json& event);  // since FillCurrencyData
  static void FillSelectedCarData(Json& event);
  static void FillLootboxStatusData(Json& event);
  static void FillPlayerProgressData(Json& event);
  static void FillPlayerCollectionProgressObtainedData(Json& event);
  static void FillCarElementsData(Json& event);
  static void FillCarElementsObtained(Json& event, const NamedCounts& parts);
  static void FillCarElementsFromRewardId(Json& event, const std::string& rewardItem);
  static void FillCurrencyFromRewardId(Json& event, const std::string& rewardItem);
};

}  // namespace zr
