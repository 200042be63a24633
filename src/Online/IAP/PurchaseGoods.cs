using System.Globalization;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>
/// What a purchase sells. It is saved under the purchase's own id before the store is asked, and the store's answer pays exactly
/// this, whatever has become of the offer meanwhile.
/// </summary>
public sealed class PurchaseGoods
{
    const string RoundTag = "round:", CompanionsTag = "companions:", NoteTag = "note:";

    /// <summary>What the card shows.</summary>
    public List<IAPReward> Shown { get; init; } = [];

    /// <summary>
    /// What comes free with it. The round that has sold it hands them out; without that round they are paid at once. Null in records
    /// of older versions, which name only what was shown.
    /// </summary>
    public List<IAPReward>? Companions { get; init; }

    /// <summary>What the seller needs to go on with the purchase after its round, in the seller's own form.</summary>
    public string? Note { get; init; }

    public List<IAPReward> All => [.. Shown, .. Companions ?? []];

    /// <summary>Reads what <see cref="TagsFor"/> has written beside the rewards of the server's record.</summary>
    public static (PurchaseGoods Goods, string? Round) Of(IAPRecord record)
    {
        var rewards = record.Rewards ?? [];
        if (ValueOf(CompanionsTag) is not { } text || !int.TryParse(text, CultureInfo.InvariantCulture, out int companions))
            return (new PurchaseGoods { Shown = rewards }, null);
        int shown = Math.Clamp(rewards.Count - companions, 0, rewards.Count);
        var goods = new PurchaseGoods { Shown = rewards[..shown], Companions = rewards[shown..], Note = ValueOf(NoteTag) };
        return (goods, ValueOf(RoundTag));

        string? ValueOf(string tag) =>
            record.ShopTags?.Find(each => each?.StartsWith(tag, StringComparison.Ordinal) == true)?[tag.Length..];
    }

    /// <summary>
    /// They tell another device which of the record's rewards the round hands out, which round that is, and the seller's note.
    /// </summary>
    public List<string>? TagsFor(string? round)
    {
        if (Companions == null) return null;
        List<string> tags = [RoundTag + round, $"{CompanionsTag}{Companions.Count}"];
        return Note == null ? tags : [.. tags, NoteTag + Note];
    }
}
