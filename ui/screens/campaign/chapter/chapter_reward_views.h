#pragma once

#include <functional>
#include <string>

#include "ui/screens/campaign/chapter/campaign_chapter_view_model.h"

// The heading of the chapter's map and the cells of its rewards. CampaignRewardSequence claims them, and a tap
// on one for stars that was left has it ask again.
namespace zr {

class Image;
class Label;
class UICampaignComplexityLabel;
class UICarCardHolder;
class UICarClassIcon;
class UICarSkinHolder;
class UICurrencyCardHolder;
class UIRewardCarPart;
class UIRewardCurrency;
struct RewardItemCarData;
struct RewardItemData;

class ChapterInfoView : public Component {
 public:
  void Repaint(const CampaignChapterScreenViewModel::ChapterInfo& model);

  static void Describe(FieldTable& table);

 private:
  void SetBackgroundIcon(const std::string& iconName);
  void RepaintProgress(int percent);

  Ref<UICampaignComplexityLabel> _tierComplexity;
  Ref<UICarClassIcon> _carClassIcon;
  Ref<Label> _chapterLabel, _tierProgressNumber;
  Ref<Image> _tierProgressImage, _background;
};

// One of the three rewards for stars, at the end of its segment of the bar.
class ChapterStarRewardView : public Component {
 public:
  using Model = CampaignChapterScreenViewModel::StarRewardProgress;

  void Init(std::function<void()> onSelect);  // a tap while it can be claimed
  void Repaint(const Model& model, const Color& readyColor, const Color& defaultColor);

  static void Describe(FieldTable& table);

 private:
  void RepaintReward(const Model& model);
  void DeactivateRewardHolders();
  template <class Cell>
  static void RepaintCurrencyOrParts(Cell& cell, const Model& model);
  void RepaintSkin(const Model& model);

  Ref<UIRewardCurrency> _currency;
  Ref<UIRewardCarPart> _carParts;
  Ref<UICarSkinHolder> _skin;
  Ref<Image> _progressImage;
  Ref<Label> _targetLabel;
};

// The reward for all hidden objects or all tricks, with its counter.
class ChapterProgressRewardView : public Component {
 public:
  void Repaint(const CampaignChapterScreenViewModel::RewardProgress& model, const std::string& countFormat);

  static void Describe(FieldTable& table);

 private:
  Ref<Component> GetActiveReward(const ItemList& rewards) const;  // the cell for the first; may be null

  Ref<UIRewardCurrency> _currency;
  Ref<UIRewardCarPart> _carParts;
  Ref<Label> _progressLabel;
};

class ChapterCompletedRewardView : public Component {
 public:
  void Repaint(const CampaignChapterScreenViewModel::ChapterCompletedReward& model);

  static void Describe(FieldTable& table);

 private:
  void DeactivateAll();
  void RepaintCurrency(const RewardItemData& currency, bool isClaimed);
  void RepaintCar(const RewardItemCarData& car, bool isClaimed);

  Ref<UICarCardHolder> _carHolder;
  Ref<UICurrencyCardHolder> _currencyHolder;
  Ref<UICarSkinHolder> _skinHolder;
};

}  // namespace zr
