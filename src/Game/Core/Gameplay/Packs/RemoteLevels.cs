using Engine.Device;

namespace Core.Gameplay;

/// <summary>
/// Level packs: levels downloaded after release. A pack is downloaded and checked while the player plays, waits in the folder
/// "staged", and takes the place of "current" when an attempt ends or the game starts. A folder is a pack only while it holds its
/// marker file, which is written last and deleted first.
/// </summary>
public static partial class RemoteLevels
{
    const string CommittedFile = ".committed";
    const string CacheBuildKey = "rlp_cache_build";
    const string IntentKey = "rlp_desired_manifest_intent";
    const string LastTargetKey = "rlp_last_target_sha";
    const string RetirePendingKey = "rlp_retire_pending";
    const string QuarantinedKey = "rlp_quarantined_sha";
    const string PackNamePrefix = "rlp_pack_name_";

    const int ShownHashLength = 8;

    static string LevelsDir => Path.Combine(ApplicationUtility.PersistentDataPath, "levels");

    static string StagedDir => Path.Combine(LevelsDir, "staged");

    static string CurrentDir => Path.Combine(LevelsDir, "current");

    static int ClientBuild => BuildParameters.Instance.BuildNumberInt;

    /// <summary>The last pack that turned out to be unplayable. It isn't used or fetched again.</summary>
    static string QuarantinedSha => Preferences.GetText(QuarantinedKey);

    public static bool UpdatePending() => Committed(StagedDir);

    static bool Committed(string? packDir) => !string.IsNullOrEmpty(packDir) && File.Exists(Path.Combine(packDir, CommittedFile));

    static string? CommittedSha(string? packDir)
    {
        if (string.IsNullOrEmpty(packDir)) return null;
        try { return File.ReadAllText(Path.Combine(packDir, CommittedFile)).Trim(); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return null; }
    }

    static string Short(string? sha) => string.IsNullOrEmpty(sha) ? "?" : sha[..Math.Min(sha.Length, ShownHashLength)];

    static bool IsSame(string? sha, string? other) => string.Equals(sha, other, StringComparison.OrdinalIgnoreCase);

    static void LogInfo(string text) => Log.Message($"[RemoteLevels] {text}");

    static void Warn(string text) => Log.Warning($"[RemoteLevels] {text}");

    /// <summary>
    /// Deletes a folder or a file, ignoring failures. The marker goes first, so that a half-deleted folder never counts as a
    /// pack.
    /// </summary>
    static void TryDelete(string path)
    {
        try
        {
            if (Directory.Exists(path))
            {
                foreach (string mark in Directory.GetFiles(path, CommittedFile, SearchOption.AllDirectories)) File.Delete(mark);
                Directory.Delete(path, recursive: true);
            }
            else if (File.Exists(path)) File.Delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Its users check whether the pack still exists.
        }
    }

    /// <summary>Removes what interrupted downloads left.</summary>
    static void SweepOrphans()
    {
        if (!Directory.Exists(LevelsDir)) return;
        foreach (string folder in Directory.GetDirectories(LevelsDir))
        {
            if (folder != CurrentDir && folder != StagedDir) TryDelete(folder);
        }

        foreach (string file in Directory.GetFiles(LevelsDir)) TryDelete(file);
    }
}
