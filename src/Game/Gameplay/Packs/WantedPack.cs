using Engine.Device;

namespace Core.Gameplay;

/// <summary>What the server last asked for, which pack or none, saved across restarts.</summary>
static class WantedPack
{
    const string IntentKey = "rlp_desired_manifest_intent";
    const string LastTargetKey = "rlp_last_target_sha";
    const string RetirePendingKey = "rlp_retire_pending";
    const string QuarantinedKey = "rlp_quarantined_sha";
    const string PackNamePrefix = "rlp_pack_name_";

    const string TargetPrefix = "sha:";
    const string RetireIntent = "retire";
    const int MaxNameLength = 120;

    static bool s_isRetiring;

    /// <summary>The pack that is wanted, if one is.</summary>
    public static string? Sha => Intent.StartsWith(TargetPrefix, StringComparison.Ordinal) ? Intent[TargetPrefix.Length..] : null;

    /// <summary>The game's own levels are wanted.</summary>
    public static bool IsNone => Intent == RetireIntent;

    /// <summary>The pack in use has to go, at the latest with the next start.</summary>
    public static bool IsRetiring => s_isRetiring || IsRetireStored;

    public static bool IsRetireStored => Preferences.Has(RetirePendingKey);

    public static bool MatchesStaged =>
        !IsNone && (Sha is not { } wanted || PackFile.IsSameHash(wanted, PackFolders.ShaOf(PackFolders.Staged)));

    /// <summary>The last pack that turned out to be unplayable. It isn't used or fetched again.</summary>
    public static string QuarantinedSha => Preferences.GetText(QuarantinedKey);

    static string Intent => Preferences.GetText(IntentKey);

    public static bool IsStill(string sha) => Intent == TargetPrefix + sha;

    public static void Remember(ManifestPlan plan)
    {
        switch (plan.Kind)
        {
            case ManifestPlanKind.KeepLastValid:
                string? last = FirstOf(
                    Preferences.GetText(LastTargetKey),
                    PackFolders.ShaOf(PackFolders.Staged),
                    PackFolders.ShaOf(PackFolders.Current));
                Store(last != null ? TargetPrefix + last : null, last);
                CancelRetiring("manifest targets this build again (malformed entry)");
                break;
            case ManifestPlanKind.Retire:
                Store(RetireIntent, null);
                BeginRetiring("manifest no longer targets this build");
                break;
            case ManifestPlanKind.Target:
                Store(TargetPrefix + plan.Sha, plan.Sha);
                StoreName(plan.Sha, plan.Name);
                CancelRetiring("manifest targets this build again");
                if (!PackFile.IsSameHash(PackFolders.ShaOf(PackFolders.Staged), plan.Sha))
                    PackFolders.TryDelete(PackFolders.Staged);
                break;
        }
    }

    public static void Quarantine(string sha)
    {
        Preferences.SetText(QuarantinedKey, sha);
        Preferences.Save();
    }

    public static string? NameOf(string sha)
    {
        string name = Preferences.GetText(PackNamePrefix + sha.ToLowerInvariant());
        return name.Length > 0 ? name : null;
    }

    /// <summary>The retiring is done, or no longer due once the game runs; a stored one stays.</summary>
    public static void ResetRetiring() => s_isRetiring = false;

    public static void ForgetStoredRetiring()
    {
        if (!IsRetireStored) return;
        Preferences.Delete(RetirePendingKey);
        Preferences.Save();
    }

    /// <summary>Another build of the game asks anew.</summary>
    public static void ForgetAll()
    {
        foreach (string key in (string[])[QuarantinedKey, RetirePendingKey, IntentKey, LastTargetKey]) Preferences.Delete(key);
    }

    static void Store(string? intent, string? lastTargetSha)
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

        if (lastTargetSha != null && !PackFile.IsSameHash(lastTargetSha, Preferences.GetText(LastTargetKey)))
        {
            Preferences.SetText(LastTargetKey, lastTargetSha);
            isChanged = true;
        }

        if (isChanged) Preferences.Save();
    }

    static void StoreName(string? sha, string? name)
    {
        if (string.IsNullOrEmpty(sha) || string.IsNullOrEmpty(name)) return;
        string clean = string.Concat(name.Where(static c => !char.IsControl(c))).Trim();
        if (clean.Length > MaxNameLength) clean = clean[..MaxNameLength];
        string key = PackNamePrefix + sha.ToLowerInvariant();
        if (clean.Length == 0 || clean == Preferences.GetText(key)) return;
        Preferences.SetText(key, clean);
        Preferences.Save();
    }

    static void BeginRetiring(string reason)
    {
        if (LevelSource.Root != null || PackFolders.HasPack)
        {
            Preferences.SetInt(RetirePendingKey, 1);
            Preferences.Save();
            if (!s_isRetiring)
                Log.Message($"[RemoteLevels] {reason} — retiring the downloaded pack when the current attempt ends");
            s_isRetiring = true;
        }

        PackFolders.TryDelete(PackFolders.Staged);
    }

    static void CancelRetiring(string reason)
    {
        if (s_isRetiring) Log.Message($"[RemoteLevels] {reason} — pending retire cancelled");
        s_isRetiring = false;
        ForgetStoredRetiring();
    }

    static string? FirstOf(params ReadOnlySpan<string?> texts)
    {
        foreach (string? text in texts)
        {
            if (!string.IsNullOrEmpty(text)) return text;
        }

        return null;
    }
}
