using Core.Notifications;

namespace Core.LiveOps.PowerPlay;

/// <summary>The running session is in its last minutes.</summary>
public sealed class PowerPlayRaceEndingNotification() : PowerPlayNotification("power_play_race_ending", "race")
{
    [Authored] int m_minutesBeforeEnd = 15;

    public override int Id => 44;

    protected override string OnceKey => $"{base.OnceKey}_{Race.SessionStartMs}";

    protected override string? Propose(NotifContext ctx, List<NotificationCandidate> into)
    {
        if (!Race.IsSessionLive) return "no live Varir Izov session";
        if (NotifContext.SentOnce(OnceKey)) return "race-ending notification already scheduled once for this session";
        int minutes = Math.Max(1, m_minutesBeforeEnd);
        var fireAt = NotifContext.ToLocalMinute(Race.EffectiveSessionEndMs - minutes * TimeSpan.MillisecondsPerMinute);
        if (fireAt <= ctx.Now) return $"the last {minutes} minutes of this session are already under way";
        into.Add(new(Id, Kind, NotificationPriority.P2, NotificationChannel.Events, fireAt, Copy)
        {
            MarkOnceKey = OnceKey,
            MaxFireAt = NotifContext.ToLocalMinute(Race.EffectiveSessionEndMs),
        });
        return null;
    }
}
