#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/localization/label_localizator.h"
#include "meta/upgrades/upgrade_part_type.h"
#include "platform/controls/button.h"
#include "ui/framework/lists/ui_pool.h"

namespace zr {

class CommonTooltipView;
class UIResourcesSettings;
struct DropRewardItemData;
struct RewardItemUVPData;

// Tells the tooltip, if there is one, which item it describes.
void SetTooltipSafe(Ref<CommonTooltipView> tooltip, const std::string& item, int count = 1);
// Counts up for a second, during which the label is a little larger. Does nothing without the label.
void AnimateCountLabel(Ref<Label> label, int from, int to, std::function<void(int)> setCount);

// What the displays of one resource share: its count, its name and its tooltip. A colour is "#RRGGBB", or empty.
class UICountedResource : public Component {
 public:
  void SetCountText(int count, const std::string& hexColor = {});
  void SetCountText(const std::string& text, const std::string& hexColor = {});
  void SetTextColor(const Color& color);
  void AnimateCounter(int from, int to, const std::string& hexColor = {});

  Ref<Label> CountLabel() const { return _countLabel; }
  void SetFormatLabel(Ref<FormatLabel> label) { _formatLabel = label; }
  void SetDescLabel(Ref<FormatLabel> label) { _descLabel = label; }
  static void Describe(FieldTable& table);

 protected:
  void SetDescription(const std::string& item);

  Ref<CommonTooltipView> _resourceTooltip;

 private:
  Ref<Label> _countLabel;
  Ref<FormatLabel> _formatLabel, _descLabel;  // of the count, and of the name
};

// An amount of a currency. The more it is, the bigger the heap in the picture.
class UIIconCurrency : public UICountedResource {
 public:
  void Set(const std::string& currency, int count, float alpha = 1);
  void Set(const std::string& item);
  void Set(const DropRewardItemData& drop);
  void Set(const RewardItemUVPData& parts);
  void SetIcon(const std::string& currency, int count, float alpha = 1);
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
};

// An upgrade material, a blueprint or a tool.
class UIResourcesIcon : public UICountedResource {
 public:
  void SetIcon(const std::string& partId);  // without pictures for any other id
  void Repaint(const std::string& partId, int count);
  void Repaint(const std::string& item);
  static void Describe(FieldTable& table);

 private:
  bool SetupIcon(const std::string& partId);

  std::shared_ptr<UIResourcesSettings> _settings;
  Ref<Image> _frameIcon, _mainIcon;  // its grade, and its class or tier
};

class UIIconLootbox : public Component {
 public:
  void Set(const std::string& boxId, float alpha = 1, bool commonVehicleBox = true);

  void OnDisabled() override { _isActive = false; }
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;
  Ref<CommonTooltipView> _resourceTooltip;
  bool _isActive = false;  // the icon that is on its way may still be shown
};

// One thing for each of the three kinds of upgrade material.
template <class T>
T ByMaterialKind(UpgradePartType type, T classMaterial, T blueprint, T tool) {
  switch (type) {
    case UpgradePartType::ClassMaterial: return classMaterial;
    case UpgradePartType::TierBlueprint: return blueprint;
    case UpgradePartType::Tool: return tool;
    default: return {};
  }
}

// Shows whichever of a currency, a material, a blueprint or a tool an id names, with a label and a button.
class UIUniversalResourceIcon : public Component {
 public:
  // That many copies of this one, beside it. It hides itself.
  std::vector<Ref<UIUniversalResourceIcon>> GetIcons(int count);
  void SetIcon(const std::string& id, int count, std::function<void()> onClick,
               const std::vector<std::string>& labelValues);
  static void Describe(FieldTable& table);

 private:
  Ref<UIIconCurrency> _iconCurrency;
  Ref<UIResourcesIcon> _iconClassMaterial, _iconTierBlueprint, _iconTool;
  Ref<FormatLabel> _label;
  Ref<Button> _button;
  UIPool<UIUniversalResourceIcon> _pool;
};

}  // namespace zr
