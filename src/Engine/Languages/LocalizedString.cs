namespace Engine.Languages;

/// <summary>A text by table and key with its own variables.</summary>
public sealed class LocalizedString
{
    readonly Dictionary<string, TextVariable> m_variables = [];
    string? m_text;
    Locale? m_locale;

    public LocalizedString(string table = "", string key = "") => (Table, Key) = (table, key);

    public string Table { get; private set; }

    public string Key { get; private set; }

    public bool IsEmpty => Key.Length == 0;

    public string Text
    {
        get
        {
            if (m_text != null && ReferenceEquals(m_locale, Localization.SelectedLocale)) return m_text;
            m_locale = Localization.SelectedLocale;
            return m_text = IsEmpty ? "" : TextFormat.Fill(Localization.Get(Table, Key), m_variables);
        }
    }

    public void SetReference(string table, string key)
    {
        if (table == Table && key == Key) return;
        (Table, Key, m_text) = (table, key, null);
    }

    /// <summary>Replaces a variable of that name; one of the same type only takes the new value.</summary>
    public void SetVariable<T>(string name, T value)
    {
        if (m_variables.TryGetValue(name, out var known) && known is TextVariable<T> same)
        {
            if (EqualityComparer<T>.Default.Equals(same.Value, value)) return;
            same.Value = value;
        }
        else
        {
            m_variables[name] = new TextVariable<T>(value);
        }

        m_text = null;
    }

    /// <summary>Takes a variable as it is now.</summary>
    public void ShareVariable(string name, TextVariable variable)
    {
        m_variables[name] = variable;
        m_text = null;
    }
}
