using System.Numerics;
using Engine.UI;

namespace Core.LiveOps.DartNight;

/// <summary>Where a panel stands while the claim button is shown. Otherwise it stands as it is authored.</summary>
public sealed class DartNightClaimLayout
{
    (Vector2 Position, Vector2 Size)? m_rest;

    [Authored] public Rect Target { get; set; } = null!;

    /// <summary>Its lower edge moves up by so much.</summary>
    [Authored] public float Rise { get; set; }

    public void Apply(bool claim)
    {
        var (position, size) = m_rest ??= (Target.AnchoredPosition, Target.SizeDelta);
        var rise = new Vector2(0, claim ? Rise : 0);
        (Target.AnchoredPosition, Target.SizeDelta) = (position + rise * (1 - Target.Pivot.Y), size - rise);
    }
}
