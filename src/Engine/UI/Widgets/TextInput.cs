using System.Numerics;
using Engine.Device;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>
/// A text field. Has the focus from the press on it until a press elsewhere, Enter or Escape. The label may be larger than what
/// shows of it; its parent is then the viewport, and needs a clip.
/// </summary>
public sealed class TextInput : Control, IDragPrepare, IDrag
{
    const float BlinkSeconds = 0.5f;
    const float CaretWidth = 4;

    /// <summary>The longest time between the presses of a double click.</summary>
    const float DoubleClickSeconds = 0.5f;

    static readonly List<Area> s_boxes = [];

    [Authored] Text m_label = null!;
    [Authored] string m_text = "";

    readonly TextEditor m_editor = new();
    string m_textBefore = "";
    string m_composition = "";
    readonly List<Image> m_marks = [];
    Image? m_caret;
    double m_blinkTime;
    int m_clicks, m_clickedIndex;
    double m_clickTime;

    /// <summary>How far the label stands from where it was put.</summary>
    Vector2 m_shift;

    /// <summary>Shown while nothing is written.</summary>
    [Authored] public SceneObject? Placeholder { get; set; }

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

    /// <inheritdoc cref="TextEditor.Refused"/>
    public Action<string>? Refused
    {
        get => m_editor.Refused;
        set => m_editor.Refused = value;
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

    /// <summary>The field that has the keyboard focus.</summary>
    public static TextInput? Focused { get; private set; }

    public bool IsFocused => ReferenceEquals(Focused, this);

    [Authored] public Color CaretColor { get; set; } = new(0.137f, 0.157f, 0.361f);

    [Authored] public Color SelectionColor { get; set; } = new(0.165f, 0.616f, 0.941f, 0.35f);

    protected override bool IsSelected => IsFocused;

    Area CaretOnScreen
    {
        get
        {
            if (m_label == null) return default;
            var caret = CaretAt(m_editor.Caret);
            return Area.Between(m_label.Rect.ToScreen(caret.Min), m_label.Rect.ToScreen(caret.Max));
        }
    }

    public void SetWithoutNotify(string text)
    {
        if (!Set(ref m_text, text)) return;
        m_editor.Text = text;
        m_editor.MoveTo(text.Length);
        Show();
    }

    [Callable]
    public void Focus()
    {
        if (IsFocused || !IsActiveAndEnabled || !IsInteractable) return;
        if (Focused != null) Focused.Leave();
        (Focused, m_textBefore) = (this, m_text);
        Refresh();
        Show();
        GameWindow.Current?.StartTextInput(CaretOnScreen);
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

    public override void OnDisable()
    {
        base.OnDisable();
        Leave();
    }

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        Focus();
        if (!IsFocused) return;
        MoveCaretTo(e, select: false);
        SelectByClicks();
    }

    public void OnDragPrepare(PointerEvent e) => e.DragsAtOnce = IsFocused;

    public void OnDrag(PointerEvent e)
    {
        if (IsFocused && m_clicks == 1) MoveCaretTo(e, select: true);
    }

    /// <summary>A press anywhere else takes the focus from its field.</summary>
    internal static void LeaveAt(SceneObject? pressed)
    {
        if (Focused != null && (pressed == null || !pressed.IsBelow(Focused.Owner))) Focused.Leave();
    }

    void Leave()
    {
        if (!IsFocused) return;
        (Focused, m_composition) = (null, "");
        m_editor.MoveTo(m_editor.Caret);
        Refresh();
        Show();
        GameWindow.Current?.StopTextInput();
    }

    /// <summary>A double click selects the word, and a third click everything.</summary>
    void SelectByClicks()
    {
        bool isNext = m_editor.Caret == m_clickedIndex && Time.UnscaledNow - m_clickTime < DoubleClickSeconds;
        (m_clicks, m_clickedIndex, m_clickTime) = (isNext ? m_clicks + 1 : 1, m_editor.Caret, Time.UnscaledNow);
        if (m_clicks == 1) return;
        if (m_clicks == 2) m_editor.SelectWord();
        else m_editor.SelectAll();
        Show();
    }

    void MoveCaretTo(PointerEvent e, bool select)
    {
        if (m_label == null || !m_label.Rect.TryFromScreen(e.Position, out var point)) return;
        m_editor.MoveTo(IndexAt(point), select);
        Show();
    }

    /// <summary>Shows the text with caret and selection, and keeps the caret in sight.</summary>
    void Show()
    {
        if (m_label == null) return;
        m_label.HasMarkup = false;
        m_label.Value = m_composition.Length > 0 ? m_text.Insert(m_editor.Caret, m_composition) : m_text;
        if (Placeholder != null) Placeholder.SetActive(m_label.Value.Length == 0);

        s_boxes.Clear();
        if (IsFocused) ShowCaret(CaretAt(m_editor.Caret + m_composition.Length));
        else HideCaret();
        ShowMarks();
    }

    /// <summary>A text that is too long is read from its start again.</summary>
    void HideCaret()
    {
        if (m_caret != null) m_caret.Owner.SetActive(false);
        Shift(Vector2.Zero);
    }

    void ShowCaret(Area caret)
    {
        KeepInSight(caret);
        if (m_caret == null) m_caret = AddMark("Caret");
        m_caret.Owner.SetActive(true);
        (m_caret.Color, m_caret.IsCulled, m_blinkTime) = (CaretColor, false, Time.UnscaledNow + BlinkSeconds);
        Put(m_caret, caret);
    }

    void Blink()
    {
        if (m_caret == null || Time.UnscaledNow < m_blinkTime) return;
        m_blinkTime = Time.UnscaledNow + BlinkSeconds;
        m_caret.IsCulled = !m_caret.IsCulled;
    }

    /// <summary>Underlines what an input method is putting together, or covers the selection.</summary>
    void ShowMarks()
    {
        bool isComposing = m_composition.Length > 0;
        int from = isComposing ? m_editor.Caret : m_editor.SelectionStart;
        int to = isComposing ? from + m_composition.Length : m_editor.SelectionEnd;
        if (IsFocused && to > from) m_label.Layout.AddBoxes(ElementOf(from), ElementOf(to), s_boxes);
        while (m_marks.Count < s_boxes.Count) m_marks.Add(AddMark("Selection"));
        for (int i = 0; i < m_marks.Count; i++)
        {
            m_marks[i].Owner.SetActive(i < s_boxes.Count);
            if (i >= s_boxes.Count) continue;
            var box = s_boxes[i];
            m_marks[i].Color = isComposing ? CaretColor : SelectionColor;
            Put(m_marks[i], isComposing ? box with { Size = new Vector2(box.Width, CaretWidth / 2) } : box);
        }
    }

    Image AddMark(string name)
    {
        var mark = new SceneObject(name, m_label.Owner).Add<Image>();
        mark.CatchesTouches = false;
        return mark;
    }

    static void Put(Image mark, Area area)
    {
        mark.Rect.Size = area.Size;
        mark.Owner.LocalPosition = new Vector3(area.Center, 0);
    }

    /// <summary>Moves the label behind its window until the caret shows, and leaves no gap that letters could fill.</summary>
    void KeepInSight(Area caret)
    {
        var window = m_label.Rect.Parent;
        if (window == null) return;
        var rest = new Vector2(m_label.Owner.LocalPosition.X, m_label.Owner.LocalPosition.Y) - m_shift;
        var (view, text) = (window.Area, m_label.Bounds.With(caret));
        var shift = Vector2.Zero;
        if (text.Width > view.Width) shift.X = Follow(0);
        if (IsMultiLine && text.Height > view.Height) shift.Y = Follow(1);
        Shift(shift);

        float Follow(int axis)
        {
            float from = view.Min[axis] - rest[axis], to = view.Max[axis] - rest[axis];
            float filled = Math.Clamp(m_shift[axis], to - text.Max[axis], from - text.Min[axis]);
            return MathF.Max(from - caret.Min[axis], MathF.Min(to - caret.Max[axis], filled));
        }
    }

    void Shift(Vector2 shift)
    {
        if (shift == m_shift) return;
        m_label.Rect.AnchoredPosition += shift - m_shift;
        m_shift = shift;
    }

    Area CaretAt(int index)
    {
        var box = m_label.Layout.CaretAt(ElementOf(index));
        return new Area(box.X - CaretWidth / 2, box.Y, CaretWidth, box.Height);
    }

    /// <summary>Converts a string index (UTF-16 units) to the label's element index (code points).</summary>
    int ElementOf(int index)
    {
        int count = 0;
        foreach (char c in m_label.Value.AsSpan(0, Math.Min(index, m_label.Value.Length)))
        {
            if (!char.IsLowSurrogate(c)) count++;
        }

        return count;
    }

    int IndexAt(Vector2 point)
    {
        string text = m_label.Value;
        int index = 0, element = m_label.Layout.ElementAt(point);
        for (; element > 0 && index < text.Length; element--) index += char.IsSurrogatePair(text, index) ? 2 : 1;
        return index;
    }

    /// <summary>In the order in which they were pressed.</summary>
    void TakeKeys()
    {
        bool isTouched = false;
        foreach (var e in PlayerInput.Events)
        {
            if (e.Kind == InputKind.Text) m_editor.Insert(e.Text);
            else if (e.Kind == InputKind.KeyDown) Press(e);
            else if (e.Kind != InputKind.Composition) continue;
            isTouched = true;
            if (!IsFocused) return;
        }

        if (!isTouched) return;
        m_composition = PlayerInput.Composition;
        SyncFromEditor();
    }

    void Press(in InputEvent e)
    {
        // While an input method is at work, the keys are meant for it.
        if (m_composition.Length > 0) return;
        switch (e.Key)
        {
            case Key.Left: m_editor.Move(-1, e.WithControl, e.WithShift); break;
            case Key.Right: m_editor.Move(1, e.WithControl, e.WithShift); break;
            case Key.Up: MoveLine(1, e.WithShift); break;
            case Key.Down: MoveLine(-1, e.WithShift); break;
            case Key.Home: MoveToEdge(float.NegativeInfinity, e); break;
            case Key.End: MoveToEdge(float.PositiveInfinity, e); break;
            case Key.Backspace: m_editor.Delete(-1, e.WithControl); break;
            case Key.Delete: m_editor.Delete(1, e.WithControl); break;
            case Key.Enter when IsMultiLine: m_editor.Insert("\n"); break;
            case Key.Enter: Submit(); break;
            case Key.Escape: Cancel(); break;
            case Key.A when e.WithControl: m_editor.SelectAll(); break;
            case Key.C when e.WithControl: Copy(); break;
            case Key.X when e.WithControl: Cut(); break;
            case Key.V when e.WithControl: m_editor.Insert(Clipboard.Current.Text); break;
        }
    }

    /// <param name="direction">1 up, -1 down.</param>
    void MoveLine(int direction, bool select)
    {
        var caret = CaretAt(m_editor.Caret);
        if (IsMultiLine) m_editor.MoveTo(IndexAt(caret.Center + new Vector2(0, direction * caret.Height)), select);
    }

    /// <summary>To the start or the end of the line, or with control of all the text.</summary>
    void MoveToEdge(float x, in InputEvent e)
    {
        int edge = x < 0 ? 0 : m_editor.Text.Length;
        if (IsMultiLine && !e.WithControl) edge = IndexAt(new Vector2(x, CaretAt(m_editor.Caret).Center.Y));
        m_editor.MoveTo(edge, e.WithShift);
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
        if (m_editor.HasSelection) Clipboard.Current.Text = m_editor.SelectedText;
    }

    void Cut()
    {
        if (!m_editor.HasSelection) return;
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
