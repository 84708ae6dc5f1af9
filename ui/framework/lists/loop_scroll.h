#pragma once

#include <any>
#include <stdexcept>
#include <string>
#include <vector>

#include "foundation/pools/scene_object_pool.h"
#include "platform/canvas/layout.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/scroll_view.h"

namespace zr {

// Tells a recycling list what its cells show and, if it wants to, how large they are.
class LoopScrollDataProvider : public Component {
 public:
  virtual std::any GetDataObject(int index) = 0;
  virtual bool IsHeightProvider() const { return false; }
  virtual bool IsWidthProvider() const { return false; }
  virtual float GetHeight(int) const { throw std::logic_error("This list has no heights of its own"); }
  virtual float GetWidth(int) const { throw std::logic_error("This list has no widths of its own"); }
};

template <class T>
class LoopScrollDataProviderOf : public LoopScrollDataProvider {
 public:
  std::any GetDataObject(int index) override { return GetData(index); }
  virtual T GetData(int index) = 0;
};

// A cell. The list hands it over to the pool when it leaves the screen.
class LoopScrollItem : public PoolObject {
 public:
  virtual void ScrollCellIndex(int index, const std::any& data) = 0;

  void Activate() override { Object().SetActive(true); }
  void Deactivate() override { Object().SetActive(false); }
  bool IsActive() const override { return Object().IsActive(); }
};

template <class T>
struct LoopScrollData {
  int index = 0;
  T data{};
};

template <class T>
class LoopScrollItemOf : public LoopScrollItem {
 public:
  virtual void ScrollCellIndex(const LoopScrollData<T>& data) = 0;
  void ScrollCellIndex(int index, const std::any& data) override {
    ScrollCellIndex(LoopScrollData<T>{index, std::any_cast<T>(data)});
  }
};

// A list of any length that has only the cells on screen. Cells come from the scene's pool; without a provider they get
// their index as text.
class LoopScrollList : public Component {
 public:
  static void Describe(FieldTable& table);

  Ref<LoopScrollItem> cell;  // the template
  Ref<LoopScrollDataProvider> provider;
  int totalCount = 0;
  float spacing = 0;  // canvas units

  void RefillCells();  // after the data has changed
  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  struct Shown {
    int index;
    Ref<LoopScrollItem> item;
  };
  float LengthOf(int index) const;
  void Release(const Shown& shown);

  std::vector<Shown> _shown;
  std::vector<float> _starts;  // of each cell along the list, and the end of the last
  int _counted = -1;
};

// --- for trying lists out ---

class LoopScrollDataDemoProvider : public LoopScrollDataProviderOf<std::string> {
 public:
  static void Describe(FieldTable&) {}
  std::string GetData(int index) override;
};

class LoopScrollHeightDataDemoProvider : public LoopScrollDataProviderOf<std::string> {
 public:
  static void Describe(FieldTable&) {}
  std::string GetData(int index) override;
  bool IsHeightProvider() const override { return true; }
  float GetHeight(int index) const override;  // -1 for cells that nobody has asked for yet
};

class ScrollIndexHeightCallback : public LoopScrollItemOf<std::string> {
 public:
  static void Describe(FieldTable& table);
  void ScrollCellIndex(const LoopScrollData<std::string>& data) override;

 private:
  Ref<Label> text;
  Ref<LayoutElement> element;
  Ref<LoopScrollHeightDataDemoProvider> heights;
};

}  // namespace zr
