using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.Options.UI;

/// <summary>Shows one <see cref="OptionRow"/> with the editor of its type.</summary>
public sealed class OptionRowView : Component
{
    /// <summary>Some rows are costly to read, so only visible ones are polled, at this interval.</summary>
    const double RefreshSeconds = 0.3;

    [Authored] Text m_caption = null!;
    [Authored] Text m_value = null!;
    [Authored] SceneObject m_action = null!;
    [Authored] Toggle m_switch = null!;
    [Authored] TextInput m_field = null!;
    [Authored] SceneObject m_less = null!;
    [Authored] SceneObject m_more = null!;

    OptionRow m_row = null!;
    double m_nextRefresh;

    public void Show(OptionRow row)
    {
        m_row = row;
        Owner.Name = row.Name;
        bool hasField = row.IsEditable && row.Type != typeof(bool);
        m_action.SetActive(row.Press != null);
        m_action.GetBelow<Text>(includeInactive: true)!.Value = m_caption.Value = row.Label;
        m_caption.Owner.SetActive(row.Press == null);
        m_value.Owner.SetActive(row.Press == null && !row.IsEditable);
        m_switch.Owner.Parent!.SetActive(row.IsEditable && !hasField);
        m_field.Owner.Parent!.SetActive(hasField);
        m_less.SetActive(row.Type != typeof(string));
        m_more.SetActive(row.Type != typeof(string));
        Refresh();
    }

    public override void OnUpdate()
    {
        if (Time.UnscaledNow >= m_nextRefresh && m_row.Press == null && !m_caption.IsCulled) Refresh();
    }

    [Callable]
    void Press() => m_row.Press!();

    [Callable]
    void Nudge(int steps)
    {
        m_row.Nudge(steps);
        m_nextRefresh = 0;
    }

    [Callable]
    void Flip(bool isOn) => Write(isOn.ToString());

    [Callable]
    void Write(string text)
    {
        m_row.TryWrite(text);
        m_nextRefresh = 0;
    }

    void Refresh()
    {
        m_nextRefresh = Time.UnscaledNow + RefreshSeconds;
        string text = m_value.Value = m_row.Read();
        m_switch.SetWithoutNotify(text == bool.TrueString);
        if (!m_field.IsFocused) m_field.SetWithoutNotify(text);
    }
}
