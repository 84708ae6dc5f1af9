/*
 * Reads ui/screens.json once, on first use, and looks up its rows by name or by type. The lookups
 * return pointers into the static manifest, which stay valid because its rows don't change
 * afterwards. Where two rows match, the first wins.
 */
#include "ui/framework/templates/screen_manifest.h"

#include <algorithm>

#include "platform/content/resources.h"
#include "platform/core/log.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

const TypeInfo* ScreenManifest::Row::Screen() const {
  const TypeInfo* known = FindType(type);
  if (!known || !known->create || !known->living) return nullptr;
  // The cast checks nothing itself, so `living` has to be tested before it. The sample exists only
  // to ask whether its class derives from BaseScreen, and is destroyed on return.
  std::unique_ptr<Living> sample(static_cast<Living*>(known->create()));
  return dynamic_cast<BaseScreen*>(sample.get()) ? known : nullptr;
}

const ScreenManifest& ScreenManifest::Instance() {
  static const ScreenManifest manifest = [] {
    ScreenManifest read;
    Json file;
    try {
      if (auto text = Resources::ReadFile("ui/screens.json")) file = Json::Parse(*text);
    } catch (const JsonError& error) {
      LogError("ui/screens.json: {0}", error.what());
    }
    for (const auto& [name, row] : file.Members())
      read._rows.push_back({name, row["type"].AsText(), row["skeleton"].AsText(), row["title"].AsText(),
                            row["tag"].AsText(), row["fields"]});
    return read;
  }();
  return manifest;
}

const ScreenManifest::Row* ScreenManifest::FindByName(std::string_view name) const {
  auto found = std::find_if(_rows.begin(), _rows.end(), [name](auto& row) { return row.name == name; });
  return found == _rows.end() ? nullptr : &*found;
}

const ScreenManifest::Row* ScreenManifest::FindByType(std::string_view type) const {
  auto found = std::find_if(_rows.begin(), _rows.end(), [type](auto& row) { return row.type == type; });
  return found == _rows.end() ? nullptr : &*found;
}

}  // namespace zr
