using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Engine.Loop;

namespace Game.Tests;

/// <summary>
/// Records every state in which a game that is killed could leave the player's files. The save is written by a worker, which may
/// be as early or as late as it likes: each state has the newest values that it may hold, and again the oldest ones.
/// </summary>
sealed class KilledGame : IDisposable
{
    static readonly string s_save = Path.Combine("saves", "android", "default.json");

    readonly HashSet<string> m_known = [];
    byte[] m_newest = [], m_oldest = [];

    public KilledGame()
    {
        GlobalSave.SaveToDisk();
        GlobalSave.CurrentFile.WaitForPendingSave();
        KillPoints.Reached += Record;
        KillPoints.SaveAwaited += RelyOnSave;
        Record();
        RelyOnSave();
    }

    /// <summary>The content of each file by its path in the data folder, in the order of events.</summary>
    public List<Dictionary<string, byte[]>> States { get; } = [];

    public void Dispose()
    {
        Record();
        KillPoints.Reached -= Record;
        KillPoints.SaveAwaited -= RelyOnSave;
    }

    /// <summary>Lets the next start find the state in a folder of its own.</summary>
    public static void Restore(Dictionary<string, byte[]> state, string folder)
    {
        foreach (var (name, content) in state)
        {
            string path = Path.Combine(folder, name);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path, content);
        }

        App.DataFolder = folder;
    }

    static byte[] Values()
    {
        var keys = new List<string>();
        GlobalSave.GetKeys(keys);
        return JsonSerializer.SerializeToUtf8Bytes(keys.ToDictionary(static key => key, GlobalSave.ReadString));
    }

    static Dictionary<string, byte[]> OtherFiles() =>
        Directory.EnumerateFiles(App.DataFolder, "*", SearchOption.AllDirectories)
            .Select(static path => Path.GetRelativePath(App.DataFolder, path))
            .Where(static name => name.EndsWith(".db") || Path.GetDirectoryName(name) == "")
            .ToDictionary(static name => name, static name => Read(Path.Combine(App.DataFolder, name)));

    static byte[] Read(string path)
    {
        using var file = FileUtility.OpenShared(path);
        byte[] content = new byte[file.Length];
        file.ReadExactly(content);
        return content;
    }

    void Record()
    {
        if (!MainThread.IsCurrent) return;
        if (GlobalSave.CurrentFile.IsComplete) m_newest = Values();
        var others = OtherFiles();
        if (m_oldest.Length > 0) Add(new(others) { [s_save] = m_oldest });
        Add(new(others) { [s_save] = m_newest });
    }

    void RelyOnSave() => m_oldest = m_newest;

    void Add(Dictionary<string, byte[]> state)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (var (name, content) in state.OrderBy(static file => file.Key, StringComparer.Ordinal))
        {
            hash.AppendData(Encoding.UTF8.GetBytes(name));
            hash.AppendData(content);
        }

        if (m_known.Add(Convert.ToHexString(hash.GetHashAndReset()))) States.Add(state);
    }
}
