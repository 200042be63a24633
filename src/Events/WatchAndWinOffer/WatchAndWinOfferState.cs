using Core.Shop.Data;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>
/// The present day, and the bank of rewards that outlives it. Times are Unix milliseconds, and steps count from 0.
/// </summary>
public sealed class WatchAndWinOfferState : TimedRoundState
{
    public int? ConfigVersion;
    public long RolledAtMs;

    public List<WatchAndWinOfferStepDto> Steps = [];
    public int AdsWatched;

    /// <summary>The steps that are reached, whether paid or still banked.</summary>
    public List<int> ClaimedSteps = [];

    public bool Settled, ExpiredEventSent, SettledSent;
    public int RunCount, LifetimeAdsWatched;
    public List<WatchAndWinOfferBankedStep> BankedSteps = [];

    /// <summary>Kept for the reports for as long as steps of that day are banked.</summary>
    public WatchAndWinOfferState? PreviousDay;

    /// <summary>The bank of old saves.</summary>
    public List<ShopReward> BankedRewards = [];

    /// <summary>The name of <see cref="RoundState.AnalyticsStartSent"/> in old saves.</summary>
    public bool StartedSent { set => AnalyticsStartSent |= value; }

    /// <summary>The name of <see cref="RoundState.IntroShown"/> in old saves.</summary>
    public bool Opened { set => IntroShown |= value; }

    public int StepCount => Steps.Count;

    public bool AllStepsClaimed => StepCount > 0 && NextStepIndex < 0;

    /// <summary>The lowest step that isn't reached; -1 if there is none.</summary>
    internal int NextStepIndex
    {
        get
        {
            for (int i = 0; i < StepCount; i++)
            {
                if (!IsStepClaimed(i)) return i;
            }

            return -1;
        }
    }

    public bool IsStepClaimed(int index) => ClaimedSteps.Contains(index);

    /// <summary>Restores the missing collections of a damaged save.</summary>
    public void EnsureCollections()
    {
        Steps = WatchAndWinOfferStepDto.CopyLadder(Steps);
        BankedSteps.RemoveAll(static step => step == null);
        PreviousDay?.EnsureCollections();
    }

    /// <summary>A copy of the day without the bank and the other data that spans days.</summary>
    public WatchAndWinOfferState DayOnly()
    {
        var day = (WatchAndWinOfferState)MemberwiseClone();
        day.ExpiryWarningDismissedEventId = null;
        day.PreviousDay = null;
        day.BankedSteps = [];
        day.BankedRewards = [];
        return day;
    }
}
