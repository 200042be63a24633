using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>The shipped copy of the remote document.</summary>
public sealed class DynamicDorvoChoiceOfferTuningConfig : DataAsset
{
    [Authored] int? m_unlockLevel;
    [Authored] List<VariantEntry> m_variants = [];

    public DynamicDorvoChoiceOfferBundleDto Document => field ??= BuildDocument();

    DynamicDorvoChoiceOfferBundleDto BuildDocument()
    {
        var document = new DynamicDorvoChoiceOfferBundleDto { UnlockLevel = m_unlockLevel };
        foreach (var entry in m_variants.Where(static entry => !string.IsNullOrWhiteSpace(entry.Id)))
            document.Variants[entry.Id.Trim()] = entry.ToDto();
        return document;
    }

    /// <summary>A skin's block. What is left out has the default of <see cref="DynamicDorvoChoiceOfferConfig"/>.</summary>
    public sealed class VariantEntry
    {
        [Authored] public string Id { get; set; } = "";
        [Authored] public string? AbKey { get; set; }

        /// <summary>0 for that of the whole offer.</summary>
        [Authored] public int UnlockLevel { get; set; }

        [Authored] public int? DurationMinutes { get; set; }
        [Authored] public int? CooldownMinutes { get; set; }
        [Authored] public DayOfWeek? WindowStartDay { get; set; }
        [Authored] public int? WindowStartHour { get; set; }
        [Authored] public int? WindowHours { get; set; }
        [Authored] public bool? WindowLocalTime { get; set; }
        [Authored] public int? WindowMaxBuyCount { get; set; }
        [Authored] public List<ChoiceOfferPackageEntry> Packages { get; set; } = [];
        [Authored] public string? BuyAllProductId { get; set; }
        [Authored] public int? BuyAllDiscountPercent { get; set; }

        public DynamicDorvoChoiceOfferVariantDto ToDto() => new()
        {
            AbKey = AbKey,
            UnlockLevel = UnlockLevel >= 1 ? UnlockLevel : null,
            DurationMinutes = DurationMinutes,
            CooldownMinutes = CooldownMinutes,
            WindowStartDay = (int?)WindowStartDay,
            WindowStartHour = WindowStartHour,
            WindowHours = WindowHours,
            WindowLocalTime = WindowLocalTime,
            WindowMaxBuyCount = WindowMaxBuyCount,
            Packages = [.. Packages.Select(static package => package.ToDto())],
            BuyAllProductId = BuyAllProductId,
            BuyAllDiscountPercent = BuyAllDiscountPercent,
        };
    }
}
