#pragma once

#include <string>
#include <vector>

namespace zr {

// Fails the test unless the file lists exactly these names, one a line, in any order. Lines that begin with # are
// comments. For lists of what is still to be done: nothing can be forgotten, and nothing stays listed when it is done.
void ExpectListed(const std::vector<std::string>& names, const std::string& file);

}  // namespace zr
