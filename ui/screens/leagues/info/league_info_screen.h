#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/pools/scene_object_pool.h"
#include "schema/enumerations/common.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/leagues/info/occlusion_scroll_loader.h"

namespace zr {

class Button;
class Image;
class Label;
class Sprite;
class UICarIcon;

// A car on a page of the league info.
class LeagueScreenContentItem : public PoolObject {
 public:
  void Repaint(schema::CarBaseId car, const std::string& name);

  void Activate() override { Object().SetActive(true); }
  void Deactivate() override;  // also gives it back to the pool
  bool IsActive() const override { return Object().IsActive(); }
  static void Describe(FieldTable& table);

 private:
  Ref<UICarIcon> _image;
  Ref<Label> _nameLabel;
  Ref<Button> _button;
};

// One league with its trophies and its cars: a row for each model, with those of its skins that have a name of their own.
class LeagueInfoScrollItem : public OcclusionScrollContentAbstract {
 public:
  using Cars = std::vector<schema::CarBaseId>;

  struct RarityComparer {
    bool operator()(schema::CarBaseId a, schema::CarBaseId b) const;  // the common ones first
  };

  void Init(int scrollIndex) override;
  void Repaint(int leagueIndex);
  static std::vector<Cars> GetCarsSorted(int leagueIndex);

  void AddItems(const Cars& skins);                               // one row
  void AddItem(schema::CarBaseId car, const std::string& title);  // to the last row
  void OnIconLoaded(const std::shared_ptr<Sprite>& icon);

  void OnCreated() override { _cellPrototype->SetActive(false); }
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<ScrollView> _scrollRect;
  Ref<Label> _leagueName, _leagueScore;
  Ref<SceneObject> _stageText, _stageCounter;  // leagues have no stages
  std::shared_ptr<Sprite> _defaultCarSprite;   // without effect: each car has its own
  Ref<Image> _leagueIcon;
  Ref<LeagueScreenContentItem> _itemPrefab;
  Ref<SceneObject> _itemContainer, _cellPrototype;

  // --- state ---
  std::vector<Ref<LeagueScreenContentItem>> _itemsAttached;
  std::vector<Ref<SceneObject>> _cellsAttached;
};

// All leagues, a page each.
class LeagueInfoScreen : public SimpleScreen<LeagueInfoScreen> {
 public:
  static void Show(int index);  // counted from the highest league

  using SimpleScreen::OnShow;
  void OnShow() override;
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  Ref<OcclusionScrollLoader> _scrollLoader;
};

}  // namespace zr
