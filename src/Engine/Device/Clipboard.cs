namespace Engine.Device;

/// <summary>The clipboard in use: one of the game's own until the program puts the system's here.</summary>
public static class Clipboard
{
    public static IClipboard Current { get; set; } = new Own();

    sealed class Own : IClipboard
    {
        public string Text { get; set; } = "";
    }
}
