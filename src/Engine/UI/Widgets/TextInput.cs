using Engine.Drawing;
using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>
/// A text field. Has the focus from the press on it until a press elsewhere, Enter or Escape. The label may be larger than what
/// shows of it; its parent is then the viewport, and needs a clip.
/// </summary>
public sealed partial class TextInput : Control, IDragPrepare, IDrag
{
    readonly TextEditor m_editor = new();
    [Authored] Text m_label = null!;
    [Authored] string m_text = "";
    string m_textBefore = "";
    string m_composition = "";

    /// <summary>Shown while nothing is written.</summary>
    [Authored] public SceneObject? Placeholder { get; set; }

    /// <summary>Shows a dot for each character, and gives nothing to the clipboard.</summary>
    [Authored] public bool IsPassword { get; set; }

    /// <summary>0 for any length.</summary>
    [Authored]
    public int MaxLength
    {
        get => m_editor.MaxLength;
        set => m_editor.MaxLength = value;
    }

    /// <summary>Enter begins a new line.</summary>
    [Authored]
    public bool IsMultiLine
    {
        get => m_editor.IsMultiLine;
        set => m_editor.IsMultiLine = value;
    }

    /// <inheritdoc cref="TextEditor.Accepts"/>
    public Func<char, bool>? Accepts
    {
        get => m_editor.Accepts;
        set => m_editor.Accepts = value;
    }

    /// <summary>Raised by every change that is not made silently.</summary>
    [Authored] public AuthoredEvent<string> Changed { get; } = new();

    /// <summary>Raised when the player presses Enter in a single line.</summary>
    [Authored] public AuthoredEvent<string> Submitted { get; } = new();

    public Text Label
    {
        get => m_label;
        set => m_label = value;
    }

    /// <summary>The current text. Setting it bypasses the character filter.</summary>
    public string Text
    {
        get => m_text;
        set
        {
            if (m_text == value) return;
            SetWithoutNotify(value);
            Changed.Invoke(value);
        }
    }

    /// <summary>Whether the field has the keyboard focus.</summary>
    public bool IsFocused { get; private set; }

    public void SetWithoutNotify(string text)
    {
        if (m_text == text) return;
        m_text = m_editor.Text = text;
        m_editor.MoveTo(text.Length);
        Show();
    }

    [Callable]
    public void Focus()
    {
        var system = EventSystem.Current;
        if (system != null && IsActiveAndEnabled && IsInteractable) system.Select(Owner);
    }

    public override void OnEnable()
    {
        base.OnEnable();
        m_editor.Text = m_text;
        m_editor.MoveTo(m_text.Length);
        Show();
    }

    public override void OnUpdate()
    {
        if (!IsFocused) return;
        if (IsInteractable) TakeKeys();
        else Leave();
        Blink();
    }

    public override void OnSelect()
    {
        base.OnSelect();
        (IsFocused, m_textBefore) = (true, m_text);
        Show();
        GameWindow.Current?.StartTextInput(CaretOnScreen);
    }

    public override void OnDeselect()
    {
        base.OnDeselect();
        (IsFocused, m_composition) = (false, "");
        m_editor.MoveTo(m_editor.Caret);
        Show();
        GameWindow.Current?.StopTextInput();
    }

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        Focus();
        if (IsFocused) MoveCaretTo(e, select: false);
    }

    public void OnDragPrepare(PointerEvent e) => e.DragsAtOnce = IsFocused;

    public void OnDrag(PointerEvent e)
    {
        if (IsFocused) MoveCaretTo(e, select: true);
    }

    void MoveCaretTo(PointerEvent e, bool select)
    {
        if (m_label == null || !m_label.Rect.TryFromScreen(e.Position, out var point)) return;
        m_editor.MoveTo(IndexAt(point), select);
        Show();
    }

    static void Leave()
    {
        var system = EventSystem.Current;
        if (system != null) system.Select(null);
    }
}
