#pragma once

#include <string>
#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Image;
class Label;

// The standings as the position list shows them: racers with the same score share a row.
class UIParticipantGroupList {
 public:
  struct Group {
    int score = 0;
    int position = 0;  // the worst of its members
    int count = 0;
    std::string name;  // of its first member
    bool isPlayerGroup = false;
  };
  struct Row {
    const Group* group = nullptr;
    bool isExpulsionCandidate = false;
  };

  void Add(const std::string& name, bool isPlayer, int position, int score);

  // At most four: the player's group with its neighbours, and the last group, which is the candidate for expulsion.
  std::vector<Row> Rows() const;

 private:
  std::vector<Group> _groups;  // the highest score first
};

class HUDPositionListItem : public Component {
 public:
  enum class State { DefaultOdd, Expulsion, Player, PlayerExpulsion, DefaultEven };
  struct Settings {
    State state = State::DefaultOdd;
    Color bkgColor, positionColor, bkgNewColor;
    static void Describe(FieldTable& table);
  };

  Ref<Label> playerName, playerPosition;
  Ref<Image> bkgImg, positionImg, bkgNewImage;
  std::vector<Settings> settings;
  std::string playerText = "You", playerMultipleFormat = "{0} players";  // keys

  void RepaintInstant(const UIParticipantGroupList::Row& row, int screenOrder) const;

  static void Describe(FieldTable& table);
};

// A short window of the standings around the player.
class HUDPositionList : public Component {
 public:
  std::vector<Ref<HUDPositionListItem>> items;  // from the top

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static UIParticipantGroupList BuildGroups();

  bool _updateGroups = true;
};

}  // namespace zr
