#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "foundation/containers/lists.h"
#include "platform/maths/random.h"
#include "schema/find_record.h"
#include "schema/record.h"

// Adding to the lists of records that configuration and profile consist of, and drawing from lists.

namespace zr {

template <class Row>
using Rows = std::vector<std::shared_ptr<Row>>;

template <class Row>
Row& AddRow(schema::Field<Rows<Row>>& rows, std::type_identity_t<Row> row) {
  return *rows.Edit().emplace_back(std::make_shared<Row>(std::move(row)));
}

// The first row whose member has the value; it is added when there is none.
template <class Row, class Member, class Value>
Row& RowFor(schema::Field<Rows<Row>>& rows, Member Row::*member, const Value& value) {
  if (auto found = FindRecord(rows, member, value)) return *found;
  Row& added = AddRow(rows, {});
  added.*member = value;
  return added;
}

// The record under the key; it is added when there is none.
template <class Key, class Row>
Row& EntryFor(schema::Field<schema::Map<Key, std::shared_ptr<Row>>>& entries,
              const std::type_identity_t<Key>& key) {
  std::shared_ptr<Row>& entry = entries.Edit()[key];
  if (!entry) entry = std::make_shared<Row>();
  return *entry;
}

// The list must not be empty.
template <class T>
T DrawOne(const std::vector<T>& list, Random& random) {
  return list[size_t(random.Range(0, int(list.size())))];
}

// Up to `count` different elements in random order.
template <class T>
std::vector<T> DrawSome(std::vector<T> from, int count, Random& random) {
  size_t drawn = std::min(from.size(), size_t(std::max(count, 0)));
  for (size_t i = 0; i < drawn; i++) std::swap(from[i], from[size_t(random.Range(int(i), int(from.size())))]);
  from.resize(drawn);
  return from;
}

// An index by its weight. The list must not be empty.
inline size_t DrawIndex(const std::vector<double>& weights, Random& random) {
  double total = 0;
  for (double weight : weights) total += weight;
  double rest = total * random.Bits() / (double(UINT32_MAX) + 1);
  for (size_t i = 0; i + 1 < weights.size(); i++)
    if ((rest -= weights[i]) < 0) return i;
  return weights.size() - 1;
}

// A row by its field `probability`. The list must not be empty.
template <class Row>
const Row& DrawByProbability(const Rows<Row>& rows, Random& random) {
  std::vector<double> weights;
  for (const auto& row : rows) weights.push_back(row->probability);
  return *rows.at(DrawIndex(weights, random));
}

}  // namespace zr
