#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zr {

// The hint of a field that refers to an interface object: words with commas between them. template_builder.h lists
// what they mean. The hint's text has to outlive this object.
class FieldHint {
 public:
  explicit FieldHint(std::string_view text);

  bool Has(std::string_view word) const;
  std::string_view After(std::string_view start) const;  // the rest of the word that starts so, or nothing
  bool MayStayUnset() const { return Has("none") || Has("runtime"); }
  int Count() const;  // of a list
  std::string_view Region() const;
  std::string_view BoxStyle(std::string_view otherwise) const;
  std::string_view TextStyle(std::string_view otherwise) const;
  std::string_view Piece() const;  // the path of a template
  // The text that the hint gives, or else the field's name as words: "_okBtnLabel" is "Ok".
  std::string FirstText(std::string_view fieldName) const;

  std::vector<std::string_view> UnknownWords() const;

 private:
  std::string_view First(bool (*fits)(std::string_view), std::string_view otherwise = {}) const;

  std::vector<std::string_view> _words;
};

}  // namespace zr
