using Engine.UI;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>The bar reaches each node just when its videos are watched, and moves evenly between them.</summary>
public sealed partial class WatchAndWinOfferScreen
{
    /// <summary>Of the day that is drawn, which may be over by the time its last video is paid out.</summary>
    readonly List<(int Ads, float X)> m_nodes = [];

    [Authored] Rect m_progressFill = null!;
    [Authored] float m_fillTweenDuration = 0.45f;
    [Authored] JTEase m_fillTweenEase = JTEase.OutQuad;

    TweenHandle m_fillTween;

    /// <param name="nodes">The videos that each needs, and its distance from the bar's start.</param>
    public static float FillWidthForAds(IEnumerable<(int Ads, float X)> nodes, int adsWatched)
    {
        (int Ads, float X) passed = (0, 0);
        foreach (var node in nodes)
        {
            if (adsWatched < node.Ads)
                return float.Lerp(passed.X, node.X, (float)(adsWatched - passed.Ads) / (node.Ads - passed.Ads));
            passed = node;
        }

        return passed.X;
    }

    void MeasureNodes()
    {
        m_nodes.Clear();
        foreach (var (index, view) in m_stepViews.Take(Feature.StepCount).Index())
            m_nodes.Add((Feature.GetStepAdsRequired(index), m_progressFill.Owner.ToLocal(view.ProgressAnchor).X));
    }

    void ApplyFill(int adsWatched, bool animate)
    {
        var size = m_progressFill.SizeDelta with { X = Math.Max(0, FillWidthForAds(m_nodes, Math.Max(0, adsWatched))) };
        m_fillTween.Kill();
        if (animate) m_fillTween = m_progressFill.JTSizeDelta(size, m_fillTweenDuration, m_fillTweenEase);
        else m_progressFill.SizeDelta = size;
    }
}
