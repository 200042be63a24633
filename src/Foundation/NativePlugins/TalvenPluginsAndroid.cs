namespace Foundation;

/// <summary>Information that only the Android plugins provide.</summary>
public static class TalvenPluginsAndroid
{
    /// <summary>Empty without a mobile network.</summary>
    public static Carrier GetCarrier() => NativePlugins.Carrier?.GetCarrier() ?? default;

    /// <summary>The code of the mobile network's country and operator.</summary>
    public static string? GetMccMnc() => GetCarrier().MccMnc;
}
