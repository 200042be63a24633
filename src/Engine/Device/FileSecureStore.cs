using System.Security.Cryptography;
using System.Text.Json;
using Engine.Content;
using Engine.Logging;

namespace Engine.Device;

/// <summary>
/// A secure store in a file that only the player's OS account can read, in a folder that is never part of a bug report. Windows
/// also encrypts it for that account. Any thread may use it.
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
        lock (m_lock) return Values?.GetValueOrDefault(key);
    }

    public bool Set(string key, string value)
    {
        lock (m_lock)
        {
            if (Values is not { } values) return false;
            values[key] = value;
            return Write(values);
        }
    }

    public bool Delete(string key)
    {
        lock (m_lock) return Values is { } values && values.Remove(key) && Write(values);
    }

    /// <summary>Null while the file can't be read: written now, it would lose the player's login.</summary>
    Dictionary<string, string>? Values => m_values ??= Read();

    Dictionary<string, string>? Read()
    {
        try
        {
            if (!File.Exists(m_path)) return [];
            byte[] stored = SafeFile.Read(m_path);
            if (OperatingSystem.IsWindows()) stored = ProtectedData.Unprotect(stored, null, DataProtectionScope.CurrentUser);
            return TextMap.Read(stored);
        }
        catch (Exception e) when (e is JsonException or CryptographicException)
        {
            EngineLog.Warning("The secure store is damaged and starts empty.");
            return [];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"The secure store can't be read: {e.GetType().Name}.");
            return null;
        }
    }

    bool Write(Dictionary<string, string> values)
    {
        try
        {
            var stored = TextMap.ToJson(values);
            if (OperatingSystem.IsWindows()) stored = ProtectedData.Protect(stored.ToArray(), null, DataProtectionScope.CurrentUser);
            SafeFile.Replace(m_path, stored, isPrivate: true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or CryptographicException)
        {
            EngineLog.Warning($"The secure store can't be written: {e.Message}");
            return false;
        }
    }
}
