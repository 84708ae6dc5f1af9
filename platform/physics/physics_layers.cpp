/*
 * Reads layer names and the rules for which layers touch from a JSON file, then answers questions
 * by name, number and mask. The table is built on first use and dropped at WorldStart, so the next
 * question reads the file again. A name's place in the list is its layer number and its bit in the
 * masks.
 */
#include <array>
#include <set>
#include <string>

#include "platform/content/resources.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/physics/physics.h"
#include "platform/scene/frame.h"

namespace zr {
namespace {

struct LayerTable {
  std::vector<std::string> names;
  std::array<uint32_t, 32> touches;  // by layer, a bit for each other one
  std::set<std::string> missing;     // already told of

  LayerTable() {
    touches.fill(Layers::all);
    if (!Resources::Exists("settings/layers.json")) return;
    std::optional<std::string> text = Resources::ReadFile("settings/layers.json");
    try {
      // Read changes touches only in its last loop, so an error thrown before that leaves all
      // layers touching.
      Read(Json::Parse(*text));
    } catch (const JsonError& error) {
      LogError("content/settings/layers.json: {0}", error.what());
    }
  }

  void Read(const Json& file) {
    for (const Json& name : file["layers"].Items())
      if (names.size() < touches.size()) names.push_back(name.AsText());
    std::array<uint32_t, 32> listed;
    listed.fill(Layers::all);
    for (const auto& [name, others] : file["touchOnly"].Members()) {
      int layer = Find(name);
      if (layer < 0) continue;
      listed[static_cast<size_t>(layer)] = 0;
      for (const Json& other : others.Items())
        if (int found = Find(other.AsText()); found >= 0) listed[static_cast<size_t>(layer)] |= 1u << found;
    }
    // A pair stays only if both sides allow it. If layer 1 lists just layer 2 and layer 3 has no
    // entry, touches[1] loses bit 3 and touches[3] loses bit 1.
    for (size_t a = 0; a < 32; ++a)
      for (size_t b = 0; b < 32; ++b)
        if (!(listed[a] >> b & listed[b] >> a & 1)) touches[a] &= ~(1u << b);
  }

  int Find(std::string_view name) {
    auto found = std::find(names.begin(), names.end(), name);
    if (!name.empty() && found != names.end()) return static_cast<int>(found - names.begin());
    // An unknown name is logged once per table. The empty name counts as unknown even if the list
    // holds one.
    if (missing.emplace(name).second) LogError("There is no layer {0}", name);
    return -1;
  }
};

std::optional<LayerTable> layerTable;  // of the current world, read when first asked for
const bool layersJoined = JoinFrame(FramePhase::WorldStart, [](World&) { layerTable.reset(); });

LayerTable& Table() {
  if (!layerTable) layerTable.emplace();
  return *layerTable;
}

}  // namespace

int Layers::Find(std::string_view name) { return Table().Find(name); }

// The view points into the table, so it must not be kept past the next WorldStart.
std::string_view Layers::NameOf(int layer) {
  const std::vector<std::string>& names = Table().names;
  if (layer < 0 || static_cast<size_t>(layer) >= names.size()) return {};
  return names[static_cast<size_t>(layer)];
}

uint32_t Layers::Mask(std::initializer_list<std::string_view> names) {
  uint32_t mask = 0;
  for (std::string_view name : names)
    if (int layer = Find(name); layer >= 0) mask |= 1u << layer;
  return mask;
}

// Masking with 31 keeps index and shift in range: layer 33 is read as 1.
bool Layers::Collide(int a, int b) { return Table().touches[static_cast<size_t>(a & 31)] >> (b & 31) & 1; }

void SurfaceMaterial::Describe(FieldTable& table) {
  table.Field("dynamicFriction", &SurfaceMaterial::dynamicFriction);
  table.Field("bounciness", &SurfaceMaterial::bounciness);
}
template struct Registered<SurfaceMaterial>;

}  // namespace zr
