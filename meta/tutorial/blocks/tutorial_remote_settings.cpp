/*
 * Chooses the settings of a block for the running version of the program. The constructor groups
 * the configuration's rows by block and parses their version bounds once. GetRemoteSettings then
 * walks a block's rows in their stored order, so where ranges overlap the earlier row wins.
 */
#include "meta/tutorial/blocks/tutorial_remote_settings.h"

#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "schema/types/tutorial.h"

namespace zr {
namespace {

// Lists compare as versions do: "1.2" is lower than "1.2.0".
std::optional<std::vector<int>> ParseVersion(std::string_view text) {
  std::vector<int> numbers;
  for (const std::string_view field : Split(text, ".")) {
    const std::optional<int32_t> number = ParseInt(field);
    if (!number || *number < 0) return std::nullopt;
    numbers.push_back(*number);
  }
  // "1.12.3" gives {1, 12, 3}, which is above {1, 9} because numbers are compared and not text;
  // "7" gives none for want of a second number.
  if (numbers.size() < 2 || numbers.size() > 4) return std::nullopt;
  return numbers;
}

std::optional<DynamicTutorialBlockType> ParseBlockId(const std::string& id) {
  const auto block = ParseEnum<DynamicTutorialBlockType>(id);
  if (!block) LogError("Cannot parse tutorial block id: {0}", id);
  return block;
}

}  // namespace

const RemoteSettings& RemoteSettings::Default() {
  static const RemoteSettings settings;
  return settings;
}

bool DynamicTutorialRemoteSettingsService::RemoteSettingsWithVersion::IsActualVersion() const {
  static const Version running = ParseVersion(Application::version);
  // An unreadable running version is none, which ranks below every valid minimum, so no row
  // matches. A maximum of 1.2 shuts out 1.2.0.
  return IsValid() && minVersion <= running && running <= maxVersion;
}

void DynamicTutorialRemoteSettingsService::BlockSettings::AddSettingsFromPrefab(
    const schema::TTutorialSettings& row) {
  // An empty minimum becomes {0, 0}, which no readable version is below. A bound that fails to
  // parse stays none, and its row is kept but never chosen.
  RemoteSettingsWithVersion added{
      .minVersion = ParseVersion(row.minClientVersion->empty() ? "0.00" : *row.minClientVersion),
      .maxVersion = ParseVersion(row.maxClientVersion->empty() ? "9.99" : *row.maxClientVersion),
      .settings = {.priority = row.priority, .isEnabled = row.isEnabled, .requiredCompleteBlocks = {}}};
  for (const std::string& id : row.requiredBlockIds)
    if (const auto required = ParseBlockId(id)) added.settings.requiredCompleteBlocks.push_back(*required);

  // The row goes before the last one with a higher minimum.
  auto place = settings.end();
  for (auto other = settings.begin(); other != settings.end(); ++other)
    if (added.minVersion < other->minVersion) place = other;
  settings.insert(place, std::move(added));
}

DynamicTutorialRemoteSettingsService::DynamicTutorialRemoteSettingsService(
    const std::vector<std::shared_ptr<schema::TTutorialSettings>>& rows) {
  for (const auto& row : rows) {
    const auto block = ParseBlockId(row->blockId);
    if (!block) continue;
    auto entry = std::ranges::find(_settings, *block, &BlockSettings::block);
    // The insertion may move the elements, so entry is taken anew from its result.
    if (entry == _settings.end()) entry = _settings.insert(entry, {.block = *block, .settings = {}});
    entry->AddSettingsFromPrefab(*row);
  }
}

// The result refers into this service or to the shared defaults, so a row's settings must not be
// used after the service is gone.
const RemoteSettings& DynamicTutorialRemoteSettingsService::GetRemoteSettings(
    DynamicTutorialBlockType block) const {
  const BlockSettings* entry = FindEntry(_settings, &BlockSettings::block, block);
  if (!entry) return RemoteSettings::Default();
  for (const RemoteSettingsWithVersion& row : entry->settings)
    if (row.IsActualVersion()) return row.settings;
  // A block without any rows gets the defaults silently; only one whose rows all miss the version
  // warns.
  if (!std::exchange(entry->hasWarned, true))
    LogWarning("Cant find settings for block {0} at version {1}", block, Application::version);
  return RemoteSettings::Default();
}

}  // namespace zr
