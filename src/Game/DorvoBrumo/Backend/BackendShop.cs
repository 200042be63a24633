namespace DorvoBrumo.Backend;

/// <summary>The offers that the server makes.</summary>
public sealed class BackendShop
{
    /// <summary>Answers what an offer's condition asks of the device by name, such as the player's level.</summary>
    public static Func<string, int?>? DeviceValueProvider { get; set; }
}
