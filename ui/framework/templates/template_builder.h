#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/core/json.h"
#include "ui/framework/templates/screen_manifest.h"

namespace zr {

struct TypeInfo;

// Makes templates out of field tables, so that every screen can be seen and used before anybody has drawn it. A layout
// file or a template file of the screen's name in content/ui/screens/ takes its place (content/ui/README.md). A template
// file may begin with the derived one and say only what is different: { "template": "ui/derived/MessageBox", ... }.
//
// The type of a field says which control it becomes, the order of the fields is the order in which they are read, and
// another component with fields of its own becomes a card with its controls inside. A control is named after its field.
// The hint in the table says the rest, as words with commas between them. An unknown word is an error.
//
//   header body footer backdrop top left right ...  the region of the skeleton; fields without one go where their kind
//                           belongs: titles to the header, the screen's own buttons to the footer, others to the body
//   close                   the round button at a popup's corner
//   in titleRoot            inside another field's object
//   of okBtn                that control's own part: a button's label, its picture, its animator
//   here                    on the object of the component itself
//   title small number ...  a text style of the theme; for boxes and buttons a box style: accent, go, well, ...
//   wide                    takes the room that others leave
//   = Some words            the text that stands there at first
//   x3                      how many a list gets
//   as SimpleToggle         the class, where the field only tells a base
//   ui/cars/stars           a copy of that template or layout file
//   row column bare spinner how a holder or a card arranges its content; without a box; a turning ring
//   hidden                  inactive at first, as templates of lists are
//   none                    left unset
class TemplateBuilder {
 public:
  static Json Build(const ScreenManifest::Row& row);
  // A single view or widget, standing on its own card.
  static Json BuildView(const TypeInfo& type);
};

}  // namespace zr
