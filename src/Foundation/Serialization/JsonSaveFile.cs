using Engine.Device;
using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// A persistent store of strings by key. Values live in memory; a worker thread writes them as one JSON object, atomically,
/// whenever a save is asked for and something has changed. Reads and writes belong to the main thread.
/// </summary>
public sealed class JsonSaveFile : IDisposable
{
    readonly SaveFileStorage m_storage;
    readonly Lock m_stateLock = new();
    readonly Dictionary<string, string> m_values = new(256, StringComparer.Ordinal);

    /// <summary>Counts the changes; the file on disk holds the state after <see cref="m_savedChanges"/> of them.</summary>
    long m_changes;

    long m_savedChanges;

    /// <summary>Only the save job uses it.</summary>
    readonly List<KeyValuePair<string, string>> m_snapshot = [];

    bool m_isSaving;
    ManagedJobHandle m_saveJob;

    int m_openSteps;
    bool m_isSaveDue;

    public JsonSaveFile(string name)
    {
        Name = name;
        m_storage = new SaveFileStorage(name, Path.Combine(App.DataFolder, "saves", "android", name + ".json"));
    }

    /// <summary>Raised when changes are about to be written, for what every save should contain. Must not ask for a save.</summary>
    public event Action? Saving;

    public string Name { get; }

    public bool IsOpen { get; private set; }

    public bool IsDirty
    {
        get
        {
            lock (m_stateLock) return m_changes != m_savedChanges;
        }
    }

    /// <summary>Changes don't reach the disk, which may be full. Every request to save tries again.</summary>
    public bool IsFailing => m_storage.IsFailing;

    /// <summary>
    /// Another computer has gone on with this save, in a folder that both share. So nothing is written any more: what this one has is
    /// behind. A new start reads the other's.
    /// </summary>
    public bool IsOvertaken => m_storage.IsOvertaken;

    /// <summary>Whether the disk may get the present values.</summary>
    internal bool IsComplete => m_openSteps == 0;

    public void Open(bool read = true)
    {
        if (IsOpen)
        {
            Log.Exception(new InvalidOperationException("Failed to open save file, file is already open"));
            return;
        }
        if (read && !m_storage.Read(m_values))
        {
            m_changes++;
            ExecuteSaveJob();
        }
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
        string text = TypeConverter.Convert<T, string>(value);
        lock (m_stateLock)
        {
            m_values[name] = text;
            m_changes++;
        }
        ReachKillPoint();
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
        lock (m_stateLock)
        {
            if (!m_values.Remove(key)) return false;
            m_changes++;
        }
        ReachKillPoint();
        return true;
    }

    public void Clear()
    {
        lock (m_stateLock)
        {
            m_values.Clear();
            m_changes++;
        }
        ReachKillPoint();
    }

    /// <summary>Makes the next save write the file even when nothing changes until then.</summary>
    public void Flush()
    {
        lock (m_stateLock) m_changes++;
    }

    public void GetKeys(List<string> keys) => keys.AddRange(m_values.Keys);

    /// <summary>Copies everything into a support report.</summary>
    public void WriteTo(Dictionary<string, object> report)
    {
        foreach (var (key, value) in m_values)
        {
            if (!key.StartsWith(GlobalSave.PrivatePrefix, StringComparison.Ordinal)) report[key] = value;
        }
    }

    /// <summary>
    /// Begins an atomic step: whatever changes until the result is disposed reaches the disk together or not at all, such as a
    /// price and what was bought for it. Steps can be nested.
    /// </summary>
    public SaveStep BeginStep()
    {
        lock (m_stateLock) m_openSteps++;
        return new SaveStep(this);
    }

    /// <summary>Requests a write and returns at once. A save that is running also picks up later changes.</summary>
    public void SaveToDisk()
    {
        lock (m_stateLock)
        {
            if (!IsOpen || m_changes == m_savedChanges && !IsFailing || PutOffDuringStep()) return;
            Listeners.Notify(Saving);
            if (m_isSaving) return;
            m_saveJob = ManagedJobRunner.Run(ExecuteSaveJob, ManagedJobRunner.IO);
            m_isSaving = true;
        }
    }

    /// <summary>Completes with the write that <see cref="SaveToDisk"/> asks for.</summary>
    /// <returns>Whether all that has changed until now is on the disk.</returns>
    public async Promise<bool> SaveToDiskAsync()
    {
        SaveToDisk();
        long changes = m_changes;
        if (!HasSaved(changes))
        {
            await Promise.WaitUntil((File: this, changes), static wait => wait.File.HasSaved(wait.changes)
                || !wait.File.m_isSaving && !wait.File.m_isSaveDue);
        }

        KillPoints.AwaitSave();
        return HasSaved(changes);
    }

    public void WaitForPendingSave()
    {
        m_saveJob.Complete();
        if (m_isSaveDue)
        {
            SaveToDisk();
            m_saveJob.Complete();
        }
        KillPoints.AwaitSave();
    }

    internal void EndStep()
    {
        lock (m_stateLock)
        {
            if (--m_openSteps > 0) return;
            if (m_isSaveDue)
            {
                m_isSaveDue = false;
                SaveToDisk();
            }
        }
        KillPoints.Reach();
    }

    bool HasSaved(long changes)
    {
        lock (m_stateLock) return m_savedChanges >= changes;
    }

    /// <summary>Not within a step: the disk gets none of it before its end, so a program killed there leaves what it had before.</summary>
    void ReachKillPoint()
    {
        if (IsComplete) KillPoints.Reach();
    }

    /// <summary>Puts the save off while a step is open.</summary>
    /// <returns>Whether it had to.</returns>
    bool PutOffDuringStep()
    {
        m_isSaveDue |= m_openSteps > 0;
        return m_openSteps > 0;
    }

    void SaveAndWait()
    {
        SaveToDisk();
        WaitForPendingSave();
    }

    void ExecuteSaveJob()
    {
        bool hasMore = true;
        while (hasMore)
        {
            if (!TryTakeSnapshot(out long changes)) return;

            // The preferences go first: a note there that something was done must never be missing beside its result.
            Preferences.FinishWriting();
            bool isWritten = m_storage.TryWrite(m_snapshot);
            lock (m_stateLock)
            {
                // After a failure the next request tries again, not this job: a full disk stays full for a while.
                if (isWritten) m_savedChanges = Math.Max(m_savedChanges, changes);
                hasMore = isWritten && IsOpen && m_changes != m_savedChanges;
                m_isSaving = hasMore;
            }

            m_storage.SecureBackup();
        }
    }

    bool TryTakeSnapshot(out long changes)
    {
        lock (m_stateLock)
        {
            changes = m_changes;
            if (PutOffDuringStep()) return m_isSaving = false;
            m_snapshot.Clear();
            m_snapshot.AddRange(m_values);
            return true;
        }
    }
}
