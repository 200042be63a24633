using Engine.Input;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.Options.UI;

/// <summary>
/// Lists the categories of the options, and the rows of the one that was chosen. It takes all input while it is open.
/// </summary>
[ExecutionOrder(-1)]
public sealed class OptionsPanel : Component
{
    const string Heading = "Options";

    [Authored] Text m_title = null!;
    [Authored] SceneObject m_back = null!;
    [Authored] ScrollView m_list = null!;
    [Authored] OptionRowView m_rowTemplate = null!;

    bool m_isUnlocked;
    bool m_showsRows;

    /// <summary>Escape closes the panel, unless it ends the typing in a field, which hears of it after this.</summary>
    public override void OnUpdate()
    {
        if (PlayerInput.WasPressed(Key.Escape) && TextInput.Focused == null) Close();
    }

    public void Open(string entryCode)
    {
        Owner.SetActive(true);
        if (entryCode.Length > 0 && !m_isUnlocked) AskFor(entryCode);
        else if (!m_showsRows) ShowCategories();
    }

    [Callable]
    void Close() => DebugConsole.Hide();

    [Callable]
    void ShowCategories() => Show(Heading, DebugConsole.Rows.GroupBy(static row => row.Category).Select(category =>
        OptionRow.Button(category.Key.Replace(' ', '_'), category.Key, () => Show(category.Key, category, showsRows: true))));

    void AskFor(string entryCode) => Show(Heading, [OptionRow.Value("EntryCode", "Entry code", static () => "", typed =>
    {
        m_isUnlocked = typed == entryCode;
        if (m_isUnlocked) ShowCategories();
    })]);

    void Show(string title, IEnumerable<OptionRow> rows, bool showsRows = false)
    {
        m_title.Value = title;
        m_back.SetActive(m_showsRows = showsRows);
        foreach (var view in m_list.Content.Owner.Children) view.Destroy();
        foreach (var row in rows) m_rowTemplate.Clone(m_list.Content.Owner).Show(row);
        m_list.Stop();
        m_list.Content.AnchoredPosition = default;
    }
}
