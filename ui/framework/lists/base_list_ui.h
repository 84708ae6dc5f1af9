#pragma once

#include <algorithm>
#include <vector>

#include "platform/canvas/layout.h"
#include "platform/scene/object.h"

namespace zr {

// An item of a BaseListUI. Implemented by a component.
template <class TData>
class IBaseListUIItem {
 public:
  virtual ~IBaseListUIItem() = default;
  virtual SceneObject& ItemObject() = 0;
  virtual void Setup(const TData& data, int index) = 0;
};

// Shows one item for each element of a list, copying the first item of its template as often as needed. Items that are
// too many are hidden.
template <class TData>
class BaseListUI : public Component {
 public:
  using Item = IBaseListUIItem<TData>;
  static void Describe(FieldTable& table) {
    table.Field("childRoot", &BaseListUI::childRoot, "here");
    table.Field("prototype", &BaseListUI::prototype, "none");
  }

  bool Inited() const { return _inited; }

  void Setup(const std::vector<TData>& data) {
    Init();
    int count = static_cast<int>(std::max(data.size(), children.size()));
    for (int i = 0; i < count; ++i) {
      Ref<Item> item = GetChild(i);
      bool shown = i < static_cast<int>(data.size());
      if (shown) item->Setup(data[i], i);
      item->ItemObject().SetActive(shown);
    }
    for (Ref<SceneObject> object : {Ref<SceneObject>(Object()), childRoot})
      if (Ref<AnchoredRect> rect = object ? object->Get<AnchoredRect>() : Ref<AnchoredRect>())
        LayoutGroup::Rebuild(*rect);
  }

  Ref<Item> GetChild(int index) {
    Init();
    if (index < static_cast<int>(children.size())) return children[index];
    Ref<SceneObject> copy = Copy(prototype, childRoot);
    copy->name = prototype->name;
    copy->SetActive(true);
    children.push_back(copy->template Get<Item>());
    return children.back();
  }

  std::vector<Ref<SceneObject>> GetCurrentItems() const {
    std::vector<Ref<SceneObject>> shown;
    for (const Ref<Item>& item : children)
      if (item->ItemObject().IsActive()) shown.push_back(item->ItemObject());
    return shown;
  }

  void OnCreated() override { Init(); }

 private:
  // Also from the first use: a screen may be painted before its components are created.
  void Init() {
    if (_inited) return;
    if (!childRoot) childRoot = this->Object();
    for (Ref<Item> item : this->Object().template GetAllInChildren<Item>(true)) {
      if (!prototype) {
        prototype = item->ItemObject();
        prototype->name = "prototype";
        prototype->SetActive(false);
      } else if (prototype.Get() != &item->ItemObject()) {
        children.push_back(item);
      }
    }
    _inited = prototype != nullptr;
  }

  Ref<SceneObject> childRoot;
  Ref<SceneObject> prototype;
  std::vector<Ref<Item>> children;
  bool _inited = false;
};

}  // namespace zr
