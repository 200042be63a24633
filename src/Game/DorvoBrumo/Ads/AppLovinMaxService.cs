
namespace DorvoBrumo.Ads;

/// <summary>All that has to do with ads, and whether the player sees any.</summary>
public sealed partial class AppLovinMaxService : Service<AppLovinMaxService>
{
    /// <summary>Gives the attempt at a level that an ad is shown in.</summary>
    public static Func<string?>? GameGuidProvider { get; set; }

    public override void OnCreate()
    {
        base.OnCreate();
        LoadAdRemoval();
    }

    /// <summary>May show an ad after a lost level.</summary>
    /// <param name="onAdClosed">Runs after it, or at once without one.</param>
    public void OnLevelFailed(int level, LevelDifficulty difficulty, Action onAdClosed) => onAdClosed();

    /// <summary>May show an ad after the player has left a level; calls back after it, or at once.</summary>
    public void OnLevelQuit(int level, LevelDifficulty difficulty, Action onAdClosed, string? gameGuid) => onAdClosed();

    /// <summary>Calls back after the interstitial, or at once if none is due.</summary>
    public void OnLevelCompleted(int level, LevelDifficulty difficulty, Action onAdClosed, string? gameGuid) => onAdClosed();

    /// <summary>Whether <see cref="OnLevelCompleted"/> would show an ad.</summary>
    public bool CanShowLevelCompletedInterstitial(int level, LevelDifficulty difficulty, string? gameGuid) => false;

    /// <summary>Tells the ad network of something in the game. Pairs without a key or value are left out.</summary>
    public static void TrackGameEvent(
        string name, string? key = null, string? value = null, string? key2 = null, string? value2 = null)
    {
        // There is no ad network to tell yet.
    }
}
