using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Engine.Device;
using Engine.Loop;

namespace Game.Tests;

/// <summary>
/// Records every state in which a game that is killed could leave the player's files. Each frame copies the save for a worker, which
/// may be as early or as late as it likes: each state has the newest copy, and again the one that the game has seen written.
/// </summary>
sealed class KilledGame
{
    static readonly string s_save = Path.Combine("saves", "android", "default.json");

    readonly HashSet<string> m_known = [];
    byte[] m_written = [];

    public KilledGame()
    {
        SaveAll();
        NoteWritten();
        Record();
        KillPoints.Reached += Record;
        KillPoints.SaveAwaited += NoteWritten;
    }

    /// <summary>The content of each file by its path in the data folder, in the order of events.</summary>
    public List<Dictionary<string, byte[]>> States { get; } = [];

    /// <summary>
    /// Lets the player get something, and then finds out what a game that was killed in the middle of it would find at its next
    /// start: all of it once, or nothing and its cause undone as well, whichever write was the last one.
    /// </summary>
    /// <param name="describe">What the player has, together with the cause: the level to play, the receipt, the next step.</param>
    /// <param name="startOn">Starts the game on a state.</param>
    public static void ArrivesOnce(Action getIt, Func<string> describe, Action<Dictionary<string, byte[]>> startOn)
    {
        var found = StartOnEachStateOf(getIt, describe, startOn);
        Assert.NotEqual(found[0], found[^1]);
        Assert.All(found, state => Assert.True(state == found[0] || state == found[^1],
            $"A killed game has {state}, which is neither {found[0]} nor {found[^1]}."));
    }

    /// <summary>
    /// The same for what can be asked for again: however far a killed claim had come, another one at the next start completes it.
    /// </summary>
    public static void ClaimPaysOnce(Action claim, Action<Dictionary<string, byte[]>> startOn)
    {
        string before = GameTest.Possessions(), after = "";
        var found = StartOnEachStateOf(() => after = Claim(), Claim, startOn);
        Assert.NotEqual(before, after);
        Assert.All(found, state => Assert.Equal(after, state));

        string Claim()
        {
            claim();
            return GameTest.Possessions();
        }
    }

    /// <summary>What has changed since the last frame is the last state.</summary>
    public void End()
    {
        SaveAll();
        KillPoints.Reached -= Record;
        KillPoints.SaveAwaited -= NoteWritten;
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

    static List<string> StartOnEachStateOf(Action action, Func<string> describe, Action<Dictionary<string, byte[]>> startOn)
    {
        var killed = new KilledGame();
        try { action(); }
        finally { killed.End(); }

        var found = new List<string>();
        foreach (var state in killed.States)
        {
            startOn(state);
            found.Add(describe());
        }

        return found;
    }

    static void SaveAll()
    {
        GlobalSave.SaveToDisk();
        GlobalSave.CurrentFile.WaitForPendingSave();
    }

    static byte[] ToFile(KeyValuePair<string, string>[] values) => JsonSerializer.SerializeToUtf8Bytes(values.ToDictionary());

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
        // Their worker would swap the file while it is read.
        Preferences.FinishWriting();
        var others = OtherFiles();
        Add(new(others) { [s_save] = m_written });
        Add(new(others) { [s_save] = ToFile(GlobalSave.CurrentFile.Written.Next) });
    }

    void NoteWritten() => m_written = ToFile(GlobalSave.CurrentFile.Written.Last);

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
