using System.Numerics;
using Engine.Logging;
using Engine.Maths;

namespace Engine.UI;

/// <summary>The entry point for effects that move and colour single characters.</summary>
public sealed partial class Text
{
    static readonly List<Text> s_pending = [];

    bool m_isRebuilding;

    /// <summary>Raised after a text's characters were laid out again, which discards changes to their vertices.</summary>
    public static event Action<Text>? Rebuilt;

    /// <summary>
    /// Letters, spaces and icons in order. Vertices and colours may be changed in place; <see cref="ApplyVertices"/> shows them.
    /// </summary>
    public Span<TextCharacter> Characters
    {
        get
        {
            if (!m_isLaidOut) Rebuild();
            return m_characters.AsSpan(0, m_characterCount);
        }
    }

    /// <summary>Something was changed that doesn't show yet.</summary>
    public bool HasPendingChanges => !m_isLaidOut;

    /// <summary>Puts all characters in their places again. Works on an inactive object, too.</summary>
    public void Rebuild()
    {
        if (m_isRebuilding) return;
        m_isRebuilding = true;
        try
        {
            LayOut();
            ResetVertices();
            m_isLaidOut = true;
            Rebuilt?.Invoke(this);
        }
        catch (Exception e) { EngineLog.CallbackFailed(this, nameof(Rebuilt), e); }
        finally { m_isRebuilding = false; }

        SetDirty();
    }

    /// <summary>Shows the changed vertices and colours of <see cref="Characters"/>.</summary>
    public void ApplyVertices() => SetDirty();

    /// <summary>Takes back all changes of vertices and colours.</summary>
    public void ResetVertices()
    {
        foreach (ref var character in m_characters.AsSpan(0, m_characterCount))
        {
            var (min, max) = (character.Area.Min, character.Area.Max);
            character.Vertices[0] = new Vector3(min, 0);
            character.Vertices[1] = new Vector3(min.X, max.Y, 0);
            character.Vertices[2] = new Vector3(max, 0);
            character.Vertices[3] = new Vector3(max.X, min.Y, 0);
        }

        ResetColors();
    }

    public override void OnEnable()
    {
        base.OnEnable();
        if (!m_isLaidOut) s_pending.Add(this);
    }

    protected override void OnColorChanged()
    {
        if (m_isLaidOut) ResetColors();
        base.OnColorChanged();
    }

    /// <summary>Rebuilds changed texts, so that listeners can add their effects before the drawing.</summary>
    internal static void UpdatePending()
    {
        for (int i = 0; i < s_pending.Count; i++)
        {
            var text = s_pending[i];
            if (!text.m_isLaidOut && text.IsActiveAndEnabled) text.Rebuild();
        }

        s_pending.Clear();
    }

    internal static void Reset()
    {
        Rebuilt = null;
        s_pending.Clear();
    }

    void SetLayoutDirty()
    {
        if (m_isLaidOut && IsActiveAndEnabled) s_pending.Add(this);
        m_isLaidOut = false;
        SetDirty();
    }

    void ResetColors()
    {
        if (m_style == null) return;
        float capHeight = m_style.Font.Metrics.CapHeight;
        foreach (ref var character in m_characters.AsSpan(0, m_characterCount))
        {
            ref readonly var element = ref ElementOf(character);
            var color = element.Color is { } own ? own.WithAlpha(own.A * Color.A) : Color;
            if (element.Icon != null) color = Color.White.WithAlpha(Color.A);
            var gradient = element.Gradient != null ? element.Gradient : m_gradient != null ? m_gradient : m_style.Gradient;
            if (gradient == null || element.Icon != null)
            {
                for (int i = 0; i < 4; i++) character.Colors[i] = color.ToRgba32();
                continue;
            }

            float height = capHeight * character.Size;
            float low = (character.Area.Y - character.Baseline) / height,
                high = (character.Area.Max.Y - character.Baseline) / height;
            character.Colors[0] = (color * gradient.At(false, low)).ToRgba32();
            character.Colors[1] = (color * gradient.At(false, high)).ToRgba32();
            character.Colors[2] = (color * gradient.At(true, high)).ToRgba32();
            character.Colors[3] = (color * gradient.At(true, low)).ToRgba32();
        }
    }
}
