using System.Text.Json;
using Engine.Assets;
using Engine.Logging;

namespace Engine.Device;

/// <summary>
/// A secure store in a file that only the player's OS account can read, in a folder that is never part of a bug report. Any
/// thread may use it.
/// </summary>
public sealed class FileSecureStore(string folder) : ISecureStore
{
    /// <summary>Within the player's folder.</summary>
    public const string FolderName = "secure";

    readonly Lock m_lock = new();
    readonly string m_path = Path.Combine(folder, "secure.json");
    Dictionary<string, string>? m_values;

    public string? Get(string key)
    {
        lock (m_lock) return Values.GetValueOrDefault(key);
    }

    public bool Set(string key, string value)
    {
        lock (m_lock)
        {
            Values[key] = value;
            return Write();
        }
    }

    public bool Delete(string key)
    {
        lock (m_lock) return Values.Remove(key) && Write();
    }

    Dictionary<string, string> Values => m_values ??= Read();

    Dictionary<string, string> Read()
    {
        try
        {
            if (File.Exists(m_path)) return TextMap.Read(File.ReadAllBytes(m_path));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            EngineLog.Warning($"The secure store can't be read and starts empty: {e.GetType().Name}.");
        }

        return [];
    }

    bool Write()
    {
        try
        {
            Directory.CreateDirectory(folder);
            string temporary = m_path + ".tmp";
            var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
            if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
            using (var stream = new FileStream(temporary, options))
            {
                TextMap.Write(stream, Values);
                stream.Flush(flushToDisk: true);
            }

            File.Move(temporary, m_path, overwrite: true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"The secure store can't be written: {e.Message}");
            return false;
        }
    }
}
