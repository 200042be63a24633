using Engine.Device;

namespace Foundation;

/// <summary>
/// The file behind a <see cref="JsonSaveFile"/>. It is replaced as a whole, and a backup gets the same content afterwards. The newest
/// of what is left whole is read.
/// </summary>
sealed class SaveFileStorage(string name, string path)
{
    readonly string m_temporaryPath = SafeFile.TemporaryPathOf(path);
    readonly string m_backupPath = FileUtility.BackupPathOf(path);

    /// <summary>Of the newest save.</summary>
    long m_number;

    /// <summary>Null once a write has succeeded again.</summary>
    string? m_lastFailure;

    string? m_lastBackupFailure;

    /// <summary>Where the next write puts the file that it replaces, when that one couldn't be read.</summary>
    string? m_unreadPath;

    /// <summary>What the backup doesn't have yet.</summary>
    byte[]? m_unsecured;

    /// <summary>Also while the newest state is only beside the file, because another program holds that.</summary>
    public bool IsFailing => m_lastFailure != null;

    /// <inheritdoc cref="JsonSaveFile.IsOvertaken"/>
    public bool IsOvertaken { get; private set; }

    /// <returns>False when the values aren't what the file holds, and should be written to it.</returns>
    public bool Read(Dictionary<string, string> values)
    {
        var file = SaveCopy.Read(path);
        var temporary = SaveCopy.Read(m_temporaryPath);
        bool isRegular = temporary == null && file is { IsWhole: true };
        var backup = isRegular ? null : SaveCopy.Read(m_backupPath);
        if (file is { IsHeld: true } && backup is not { IsWhole: true }) file = SaveCopy.Read(path, mayWait: true);

        var copies = new[] { temporary, file, backup }.OfType<SaveCopy>().ToList();
        if (copies.Count == 0) return true;

        var newest = copies.Where(static copy => copy.IsWhole).MaxBy(static copy => copy.Number)
            ?? copies.MaxBy(static copy => copy.Values.Count)!;
        foreach (var (key, value) in newest.Values) values[key] = value;
        m_number = copies.Max(static copy => copy.Number);
        if (newest == file && file.IsWhole) return true;

        // The beginning of a write that never ended is no damage.
        foreach (var copy in copies.Where(copy => copy != temporary || copy == newest))
        {
            if (copy.Problem is { } problem) Log.Exception(problem);
        }

        if (file is { IsWhole: false }) m_unreadPath = FileUtility.DamagedPathOf(path);
        string source = newest == file ? path : newest == backup ? m_backupPath : m_temporaryPath;
        Log.Warning(
            $"Save file {name} was {(file == null ? "missing" : file.IsWhole ? "older than its copy" : "unreadable or damaged")}. "
            + $"{values.Count} values come from {Path.GetFileName(source)}"
            + (m_unreadPath != null ? $", the file is kept as {Path.GetFileName(m_unreadPath)}." : "."));
        return false;
    }

    /// <inheritdoc cref="JsonSaveFile.LookForNewer"/>
    public void LookForNewer()
    {
        if (IsOvertaken || m_unreadPath != null || SaveCopy.ReadNumber(path) is var number && number <= m_number) return;
        IsOvertaken = true;
        Log.Warning($"Save file {name} has been continued elsewhere, up to number {number} from {m_number}. It is left alone.");
    }

    /// <returns>Whether the next start would find the values.</returns>
    public bool TryWrite(KeyValuePair<string, string>[] values)
    {
        LookForNewer();
        if (IsOvertaken) return false;

        byte[] json = SaveCopy.ToJson(values, m_number + 1);
        try
        {
            SafeFile.WriteTemporary(path, json);
        }
        catch (Exception exception)
        {
            NoteFailure(exception, "what was saved before is kept");
            return false;
        }

        m_number++;
        m_unsecured = json;
        try
        {
            TakeTemporary(json);
            if (m_lastFailure != null) Log.Message($"Save file {name} can be written again.");
            m_lastFailure = null;
        }
        catch (Exception exception)
        {
            NoteFailure(exception, "the newest state waits beside it");
            // The next save writes over the only copy of this one.
            SecureBackup();
        }

        return true;
    }

    /// <summary>For after a write: the backup gets the same content. No save waits for that, nor fails with it.</summary>
    public void SecureBackup()
    {
        if (m_unsecured is not { } json) return;
        m_unsecured = null;
        try
        {
            if (IsFailing) SafeFile.WriteThrough(m_backupPath, json);
            else File.WriteAllBytes(m_backupPath, json);
            m_lastBackupFailure = null;
        }
        catch (Exception exception)
        {
            if (exception.Message != m_lastBackupFailure) Log.Warning($"Save file {name} has no new backup: {exception.Message}");
            m_lastBackupFailure = exception.Message;
        }
    }

    public void Delete()
    {
        // The folder comes with the first save, and File.Delete throws without it.
        if (!Directory.Exists(Path.GetDirectoryName(path))) return;
        // The file itself comes last: without it, the next start would restore an older state from these.
        File.Delete(m_backupPath);
        File.Delete(m_temporaryPath);
        File.Delete(path);
    }

    void TakeTemporary(byte[] json)
    {
        try
        {
            SafeFile.TakeTemporary(path, m_unreadPath);
            m_unreadPath = null;
        }
        catch (Exception exception) when (m_unreadPath == null)
        {
            // The new state is whole in the temporary file, from which the next start takes it if this write is cut short.
            SafeFile.WriteThrough(path, json);
            File.Delete(m_temporaryPath);
            Log.Warning(
                $"JsonSaveFile '{name}': atomic save unavailable ({exception.Message}); using in-place write.");
        }
    }

    /// <summary>Saves are requested every second, so the same failure is logged only once.</summary>
    void NoteFailure(Exception exception, string outcome)
    {
        if (exception.Message != m_lastFailure)
            Log.Exception(new IOException($"Failed to save file {name}; {outcome}.", exception));
        m_lastFailure = exception.Message;
    }
}
