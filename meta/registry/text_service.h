#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/upward/features.h"
#include "platform/content/resources.h"

namespace zr {

enum class RaceStatsType;

// The hints of the loading screens, as localisation keys: content/settings/GameplayHintsText.json.
struct GameplayHintsText : Asset {
  struct Topic {
    std::string hint;
    Feature feature = Feature::MaxValue;

    static void Describe(FieldTable& table);
  };

  // What makes a racer faster, by what his race has counted.
  struct Advice {
    std::string hint;
    std::vector<RaceStatsType> stats;  // empty: the ranks that his car is below the recommended one
    int enough = 0;                    // so often in a race; 0: each time is one too many
    float seconds = 0;                 // that a race takes longer without it, or for each time too many

    float SecondsLost() const;  // by the local player in the race that has just ended
    static void Describe(FieldTable& table);
  };

  std::string hintTitle = "Hint:";
  std::vector<std::string> hints;
  std::vector<Topic> topics;  // of all lists of hints: what speaks of a feature waits until that is unlocked
  std::vector<Advice> advice;

  bool IsOfUse(std::string_view hint) const;

  static void Describe(FieldTable& table);
};

// Picks hints for the loading screens. ServicesManager owns it.
class TextService : public Living {
 public:
  void Init();
  // With its coloured title; empty, with an error, when there are none. After a lost race the first of those below.
  std::string GetRandomHint() const;
  // What would have helped in the latest race, the most telling first; none if that was won.
  const std::vector<std::string>& HintsForLostRace() const { return _hintsForLostRace; }

 private:
  void JudgeRace();

  std::shared_ptr<GameplayHintsText> _hintsText;
  std::vector<std::string> _hintsForLostRace;
  std::string _latestAdvice;  // the first one after the last lost race
};

}  // namespace zr
