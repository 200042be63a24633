using System.Text;
using System.Text.Json;
using Engine.Device;

namespace Foundation;

/// <summary>Loading, including recovery from a damaged file.</summary>
public sealed partial class JsonSaveFile
{
    static ReadOnlySpan<byte> ByteOrderMark => [0xEF, 0xBB, 0xBF];

    /// <summary>Where the next save puts the file that it replaces, when that one was damaged.</summary>
    string? m_damagedPath;

    void ReadFile()
    {
        bool isThere = File.Exists(m_path);
        if (isThere && TryReadFile(m_path)) return;

        var readable = m_values.ToArray();
        string? source = FindOlderState();
        if (source == null && !isThere) return;

        if (source == null)
        {
            foreach (var (key, value) in readable) m_values[key] = value;
        }
        if (isThere) m_damagedPath = FileUtility.DamagedPathOf(m_path);
        Log.Warning(
            $"Save file {Name} was {(isThere ? "corrupted or empty" : "missing")}. "
            + $"{m_values.Count} values come from {Path.GetFileName(source ?? m_path)}"
            + (isThere ? $", the damaged file is kept as {Path.GetFileName(m_damagedPath)}." : "."));
        m_changes++;
        ExecuteSaveJob();
    }

    /// <summary>Reads the state that was being written when the program ended, or else the one before the last save.</summary>
    string? FindOlderState()
    {
        foreach (string path in (string[])[SafeFile.TemporaryPathOf(m_path), FileUtility.BackupPathOf(m_path)])
        {
            if (File.Exists(path) && TryReadFile(path)) return path;
        }
        m_values.Clear();
        return null;
    }

    /// <summary>False when the file isn't whole; then the values before the damage have been read.</summary>
    bool TryReadFile(string path)
    {
        m_values.Clear();
        byte[] bytes = [];
        try
        {
            bytes = SafeFile.Read(path);
            ReadJson(bytes);
            return true;
        }
        catch (Exception exception)
        {
            // Never the content: it belongs to the player, and the log goes to crash reports.
            string text = $"Failed to read save file {Path.GetFileName(path)}, {bytes.Length} bytes.";
            Log.Exception(new InvalidDataException(text, exception));
            return false;
        }
    }

    void ReadJson(ReadOnlySpan<byte> bytes)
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
                    m_values[key] = reader.GetString()!;
                    break;
                case JsonTokenType.Number:
                    m_values[key] = Encoding.ASCII.GetString(reader.ValueSpan);
                    break;
                case JsonTokenType.True or JsonTokenType.False:
                    m_values[key] = reader.GetBoolean() ? "1" : "0";
                    break;
                case JsonTokenType.Null:
                    Log.Exception(new InvalidDataException($"Failed to read value for key {key}, value is null"));
                    break;
            }
        }
    }
}
