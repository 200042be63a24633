using System.Text;
using System.Text.Json;
using Engine.Content;
using Engine.Device;

namespace Foundation;

/// <summary>
/// The file behind a <see cref="JsonSaveFile"/>: one flat JSON object. It is replaced as a whole, and where it is missing or
/// damaged, the newest state that is left is read.
/// </summary>
sealed class SaveFileStorage(string name, string path)
{
    /// <summary>Null once a write has succeeded again.</summary>
    string? m_lastFailure;

    /// <summary>Where the next write puts the file that it replaces, when that one was damaged.</summary>
    string? m_damagedPath;

    public bool IsFailing => m_lastFailure != null;

    static ReadOnlySpan<byte> ByteOrderMark => [0xEF, 0xBB, 0xBF];

    /// <returns>False when the values aren't what the file holds, and should be written to it.</returns>
    public bool Read(Dictionary<string, string> values)
    {
        bool isThere = File.Exists(path);
        if (isThere && TryRead(path, values)) return true;

        var readable = values.ToArray();
        string? source = FindOlderState(values);
        if (source == null && !isThere) return true;

        if (source == null)
        {
            foreach (var (key, value) in readable) values[key] = value;
        }
        if (isThere) m_damagedPath = FileUtility.DamagedPathOf(path);
        Log.Warning(
            $"Save file {name} was {(isThere ? "corrupted or empty" : "missing")}. "
            + $"{values.Count} values come from {Path.GetFileName(source ?? path)}"
            + (isThere ? $", the damaged file is kept as {Path.GetFileName(m_damagedPath)}." : "."));
        return false;
    }

    public bool TryWrite(List<KeyValuePair<string, string>> values)
    {
        try
        {
            ReplaceFile(TextMap.ToJson(values));
            if (m_lastFailure != null) Log.Message($"Save file {name} can be written again.");
            m_lastFailure = null;
            return true;
        }
        catch (Exception exception)
        {
            // Saves are requested every second, so the same failure is logged only once.
            if (exception.Message != m_lastFailure)
                Log.Exception(new IOException($"Failed to save file {name}; what was saved before is kept.", exception));
            m_lastFailure = exception.Message;
            return false;
        }
    }

    public void Delete()
    {
        // The folder comes with the first save, and File.Delete throws without it.
        if (!Directory.Exists(Path.GetDirectoryName(path))) return;
        // The file itself comes last: without it, the next start would restore an older state from these.
        File.Delete(FileUtility.BackupPathOf(path));
        File.Delete(SafeFile.TemporaryPathOf(path));
        File.Delete(path);
    }

    /// <summary>Reads the state that was being written when the program ended, or else the one before the last save.</summary>
    string? FindOlderState(Dictionary<string, string> values)
    {
        foreach (string older in (string[])[SafeFile.TemporaryPathOf(path), FileUtility.BackupPathOf(path)])
        {
            if (File.Exists(older) && TryRead(older, values)) return older;
        }
        values.Clear();
        return null;
    }

    /// <summary>False when the file isn't whole; then the values before the damage have been read.</summary>
    static bool TryRead(string file, Dictionary<string, string> values)
    {
        values.Clear();
        byte[] bytes = [];
        try
        {
            bytes = SafeFile.Read(file);
            ReadJson(bytes, values);
            return true;
        }
        catch (Exception exception)
        {
            // Never the content: it belongs to the player, and the log goes to crash reports.
            string text = $"Failed to read save file {Path.GetFileName(file)}, {bytes.Length} bytes.";
            Log.Exception(new InvalidDataException(text, exception));
            return false;
        }
    }

    static void ReadJson(ReadOnlySpan<byte> bytes, Dictionary<string, string> values)
    {
        if (bytes.StartsWith(ByteOrderMark)) bytes = bytes[ByteOrderMark.Length..];
        var reader = new Utf8JsonReader(bytes);
        reader.Read();
        if (reader.TokenType != JsonTokenType.StartObject) throw new InvalidDataException("The file holds no JSON object.");

        // The format is flat: members of an object inside count like any other.
        string key = "";
        while (reader.Read())
        {
            switch (reader.TokenType)
            {
                case JsonTokenType.PropertyName:
                    key = reader.GetString()!;
                    break;
                case JsonTokenType.String:
                    values[key] = reader.GetString()!;
                    break;
                case JsonTokenType.Number:
                    values[key] = Encoding.ASCII.GetString(reader.ValueSpan);
                    break;
                case JsonTokenType.True or JsonTokenType.False:
                    values[key] = reader.GetBoolean() ? "1" : "0";
                    break;
                case JsonTokenType.Null:
                    Log.Exception(new InvalidDataException($"Failed to read value for key {key}, value is null"));
                    break;
            }
        }
    }

    void ReplaceFile(ReadOnlySpan<byte> json)
    {
        SafeFile.WriteTemporary(path, json);
        try
        {
            SafeFile.TakeTemporary(path, m_damagedPath ?? FileUtility.BackupPathOf(path));
            m_damagedPath = null;
        }
        catch (Exception exception) when (m_damagedPath == null)
        {
            // The new state is whole in the temporary file, from which the next start takes it if this write is cut short.
            Log.Warning(
                $"JsonSaveFile '{name}': atomic save unavailable ({exception.Message}); using in-place write.");
            SafeFile.WriteThrough(path, json);
            File.Delete(SafeFile.TemporaryPathOf(path));
        }
    }
}
