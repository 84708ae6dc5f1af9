/*
 * Declares an object for each listed OpenAL function under the function's own name inside zr, all
 * tied to one library, so that code in this namespace calls them with the usual syntax.
 */
#pragma once

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#undef AL_ALEXT_PROTOTYPES

#include "platform/core/late_library.h"

// The functions of the sound library that we call.
namespace zr {

inline constinit LateLibrary openAl("libopenal.so.1");
// While decltype looks the name up, only the global prototype is declared, so that supplies the
// type; afterwards the new object hides it within zr.
#define LATE(name) inline constinit LateFunction<decltype(name)> name(openAl, #name)
LATE(alBufferData);
LATE(alDeleteBuffers);
LATE(alDeleteSources);
LATE(alDistanceModel);
LATE(alGenBuffers);
LATE(alGenSources);
LATE(alGetError);
LATE(alGetSourcei);
LATE(alListener3f);
LATE(alListenerfv);
LATE(alSource3f);
LATE(alSourcePause);
LATE(alSourcePlay);
LATE(alSourceQueueBuffers);
LATE(alSourceUnqueueBuffers);
LATE(alSourcef);
LATE(alSourcei);
LATE(alcCloseDevice);
LATE(alcCreateContext);
LATE(alcDestroyContext);
LATE(alcGetIntegerv);
LATE(alcLoopbackOpenDeviceSOFT);
LATE(alcMakeContextCurrent);
LATE(alcOpenDevice);
LATE(alcRenderSamplesSOFT);
#undef LATE

}  // namespace zr
