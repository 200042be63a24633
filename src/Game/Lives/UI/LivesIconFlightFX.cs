using Engine.UI;

namespace Core.UI;

/// <summary>Flies a heart to the lives badge, which keeps its old count until the landing. It grants nothing.</summary>
public sealed class LivesIconFlightFX : IconFlightFX<LivesIconFlightSettings>
{
    [Authored] LivesViewButton? m_livesBadge;

    /// <summary>Where the heart lands, if not at the badge's own fly target.</summary>
    [Authored] Rect? m_target;

    /// <summary>The object that is punched at the landing; defaults to the landing point.</summary>
    [Authored] SceneObject? m_punchTarget;

    public static LivesIconFlightFX? Instance { get; private set; }

    protected override string LogTag => "[AddLives]";

    protected override Rect? LandingPoint => m_target != null ? m_target : m_livesBadge != null ? m_livesBadge.FlyTarget : null;

    protected override SceneObject? PunchTarget => m_punchTarget != null ? m_punchTarget : base.PunchTarget;

    public override void OnCreate() => Instance = this;

    public override void OnDestroy()
    {
        base.OnDestroy();
        if (ReferenceEquals(Instance, this)) Instance = null;
    }

    /// <summary>Keeps the badge's count for a heart that takes off later.</summary>
    public void HoldCount() => SetCounterHeld(true);

    public void ReleaseCount() => SetCounterHeld(false);

    /// <param name="source">The image that the heart replaces; its object is deactivated.</param>
    /// <param name="onFlightEnded">Called once with whether the heart landed.</param>
    /// <param name="delay">Seconds before the heart takes off.</param>
    public async Promise Play(
        Image? source, string? amountLabel, bool? showPlusSign = null, Action<bool>? onFlightEnded = null, float delay = 0)
    {
        if (source == null || !IsActiveAndEnabled)
        {
            if (source != null) Log.Warning("[AddLives] Lives badge is not on screen — no flight.", this);
            onFlightEnded?.Invoke(false);
            return;
        }

        if (!TryBegin(source, onFlightEnded, out var heart, out int run)) return;
        if (amountLabel != null && heart.AmountLabel != null) heart.AmountLabel.Value = amountLabel;
        if (showPlusSign is { } plus && heart.PlusSign != null) heart.PlusSign.SetActive(plus);
        heart.PlayTakeoffBursts();

        // The first burst hides the exchange of the two hearts.
        float swapTime = Math.Min(delay, heart.FirstBurstDelay);
        if (!await Runs.WaitAsync(run, swapTime)) return;
        heart.ShowBadge();
        if (source != null) source.Owner.SetActive(false);
        if (!await Runs.WaitAsync(run, delay - swapTime)) return;
        heart.StartTrail();
        if (await Runs.WaitAsync(run, heart.StartDelay)) await FlyAsync(heart, run);
    }

    protected override void SetCounterHeld(bool isHeld)
    {
        if (m_livesBadge == null) return;
        if (isHeld) m_livesBadge.HoldUpdates();
        else m_livesBadge.ReleaseUpdates();
    }

    async Promise FlyAsync(LivesIconFlightSettings heart, int run)
    {
        heart.MoveTo(LandingPoint!, heart.BowTowards(LandingPoint!));
        float grow = heart.GrowTime, shrink = heart.Duration - grow;
        if (grow > 0) heart.ScaleTo(heart.PeakScale, grow, heart.GrowEase);
        if (!await Runs.WaitAsync(run, grow)) return;
        if (shrink > 0) heart.ScaleTo(heart.EndScale, shrink, heart.ShrinkEase);
        if (await Runs.WaitAsync(run, shrink)) await LandAsync(heart, run);
    }
}
