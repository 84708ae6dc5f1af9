#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/json.h"

namespace zr {

struct TypeInfo;

// Every screen of the game, one row each: content/ui/screens.json. The row holds what can't be derived from the screen's
// fields. Its name is the resource of the template and the name under which the stack knows the screen.
class ScreenManifest {
 public:
  struct Row {
    std::string name;
    std::string type;      // of the screen's component
    std::string skeleton;  // see TemplateBuilder
    std::string title;     // of skeletons that show one
    std::string tag;       // "RaceScreen" or "GarageOnlyScreen"
    Json fields;           // of the screen's component

    const TypeInfo* Screen() const;  // the component; none as long as nobody has written it
  };
  static const ScreenManifest& Instance();

  const std::vector<Row>& Rows() const { return _rows; }
  const Row* FindByName(std::string_view name) const;
  const Row* FindByType(std::string_view type) const;

 private:
  std::vector<Row> _rows;
};

}  // namespace zr
