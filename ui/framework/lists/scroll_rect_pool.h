#pragma once

#include <functional>
#include <vector>

#include "foundation/objects/canvas_extensions.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/rectangle.h"

namespace zr {

// For long grids: a light holder stands for every entry, and the heavy content goes only to holders that are on screen,
// straight from those that have left it.
template <class T>
class ScrollRectPool {
 public:
  using Callback = std::function<void(Ref<AnchoredRect> holder, Ref<T> content)>;

  void Init(Ref<T> contentProto, Ref<SceneObject> rootObject) {
    contentItemProto = contentProto;
    root = rootObject;
  }
  bool IsInitialized() const { return root && contentItemProto; }

  // `onAttach` moves the content into the holder and paints it.
  void AddHolder(Ref<AnchoredRect> holder, Callback onAttach = {}, Callback onDetach = {}) {
    _holderInfos.push_back({holder, false, {}, std::move(onAttach), std::move(onDetach)});
  }

  // Every frame while the list is shown.
  void Update() {
    for (HolderInfo& info : _holderInfos)
      info.isVisible = info.holder && info.holder->Object().IsActiveInHierarchy() &&
                       CountCornersVisibleFrom(*info.holder) > 0;
    for (size_t i = 0; i < _holderInfos.size(); ++i) {
      if (!_holderInfos[i].isVisible || _holderInfos[i].content) continue;
      Ref<T> content = Allocate();
      _holderInfos[i].content = content;
      if (_holderInfos[i].onAttach) _holderInfos[i].onAttach(_holderInfos[i].holder, content);
    }
  }

  // Takes all content off, without the callback: the holders are about to be built anew.
  void ReleaseContent() {
    for (HolderInfo& info : _holderInfos) info.content = {};
    for (const Ref<T>& item : _contentItems) {
      SetActiveSafe(item, false);
      _contentItemsFrozen.push_back(item);
    }
    _contentItems.clear();
  }

 private:
  struct HolderInfo {
    Ref<AnchoredRect> holder;
    bool isVisible = false;
    Ref<T> content;
    Callback onAttach, onDetach;
  };

  Ref<T> Allocate() {
    for (HolderInfo& info : _holderInfos) {
      if (info.isVisible || !info.content) continue;
      Ref<T> content = std::exchange(info.content, {});
      if (info.onDetach) info.onDetach(info.holder, content);
      return content;
    }
    Ref<T> item;
    while (!item && !_contentItemsFrozen.empty()) {
      item = _contentItemsFrozen.back();
      _contentItemsFrozen.pop_back();
    }
    if (!item) item = Copy(contentItemProto, root);
    item->Object().SetActive(true);
    _contentItems.push_back(item);
    return item;
  }

  Ref<SceneObject> root;
  Ref<T> contentItemProto;
  std::vector<Ref<T>> _contentItems, _contentItemsFrozen;  // in use, and parked
  std::vector<HolderInfo> _holderInfos;
};

}  // namespace zr
