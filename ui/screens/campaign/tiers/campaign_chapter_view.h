/*
 * Declares the tile that CampaignBlockView fills with one chapter. Init comes first to supply the
 * tap callback, and each Repaint then replaces the state that OnClick reads.
 */
#pragma once

#include "platform/animation/tween.h"
#include "ui/screens/campaign/tiers/campaign_main_view_model.h"

namespace zr {

class Button;
class Image;
class Label;
class UICarClassIcon;
class UIGrayscale;

// A chapter's tile with its class and what the player has gathered in it: ui/campaign/chapter_tile.
class CampaignChapterView : public Component {
 public:
  void Init(OnSelectCampaignChapter onSelectSmallChapter);
  Routine Repaint(CampaignMainScreenViewModel::Chapter model);
  void OnClick();

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<UICarClassIcon> _carClassIcon;
  Ref<Image> _back;
  Ref<Label> _titleLabel, _starsLabel, _hiddenObjectLabel, _tricksLabel;
  Ref<UIGrayscale> _grayscale;
  Ref<Button> _button;
  Ref<SceneObject> _unlockVfx, _statisticHolder, _lockMark, _notification;
  float _grayscaleOffDuration = 1;  // seconds
  // {0} is the count reached, {1} the highest possible.
  std::string _countStarsText = "{0}/{1}", _countTricksText = "{0}/{1}", _countHiddenObjectText = "{0}/{1}";
  // Text keys.
  std::string _titleText = "Chapter {0}";
  // Used for Tier1 only: {0} is the car class, {1} the chapter number.
  std::string _lockedText = "Finish the chapter before it to unlock the {0} races of chapter {1}";
  std::string _lockedNextText = "Finish the chapter before it to unlock chapter {0}";

  // --- state ---
  OnSelectCampaignChapter _onSelectSmallChapter;
  std::string _id;
  bool _unlocked = false;
  schema::CarClass _chapterCarClass = schema::CarClass::None;
  int _chapterNum = 0;
  // Decides which of the two locked texts a tap sends.
  schema::CarTier _carTier = schema::CarTier::None;
  // Kept so that the next Repaint can stop a fade still running.
  Tween _grayscaleOff;
};

}  // namespace zr
