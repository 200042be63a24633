using System.Globalization;
using Core.Shop.Data;

namespace Core.Economy;

/// <summary>Why something is granted or spent: made by the caller, completed by <see cref="EconomyService"/>, reported.</summary>
public sealed class EconomyTransaction
{
    /// <summary>Where the change comes from, such as "level_end".</summary>
    public string? Source { get; set; }

    /// <summary>Identifies the instance of the source: the level's number, the task's id.</summary>
    public string? SourceId { get; set; }

    public PaymentMethod Payment { get; set; }

    /// <summary>A grant is paid once for each id. A caller that may retry, after a restart too, stores the id.</summary>
    public string? GrantId { get; set; }

    /// <summary>The grant restores an earlier purchase.</summary>
    public bool Restore { get; set; }

    public string? LiveOpsName { get; set; }

    public string? LiveOpsId { get; set; }

    public string? OfferType { get; set; }

    public string? OfferInstanceId { get; set; }

    public string? PurchaseGuid { get; set; }

    public string? ProductId { get; set; }

    /// <summary>The attempt at a level that the change belongs to.</summary>
    public string? GameGuid { get; set; }

    /// <summary>Without a <see cref="GameGuid"/>, the change belongs to the running attempt.</summary>
    public bool AutoGameGuid { get; set; } = true;

    /// <summary>When a daily task that these coins finish may be announced.</summary>
    public AnnouncementSource Announcement { get; set; } = AnnouncementSource.ProgressInstant;

    public static EconomyTransaction For(string source, PaymentMethod payment) => new() { Source = source, Payment = payment };

    public EconomyTransaction WithSourceId(string? sourceId)
    {
        SourceId = sourceId;
        return this;
    }

    public EconomyTransaction WithSourceId(long sourceId) => WithSourceId(sourceId.ToString(CultureInfo.InvariantCulture));

    public EconomyTransaction WithGrant(string? grantId)
    {
        GrantId = grantId;
        return this;
    }

    public EconomyTransaction WithLiveOps(string? liveopsName, string? liveopsId)
    {
        (LiveOpsName, LiveOpsId) = (liveopsName, liveopsId);
        return this;
    }

    public EconomyTransaction WithOffer(string? offerType, string? offerInstanceId)
    {
        (OfferType, OfferInstanceId) = (offerType, offerInstanceId);
        return this;
    }

    public EconomyTransaction WithPurchase(string? purchaseGuid, string? productId)
    {
        (PurchaseGuid, ProductId) = (purchaseGuid, productId);
        return this;
    }

    /// <summary>Null for a change that belongs to no attempt, even while one is running.</summary>
    public EconomyTransaction WithGameGuid(string? gameGuid)
    {
        (GameGuid, AutoGameGuid) = (gameGuid, false);
        return this;
    }

    public EconomyTransaction AsRestore(bool restore)
    {
        Restore = restore;
        return this;
    }

    public EconomyTransaction WithAnnouncement(AnnouncementSource announcement)
    {
        Announcement = announcement;
        return this;
    }

    public EconomyTransaction Clone() => (EconomyTransaction)MemberwiseClone();
}

/// <summary>The moments at which a finished daily task may be announced.</summary>
[Flags]
public enum AnnouncementSource
{
    None = 0,
    ProgressInstant = 1,
    BackToMainFromLevel = 2,
    ResultClaim = 4,
    All = -1,
}

/// <summary>Builds the computed values of <see cref="EconomyTransaction.Source"/>.</summary>
public static class EconomySources
{
    public static string Event(string liveopsName) => "event_" + liveopsName;

    public static string Offer(string offerType) => offerType;

    /// <summary>The source under which an expired timed reward's minutes are reported as spent.</summary>
    public static string TimedExpired(GameResourceType type) => ResourceNames.Of(type) + "_expired";
}

/// <summary>Builds grant ids. A grant is paid once per id, however often it is requested.</summary>
public static class GrantIds
{
    public static string New() => Guid.NewGuid().ToString("N");
}
