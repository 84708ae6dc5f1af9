#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

// Picks a hint: after a lost race what would have helped there, otherwise at random, but none of those that it has shown
// last. It remembers them in the preferences.
class GameplayHint : public Component {
 public:
  enum class HintSource { LoadingScreen, None };

  struct SourceHint {
    HintSource source = HintSource::LoadingScreen;
    int uniqueShowPeriod = 0;         // this many of the latest hints can't come again
    std::string hintTitle = "Hint:";  // a key of the text table, like the hints
    std::vector<std::string> hints;   // empty: those that all loading screens share (GameplayHintsText)

    static void Describe(FieldTable& table);
  };

  static constexpr std::string_view playerPrefsKey = "GameplayHint_";

  SourceHint hintData;

  std::string GetHintText() const;     // empty, with an error, when there are too few hints
  bool ValidateHint(int index) const;  // an index that it accepts counts as shown
  static void Describe(FieldTable& table) { table.Field("hintData", &GameplayHint::hintData); }

 private:
  std::string HintKey() const { return std::string(playerPrefsKey) + ToText(hintData.source); }
};

}  // namespace zr
