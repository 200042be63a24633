namespace Foundation;

/// <summary>Typed access to the stored strings.</summary>
public sealed partial class JsonSaveFile
{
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
        KillPoints.Reach();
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
        KillPoints.Reach();
        return true;
    }

    public void Clear()
    {
        lock (m_stateLock)
        {
            m_values.Clear();
            m_changes++;
        }
        KillPoints.Reach();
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
        foreach (var (key, value) in m_values) report[key] = value;
    }
}
