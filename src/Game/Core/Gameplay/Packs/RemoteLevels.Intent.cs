using Engine.Device;

namespace Core.Gameplay;

/// <summary>The pack that the server's list last asked for, saved across restarts.</summary>
public static partial class RemoteLevels
{
    const string TargetPrefix = "sha:";
    const string RetireIntent = "retire";
    const int MaxNameLength = 120;

    static bool s_retirePending;

    static string Intent => Preferences.GetText(IntentKey);

    /// <summary>The pack that is wanted, if one is.</summary>
    static string? WantedSha => Intent.StartsWith(TargetPrefix, StringComparison.Ordinal) ? Intent[TargetPrefix.Length..] : null;

    static string TargetIntent(string sha) => TargetPrefix + sha;

    static bool StillDesiredTarget(string sha) => Intent == TargetIntent(sha);

    static bool DesiredRetirePending() => Intent == RetireIntent;

    static bool StagedMatchesDesiredIntent() =>
        !DesiredRetirePending() && (WantedSha is not { } wanted || IsSame(wanted, CommittedSha(StagedDir)));

    static void PersistDesiredIntent(string? intent, string? lastTargetSha)
    {
        bool isChanged = false;
        if (intent != null && intent != Intent)
        {
            Preferences.SetText(IntentKey, intent);
            isChanged = true;
        }
        else if (intent == null && Preferences.Has(IntentKey))
        {
            Preferences.Delete(IntentKey);
            isChanged = true;
        }

        if (lastTargetSha != null && !IsSame(lastTargetSha, Preferences.GetText(LastTargetKey)))
        {
            Preferences.SetText(LastTargetKey, lastTargetSha);
            isChanged = true;
        }

        if (isChanged) Preferences.Save();
    }

    static void PersistPackName(string? sha, string? name)
    {
        if (string.IsNullOrEmpty(sha) || string.IsNullOrEmpty(name)) return;
        string clean = string.Concat(name.Where(static c => !char.IsControl(c))).Trim();
        if (clean.Length > MaxNameLength) clean = clean[..MaxNameLength];
        string key = PackNamePrefix + sha.ToLowerInvariant();
        if (clean.Length == 0 || clean == Preferences.GetText(key)) return;
        Preferences.SetText(key, clean);
        Preferences.Save();
    }

    static void MarkRetirePending(string reason)
    {
        if (LevelSource.Root != null || Committed(CurrentDir) || Committed(StagedDir))
        {
            Preferences.SetInt(RetirePendingKey, 1);
            Preferences.Save();
            if (!s_retirePending) LogInfo(reason + " — retiring the downloaded pack when the current attempt ends");
            s_retirePending = true;
        }

        TryDelete(StagedDir);
    }

    static void CancelRetirePending(string reason)
    {
        if (s_retirePending) LogInfo(reason + " — pending retire cancelled");
        s_retirePending = false;
        ForgetRetirePending();
    }

    static void ForgetRetirePending()
    {
        if (!Preferences.Has(RetirePendingKey)) return;
        Preferences.Delete(RetirePendingKey);
        Preferences.Save();
    }
}
