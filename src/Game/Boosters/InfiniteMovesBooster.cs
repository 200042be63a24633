using Core.Gameplay;
using Foundation.Feedbacks;

namespace Core.Boosters;

/// <summary>Endless Balls: for some seconds from the next shot on, shots take no move.</summary>
public sealed class InfiniteMovesBooster : Booster
{
    [Authored] public float Duration { get; set; } = 3;

    /// <summary>Seconds in which the button's ring fills while the effect waits for its shot.</summary>
    [Authored] public float FillUpTime { get; set; } = 0.2f;

    /// <summary>Sound and vibration for the odd beats of the countdown.</summary>
    [Authored] public Feedback? Tick { get; set; }

    /// <summary>Sound and vibration for the even beats.</summary>
    [Authored] public Feedback? Tack { get; set; }

    [Authored] public float TickInterval { get; set; } = 0.25f;

    [Authored] public float FastTickInterval { get; set; } = 0.125f;

    /// <summary>With this many seconds left, the beats come faster.</summary>
    [Authored] public float FastTickFinalSeconds { get; set; } = 1;

    public override bool IsInstant => true;

    public override void OnActivate(BallController cannon)
    {
        if (LevelController.Instance != null) LevelController.Instance.GrantInfiniteMoves(Duration);
        cannon.Model.SetCannonVariant(CannonVariant.Infinity);
    }

    public override void OnDeactivate(BallController cannon)
    {
        if (LevelController.Instance != null) LevelController.Instance.ClearInfiniteMoves();
        cannon.Model.SetCannonVariant(CannonVariant.Normal);
    }

    public override void OnEffectEnded(BallController cannon) => cannon.Model.SetCannonVariant(CannonVariant.Normal);
}
