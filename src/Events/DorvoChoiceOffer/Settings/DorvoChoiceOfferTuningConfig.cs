using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DorvoChoiceOffer;

/// <summary>The shipped copy of the remote document.</summary>
public sealed class DorvoChoiceOfferTuningConfig : DataAsset
{
    [Authored] int m_unlockLevel = DorvoChoiceOfferConfig.DefaultUnlockLevel;
    [Authored] int m_durationMinutes = DorvoChoiceOfferConfig.DefaultDurationMinutes;
    [Authored] int m_cooldownMinutes = DorvoChoiceOfferConfig.DefaultCooldownMinutes;

    /// <summary>From left to right. A column that is left out sells the built-in package.</summary>
    [Authored] List<ChoiceOfferPackageEntry> m_packages = [];

    [Authored] string? m_buyAllProductId;

    public DorvoChoiceOfferBundleDto Document => field ??= new()
    {
        UnlockLevel = m_unlockLevel,
        DurationMinutes = m_durationMinutes,
        CooldownMinutes = m_cooldownMinutes,
        Package1 = m_packages.ElementAtOrDefault(0)?.ToDto(),
        Package2 = m_packages.ElementAtOrDefault(1)?.ToDto(),
        Package3 = m_packages.ElementAtOrDefault(2)?.ToDto(),
        BuyAllProductId = m_buyAllProductId,
    };
}
