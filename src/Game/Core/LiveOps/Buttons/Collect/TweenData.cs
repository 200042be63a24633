namespace Core.LiveOps;

/// <summary>The authored timing of one tween, in seconds.</summary>
public sealed class TweenData
{
    [Authored] public float Duration { get; set; }

    [Authored] public JTEase Ease { get; set; } = JTEase.Linear;

    [Authored] public float StartDelay { get; set; }

    public float TotalDuration => StartDelay + Duration;
}
