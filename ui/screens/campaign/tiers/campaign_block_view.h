#pragma once

#include "platform/animation/tween.h"
#include "ui/screens/campaign/tiers/campaign_main_view_model.h"

namespace zr {

class Button;
class CampaignChapterView;
class FormatLabel;
class Image;
class UICarTierLabel;

// One tier of the campaign as a card that opens sideways to show its chapters: ui/campaign/tier_block. A tier without
// chapters is "coming soon" and ignores taps.
class CampaignBlockView : public Component {
 public:
  void Init(OnSelectCampaignTier onSelectChapter, const OnSelectCampaignChapter& onSelectSmallChapter);
  Routine Repaint(CampaignMainScreenViewModel::Block model, bool isOpened);
  void OnClick();

  void Open();
  void Close();
  void SetClosedState();  // at once

  static void Describe(FieldTable& table);

 private:
  void RepaintComingSoon();
  void RepaintCard(const CampaignMainScreenViewModel::Block& model);
  void RepaintChapters(const std::vector<CampaignMainScreenViewModel::Chapter>& chapters);
  void SlideTo(float width);
  void SetWidth(float width);

  // --- settings ---
  std::vector<Ref<CampaignChapterView>> _chapterSmallViews;
  Ref<SceneObject> _smallChaptersHolder;
  Ref<UICarTierLabel> _carTireView;
  Ref<Image> _back, _sectionIcon, _progressBar, _icon;
  Ref<Button> _button;
  Ref<SceneObject> _lockedStateHolder, _unlockedStateHolder, _comingSoonHolder;
  Ref<FormatLabel> _lockedLabel;
  Ref<SceneObject> _notification;
  Ref<Animator> _animator;
  std::string _lockedNotificationText = "Collect {0} stars to unlock this tier";  // a text key
  std::string _lockedBackId = "locked", _comingSoonBackId = "comingsoon";
  float _duration = 1;  // seconds
  // Canvas units. The opened width is that with a chapter in every tile; hidden tiles take their share from it.
  float _openedWidth = 1660, _closedWidth = 440;
  Ease _ease = Ease::InOutQuad;

  // --- state ---
  OnSelectCampaignTier _onSelectChapter;
  int _index = 0;
  bool _isUnlocked = false, _isComingSoon = false;
  int _starsToUnlock = 0;
  size_t _chapterCount = 0;
  Tween _openCloseTween;
};

}  // namespace zr
