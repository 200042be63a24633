using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.Backend;

/// <summary>The offers that the server makes.</summary>
public sealed class BackendShop
{
    public BackendShop(SynchronizationContext mainThread, Action<string> log) { }

    /// <summary>Answers what an offer's condition asks of the device by name, such as the player's level.</summary>
    public static Func<string, int?>? DeviceValueProvider { get; set; }

    public bool IsStale => false;

    public DateTime LastPushAppliedUtc => DateTime.MinValue;

    public string? KnownShopVersion => null;

    public Task Refresh(GameHubConnection? hub, bool force) => Task.CompletedTask;

    public void ApplySaveResponse(List<IAPRecord> records, GetShopResponseDto? storefront) { }

    /// <summary>Called on a thread of the hub client.</summary>
    public void OnPushed(GetShopResponseDto? pushed, GameHubConnection hub) { }
}
