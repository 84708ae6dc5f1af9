#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/format.h"
#include "platform/maths/random.h"

// List operations that the standard library lacks or needs more words for.

namespace zr {

// The element, or `otherwise` when the index is out of range.
template <class T>
T At(const std::vector<T>& list, int index, T otherwise = T()) {
  return index >= 0 && static_cast<size_t>(index) < list.size() ? list[static_cast<size_t>(index)]
                                                                : otherwise;
}
// A default value for an empty list.
template <class T>
T AtRandom(const std::vector<T>& list) {
  return At(list, Random::Shared().Range(0, static_cast<int>(list.size())));
}
template <class T>
bool Contains(const std::vector<T>& list, const T& value) {
  return std::ranges::find(list, value) != list.end();
}
// False when the list contains the value already.
template <class T>
bool AddOnce(std::vector<T>& list, const T& value) {
  if (Contains(list, value)) return false;
  list.push_back(value);
  return true;
}
// Finds the first entry whose member equals the value, or returns null.
//
//   if (const Item* coin = FindEntry(items, &Item::name, "coin")) ...
template <class Entry, class Member, class Value>
const Entry* FindEntry(const std::vector<Entry>& list, Member Entry::*member, const Value& value) {
  auto found = std::ranges::find_if(list, [&](const Entry& entry) { return entry.*member == value; });
  return found == list.end() ? nullptr : &*found;
}

template <class T>
std::string Join(const std::vector<T>& list, std::string_view separator) {
  std::string text;
  for (size_t i = 0; i < list.size(); i++) {
    if (i > 0) text += separator;
    text += Format("{0}", list[i]);
  }
  return text;
}

// A stable sort that returns whether anything moved. The standings use that to notice a change.
template <class T, class Less = std::less<>>
bool InsertionStableSort(std::vector<T>& list, Less less = {}) {
  if (std::ranges::is_sorted(list, less)) return false;
  std::ranges::stable_sort(list, less);
  return true;
}

}  // namespace zr
