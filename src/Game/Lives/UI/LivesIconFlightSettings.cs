using System.Numerics;
using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>The heart that flies to the lives badge: it grows, then shrinks, on a bowed path.</summary>
public sealed class LivesIconFlightSettings : IconFlightSettings
{
    readonly EffectRuns m_burstRuns = new();
    int m_pendingBursts;

    public LivesIconFlightSettings() => (StartDelay, Duration, EndScale) = (0.08f, 0.8f, 0.6f);

    [Authored] public Text? AmountLabel { get; set; }

    [Authored] public SceneObject? PlusSign { get; set; }

    /// <summary>How far the path bows sideways, in units of the canvas.</summary>
    [Authored] public float MaxX { get; set; }

    [Authored] public float MaxY { get; set; }

    /// <summary>The path bows towards the side that the heart comes from.</summary>
    [Authored] public bool MirrorBySide { get; set; } = true;

    [Authored] public float PeakScale { get; set; } = 1.6f;

    [Authored] public float GrowDuration { get; set; } = 0.18f;

    [Authored] public EaseSelector GrowEase { get; set; } = JTEase.OutBack;

    [Authored] public EaseSelector ShrinkEase { get; set; } = JTEase.InOutQuad;

    [Authored] public List<DelayedVfx> TakeoffBurstVfx { get; set; } = [];

    public float FirstBurstDelay =>
        TakeoffBurstVfx.Count > 0 ? Math.Max(TakeoffBurstVfx.Min(static burst => burst.Delay), 0) : float.PositiveInfinity;

    /// <summary>Seconds of the flight in which the heart grows.</summary>
    public float GrowTime => PeakScale > StartScale ? Math.Clamp(GrowDuration, 0, Duration) : 0;

    public override bool HasLiveParticles => m_pendingBursts > 0 || base.HasLiveParticles;

    protected override IEnumerable<ParticleSystem> Systems =>
        base.Systems.Concat(TakeoffBurstVfx.Select(static burst => burst.System));

    public Vector2 BowTowards(Rect target) =>
        new(MirrorBySide && Mover!.Owner.LocalPosition.X < PlaceOf(target).X ? -MaxX : MaxX, MaxY);

    public void PlayTakeoffBursts()
    {
        int run = m_burstRuns.Next();
        foreach (var burst in TakeoffBurstVfx) PlayBurstAfterAsync(burst, run).Forget();
    }

    public override void Hide()
    {
        m_burstRuns.Next();
        m_pendingBursts = 0;
        base.Hide();
    }

    async Promise PlayBurstAfterAsync(DelayedVfx burst, int run)
    {
        m_pendingBursts++;
        if (!await m_burstRuns.WaitAsync(run, burst.Delay)) return;
        m_pendingBursts--;
        if (burst.System != null) Restart(burst.System);
    }
}

/// <summary>A burst of particles some seconds after the start of a flight.</summary>
public sealed class DelayedVfx
{
    [Authored] public ParticleSystem System { get; set; } = null!;

    [Authored] public float Delay { get; set; }
}
