using System.Diagnostics;
using Engine.Logging;

namespace Engine.Device;

/// <summary>Opens URLs and files in the player's default programs.</summary>
public sealed class SystemShell : IBrowser, IShare
{
    public bool Open(string address)
    {
        // The shell would also run programs and open local files, and addresses arrive from outside.
        bool isPage = Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "https" or "http" or "mailto";
        if (isPage) return Start(uri!.AbsoluteUri);
        EngineLog.Warning($"Not a web page: \"{address}\".");
        return false;
    }

    public void ShareText(string text) => Clipboard.Current.Text = text;

    public void ShareFile(string path) => Start(Path.GetDirectoryName(Path.GetFullPath(path))!);

    static bool Start(string target)
    {
        try
        {
            using var process = Process.Start(new ProcessStartInfo(target) { UseShellExecute = true });
            return true;
        }
        catch (Exception e)
            when (e is System.ComponentModel.Win32Exception or InvalidOperationException or PlatformNotSupportedException)
        {
            EngineLog.Warning($"The system could not open \"{target}\": {e.Message}");
            return false;
        }
    }
}
