using System.Numerics;
using Engine.Maths;
using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The cups of all tiers in a row: the player's is large and lit, those still to be won are pale.</summary>
public sealed class BrumoLeagueLadderView : Component
{
    [Authored] List<Image> m_cups = [];
    [Authored] Rect m_marker = null!;
    [Authored] Color m_unreachedColor = Color.White;
    [Authored] float m_currentScale = 1.45f;

    public void Show(BrumoLeagueTier tier, float seconds = 0)
    {
        foreach (var (index, cup) in m_cups.Index())
        {
            var scale = new Vector3(index == (int)tier ? m_currentScale : 1);
            cup.Color = index <= (int)tier ? Color.White : m_unreachedColor;
            if (seconds > 0) _ = cup.Owner.JTScale(scale, seconds, JTEase.OutBack);
            else cup.Owner.LocalScale = scale;
        }

        var place = m_marker.AnchoredPosition with { X = m_cups[(int)tier].Get<Rect>()!.AnchoredPosition.X };
        if (seconds > 0) _ = m_marker.JTAnchoredPos(place, seconds, JTEase.OutBack);
        else m_marker.AnchoredPosition = place;
    }
}
