using System.Numerics;
using Core.LiveOps;

namespace Core.Shop;

/// <summary>Reveals a purchase, or the prize of the shop's free video.</summary>
public class ShopResultsPopup : RewardResultsPopup
{
    [Authored] SceneObject? m_subtitle;
    [Authored] float m_subtitleDelay = 0.15f;
    [Authored] float m_subtitlePopDuration = 0.25f;
    [Authored] JTEase m_subtitleEase = JTEase.OutBack;

    protected override void OnOpen(ResultsShowing results)
    {
        base.OnOpen(results);
        if (m_subtitle == null) return;
        m_subtitle.LocalScale = Vector3.Zero;
        m_subtitle.JTScale(Vector3.One, m_subtitlePopDuration, m_subtitleEase).SetDelay(m_subtitleDelay);
    }
}

/// <summary>Reveals the removal of ads.</summary>
public sealed class NoAdsResultsPopup : ShopResultsPopup;
