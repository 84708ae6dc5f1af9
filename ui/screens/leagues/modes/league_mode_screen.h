#pragma once

#include <string>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "schema/enumerations/events.h"
#include "ui/framework/popups/warning_popup.h"

namespace zr {

class LeagueModeView;
struct RaceEvent;

// The choice of a league slot, with one tile for each. A tap on a tile collects its reward if it has one, and otherwise
// leads on to the league screen.
class LeagueModeScreen : public SimpleScreen<LeagueModeScreen> {
 public:
  enum class LockReason { None, NotEnoughCups, SingleplayerWithTeam };

  struct ModeSlotDesc {
    int index = 0;  // the slot's number, from 1
    std::string title;
    std::string customIcon, defaultIcon;  // the first may be empty
    std::string trackInfoText;
    TimeSpan validUntil{};  // left until the slot rotates
    schema::TRaceGoalType raceGoalType = {};
    LockReason locked = LockReason::None;
    std::string lockMessage;
    bool haveReward = false, teamMode = false;

    bool IsUnlocked() const { return locked == LockReason::None; }
  };
  struct Desc {
    std::vector<ModeSlotDesc> slots;
  };

  static void Open();

  void Repaint();
  Routine RepaintAsync() override;
  Desc GetDescription() const;
  static ModeSlotDesc GetUnlockedLeagueSlotDesc(int slot, const RaceEvent& race);  // without lock or reward
  static LockReason GetLockReasonFor(int slot);
  std::string GetLockMessage(LockReason reason, int slot) const;
  void OnPress(const ModeSlotDesc& desc);
  static void SelectMode(const ModeSlotDesc& desc);

  using SimpleScreen::OnShow;
  void OnShow() override { Repaint(); }
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Routine RepaintTiles();

  Routine _painting;

  // --- settings; the texts are keys ---
  std::vector<Ref<LeagueModeView>> view;
  std::string notEnoughCupsString = "Unlocks at {0} trophies";
  std::string cannotRunSignleplayerModeWithTeamString = "Not for parties";
  WarningPopup::Desc cannotPlayInSingle{.message = "A party can only enter team races"};
};

}  // namespace zr
