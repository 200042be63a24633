namespace DorvoBrumo.Ads;

/// <summary>All that has to do with ads, and whether the player sees any.</summary>
public sealed partial class AppLovinMaxService : Service<AppLovinMaxService>
{
    public override void OnCreate()
    {
        base.OnCreate();
        LoadAdRemoval();
    }

    /// <summary>Tells the ad network of something in the game. Pairs without a key or value are left out.</summary>
    public static void TrackGameEvent(string name, string? key = null, string? value = null, string? key2 = null, string? value2 = null)
    {
        // There is no ad network to tell yet.
    }
}
