#pragma once

#include <memory>
#include <vector>

#include "schema/record.h"

namespace zr {

// The first record of a list whose field has the value; none when there is none.
//
//   if (auto tier = FindRow(prefabs.campaignTiers, &schema::TCampaignTier::id, id)) ...
template <class Rows, class Row, class Column, class Value>
std::shared_ptr<Row> FindRow(const Rows& rows, schema::Field<Column> Row::*column, const Value& value) {
  const Column& wanted = value;
  for (const std::shared_ptr<Row>& row : rows)
    if (*((*row).*column) == wanted) return row;
  return nullptr;
}

}  // namespace zr
