using SDL;

namespace Engine.Device;

/// <summary>The clipboard of the window system.</summary>
public sealed class SdlClipboard : IClipboard
{
    public string Text
    {
        get => SDL3.SDL_GetClipboardText() ?? "";
        set => SDL3.SDL_SetClipboardText(value);
    }
}
