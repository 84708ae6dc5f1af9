#pragma once

#include <memory>
#include <string>
#include <vector>

#include "schema/enumerations/common.h"
#include "schema/types/friends.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/profile/collector_level_labels.h"

namespace zr {

class Button;
class CarRankView;
class Image;
class Label;
class UICarClassIcon;
class UICarSlot;
class UIStarsView;

// Another player's helmet, name, trophies, records and collector level.
class FriendProfileInfo : public CollectorLevelLabels {
 public:
  void Repaint(const schema::TProfilePreview& profile);
  void SetCollectorLevel(const schema::TProfilePreview& profile);

  static void Describe(FieldTable& table);

 private:
  Ref<Image> avatar;
  Ref<Label> playerNameLabel, trophyLabel;
  Ref<Label> maxTrophiesLabel, maxMVPLabel, leaguesWinsLabel, carsUnlockedLabel;
  std::string trophyLabelTemplate = "{0}";
};

// One of that player's cars.
class FriendProfileCarListItem : public Component {
 public:
  void Repaint(const schema::TPlayerModelInfo& car, int bonusRankGain);

  static void Describe(FieldTable& table);

 private:
  Ref<UICarClassIcon> _carClassWidget;
  Ref<UICarSlot> _carView;
  Ref<CarRankView> _carRank;
  Ref<UIStarsView> _carStars;
};

// Another player's public profile and cars, with the button that asks a stranger for friendship or removes a friend.
class FriendProfilePopup : public SimpleScreen<FriendProfilePopup> {
 public:
  static void Open(const schema::Bytes& profileId);                    // once the game server has answered
  static void Open(std::shared_ptr<schema::TProfilePreview> preview);  // nothing opens without one

  void Repaint();
  int GetOverallBonusCarRankGain(schema::CarModel model) const;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void SetupCarList();
  void ClearCarList();
  void RemoveFriend();
  void AddFriend();

  Ref<Button> closeArea, closeButton, removeButton, addButton;
  std::string removeButtonDesc, addButtonDesc;  // localisation keys
  Ref<Label> descLabel;
  Ref<FriendProfileInfo> profileInfo;
  Ref<SceneObject> carListContent;
  Ref<FriendProfileCarListItem> carProto;

  std::vector<Ref<FriendProfileCarListItem>> cars;
  std::shared_ptr<schema::TProfilePreview> profile;
};

}  // namespace zr
