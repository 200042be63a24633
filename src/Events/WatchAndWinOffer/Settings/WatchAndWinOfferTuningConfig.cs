using Core.Shop.Data;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>Authored settings, for whatever the remote document leaves open.</summary>
public sealed class WatchAndWinOfferTuningConfig : DataAsset
{
    [Authored] bool m_enabled = true;
    [Authored] int m_unlockLevel = WatchAndWinOfferConfig.DefaultUnlockLevel;
    [Authored] int m_startHour, m_startMinute;

    /// <summary>Less than a day leaves a daily gap without an offer.</summary>
    [Authored] int m_durationMinutes = WatchAndWinOfferConfig.MinutesPerDay;

    /// <summary>The screen has room for three.</summary>
    [Authored] List<StepEntry> m_steps = [];

    public WatchAndWinOfferBundleDto Document => field ??= new()
    {
        Enabled = m_enabled,
        UnlockLevel = m_unlockLevel,
        StartHour = m_startHour,
        StartMinute = m_startMinute,
        DurationMinutes = m_durationMinutes,
        Steps = m_steps.Count > 0 ? [.. m_steps.Select(static step => step.ToDto())] : null,
    };

    /// <summary>An authored step.</summary>
    public sealed class StepEntry
    {
        [Authored] public int AdsRequired { get; set; } = 1;

        [Authored] public List<ShopReward> Rewards { get; set; } = [];

        public WatchAndWinOfferStepDto ToDto() =>
            new() { AdsRequired = Math.Max(1, AdsRequired), Rewards = [.. LiveOpsRewardDtos.From(Rewards)] };
    }
}
