using Core.Lives;
using Core.Shop.Data;
using Engine.Loop;

namespace Core.Economy;

/// <summary>
/// Holds timed rewards back while a screen shows them, so that no minute is lost: open <see cref="DeferActivation"/> around
/// the grant, and activate each reward when its icon has landed.
/// </summary>
public static class TimedRewards
{
    /// <summary>Defers activation until the result is disposed. Disposing doesn't activate what was deferred.</summary>
    public static IDisposable DeferActivation()
    {
        var lives = LifeService.Instance.DeferUnlimitedActivation();
        var preLevel = PreLevelUnlimitedApplier.DeferActivation();
        return new Deferral(() =>
        {
            lives.Dispose();
            preLevel.Dispose();
        });
    }

    public static void ActivateBanked(GameResourceType type)
    {
        if (type != GameResourceType.InfiniteLives) PreLevelUnlimitedApplier.ActivatePending(type);
        else LifeService.Instance.ActivatePendingUnlimited();
    }

    /// <summary>Those of a screen that closes with the program wait for the next start: they would run out meanwhile.</summary>
    public static void ActivateAllBanked()
    {
        if (!App.IsPlaying) return;
        ActivateBanked(GameResourceType.InfiniteLives);
        PreLevelUnlimitedApplier.ActivateAllPending();
    }
}
