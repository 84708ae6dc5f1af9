#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class Image;

// The emblem of a campaign tier's difficulty: ui/campaign/complexity.
class UICampaignComplexityLabel : public Component {
 public:
  void SetIcon(const std::string& iconName);  // an empty name changes nothing

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _image;
};

}  // namespace zr
