/*
 * Declares objects that take the place of the FreeType and HarfBuzz functions used by the text
 * code, each bound to its library and to the symbol of the same name. Code inside zr finds these
 * before the global declarations, so its calls look like ordinary ones.
 */
#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb-ot.h>
#include <hb.h>

#include "platform/core/late_library.h"

// The functions that we call of the libraries that draw and arrange glyphs.
namespace zr {

inline constinit LateLibrary freeType("libfreetype.so.6");
// The decltype still sees the global function, because the new name is declared only after it. A
// function missing from the list would resolve to the library header and need linking.
#define LATE(name) inline constinit LateFunction<decltype(name)> name(freeType, #name)
LATE(FT_Done_Face);
LATE(FT_Done_Glyph);
LATE(FT_Get_Char_Index);
LATE(FT_Get_Glyph);
LATE(FT_Get_Name_Index);
LATE(FT_Glyph_StrokeBorder);
LATE(FT_Glyph_To_Bitmap);
LATE(FT_Init_FreeType);
LATE(FT_Load_Glyph);
LATE(FT_New_Face);
LATE(FT_New_Memory_Face);
LATE(FT_Select_Size);
LATE(FT_Set_Pixel_Sizes);
LATE(FT_Stroker_Done);
LATE(FT_Stroker_New);
LATE(FT_Stroker_Set);
#undef LATE

inline constinit LateLibrary harfBuzz("libharfbuzz.so.0");
#define LATE(name) inline constinit LateFunction<decltype(name)> name(harfBuzz, #name)
LATE(hb_blob_create);
LATE(hb_blob_create_from_file);
LATE(hb_blob_destroy);
LATE(hb_buffer_add_utf8);
LATE(hb_buffer_clear_contents);
LATE(hb_buffer_create);
LATE(hb_buffer_get_glyph_infos);
LATE(hb_buffer_get_glyph_positions);
LATE(hb_buffer_guess_segment_properties);
LATE(hb_face_create);
LATE(hb_face_destroy);
LATE(hb_face_get_upem);
LATE(hb_font_create);
LATE(hb_font_destroy);
LATE(hb_font_get_face);
LATE(hb_ot_font_set_funcs);
LATE(hb_shape);
#undef LATE

}  // namespace zr
