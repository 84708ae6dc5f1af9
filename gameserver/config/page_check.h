#pragma once

#include <string>
#include <vector>

namespace zr {

class Catalogue;
struct ConfigFile;

// A chapter's further races would be missing from the map (content/ui/screens/CampaignMap.layout).
constexpr size_t placesOnCampaignMap = 8;

// What the game's pages have no place for, or would promise in vain: a line with file and entry for each.
std::vector<std::string> FindWhatNoPageShows(const ConfigFile& file, const Catalogue& catalogue);

}  // namespace zr
