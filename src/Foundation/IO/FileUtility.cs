using System.Text;
using Engine.Device;
using Engine.Loop;

namespace Foundation;

/// <summary>Small helpers for files. What must never be lost is written with <see cref="SafeFile"/>.</summary>
public static class FileUtility
{
    /// <summary>The content before the last save.</summary>
    public static string BackupPathOf(string path) => path + ".bak";

    /// <summary>Damaged content that something else has taken the place of.</summary>
    public static string DamagedPathOf(string path) => path + ".damaged";

    /// <summary>Writes on a worker thread; at the program's end at once, since nobody would wait for that thread.</summary>
    public static async Promise WriteAllTextAsync(string path, string text, Encoding encoding)
    {
        if (App.ExitToken.IsCancellationRequested) File.WriteAllText(path, text, encoding);
        else await Task.Run(() => File.WriteAllText(path, text, encoding));
    }

    /// <summary>Opens for reading, and lets others read and write the file meanwhile.</summary>
    public static FileStream OpenShared(string path) =>
        new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
}
