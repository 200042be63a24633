namespace Core.LiveOps.DailyReward;

/// <summary>Running tweens that are stopped together.</summary>
sealed class TweenSet
{
    readonly List<TweenHandle> m_tweens = [];

    public TweenHandle Add(TweenHandle tween)
    {
        m_tweens.Add(tween);
        return tween;
    }

    public void Kill()
    {
        // A continuation may run at once and change the list.
        TweenHandle[] running = [.. m_tweens];
        m_tweens.Clear();
        foreach (var tween in running) tween.Kill();
    }
}
