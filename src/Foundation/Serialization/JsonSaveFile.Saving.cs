using System.Buffers;
using Engine.Logging;

namespace Foundation;

/// <summary>The way from memory to disk.</summary>
public sealed partial class JsonSaveFile
{
    // Only the save job uses these.
    readonly List<KeyValuePair<string, string>> m_snapshot = [];
    readonly JsonWriter m_writer = new(JsonWriterSettings.Default);
    string? m_lastFailure;

    bool m_isSaving;
    ManagedJobHandle m_saveJob;

    /// <summary>Asks for a write and returns at once. A save that is running takes later changes along.</summary>
    public void SaveToDisk()
    {
        lock (m_stateLock)
        {
            if (!IsOpen || m_isSaving || m_changes == m_savedChanges) return;
            m_saveJob = ManagedJobRunner.Run(ExecuteSaveJob, ManagedJobRunner.IO);
            m_isSaving = true;
        }
    }

    public void WaitForPendingSave() => m_saveJob.Complete();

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
            long changes = TakeSnapshot();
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

    long TakeSnapshot()
    {
        lock (m_stateLock)
        {
            m_snapshot.Clear();
            m_snapshot.AddRange(m_values);
            return m_changes;
        }
    }

    bool TryWriteSnapshot()
    {
        try
        {
            WriteSnapshot();
            if (m_lastFailure != null) EngineLog.Message($"Save file {Name} can be written again.");
            m_lastFailure = null;
            return true;
        }
        catch (Exception exception)
        {
            // Saves are asked for every second: the same failure is told once.
            if (exception.Message != m_lastFailure)
                EngineLog.Exception(new IOException($"Failed to save file {Name}; what was saved before is kept.", exception));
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
        FileUtility.WriteTemporary(m_path, json);
        try
        {
            FileUtility.TakeTemporary(m_path, m_damagedPath ?? FileUtility.BackupPathOf(m_path));
            m_damagedPath = null;
        }
        catch (Exception exception) when (m_damagedPath == null)
        {
            // The new state is whole in the temporary file, from which the next start takes it if this write is cut short.
            EngineLog.Warning(
                $"JsonSaveFile '{Name}': atomic save unavailable ({exception.Message}); using in-place write.");
            FileUtility.WriteThrough(m_path, json);
            File.Delete(FileUtility.TemporaryPathOf(m_path));
        }
    }
}
