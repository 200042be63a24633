using Engine.Device;
using Engine.Loop;

namespace Foundation;

/// <summary>
/// A persistent store of strings by key. Values live in memory; a worker thread writes them as one JSON object, atomically,
/// whenever a save is asked for and something has changed. Reads and writes belong to the main thread.
/// </summary>
public sealed partial class JsonSaveFile : IDisposable
{
    readonly string m_path;
    readonly Lock m_stateLock = new();
    readonly Dictionary<string, string> m_values = new(256, StringComparer.Ordinal);

    /// <summary>Counts the changes; the file on disk holds the state after <see cref="m_savedChanges"/> of them.</summary>
    long m_changes;

    long m_savedChanges;

    public JsonSaveFile(string name)
    {
        Name = name;
        m_path = Path.Combine(App.DataFolder, "saves", "android", name + ".json");
    }

    public string Name { get; }

    public bool IsOpen { get; private set; }

    public bool IsDirty
    {
        get
        {
            lock (m_stateLock) return m_changes != m_savedChanges;
        }
    }

    public void Open(bool read = true)
    {
        if (IsOpen)
        {
            Log.Exception(new InvalidOperationException("Failed to open save file, file is already open"));
            return;
        }
        if (read) ReadFile();
        App.Quitting += SaveAndWait;
        IsOpen = true;
    }

    /// <summary>Waits for a running save. Changes that nobody asked to save are dropped.</summary>
    public void Close()
    {
        if (IsOpen) Dispose();
        else Log.Exception(new InvalidOperationException("Failed to close save file, file is not open"));
    }

    public void Dispose()
    {
        App.Quitting -= SaveAndWait;
        // Open until then: what was asked to be saved during a write follows that write.
        WaitForPendingSave();
        lock (m_stateLock)
        {
            IsOpen = false;
            m_savedChanges = m_changes;
        }
    }

    /// <summary>Closes the file and removes it from the disk.</summary>
    public void Delete()
    {
        if (IsOpen) Close();
        // The folder comes with the first save, and File.Delete throws without it.
        if (!Directory.Exists(Path.GetDirectoryName(m_path))) return;
        // The file itself comes last: without it, the next start would restore an older state from these.
        File.Delete(FileUtility.BackupPathOf(m_path));
        File.Delete(SafeFile.TemporaryPathOf(m_path));
        File.Delete(m_path);
    }
}
