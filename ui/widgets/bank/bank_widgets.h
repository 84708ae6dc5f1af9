#pragma once

#include <string>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"
#include "ui/framework/lists/base_list_ui.h"

namespace zr {

class Animator;
class Image;
class Label;

// A pack of currency with its amount.
class BankPackCard : public Component {
 public:
  int amount = 0;
  schema::TCashType currency = schema::TCashType::Coin;
  Ref<Label> amountLabel;

  void OnAdded() const;  // one more of the currency has arrived in the displayed balance
  void OnCreated() override;
  static void Describe(FieldTable& table);
};

// Keeps a flag of an animator at the state of the toggle beside it.
class BankSectionChange : public Component {
 public:
  Ref<Animator> animator;
  std::string animName;

  void OnCreated() override;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnChanged(bool value) const;
};

struct DropItemPreviewData {
  enum class ViewType { WithCount, WithoutCoun };

  std::string dropItemId;
  int count = 0;
  ViewType viewType = ViewType::WithCount;
  bool isReceived = false;
};

// The icon and the count of a reward item.
class DropItemPreview : public Component, public IBaseListUIItem<DropItemPreviewData> {
 public:
  Ref<Image> image, receivedImage;  // the second may be unset, like the count
  Ref<Label> countText;
  std::string countTextFormat = "x{0}";

  SceneObject& ItemObject() override { return Object(); }
  void Setup(const DropItemPreviewData& data, int index) override;
  static void Describe(FieldTable& table);
};

class DropItemPreviewList : public BaseListUI<DropItemPreviewData> {};

}  // namespace zr
