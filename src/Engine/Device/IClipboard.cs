namespace Engine.Device;

/// <summary>A text clipboard.</summary>
public interface IClipboard
{
    string Text { get; set; }
}
