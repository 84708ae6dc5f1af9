/*
 * Declares SDL functions a second time, inside zr, as objects that know the function's type, its
 * name as text and the library object it belongs to. Code in zr that uses a listed name finds the
 * object here before SDL's global declaration.
 */
#pragma once

#include <SDL2/SDL.h>

#include "platform/core/late_library.h"

// The functions of the window library that we call.
namespace zr {

// constinit demands constant initialization, so the static initializers of other files can't run
// before this object is ready.
inline constinit LateLibrary sdl("libSDL2-2.0.so.0");
// decltype(name) stands before the new name is declared, so it still reads the type of SDL's own
// function.
#define LATE(name) inline constinit LateFunction<decltype(name)> name(sdl, #name)
LATE(SDL_BuildAudioCVT);
LATE(SDL_ConvertAudio);
LATE(SDL_CreateRGBSurfaceWithFormat);
LATE(SDL_CreateWindow);
LATE(SDL_DestroyWindow);
LATE(SDL_FreeSurface);
LATE(SDL_FreeWAV);
LATE(SDL_GL_CreateContext);
LATE(SDL_GL_DeleteContext);
LATE(SDL_GL_GetDrawableSize);
LATE(SDL_GL_GetSwapInterval);
LATE(SDL_GL_SetAttribute);
LATE(SDL_GL_SetSwapInterval);
LATE(SDL_GL_SwapWindow);
LATE(SDL_GetClipboardText);
LATE(SDL_GetCurrentVideoDriver);
LATE(SDL_GetDisplayBounds);
LATE(SDL_GetDisplayDPI);
LATE(SDL_GetDisplayUsableBounds);
LATE(SDL_GetError);
LATE(SDL_GetMouseState);
LATE(SDL_GetNumVideoDisplays);
LATE(SDL_GetWindowBordersSize);
LATE(SDL_GetWindowDisplayIndex);
LATE(SDL_GetWindowFlags);
LATE(SDL_GetWindowPosition);
LATE(SDL_GetWindowSize);
LATE(SDL_HasIntersection);
LATE(SDL_Init);
LATE(SDL_InitSubSystem);
LATE(SDL_IsTextInputActive);
// SDL_LoadWAV is a macro over this function, so this is the name to list.
LATE(SDL_LoadWAV_RW);
LATE(SDL_NumSensors);
LATE(SDL_OpenURL);
LATE(SDL_PollEvent);
LATE(SDL_PumpEvents);
LATE(SDL_QuitSubSystem);
LATE(SDL_RWFromConstMem);
LATE(SDL_SensorGetData);
LATE(SDL_SensorGetDeviceType);
LATE(SDL_SensorOpen);
LATE(SDL_SetClipboardText);
LATE(SDL_SetHint);
LATE(SDL_SetMainReady);
LATE(SDL_SetTextInputRect);
LATE(SDL_SetWindowFullscreen);
LATE(SDL_SetWindowIcon);
LATE(SDL_SetWindowPosition);
LATE(SDL_SetWindowSize);
LATE(SDL_ShowCursor);
LATE(SDL_ShowWindow);
LATE(SDL_StartTextInput);
LATE(SDL_StopTextInput);
LATE(SDL_free);
#undef LATE

}  // namespace zr
