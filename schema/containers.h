/*
 * Keeps keyed data in vectors, in the order of insertion, and finds entries by hash without
 * sorting by it. Map and Set own the vector and beside it a PositionTable that holds nothing but
 * positions, so a lookup hands the table a hash and a way to compare the entry at a position.
 * Whatever adds, removes or moves entries must bring the table up to date afterwards, as it can't
 * notice by itself. The ValueTypeOf specialisations at the end let code that has just a void
 * pointer read, fill and clear the containers.
 */
#pragma once

#include <bit>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <utility>
#include <vector>

#include "platform/content/fields.h"

namespace zr::schema {
namespace detail {

// Finds entries of a vector by key. Small vectors are searched from the front; larger ones have a table of
// positions (plus one, 0 is a free place), at most half full.
class PositionTable {
 public:
  // Gives the position of the matching entry, or `count` when there is none. The hash only picks
  // where the search starts; `matches` decides, so keys with colliding hashes stay apart.
  template <class Matches>
  size_t Find(size_t hash, size_t count, const Matches& matches) const {
    if (_places.empty()) {
      for (size_t i = 0; i < count; ++i)
        if (matches(i)) return i;
      return count;
    }
    // Stops at the first free place. There is one because the table is at most half full; in a
    // full table the search for a missing key would never end.
    for (size_t place = First(hash); _places[place]; place = Next(place))
      if (matches(_places[place] - 1)) return _places[place] - 1;
    return count;
  }

  // After an entry was added at the end, or with `rebuild` after others have moved.
  template <class HashAt>
  void Update(size_t count, const HashAt& hashAt, bool rebuild = false) {
    // The 17th entry makes a table of bit_ceil(68) = 128 places, which lasts up to 64 entries; the
    // 65th makes one of 512. A rebuild with 16 or fewer entries left empties the table, and
    // searches run from the front again.
    if (rebuild || count > std::max<size_t>(_places.size() / 2, 16)) {
      _places.assign(count > 16 ? std::bit_ceil(count * 4) : 0, 0);
      for (size_t i = 0; i < count && !_places.empty(); ++i) Add(hashAt(i), i);
    } else if (!_places.empty()) {
      Add(hashAt(count - 1), count - 1);
    }
  }

 private:
  // std::hash leaves numbers as they are; the high bits of the product depend on all of them.
  size_t First(size_t hash) const {
    // For 128 places bit_width is 8, and the shift by 57 leaves the top 7 bits: a place from 0 to
    // 127. The table must not be empty here, or the shift would be too wide.
    return hash * 0x9E3779B97F4A7C15u >> (65 - std::bit_width(_places.size()));
  }
  // The size is a power of two, so the mask wraps the last place round to 0.
  size_t Next(size_t place) const { return (place + 1) & (_places.size() - 1); }
  // Doesn't look for an equal key: callers add only what a search has just missed.
  void Add(size_t hash, size_t position) {
    size_t place = First(hash);
    while (_places[place]) place = Next(place);
    _places[place] = static_cast<uint32_t>(position + 1);
  }

  std::vector<uint32_t> _places;
};

}  // namespace detail

// A map that keeps the order in which its keys were first added: bytes on the wire and some rules of the game
// depend on it. A missing key reads as zero.
template <class K, class V>
class Map {
 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<K, V>;

  Map() = default;
  Map(std::initializer_list<value_type> entries) {
    // A repeated key keeps its first place and takes the last value: {a, 1}, {b, 2}, {a, 3}
    // becomes {a, 3}, {b, 2}.
    for (const auto& [key, value] : entries) (*this)[key] = value;
  }

  // Iteration is read-only, because a key changed in place would no longer match its hash in the
  // table.
  auto begin() const { return _entries.begin(); }
  auto end() const { return _entries.end(); }
  size_t size() const { return _entries.size(); }
  bool empty() const { return _entries.empty(); }

  bool contains(const K& key) const { return Find(key) != nullptr; }
  // The pointer holds until an entry is added or erased, since either may move the others.
  const V* Find(const K& key) const {
    size_t at = Position(key);
    return at < size() ? &_entries[at].second : nullptr;
  }
  V* Find(const K& key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
  const V& operator[](const K& key) const {
    static const V zero{};
    const V* found = Find(key);
    return found ? *found : zero;
  }
  // Adds a missing key at the end, even if the caller only reads. The reference is as short-lived
  // as the pointer from Find.
  V& operator[](const K& key) {
    size_t at = Position(key);
    if (at == size()) {
      _entries.emplace_back(key, V{});
      // Must follow the insertion, as the table hashes the new last entry.
      _table.Update(size(), HashAt());
    }
    return _entries[at].second;
  }

  bool erase(const K& key) {
    size_t at = Position(key);
    if (at == size()) return false;
    _entries.erase(_entries.begin() + at);
    // The entries behind the gap have moved down by one, so their stored positions are wrong until
    // the rebuild. This makes erasing linear in the size.
    _table.Update(size(), HashAt(), true);
    return true;
  }
  void clear() { *this = Map(); }

  // The same entries in the same order.
  bool operator==(const Map& other) const { return _entries == other._entries; }

 private:
  size_t Position(const K& key) const {
    return _table.Find(std::hash<K>()(key), size(), [&](size_t i) { return _entries[i].first == key; });
  }
  auto HashAt() const {
    return [this](size_t i) { return std::hash<K>()(_entries[i].first); };
  }

  std::vector<value_type> _entries;
  detail::PositionTable _table;
};

// A set that keeps the order in which its elements were added.
template <class T>
class Set {
 public:
  using value_type = T;

  Set() = default;
  Set(std::initializer_list<T> elements) {
    for (const T& element : elements) insert(element);
  }

  auto begin() const { return _elements.begin(); }
  auto end() const { return _elements.end(); }
  size_t size() const { return _elements.size(); }
  bool empty() const { return _elements.empty(); }
  bool contains(const T& element) const { return Position(element) < size(); }

  // An element that is there already keeps its place.
  bool insert(T element) {  // false when it is there already
    if (contains(element)) return false;
    _elements.push_back(std::move(element));
    _table.Update(size(), HashAt());
    return true;
  }
  bool erase(const T& element) {
    size_t at = Position(element);
    if (at == size()) return false;
    _elements.erase(_elements.begin() + at);
    _table.Update(size(), HashAt(), true);
    return true;
  }
  void clear() { *this = Set(); }

  bool operator==(const Set& other) const { return _elements == other._elements; }

 private:
  size_t Position(const T& element) const {
    return _table.Find(std::hash<T>()(element), size(), [&](size_t i) { return _elements[i] == element; });
  }
  auto HashAt() const {
    return [this](size_t i) { return std::hash<T>()(_elements[i]); };
  }

  std::vector<T> _elements;
  detail::PositionTable _table;
};

}  // namespace zr::schema

namespace zr {

template <class K, class V>
struct ValueTypeOf<schema::Map<K, V>> {
  using Map = schema::Map<K, V>;
  static constexpr KeyedAccess access{[](const void* map) { return static_cast<const Map*>(map)->size(); },
                                      [](const void* map, size_t i) -> const void* {
                                        return &static_cast<const Map*>(map)->begin()[i].first;
                                      },
                                      [](const void* map, size_t i) -> const void* {
                                        return &static_cast<const Map*>(map)->begin()[i].second;
                                      },
                                      [](void* map, const void* key) -> void* {
                                        // Finds or adds the key and gives the address of its
                                        // value, which the next addition may invalidate.
                                        return &(*static_cast<Map*>(map))[*static_cast<const K*>(key)];
                                      },
                                      [](void* map) { static_cast<Map*>(map)->clear(); }};
  static constexpr ValueType value{.kind = ValueKind::Map,
                                   .size = sizeof(Map),
                                   .element = &ValueTypeOf<V>::value,
                                   .key = &ValueTypeOf<K>::value,
                                   .keyed = &access};
};

template <class T>
struct ValueTypeOf<schema::Set<T>> {
  using Set = schema::Set<T>;
  // A set has no separate values, hence the null function. Adding gives back the set itself, as
  // there is no value to fill in.
  static constexpr KeyedAccess access{
      [](const void* set) { return static_cast<const Set*>(set)->size(); },
      [](const void* set, size_t i) -> const void* { return &static_cast<const Set*>(set)->begin()[i]; },
      nullptr,
      [](void* set, const void* element) -> void* {
        static_cast<Set*>(set)->insert(*static_cast<const T*>(element));
        return set;
      },
      [](void* set) { static_cast<Set*>(set)->clear(); }};
  static constexpr ValueType value{
      .kind = ValueKind::Set, .size = sizeof(Set), .element = &ValueTypeOf<T>::value, .keyed = &access};
};

}  // namespace zr
