#pragma once

#include <memory>
#include <vector>

namespace zr {

// Searches in a list of schema records. `member` is one of the record's fields.
//
//   std::shared_ptr<schema::TOffer> offer = FindRecord(prefabs.offers, &schema::TOffer::id, id);

// The first record whose field has the value; null when there is none.
template <class List, class Record, class Member, class Value>
std::shared_ptr<Record> FindRecord(const List& list, Member Record::*member, const Value& value) {
  for (const std::shared_ptr<Record>& record : list)
    if (record && (*record).*member == value) return record;
  return nullptr;
}

// All records whose field has the value, in the order of the list.
template <class List, class Record, class Member, class Value>
std::vector<std::shared_ptr<Record>> FindRecords(const List& list, Member Record::*member,
                                                 const Value& value) {
  std::vector<std::shared_ptr<Record>> found;
  for (const std::shared_ptr<Record>& record : list)
    if (record && (*record).*member == value) found.push_back(record);
  return found;
}

// The last record whose field has the value; null when there is none.
template <class List, class Record, class Member, class Value>
std::shared_ptr<Record> FindLastRecord(const List& list, Member Record::*member, const Value& value) {
  std::vector<std::shared_ptr<Record>> found = FindRecords(list, member, value);
  return found.empty() ? nullptr : found.back();
}

}  // namespace zr
