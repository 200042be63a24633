using Engine.Device;
using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// A persistent store of strings by key. Values live in memory and belong to the main thread. What it changes without an await is
/// saved together: the values are copied between two steps of the frame, and a worker thread writes the newest copy as one JSON
/// object, atomically.
/// </summary>
public sealed class JsonSaveFile : IDisposable
{
    readonly SaveFileStorage m_storage;
    readonly Dictionary<string, string> m_values = new(256, StringComparer.Ordinal);

    /// <summary>Counts the changes.</summary>
    long m_changes;

    /// <summary>What the disk may get, and what it has. Neither is ever changed, only replaced, so any thread may write it.</summary>
    volatile Copy m_copy = new([], 0), m_saved = new([], 0);

    bool m_isSaveDue;
    ManagedJobHandle m_saveJob;

    public JsonSaveFile(string name)
    {
        Name = name;
        m_storage = new SaveFileStorage(name, Path.Combine(App.DataFolder, "saves", "android", name + ".json"));
    }

    /// <summary>Raised when changes are about to be copied for the disk, for what every save should contain.</summary>
    public event Action? Saving;

    public string Name { get; }

    public bool IsOpen { get; private set; }

    public bool IsDirty => IsOpen && !HasSaved(m_changes);

    /// <summary>Changes don't reach the disk, which may be full. Every request to save tries again.</summary>
    public bool IsFailing => m_storage.IsFailing;

    /// <summary>
    /// Another computer has gone on with this save, in a folder that both share. So nothing is written any more: what this one has is
    /// behind. A new start reads the other's.
    /// </summary>
    public bool IsOvertaken => m_storage.IsOvertaken;

    /// <summary>What the next write will bring to the disk, and what the last one has.</summary>
    internal (KeyValuePair<string, string>[] Next, KeyValuePair<string, string>[] Last) Written => (m_copy.Values, m_saved.Values);

    public void Open(bool read = true)
    {
        if (IsOpen)
        {
            Log.Exception(new InvalidOperationException("Failed to open save file, file is already open"));
            return;
        }
        bool isAsWritten = !read || m_storage.Read(m_values);
        m_copy = m_saved = new Copy([.. m_values], m_changes);
        if (!isAsWritten)
        {
            Flush();
            SaveAndWait();
        }

        // Ahead of the drawing, in which a driver may hang.
        FrameLoop.Add(FrameStep.Effects, int.MaxValue, SaveFrame);
        App.Quitting += SaveAndWait;
        IsOpen = true;
    }

    /// <summary>Finds out whether <see cref="IsOvertaken"/> is true by now. Each write does so as well.</summary>
    public void LookForNewer() => m_storage.LookForNewer();

    /// <summary>Waits for a running save. Changes that nobody asked to save are dropped.</summary>
    public void Close()
    {
        if (IsOpen) Dispose();
        else Log.Exception(new InvalidOperationException("Failed to close save file, file is not open"));
    }

    public void Dispose()
    {
        FrameLoop.Remove(FrameStep.Effects, SaveFrame);
        App.Quitting -= SaveAndWait;
        WaitForPendingSave();
        IsOpen = false;
    }

    /// <summary>Closes the file and removes it from the disk.</summary>
    public void Delete()
    {
        if (IsOpen) Close();
        m_storage.Delete();
    }

    /// <summary>Null when there is no such key.</summary>
    public string? ReadString(string name) => m_values.GetValueOrDefault(name);

    /// <exception cref="NullReferenceException">There is no such key.</exception>
    public T Read<T>(string name)
    {
        if (!m_values.TryGetValue(name, out string? text))
            throw new NullReferenceException("Failed to read value for key " + name);
        return TypeConverter.Convert<string, T>(text);
    }

    public int ReadInt(string name) => Read<int>(name);

    public long ReadLong(string name) => Read<long>(name);

    public float ReadFloat(string name) => Read<float>(name);

    public bool ReadBool(string name) => Read<bool>(name);

    public void Write<T>(string name, T value)
    {
        m_values[name] = TypeConverter.Convert<T, string>(value);
        m_changes++;
    }

    public void WriteInt(string name, int value) => Write(name, value);

    public void WriteLong(string name, long value) => Write(name, value);

    public void WriteFloat(string name, float value) => Write(name, value);

    public void WriteBool(string name, bool value) => Write(name, value);

    public void WriteString(string name, string value) => Write(name, value);

    public bool HasKey(string key) => m_values.ContainsKey(key);

    /// <summary>Whether the key is there and its text is a T.</summary>
    public bool HasKey<T>(string key) =>
        m_values.TryGetValue(key, out string? text) && TypeConverter.TryConvert(text, out T? _);

    public bool HasInt(string key) => HasKey<long>(key);

    public bool HasFloat(string key) => HasKey<double>(key);

    public bool HasBool(string key) => HasKey<bool>(key);

    public bool HasString(string key) => HasKey<string>(key);

    public bool DeleteKey(string key)
    {
        if (!m_values.Remove(key)) return false;
        m_changes++;
        return true;
    }

    public void Clear()
    {
        m_values.Clear();
        m_changes++;
    }

    /// <summary>Makes the next save write the file even when nothing changes until then.</summary>
    public void Flush() => m_changes++;

    public void GetKeys(List<string> keys) => keys.AddRange(m_values.Keys);

    /// <summary>Copies everything into a support report.</summary>
    public void WriteTo(Dictionary<string, object> report)
    {
        foreach (var (key, value) in m_values)
        {
            if (!key.StartsWith(GlobalSave.PrivatePrefix, StringComparison.Ordinal)) report[key] = value;
        }
    }

    /// <summary>Has the changes written with this frame, or once a write that is running has ended.</summary>
    public void SaveToDisk() => m_isSaveDue = IsOpen;

    /// <summary>Completes with the write that <see cref="SaveToDisk"/> asks for.</summary>
    /// <returns>Whether all that has changed until now is on the disk.</returns>
    public async Promise<bool> SaveToDiskAsync()
    {
        SaveToDisk();
        long changes = m_changes;
        if (!HasSaved(changes))
        {
            await Promise.WaitUntil((File: this, changes), static wait => wait.File.HasSaved(wait.changes)
                || !wait.File.m_isSaveDue && wait.File.m_saveJob.IsCompleted);
        }

        KillPoints.AwaitSave();
        return HasSaved(changes);
    }

    /// <summary>Writes at once what was asked to be saved. So nothing may be half done.</summary>
    public void WaitForPendingSave()
    {
        if (m_isSaveDue) SaveAndWait();
        else m_saveJob.Complete();
        KillPoints.AwaitSave();
    }

    bool HasSaved(long changes) => m_saved.Changes >= changes;

    /// <summary>Also for the thread that ends a program whose main thread is stuck. It writes what the last frame has left.</summary>
    void SaveAndWait()
    {
        if (MainThread.IsCurrent) CopyChanges();
        m_isSaveDue = false;
        ManagedJobRunner.Run(WriteCopy, ManagedJobRunner.IO).Complete();
    }

    void SaveFrame()
    {
        CopyChanges();
        if (!m_isSaveDue || !m_saveJob.IsCompleted) return;
        m_isSaveDue = false;
        m_saveJob = ManagedJobRunner.Run(WriteCopy, ManagedJobRunner.IO);
    }

    void CopyChanges()
    {
        if (m_copy.Changes == m_changes) return;
        Listeners.Notify(Saving);
        Preferences.Save();
        m_copy = new Copy([.. m_values], m_changes);
        KillPoints.Reach();
    }

    void WriteCopy()
    {
        var copy = m_copy;
        if (HasSaved(copy.Changes) && !IsFailing) return;

        // The preferences go first: a note there that something was done must never be missing beside its result.
        Preferences.FinishWriting();
        if (m_storage.TryWrite(copy.Values)) m_saved = copy;
        m_storage.SecureBackup();
    }

    /// <param name="Changes">How many there had been.</param>
    sealed record Copy(KeyValuePair<string, string>[] Values, long Changes);
}
