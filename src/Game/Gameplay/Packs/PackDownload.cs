using System.Diagnostics;

namespace Core.Gameplay;

/// <summary>
/// Downloads the wanted pack into the folder of staged ones. A failure leaves the levels in use untouched, and the work stops as
/// soon as another pack is wanted.
/// </summary>
static class PackDownload
{
    public const int MaxPackBytes = 32 << 20;

    static readonly TimeSpan s_downloadTimeout = TimeSpan.FromSeconds(60);

    public static async Promise RunAsync(ManifestPlan plan)
    {
        if (plan.Kind != ManifestPlanKind.Target) return;
        string download = Path.Combine(PackFolders.Root, $".tmp-dl-{Guid.NewGuid():N}"), zip = download + ".zip";
        string extracted = Path.Combine(PackFolders.Root, $".tmp-{Guid.NewGuid():N}");
        try
        {
            if (IsNeeded(plan)) await FetchAndCheck(plan, download, zip, extracted);
        }
        catch (Exception e)
        {
            Log.Warning("[RemoteLevels] update failed: " + e.GetBaseException().Message);
        }
        finally
        {
            PackFolders.TryDelete(extracted);
            PackFolders.TryDelete(download);
            PackFolders.TryDelete(zip);
        }
    }

    static bool IsNeeded(ManifestPlan plan)
    {
        string sha = plan.Sha, name = PackFile.ShortHash(sha);
        if (PackFile.IsSameHash(sha, WantedPack.QuarantinedSha))
        {
            PackFolders.TryDelete(PackFolders.Staged);
            Log.Message($"[RemoteLevels] detected {name} but it's quarantined (failed before) — skipping");
            return false;
        }

        string? active = PackFolders.ShaOf(LevelSource.Root);
        if (PackFile.IsSameHash(sha, active))
        {
            PackFolders.TryDelete(PackFolders.Staged);
            Log.Message($"[RemoteLevels] detected {name}; already active — up to date");
            return false;
        }

        if (PackFile.IsSameHash(sha, PackFolders.ShaOf(PackFolders.Staged)))
        {
            Log.Message($"[RemoteLevels] detected {name}; already downloaded — applies when the current attempt ends");
            return false;
        }

        PackFolders.TryDelete(PackFolders.Staged);
        string present = string.IsNullOrEmpty(active) ? "built-in" : PackFile.ShortHash(active);
        Log.Message($"[RemoteLevels] detected {name} for build {RemoteLevels.ClientBuild} (have {present}) — "
            + $"downloading {plan.Url}");
        return true;
    }

    static async Promise FetchAndCheck(ManifestPlan plan, string download, string zip, string extracted)
    {
        string sha = plan.Sha, name = PackFile.ShortHash(sha);
        Directory.CreateDirectory(PackFolders.Root);
        long start = Stopwatch.GetTimestamp(), lap = start;
        if (!await DownloadToFile(plan.Url, download, () => !WantedPack.IsStill(sha)))
        {
            if (!Superseded("while downloading"))
                Log.Warning($"[RemoteLevels] {name} download failed (network / 404) — keeping current");
            return;
        }

        if (!WantedPack.IsStill(sha))
        {
            Log.Message($"[RemoteLevels] {name} download completed after a newer manifest decision — discarded");
            return;
        }

        long size = new FileInfo(download).Length;
        if (!await Passes(() => size == plan.SizeBytes, $"SIZE check failed (got {size}, expected {plan.SizeBytes})")) return;
        Log.Message($"[RemoteLevels] {name} downloaded {size} bytes in {Lap()}; hashing…");
        if (!await Passes(() => PackFile.IsSameHash(PackFile.HashFile(download), sha), "SHA256 check failed")
            || Superseded("after hashing")) return;

        Log.Message($"[RemoteLevels] {name} sha256 ok in {Lap()}; decompressing…");
        Directory.CreateDirectory(extracted);
        if (!await Passes(() => PackFile.Unbrotli(download, zip), $"decompress rejected (over {PackFile.MaxExpandedBytes} bytes)")
            || Superseded("after decompressing")) return;

        Log.Message($"[RemoteLevels] {name} decompressed to {new FileInfo(zip).Length} bytes in {Lap()}; extracting…");
        if (!await Passes(
                () => PackFile.ExtractSafe(zip, extracted), "extract rejected (traversal / entry count / expanded size)")
            || Superseded("after extracting")) return;

        Log.Message($"[RemoteLevels] {name} extracted in {Lap()}; validating structure…");
        if (!await Passes(() => PackFile.ValidateStructure(extracted), "structure invalid (manifests / contiguity)")) return;
        Log.Message($"[RemoteLevels] {name} structure ok in {Lap()}");
        if (WantedPack.IsStill(sha)) Commit(plan, extracted, start);
        else Log.Message($"[RemoteLevels] {name} was superseded before commit — discarded");

        string Lap()
        {
            var elapsed = Stopwatch.GetElapsedTime(lap);
            lap = Stopwatch.GetTimestamp();
            return $"{(long)elapsed.TotalMilliseconds} ms";
        }

        async Promise<bool> Passes(Func<bool> step, string complaint)
        {
            bool isFine = await Task.Run(step);
            if (!isFine) Log.Warning($"[RemoteLevels] {name} {complaint} — aborted");
            return isFine;
        }

        bool Superseded(string when)
        {
            if (WantedPack.IsStill(sha)) return false;
            Log.Message($"[RemoteLevels] {name} superseded {when} — discarded");
            return true;
        }
    }

    static void Commit(ManifestPlan plan, string extracted, long start)
    {
        File.WriteAllText(Path.Combine(extracted, PackFolders.CommittedFile), plan.Sha);
        PackFolders.TryDelete(PackFolders.Staged);
        if (Directory.Exists(PackFolders.Staged))
        {
            Log.Warning($"[RemoteLevels] {PackFile.ShortHash(plan.Sha)} could not clear staged/ — aborted, will retry");
            return;
        }

        Directory.Move(extracted, PackFolders.Staged);
        long elapsed = (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        Log.Message($"[RemoteLevels] downloaded + committed {PackFile.ShortHash(plan.Sha)} ({plan.SizeBytes} bytes) "
            + $"in {elapsed} ms total — applies when the current attempt ends");
    }

    /// <summary>True once the whole file is there.</summary>
    static async Promise<bool> DownloadToFile(string url, string path, Func<bool> isSuperseded)
    {
        using var request = new FileDownload(url, path, MaxPackBytes, s_downloadTimeout);
        bool isAborted = false;

        // At least a frame, however quickly it fails: new settings are announced twice, which must not start a second try.
        do
        {
            if (!isAborted && request.Received > MaxPackBytes)
            {
                isAborted = true;
                Log.Warning($"[RemoteLevels] download exceeded {MaxPackBytes} bytes — aborted (wrong CDN object?)");
                request.Abort();
            }
            else if (!isAborted && isSuperseded())
            {
                isAborted = true;
                request.Abort();
            }

            await Promise.Yield();
        }
        while (!request.IsDone);

        return request.HasSucceeded;
    }
}
