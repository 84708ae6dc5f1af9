/*
 * Registers two kinds of content asset with their serialised fields and answers lookups on them. A
 * race's goal type selects a distribution of bot kinds, and each kind in turn hands out its own
 * parameters or those of its network counterpart. The name list and the index lookup flatten all
 * distributions into one numbering, so an index depends on the order of the entries in the asset.
 */
#include "race/car/ai/car_ai_settings.h"

#include <algorithm>

#include "race/net/u_network.h"

namespace zr {

template struct Registered<CarAISettings>;
template struct Registered<CarAIAsset>;

void CarAISettings::Parameters::Describe(FieldTable& table) {
  table.Field("delayOnStart", &Parameters::delayOnStart);
  table.Field("race", &Parameters::race);
  table.Field("drift", &Parameters::drift);
  table.Field("branch", &Parameters::branch);
  table.Field("overtake", &Parameters::overtake);
  table.Field("block", &Parameters::block);
  table.Field("attack", &Parameters::attack);
  table.Field("ramp", &Parameters::ramp);
  table.Field("collect", &Parameters::collect);
  table.Field("gate", &Parameters::gate);
  table.Field("obstacle", &Parameters::obstacle);
}

void CarAISettings::Describe(FieldTable& table) {
  table.Field("parameters", &CarAISettings::parameters);
  table.Field("network", &CarAISettings::network);
}

const CarAISettings::Parameters& CarAISettings::GetParameters() const {
  // The condition groups as (connected and network set), so an offline race or an empty `network`
  // falls back to the own parameters. The reference points into one of the two assets and is good
  // only as long as that asset lives.
  return UNetwork::IsConnected() && network ? network->parameters : parameters;
}

void CarAIShare::Describe(FieldTable& table) {
  table.Field("settings", &CarAIShare::settings);
  table.Field("rate", &CarAIShare::rate);
}

void CarAIAsset::AiData::Describe(FieldTable& table) {
  table.Field("goalType", &AiData::goalType);
  table.Field("distribution", &AiData::distribution);
}

void CarAIAsset::Describe(FieldTable& table) {
  table.Field("settingsByRaceType", &CarAIAsset::_settingsByRaceType);
}

std::span<const CarAIShare> CarAIAsset::CurrentAISettings(int32_t goalType) const {
  // With two entries for the same goal the first one wins. The span returned below views the
  // asset's own vector and copies nothing.
  const auto own = std::ranges::find(_settingsByRaceType, goalType, &AiData::goalType);
  return own != _settingsByRaceType.end() ? own->distribution : _settingsByRaceType.at(0).distribution;
}

std::vector<std::string> CarAIAsset::ListOfNames() const {
  std::vector<std::string> names;
  for (const AiData& data : _settingsByRaceType) {
    for (const CarAIShare& share : data.distribution) {
      if (!share.settings) continue;
      // Keeps what follows the last slash: "ai/hard" gives "hard". Without a slash rfind returns
      // npos, npos + 1 wraps to 0, and the whole path is the name.
      std::string name = share.settings->path.substr(share.settings->path.rfind('/') + 1);
      // Kinds from different folders that share a last part collapse into one name. First
      // appearance sets the order, which GetAIIndexByName relies on.
      if (std::ranges::find(names, name) == names.end()) names.push_back(std::move(name));
    }
  }
  return names;
}

int CarAIAsset::GetAIIndexByName(std::string_view name) const {
  const std::vector<std::string> names = ListOfNames();
  const auto found = std::ranges::find(names, name);
  return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

}  // namespace zr
