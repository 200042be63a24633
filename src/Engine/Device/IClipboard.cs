namespace Engine.Device;

/// <summary>The text that the player copied last, in whatever program.</summary>
public interface IClipboard
{
    string Text { get; set; }
}
