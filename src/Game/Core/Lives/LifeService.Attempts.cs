using Core.Economy;
using Core.Shop.Data;
using Engine.Loop;

namespace Core.Lives;

/// <summary>What an attempt at a level costs, also when the program ends in the middle of it.</summary>
public sealed partial class LifeService
{
    const char PayloadSeparator = '|';

    bool m_inLevel;
    bool m_attemptWon;
    bool m_lifeLostThisAttempt;

    /// <summary>
    /// An attempt interrupted by the end of the program; kept until the countdowns are loaded and it can be charged.
    /// </summary>
    AbandonedAttempt? m_abandoned;

    /// <summary>Ending the attempt now would cost a life.</summary>
    public bool IsAttemptAtRisk => m_inLevel && !m_attemptWon && !m_lifeLostThisAttempt;

    /// <summary>The attempt that ended last has cost a life.</summary>
    public bool LifeLostThisAttempt => m_lifeLostThisAttempt;

    public string GuardKey => "lives";

    public void BeginLevel() => (m_inLevel, m_attemptWon, m_lifeLostThisAttempt) = (true, false, false);

    public void OnLevelWon() => (m_inLevel, m_attemptWon) = (false, true);

    public void OnLevelFailed() => EndAttempt("level_fail", CurrentAttempt.Id);

    public void OnLevelQuit(string? gameGuid = null) => EndAttempt("level_quit", gameGuid ?? CurrentAttempt.Id);

    public bool TryCaptureState(out string? payload)
    {
        payload = IsAttemptAtRisk ? (HasUnlimited ? "1" : "0") + PayloadSeparator + CurrentAttempt.Id : null;
        return payload != null;
    }

    public void OnAbruptQuit(string payload, DateTime quitTimeUtc)
    {
        m_winStreakCount.SetValue(0);
        string[] parts = payload.Split(PayloadSeparator, 2);
        if (!LivesEnabled || parts[0] == "1") return;
        var abandoned = new AbandonedAttempt(quitTimeUtc, parts.Length > 1 && parts[1].Length > 0 ? parts[1] : null);
        if (m_ready) ChargeAbandoned(abandoned);
        else m_abandoned = abandoned;
    }

    void EndAttempt(string source, string? gameGuid)
    {
        m_winStreakCount.SetValue(0);
        m_inLevel = false;
        if (!LivesEnabled || HasUnlimited || m_attemptWon || m_lifeLostThisAttempt || Lives == 0) return;
        m_lifeLostThisAttempt = true;
        SpendLife(source, gameGuid);
    }

    void SpendLife(string source, string? gameGuid) =>
        Change(GameResourceType.Life, -1, EconomyTransaction.For(source, PaymentMethod.Auto).WithGameGuid(gameGuid));

    /// <summary>As if the life had been lost when the program ended: by now it may have regenerated, or be about to.</summary>
    void ChargeAbandoned(AbandonedAttempt attempt)
    {
        m_abandoned = null;
        if (HasUnlimited || Lives == 0) return;
        var period = TimeSpan.FromMilliseconds(RegenMs);
        var elapsed = Time.UtcNow.UtcDateTime - attempt.EndedUtc;
        bool wasRegenerating = IsRegenerating;
        if (!wasRegenerating && elapsed >= period) return;

        using (GlobalSave.BeginStep())
        {
            SpendLife("level_quit", attempt.GameGuid);
            if (!wasRegenerating && IsRegenerating && elapsed > TimeSpan.Zero)
                Clock.SetEndTime(RegenKey, attempt.EndedUtc + period);
        }

        Listeners.Notify(LivesChanged);
    }

    readonly record struct AbandonedAttempt(DateTime EndedUtc, string? GameGuid);
}
