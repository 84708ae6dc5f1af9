/*
 * Turns race assignments and race server reports into single lines of JSON and back. Each Write
 * has a Read that looks up the same keys, so a key must change in both. A line that doesn't parse
 * makes RaceAssignment::Read throw, while RaceServerReport::Read returns nothing.
 */
#include "server/rules/race_assignment.h"

#include <algorithm>

#include "platform/content/field_io.h"
#include "platform/core/json.h"

namespace zr {

namespace {

// Holds a 64-bit JSON integer to the range of int instead of cutting bits off: 3000000000 becomes
// 2147483647.
int IntegerOf(const Json& value) {
  return static_cast<int>(std::clamp<int64_t>(value.AsInteger(), INT32_MIN, INT32_MAX));
}

Json::Array BonusesAsJson(const std::vector<ClaimedBonus>& bonuses) {
  Json::Array list;
  for (const ClaimedBonus& bonus : bonuses)
    list.push_back(Json::Object{{"id", bonus.id}, {"value", bonus.value}, {"scene", bonus.scene}});
  return list;
}

}  // namespace

std::string RaceAssignment::Write() const {
  Json::Array players;
  // The car goes out as its enumeration name, which Read parses back; a name that it doesn't know
  // becomes None.
  for (const Reservation& player : reservations)
    players.push_back(Json::Object{{"playerSessionId", player.playerSessionId},
                                   {"playerId", player.playerId},
                                   {"name", player.name},
                                   {"iconId", player.iconId},
                                   {"team", player.team},
                                   {"car", ToText(player.car)},
                                   {"level", player.level},
                                   {"stars", player.stars},
                                   {"cups", player.cups},
                                   {"bonuses", BonusesAsJson(player.bonuses)},
                                   {"bonusesRankGain", player.bonusesRankGain}});
  return Json(Json::Object{{"race", raceCodeName}, {"secret", secret}, {"reservations", players}}).Write();
}

RaceAssignment RaceAssignment::Read(std::string_view line) {
  const Json json = Json::Parse(line);
  // Filled by position: raceCodeName, then secret. Both are strings, so swapping the fields in the
  // struct would still compile and mix them up.
  RaceAssignment assignment{json["race"].AsText(), json["secret"].AsText()};
  for (const Json& player : json["reservations"].Items()) {
    // The bonuses are left out here and appended below through the returned reference, which holds
    // because nothing else is added to the list meanwhile.
    Reservation& reservation = assignment.reservations.emplace_back(Reservation{
        .playerSessionId = player["playerSessionId"].AsText(),
        .playerId = player["playerId"].AsText(),
        .name = player["name"].AsText(),
        .iconId = player["iconId"].AsText(),
        .team = IntegerOf(player["team"]),
        .car = ParseEnum<schema::CarBaseId>(player["car"].AsText()).value_or(schema::CarBaseId::None),
        .level = IntegerOf(player["level"]),
        .stars = IntegerOf(player["stars"]),
        .cups = IntegerOf(player["cups"]),
        .bonusesRankGain = IntegerOf(player["bonusesRankGain"])});
    for (const Json& bonus : player["bonuses"].Items())
      reservation.bonuses.push_back(
          {bonus["id"].AsText(), static_cast<float>(bonus["value"].AsNumber()), bonus["scene"].AsText()});
  }
  return assignment;
}

std::string RaceServerReport::Write() const {
  // The secret and version go into every report. The other keys are written only when set, so one
  // type serves for readiness, an arrival and a result.
  Json json = Json::Object{{"secret", secret}, {"version", version}};
  if (readyOnPort) json.Set("readyOnPort", readyOnPort);
  if (!arrived.empty()) json.Set("arrived", arrived);
  if (result)
    json.Set("result", Json::Object{{"playerId", result->playerId},
                                    {"position", result->position},
                                    {"score", result->score},
                                    {"isWinner", result->isWinner},
                                    {"isMvp", result->isMvp},
                                    {"tasks", WriteFields(result->tasks)}});
  return json.Write();
}

std::optional<RaceServerReport> RaceServerReport::Read(std::string_view line) {
  Json json;
  // Other output can share the stream, so text that isn't JSON is an expected case here and gives
  // no report.
  try {
    json = Json::Parse(line);
  } catch (const JsonError&) {
    return {};
  }
  RaceServerReport report{json["secret"].AsText(), IntegerOf(json["readyOnPort"]), json["arrived"].AsText()};
  // Set apart because `result` lies between `arrived` and `version` in the struct. It replaces the
  // default, which is the reading program's own version.
  report.version = json["version"].AsText();
  // Only an object creates the result, so an empty `result` tells the caller that the report
  // carried none.
  if (const Json& result = json["result"]; result.IsObject()) {
    report.result = {.playerId = result["playerId"].AsText(),
                     .position = IntegerOf(result["position"]),
                     .score = IntegerOf(result["score"]),
                     .isWinner = result["isWinner"].AsBool(),
                     .isMvp = result["isMvp"].AsBool()};
    // The counterpart of WriteFields in Write: the tasks are read straight into the result made
    // above.
    FieldReader("the race server's report").Read(result["tasks"], report.result->tasks);
  }
  return report;
}

}  // namespace zr
