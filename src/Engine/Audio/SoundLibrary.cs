using System.Runtime.InteropServices;
using SDL;

namespace Engine.Audio;

/// <summary>
/// SDL's sound, from a second copy of its library that shares nothing with the window's. That one looks after sound whenever it fetches
/// events, and would crash if sound started or ended meanwhile on another thread; but to wait for that could take as long as a sound
/// server hangs. In this copy, the thread that plays sound fetches the events about it.
/// </summary>
static unsafe partial class SoundLibrary
{
    /// <summary>Copied by src/Desktop/Desktop.csproj.</summary>
    const string Copy = "SDL3Sound";

    [LibraryImport(Copy)]
    [return: MarshalAs(UnmanagedType.U1)]
    public static partial bool SDL_InitSubSystem(SDL_InitFlags flags);

    [LibraryImport(Copy)] public static partial void SDL_QuitSubSystem(SDL_InitFlags flags);

    [LibraryImport(Copy)] public static partial void SDL_PumpEvents();

    [LibraryImport(Copy)] public static partial byte* SDL_GetError();

    [LibraryImport(Copy)] public static partial void SDL_free(void* memory);

    [LibraryImport(Copy)] public static partial byte SDL_SetHint(ReadOnlySpan<byte> name, ReadOnlySpan<byte> value);

    [LibraryImport(Copy, StringMarshalling = StringMarshalling.Utf8)]
    public static partial byte SDL_SetAppMetadata(string name, string version, string identifier);

    [LibraryImport(Copy)] public static partial byte SDL_SetCurrentThreadPriority(SDL_ThreadPriority priority);

    [LibraryImport(Copy)] public static partial byte* SDL_GetCurrentAudioDriver();

    [LibraryImport(Copy)] public static partial SDL_AudioDeviceID* SDL_GetAudioPlaybackDevices(int* count);

    [LibraryImport(Copy)] public static partial SDL_AudioDeviceID SDL_OpenAudioDevice(SDL_AudioDeviceID device, SDL_AudioSpec* format);

    [LibraryImport(Copy)] public static partial SDL_AudioStream* SDL_CreateAudioStream(SDL_AudioSpec* source, SDL_AudioSpec* target);

    [LibraryImport(Copy)] public static partial byte SDL_BindAudioStream(SDL_AudioDeviceID device, SDL_AudioStream* stream);

    [LibraryImport(Copy)] public static partial int SDL_GetAudioStreamQueued(SDL_AudioStream* stream);

    [LibraryImport(Copy)] public static partial byte SDL_PutAudioStreamData(SDL_AudioStream* stream, void* data, int length);

    [LibraryImport(Copy)] public static partial byte SDL_FlushAudioStream(SDL_AudioStream* stream);
}
