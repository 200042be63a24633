namespace Engine.Device;

/// <summary>The current clipboard: an in-memory one until the program installs the system's.</summary>
public static class Clipboard
{
    public static IClipboard Current { get; set; } = new Own();

    sealed class Own : IClipboard
    {
        public string Text { get; set; } = "";
    }
}
