#pragma once

#include <any>
#include <set>
#include <string>
#include <vector>

#include "schema/record.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class LeaderboardsScreenItem;
class ToggleBase;

// The standings of the last league status, by trophies, with the player's own row below them.
class LeaderboardsScreen : public SimpleScreen<LeaderboardsScreen> {
 public:
  // The game server knows one list, which both filters show.
  static constexpr int GlobalFilter = 0, LocalFilter = 0;

  struct LeaderboardPlayer {
    int64_t position = -1;  // from 1; -1 is unknown
    std::string league, name;
    int64_t trophies = 0;
    bool isPlayer = false;
    schema::Bytes profileId;
  };

  void Repaint();
  void OnToggle(bool isOn, const std::any& data);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnHide() override;
  static void Describe(FieldTable& table);

 private:
  LeaderboardsScreenItem& RowAt(size_t index);

  // --- settings ---
  std::vector<Color> _colors;  // of the first places' sticks; the last is for all others
  Color _playerColor;
  Ref<LeaderboardsScreenItem> _boardItem, _resulItem;
  Ref<ToggleBase> _globalToggle, _localToggle;
  std::string _leagueIdStub = "league_0";

  // --- state ---
  int _currentFilter = 0;
  std::vector<Ref<LeaderboardsScreenItem>> _items;
  std::set<std::string> _validLeagueIds;
};

}  // namespace zr
