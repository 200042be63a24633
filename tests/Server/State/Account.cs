using System.Globalization;
using ZarederIdeve.Contracts.Entities.Events;
using ZarederIdeve.Contracts.Entities.IAP;
using ZarederIdeve.Contracts.Entities.Players;

namespace Server;

/// <summary>A player, with their save and all that was reported of them.</summary>
public sealed class Account
{
    public required Player Player { get; init; }

    /// <summary>Replaced by each update, never changed.</summary>
    public PlayerSave? Save { get; set; }

    public string? LastUpdateId { get; set; }

    /// <summary>As the game has reported it for the leaderboards.</summary>
    public string? Progress { get; set; }

    public List<IAPRecord> Purchases { get; init; } = [];

    /// <summary>Keyed by event instance.</summary>
    public Dictionary<string, PlayerEventProgress> Events { get; init; } = [];

    public bool IsTester { get; set; }

    /// <summary>A number from the save, by its key; 0 if it is missing.</summary>
    public int SavedNumber(string key) => Convert.ToInt32(Save?.Data.GetValueOrDefault(key), CultureInfo.InvariantCulture);

    public PlayerAccountSummary Summarize() => new()
    {
        Id = Player.Id,
        Username = Player.Username,
        ProfilePicture = Player.ProfilePicture,
        LastLoginAt = Player.LastLoginAt,
        Level = SavedNumber("level"),
        Coins = SavedNumber("Int_Coin"),
    };

    internal void Apply(PlayerSaveUpdate update, DateTime now)
    {
        var data = new Dictionary<string, object?>(Save?.Data ?? []);
        foreach (var (key, value) in update.Data) data[key] = value;
        foreach (string key in update.DeletedKeys) data.Remove(key);
        // Strictly increasing, and with sub-millisecond precision, which the game has to preserve.
        var stamp = (Save?.Timestamp > now ? Save.Timestamp : now).AddTicks(7);
        (Save, LastUpdateId) = (new PlayerSave(stamp, 1, data), update.UpdateId);
    }
}
