/*
 * Counts rewarded continues in a synced setting and pairs the count with a persistent countdown
 * that marks the window. The count means something only while the countdown exists: without one,
 * UsesLeft reports the full allowance, and the next Consume starts a countdown and counts from
 * zero. Unlimited mode leaves both untouched.
 */
using Engine.Device;

namespace Core.Gameplay.UI;

/// <summary>How often a video may still continue a level: three times within 24 hours of the first use.</summary>
public static class RewardedContinueAllowance
{
    public const int MaxUses = 3;

    const string Countdown = "AddMovesRewardedContinue";
    const string UsesKey = "addmoves_rewarded_uses";
    const long WindowMs = 86_400_000;

    /// <summary>Null until the countdowns are loaded.</summary>
    public static int? UsesLeft
    {
        get
        {
            if (!CountdownService.Instance.DataLoaded) return null;
            // With 2 uses recorded, 1 is left; the clamp keeps a stored count above 3 from giving
            // a negative number.
            return CountdownService.Instance.CountdownExists(Countdown) ? Math.Clamp(MaxUses - Uses, 0, MaxUses) : MaxUses;
        }
    }

    /// <summary>Null also when there is no limit.</summary>
    public static int? UsesLeftForAnalytics => AddMovesRewardedFeature.Unlimited ? null : UsesLeft;

    static int Uses
    {
        get
        {
            MigrateDeviceCount();
            return Config.Get(UsesKey, 0);
        }
        set => Config.Set(UsesKey, value, ConfigFlags.Synced);
    }

    public static void Consume()
    {
        if (AddMovesRewardedFeature.Unlimited) return;
        if (!CountdownService.Instance.CountdownExists(Countdown))
        {
            CountdownService.Instance.StartCountdown(Countdown, WindowMs, isPersistent: true);
            // Drops the previous window's count, so that an old 3 becomes 1 after the increment
            // and not 4.
            Uses = 0;
        }

        Uses++;
    }

    public static void DebugConsume()
    {
        if (UsesLeft == null)
        {
            Log.Message("[AddMoves] Debug consume skipped: countdown save not loaded yet");
            return;
        }

        Consume();
        Log.Message($"[AddMoves] Debug consume: usesLeft={UsesLeft}/{MaxUses}");
    }

    public static void DebugReset()
    {
        CountdownService.Instance.StopCountdown(Countdown);
        Preferences.Delete(UsesKey);
        // Both stores must be emptied, or the next read would bring the device count back.
        Config.Delete(UsesKey);
        GlobalSave.SaveToDisk();
        Log.Message($"[AddMoves] Debug reset: usesLeft={MaxUses}/{MaxUses}");
    }

    /// <summary>Older versions kept the count on the device only.</summary>
    static void MigrateDeviceCount()
    {
        if (!Preferences.Has(UsesKey)) return;
        // A synced count wins; the device's is then discarded.
        if (!Config.Exists(UsesKey)) Uses = Preferences.GetInt(UsesKey);
        Preferences.Delete(UsesKey);
        Preferences.Save();
    }
}
