/*
 * Compares the names with the lines of a file as sets, and adds a failure for each difference in
 * either direction without stopping the test.
 */
#include "testing/name_list.h"

#include <gtest/gtest.h>

#include <fstream>
#include <set>

namespace zr {

void ExpectListed(const std::vector<std::string>& names, const std::string& file) {
  std::set<std::string> listed;
  std::ifstream in(file);
  for (std::string line; std::getline(in, line);)
    if (!line.empty() && !line.starts_with('#')) listed.insert(line);

  // The set drops repeated names, whose second erase would otherwise count as missing.
  for (const std::string& name : std::set(names.begin(), names.end()))
    if (!listed.erase(name)) ADD_FAILURE() << "Not in " << file << ": " << name;
  for (const std::string& name : listed) ADD_FAILURE() << "To be taken out of " << file << ": " << name;
}

}  // namespace zr
