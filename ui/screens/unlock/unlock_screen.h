#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class UnlockScreenView;
struct UnlockScreenViewModel;

// Announces one newly unlocked piece of content, and offers to go there now or later. Every opening replaces the one
// before; UnlockContentManager never opens a second one while the first is on top.
class UnlockScreen : public SimpleScreen<UnlockScreen> {
 public:
  enum class Mode {
    CampaignBlock,
    CampaignChapter,
    Challenge,
    LeagueMode,
    LeagueSlot,
    WeeklyChallenge,
    RacePass,
    None = 100,  // unlocked without a screen
  };

  struct TitleDescription {
    Mode mode = Mode::None;
    std::string title;  // a text key

    static void Describe(FieldTable& table);
  };

  // `param` is the id of a campaign chapter or tier. `onClose` may be empty; it runs once, before the screen closes.
  static void Open(Mode mode, std::string param, std::function<void()> onClose);
  static bool WasPutOff();  // the player has answered "later" since the last race

  void OnClickGo();
  void OnClickGoLater();

  Routine RepaintAsync() override;
  void HandleBackPressed(OnComplete onComplete) override;  // the same as "later"
  static void Describe(FieldTable& table);

 private:
  UnlockScreenViewModel GetDesc() const;
  static void ExitScreen();

  std::vector<TitleDescription> _titleOptions;  // the last one of a mode counts
  Ref<UnlockScreenView> _view;
};

template <>
struct EnumRange<UnlockScreen::Mode> {
  static constexpr int first = 0, last = 100;
};

}  // namespace zr
