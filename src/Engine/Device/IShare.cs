namespace Engine.Device;

/// <summary>Shares content with other apps.</summary>
public interface IShare
{
    /// <summary>On a desktop the text is copied, ready to be pasted.</summary>
    void ShareText(string text);

    /// <summary>On a desktop the file is shown in its folder.</summary>
    void ShareFile(string path);
}
