using Engine.UI;

namespace Core.LiveOps.DartNight;

/// <summary>Shortens a panel that hangs from its top while the claim button is shown below it.</summary>
public sealed class DartNightClaimLayout
{
    float? m_restHeight;

    [Authored] public Rect Target { get; set; } = null!;

    /// <summary>How far the lower edge moves up.</summary>
    [Authored] public float Rise { get; set; }

    public void Apply(bool claim) =>
        Target.SizeDelta = Target.SizeDelta with { Y = (m_restHeight ??= Target.SizeDelta.Y) - (claim ? Rise : 0) };
}
