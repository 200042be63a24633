using Engine.Languages;
using Engine.Objects;

namespace Engine.UI;

/// <summary>
/// Keeps the text on the same object in the player's language, with variables in it. A text without variables needs only
/// "@key" for its own value.
/// </summary>
public sealed class LocalizedText : Component
{
    [Authored] string m_table = "UI";
    [Authored] string m_key = "";
    LocalizedString? m_string;
    Text? m_label;

    public string Table => m_table;

    /// <summary>The entry of the table. Writing another one shows it at once.</summary>
    public string Key
    {
        get => m_key;
        set => SetEntry(m_table, value);
    }

    LocalizedString String => m_string ??= new LocalizedString(m_table, m_key);

    public void SetEntry(string table, string key)
    {
        Set(ref m_table, table);
        Set(ref m_key, key);
        String.SetReference(table, key);
        Refresh();
    }

    /// <summary>Fills a placeholder of the text, and shows it at once.</summary>
    public void SetVariable<T>(string name, T value)
    {
        String.SetVariable(name, value);
        Refresh();
    }

    public void Refresh()
    {
        if (m_label == null) m_label = Get<Text>();
        if (m_label != null && m_key.Length > 0) m_label.Value = String.Text;
    }

    public override void OnEnable()
    {
        Localization.SelectedLocaleChanged += ChangeLanguage;
        Refresh();
    }

    public override void OnDisable() => Localization.SelectedLocaleChanged -= ChangeLanguage;

    void ChangeLanguage(Locale locale) => Refresh();
}
