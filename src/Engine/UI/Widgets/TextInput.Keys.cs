using System.Numerics;
using Engine.Device;
using Engine.Input;

namespace Engine.UI.Widgets;

/// <summary>Keyboard handling, in the order in which the keys were pressed.</summary>
public sealed partial class TextInput
{
    static bool WithShift => PlayerInput.IsDown(Key.Shift);

    static bool WithControl => PlayerInput.IsDown(Key.Control) || PlayerInput.IsDown(Key.Command);

    void TakeKeys()
    {
        bool isTouched = false;
        foreach (var e in PlayerInput.Events)
        {
            if (e.Kind == InputKind.Text) m_editor.Insert(e.Text);
            else if (e.Kind == InputKind.KeyDown) Press(e.Key);
            else if (e.Kind != InputKind.Composition) continue;
            isTouched = true;
            if (!IsFocused) return;
        }

        if (!isTouched) return;
        m_composition = PlayerInput.Composition;
        SyncFromEditor();
    }

    void Press(Key key)
    {
        // While an input method is at work, the keys are meant for it.
        if (m_composition.Length > 0) return;
        switch (key)
        {
            case Key.Left: m_editor.Move(-1, WithControl, WithShift); break;
            case Key.Right: m_editor.Move(1, WithControl, WithShift); break;
            case Key.Up: MoveLine(1); break;
            case Key.Down: MoveLine(-1); break;
            case Key.Home: MoveToEdge(float.NegativeInfinity); break;
            case Key.End: MoveToEdge(float.PositiveInfinity); break;
            case Key.Backspace: m_editor.Delete(-1, WithControl); break;
            case Key.Delete: m_editor.Delete(1, WithControl); break;
            case Key.Enter when IsMultiLine: m_editor.Insert("\n"); break;
            case Key.Enter: Submit(); break;
            case Key.Escape: Cancel(); break;
            case Key.A when WithControl: m_editor.SelectAll(); break;
            case Key.C when WithControl: Copy(); break;
            case Key.X when WithControl: Cut(); break;
            case Key.V when WithControl: m_editor.Insert(Clipboard.Current.Text); break;
        }
    }

    /// <param name="direction">1 up, -1 down.</param>
    void MoveLine(int direction)
    {
        var caret = CaretAt(m_editor.Caret);
        if (IsMultiLine) m_editor.MoveTo(IndexAt(caret.Center + new Vector2(0, direction * caret.Height)), WithShift);
    }

    /// <summary>To the start or the end of the line, or with control of all the text.</summary>
    void MoveToEdge(float x)
    {
        int edge = x < 0 ? 0 : m_editor.Text.Length;
        if (IsMultiLine && !WithControl) edge = IndexAt(new Vector2(x, CaretAt(m_editor.Caret).Center.Y));
        m_editor.MoveTo(edge, WithShift);
    }

    void Submit()
    {
        SyncFromEditor();
        Leave();
        Submitted.Invoke(m_text);
    }

    /// <summary>Restores the text that the field had before editing.</summary>
    void Cancel()
    {
        m_editor.Text = m_textBefore;
        SyncFromEditor();
        Leave();
    }

    void Copy()
    {
        if (m_editor.HasSelection && !IsPassword) Clipboard.Current.Text = m_editor.SelectedText;
    }

    void Cut()
    {
        if (!m_editor.HasSelection || IsPassword) return;
        Copy();
        m_editor.Delete(1);
    }

    void SyncFromEditor()
    {
        bool isChanged = m_text != m_editor.Text;
        m_text = m_editor.Text;
        Show();
        if (isChanged) Changed.Invoke(m_text);
    }
}
