#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/upward/features.h"
#include "platform/content/resources.h"

namespace zr {

// The hints of the loading screens, as localisation keys: content/settings/GameplayHintsText.json.
struct GameplayHintsText : Asset {
  struct Topic {
    std::string hint;
    Feature feature = Feature::MaxValue;

    static void Describe(FieldTable& table);
  };

  std::string hintTitle = "Hint:";
  std::vector<std::string> hints;
  std::vector<Topic> topics;  // of all lists of hints: what speaks of a feature waits until that is unlocked

  bool IsOfUse(std::string_view hint) const;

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
