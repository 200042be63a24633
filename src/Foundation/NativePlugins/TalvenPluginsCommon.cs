using Engine.Device;
using Engine.Logging;

namespace Foundation;

/// <summary>Shares content with other apps.</summary>
public static class TalvenPluginsCommon
{
    public static void ShareFile(string path)
    {
        EngineLog.Message("[TalvenPluginsCommon] ShareFile called. path=" + path);
        Platform.Share.ShareFile(path);
    }

    /// <param name="previewTitle">For the log only: the systems' own dialogs show the text.</param>
    public static void ShareText(string text, string previewTitle)
    {
        EngineLog.Message(
            $"[TalvenPluginsCommon] ShareText called. length={text.Length}, previewTitle={previewTitle}, text={text}");
        Platform.Share.ShareText(text);
    }
}
