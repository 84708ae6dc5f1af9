#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/content/resources.h"

namespace zr {

// The hints of the loading screens, as localisation keys: content/settings/GameplayHintsText.json.
struct GameplayHintsText : Asset {
  std::string hintTitle = "Hint:";
  std::vector<std::string> hints;

  static void Describe(FieldTable& table);
};

// Picks hints for the loading screens. ServicesManager owns it.
class TextService : public Living {
 public:
  void Init();
  std::string GetRandomHint() const;  // with its coloured title; empty, with an error, when there are none

 private:
  std::shared_ptr<GameplayHintsText> _hintsText;
};

}  // namespace zr
