using Engine.UI;

namespace Core.UI;

/// <summary>
/// The dark background of a popup. Together, those of all open popups are as dark as the darkest one, so that the picture behind them
/// keeps its brightness while one popup opens over another or takes its place.
/// </summary>
public sealed class Scrim : Component
{
    static readonly List<Scrim> s_open = [];

    Image m_image = null!;
    CanvasGroup? m_popup;
    float m_fullAlpha;
    int m_layer;

    /// <summary>From 0 with no popup open to 1 behind a whole one; it stays 1 while one popup takes the place of another.</summary>
    public static float Share => Measure() is var (darkest, sum) && darkest > 0 ? MathF.Min(sum / darkest, 1) : 0;

    /// <summary>How dark it would be alone.</summary>
    float Alpha => m_image.Color.A * (m_popup != null ? m_popup.Alpha : 1);

    public override void OnCreate()
    {
        m_image = Owner.Get<Image>()!;
        m_fullAlpha = m_image.Color.A;
    }

    public override void OnEnable()
    {
        m_popup = Owner.Parent!.Get<CanvasGroup>();
        m_layer = m_image.Canvas is var canvas && canvas != null ? canvas.Order : 0;
        s_open.Add(this);
    }

    public override void OnDisable() => s_open.Remove(this);

    /// <summary>One of them sees to all.</summary>
    public override void OnLateUpdate()
    {
        if (s_open[0] != this) return;
        SortFrontToBack();
        var (darkest, sum) = Measure();
        float light = 1 - MathF.Min(sum, darkest), passed = 1;
        foreach (var scrim in s_open)
        {
            float alpha = scrim.Alpha, shown = MathF.Min(alpha, passed > light ? 1 - light / passed : 0);
            scrim.m_image.RenderedAlpha = alpha > 0 ? shown / alpha : 1;
            passed *= 1 - shown;
        }
    }

    /// <returns>The alpha of the darkest one when it is whole, and that of all of them now.</returns>
    static (float Darkest, float Sum) Measure()
    {
        float darkest = 0, sum = 0;
        foreach (var scrim in s_open)
        {
            darkest = MathF.Max(darkest, scrim.m_fullAlpha);
            sum += scrim.Alpha;
        }

        return (darkest, sum);
    }

    /// <summary>By insertion, since they are few and mostly in order.</summary>
    static void SortFrontToBack()
    {
        for (int i = 1; i < s_open.Count; i++)
        {
            for (int k = i; k > 0 && s_open[k].IsInFrontOf(s_open[k - 1]); k--) (s_open[k], s_open[k - 1]) = (s_open[k - 1], s_open[k]);
        }
    }

    bool IsInFrontOf(Scrim other) => m_layer != other.m_layer
        ? m_layer > other.m_layer
        : Owner.Parent!.SiblingIndex > other.Owner.Parent!.SiblingIndex;
}
