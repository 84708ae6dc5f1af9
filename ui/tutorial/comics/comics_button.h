#pragma once

#include "meta/tutorial/tutorial_block_type.h"
#include "platform/scene/object.h"
#include "ui/tutorial/comics/comics_type.h"

namespace zr {

class Button;
class CanvasGroup;

// Shows a comic again. It is invisible until the lesson to which the comic belongs is over.
class DynamicTutorialComicsButton : public Component {
 public:
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  DynamicTutorialBlockType _blockType = DynamicTutorialBlockType::None;
  DynamicTutorialComicsType _comicsType = DynamicTutorialComicsType::None;
  Ref<CanvasGroup> _canvasGroup;
  Ref<Button> _btn;
};

}  // namespace zr
