using Engine.Device;

namespace Foundation;

/// <summary>Shares content with other apps.</summary>
public static class TalvenPluginsCommon
{
    public static void ShareFile(string path)
    {
        Log.Message("[TalvenPluginsCommon] ShareFile called. path=" + path);
        Platform.Share.ShareFile(path);
    }

    /// <param name="previewTitle">For the log only: the systems' own dialogs show the text.</param>
    public static void ShareText(string text, string previewTitle)
    {
        Log.Message($"[TalvenPluginsCommon] ShareText called. length={text.Length}, previewTitle={previewTitle}, text={text}");
        Platform.Share.ShareText(text);
    }
}
