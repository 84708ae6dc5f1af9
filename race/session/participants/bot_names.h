#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

// Names for bots: generated from the name parts of the configuration, or lent from a list of the scene.
class BotNames : public SingletonDestructible<BotNames> {
 public:
  std::vector<std::string> names;

  static std::string GetGeneratedName();        // two name parts and a number from 1 to 98
  static std::optional<std::string> GetName();  // a random free one of the list; logs an error without one
  static void ReleaseName(const std::string& name);

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<std::string> _freeNames;
  std::set<std::string> _retainNames;  // lent out
};

}  // namespace zr
