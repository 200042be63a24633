using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;

namespace Engine.UI.Widgets;

/// <summary>Shows the text with caret and selection, and keeps the caret in sight.</summary>
public sealed partial class TextInput
{
    const float BlinkSeconds = 0.5f;
    const float CaretWidth = 4;

    static readonly List<Area> s_boxes = [];

    readonly List<Image> m_marks = [];
    Image? m_caret;
    double m_blinkTime;

    /// <summary>How far the label stands from where it was put.</summary>
    Vector2 m_shift;

    [Authored] public Color CaretColor { get; set; } = new(0.137f, 0.157f, 0.361f);

    [Authored] public Color SelectionColor { get; set; } = new(0.165f, 0.616f, 0.941f, 0.35f);

    Area CaretOnScreen
    {
        get
        {
            if (m_label == null) return default;
            var caret = CaretAt(m_editor.Caret);
            return Area.Between(m_label.Rect.ToScreen(caret.Min), m_label.Rect.ToScreen(caret.Max));
        }
    }

    void Show()
    {
        if (m_label == null) return;
        string text = IsPassword ? new string('•', m_text.Length) : m_text;
        m_label.HasMarkup = false;
        m_label.Value = m_composition.Length > 0 ? text.Insert(m_editor.Caret, m_composition) : text;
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
        if (IsFocused && to > from) m_label.AddBoxes(ElementOf(from), ElementOf(to), s_boxes);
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
        var box = m_label.CaretAt(ElementOf(index));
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
        int index = 0, element = m_label.ElementAt(point);
        for (; element > 0 && index < text.Length; element--) index += char.IsSurrogatePair(text, index) ? 2 : 1;
        return index;
    }
}
