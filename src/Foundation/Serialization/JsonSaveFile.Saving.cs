using System.Buffers;
using Engine.Device;

namespace Foundation;

/// <summary>Saving to disk.</summary>
public sealed partial class JsonSaveFile
{
    // Only the save job uses these.
    readonly List<KeyValuePair<string, string>> m_snapshot = [];
    readonly JsonWriter m_writer = new(JsonWriterSettings.Default);

    /// <summary>Null once a save has succeeded again.</summary>
    string? m_lastFailure;

    bool m_isSaving;
    ManagedJobHandle m_saveJob;

    int m_openSteps;
    bool m_isSaveDue;
    Func<bool>? m_writeFirst;
    bool m_isHeldBack;

    /// <summary>Raised when changes are about to be written, for what every save should contain. Must not ask for a save.</summary>
    public event Action? Saving;

    /// <summary>
    /// Begins an atomic step: whatever changes until the result is disposed reaches the disk together or not at all, such as a
    /// price and what was bought for it. Steps can be nested.
    /// </summary>
    public SaveStep BeginStep()
    {
        lock (m_stateLock) m_openSteps++;
        return new SaveStep(this);
    }

    /// <summary>
    /// For what is kept elsewhere and must never be older than this file: no further change reaches the disk before the next
    /// request to save, which writes that first. While it returns false, this file stays as it is, too.
    /// </summary>
    public void PrecedeNextSave(Func<bool> write)
    {
        lock (m_stateLock) m_writeFirst = write;
    }

    /// <summary>Changes don't reach the disk, which may be full. Every request to save tries again.</summary>
    public bool IsFailing => m_isHeldBack || m_lastFailure != null;

    /// <summary>Whether the disk may get the present values.</summary>
    internal bool IsComplete => m_openSteps == 0 && m_writeFirst == null;

    /// <summary>Requests a write and returns at once. A save that is running also picks up later changes.</summary>
    public void SaveToDisk()
    {
        lock (m_stateLock)
        {
            if (IsOpen && m_openSteps == 0 && m_writeFirst is { } write)
            {
                (m_writeFirst, m_isSaveDue) = (null, false);
                m_isHeldBack = !write();
                if (m_isHeldBack)
                {
                    m_writeFirst ??= write;
                    return;
                }
            }

            if (!IsOpen || m_isSaving || m_changes == m_savedChanges || DeferIfInStep()) return;
            Saving?.Invoke();
            m_saveJob = ManagedJobRunner.Run(ExecuteSaveJob, ManagedJobRunner.IO);
            m_isSaving = true;
        }
    }

    /// <summary>Completes with the write that <see cref="SaveToDisk"/> asks for.</summary>
    public Promise SaveToDiskAsync()
    {
        SaveToDisk();
        return Promise.WaitUntil(this, static file => !file.m_isSaving && !file.m_isSaveDue);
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

    /// <summary>Within a step, the save follows at its end.</summary>
    bool DeferIfInStep()
    {
        bool isHeld = m_openSteps > 0 || m_writeFirst != null;
        m_isSaveDue |= isHeld;
        return isHeld;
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
            bool isWritten = TryWriteSnapshot();
            lock (m_stateLock)
            {
                // After a failure the next request tries again, not this job: a full disk stays full for a while.
                if (isWritten) m_savedChanges = Math.Max(m_savedChanges, changes);
                hasMore = isWritten && IsOpen && m_changes != m_savedChanges;
                m_isSaving = hasMore;
            }
        }
    }

    bool TryTakeSnapshot(out long changes)
    {
        lock (m_stateLock)
        {
            changes = m_changes;
            if (DeferIfInStep()) return m_isSaving = false;
            m_snapshot.Clear();
            m_snapshot.AddRange(m_values);
            return true;
        }
    }

    bool TryWriteSnapshot()
    {
        try
        {
            WriteSnapshot();
            if (m_lastFailure != null) Log.Message($"Save file {Name} can be written again.");
            m_lastFailure = null;
            return true;
        }
        catch (Exception exception)
        {
            // Saves are requested every second, so the same failure is logged only once.
            if (exception.Message != m_lastFailure)
                Log.Exception(new IOException($"Failed to save file {Name}; what was saved before is kept.", exception));
            m_lastFailure = exception.Message;
            return false;
        }
    }

    void WriteSnapshot()
    {
        int size = 32;
        foreach (var (key, value) in m_snapshot) size += key.Length + 2 * value.Length + 16;

        byte[] buffer = ArrayPool<byte>.Shared.Rent(size);
        try
        {
            m_writer.Reset();
            m_writer.SetBuffer(buffer, (old, required) => buffer = Grow(old, required));
            m_writer.WriteStartObject();
            foreach (var (key, value) in m_snapshot)
            {
                m_writer.WritePropertyName(key);
                m_writer.WriteValue(value);
            }
            m_writer.WriteEndObject();
            ReplaceFile(m_writer.GetResultSpan());
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(buffer);
        }
    }

    static byte[] Grow(byte[] old, int required)
    {
        byte[] larger = ArrayPool<byte>.Shared.Rent(Math.Max(required, 2 * old.Length));
        old.CopyTo(larger, 0);
        ArrayPool<byte>.Shared.Return(old);
        return larger;
    }

    void ReplaceFile(ReadOnlySpan<byte> json)
    {
        SafeFile.WriteTemporary(m_path, json);
        try
        {
            SafeFile.TakeTemporary(m_path, m_damagedPath ?? FileUtility.BackupPathOf(m_path));
            m_damagedPath = null;
        }
        catch (Exception exception) when (m_damagedPath == null)
        {
            // The new state is whole in the temporary file, from which the next start takes it if this write is cut short.
            Log.Warning(
                $"JsonSaveFile '{Name}': atomic save unavailable ({exception.Message}); using in-place write.");
            SafeFile.WriteThrough(m_path, json);
            File.Delete(SafeFile.TemporaryPathOf(m_path));
        }
    }
}
