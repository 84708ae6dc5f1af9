/*
 * Fills a template whose dashes and fixed digits stay: only its x letters become random
 * hexadecimal digits.
 */
#include "foundation/text/guid.h"

#include "platform/maths/random.h"

namespace zr {

std::string NewGuid() {
  std::string guid = "xxxxxxxx-xxxx-4xxx-axxx-xxxxxxxxxxxx";
  for (char& letter : guid)
    if (letter == 'x') letter = "0123456789abcdef"[Random::Shared().Range(0, 16)];
  return guid;
}

}  // namespace zr
