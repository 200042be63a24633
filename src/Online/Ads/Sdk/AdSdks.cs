namespace DorvoBrumo.Ads;

/// <summary>The SDKs that the program has, set before the services start. Without a mediation SDK no ad is ever ready.</summary>
public static class AdSdks
{
    public static IAdMediation? Mediation { get; set; }

    public static IAdFloorSdk? Floor { get; set; }
}
