#pragma once

#include <string>
#include <vector>

#include "foundation/localization/label_localizator.h"
#include "schema/enumerations/common.h"
#include "ui/framework/lists/ui_pool.h"

namespace zr {

class OwnedCar;

// What a tooltip of numbers says: titled blocks of lines with one value each.
struct TooltipViewModel {
  struct ItemViewModel {
    std::string itemDesc;
    float value = 0;
    Color valueColor;
    bool percent = false;  // "%" follows the number
    int sign = 0;          // above 0, "+" stands before the number
    int arrowsDelta = 0;   // the number of change arrows, negative for a fall
    std::string format;    // a number form of Format, such as "0.0"; empty for the shortest exact one

    std::string ValueText() const;
  };
  struct BlockViewModel {
    std::string title;
    std::vector<ItemViewModel> items;
  };

  std::vector<BlockViewModel> blocks;

  TooltipViewModel& AppendTitle(std::string title);
  // Adds the line to the last block. A line whose value is about 0 is left out.
  TooltipViewModel& AppendValue(ItemViewModel item);
};

class TooltipTitleItemView : public Component {
 public:
  void Repaint(const std::string& title) { _descLabel->SetText(title); }
  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _descLabel;
};

class TooltipItemView : public Component {
 public:
  void Repaint(const TooltipViewModel::ItemViewModel& item, const Color& positive, const Color& negative);
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _descLabel;
  Ref<FormatLabel> _valueLabel;
  std::vector<Ref<Image>> _arrows;
};

// Explains how a car's rank is made up. Every call draws the tooltip anew.
class TooltipRankView : public Component {
 public:
  struct Ranks {
    int current = 0, max = 0;
    int bonus = 0;      // for the class that the race asks for
    int delta = 0;      // the same in arrows
    int add = 0;        // the gain of the next upgrade
    int collector = 0;  // the collection bonus
  };

  void SetDefaultRank(const Ranks& ranks) { Repaint(GetDefaultViewModel(ranks)); }
  void SetDefaultRank(const OwnedCar& car, schema::CarClass neededClass, int delta, int add, int collector);
  // `starsEffect` is in per cent of all parameters.
  void SetRankWithStars(const Ranks& ranks, float starsEffect, bool nextStar);

  TooltipViewModel GetDefaultViewModel(const Ranks& ranks) const;
  void Repaint(const TooltipViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<TooltipItemView> _itemPrefab;
  Ref<TooltipTitleItemView> _titlePrefab;
  Color _positiveBonusColor{0.35f, 0.9f, 0.3f, 1}, _negativeBonusColor{0.95f, 0.25f, 0.25f, 1};
  // Keys of the text table.
  std::string _txtRankinfo = "Rank", _txtCurrent = "Current", _txtMax = "Maximum";
  std::string _txtTrackCompetence = "Track competence", _txtCollectionBonus = "Collection bonus";
  std::string _txtUpgrade = "Next upgrade", _txtAllParameters = "All parameters";
  std::string _txtStarEffect = "Star effect", _txtNextStarEffect = "Next star effect";

  UIPool<TooltipItemView> _items;
  UIPool<TooltipTitleItemView> _titles;
};

}  // namespace zr
