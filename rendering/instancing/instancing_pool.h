#pragma once

#include <deque>
#include <functional>
#include <ranges>

namespace zr {

// Things that are handed out in the same order in every frame. It always holds some more than it has ever handed out,
// and its elements stay at their addresses.
template <class T>
class InstancingPool {
 public:
  InstancingPool(std::function<T()> make, size_t inAdvance) : _make(std::move(make)), _inAdvance(inAdvance) {
    Fill();
  }

  T& Get() {
    ++_pointer;
    Fill();
    return _elements[_pointer - 1];
  }
  void Reset() { _pointer = 0; }

  std::deque<T>& All() { return _elements; }
  auto Rest() { return _elements | std::views::drop(_pointer); }  // not handed out since the last reset

 private:
  void Fill() {
    while (_elements.size() < _pointer + _inAdvance) _elements.push_back(_make());
  }

  std::function<T()> _make;
  size_t _inAdvance;
  std::deque<T> _elements;
  size_t _pointer = 0;
};

}  // namespace zr
