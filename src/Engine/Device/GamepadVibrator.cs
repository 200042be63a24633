using SDL;
using static SDL.SDL3;

namespace Engine.Device;

/// <summary>Rumbles the first gamepad that is plugged in. Gamepads may be connected and removed at any time.</summary>
public sealed unsafe class GamepadVibrator : IVibrator, IDisposable
{
    /// <summary>These motors are heavy: a shorter pulse couldn't be felt.</summary>
    const int ShortestRumble = 40;

    readonly Lock m_lock = new();
    readonly bool m_isOpen = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);
    SDL_Gamepad* m_gamepad;

    public bool IsPresent
    {
        get
        {
            lock (m_lock) return TryOpen();
        }
    }

    public bool HasAmplitudeControl => true;

    public void Vibrate(int milliseconds, int amplitude)
    {
        ushort strength = (ushort)(Math.Clamp(amplitude, 0, 255) * 257);
        lock (m_lock)
        {
            if (TryOpen()) SDL_RumbleGamepad(m_gamepad, strength, strength, (uint)Math.Max(milliseconds, ShortestRumble));
        }
    }

    public void Cancel()
    {
        lock (m_lock)
        {
            if (TryOpen()) SDL_RumbleGamepad(m_gamepad, 0, 0, 0);
        }
    }

    public void Dispose()
    {
        lock (m_lock)
        {
            if (!m_isOpen) return;
            if (m_gamepad != null) SDL_CloseGamepad(m_gamepad);
            m_gamepad = null;
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_GAMEPAD);
        }
    }

    bool TryOpen()
    {
        if (!m_isOpen) return false;
        if (m_gamepad != null && SDL_GamepadConnected(m_gamepad)) return true;
        if (m_gamepad != null) SDL_CloseGamepad(m_gamepad);
        m_gamepad = null;
        if (!SDL_HasGamepad()) return false;
        using var ids = SDL_GetGamepads();
        if (ids is { Count: > 0 }) m_gamepad = SDL_OpenGamepad(ids[0]);
        return m_gamepad != null;
    }
}
