using System.Diagnostics;

namespace Core.Gameplay;

/// <summary>
/// Downloads the wanted pack into "staged". A failure leaves the levels in use untouched, and the work stops as soon as another
/// pack is wanted.
/// </summary>
public static partial class RemoteLevels
{
    const int MaxPackBytes = 32 << 20;

    static readonly TimeSpan s_downloadTimeout = TimeSpan.FromSeconds(60);

    static async Promise RunUpdate(ManifestPlan plan)
    {
        if (plan.Kind != ManifestPlanKind.Target) return;
        string download = Path.Combine(LevelsDir, $".tmp-dl-{Guid.NewGuid():N}"), zip = download + ".zip";
        string extracted = Path.Combine(LevelsDir, $".tmp-{Guid.NewGuid():N}");
        try
        {
            if (IsNeeded(plan)) await FetchAndCheck(plan, download, zip, extracted);
        }
        catch (Exception e)
        {
            Warn("update failed: " + e.GetBaseException().Message);
        }
        finally
        {
            TryDelete(extracted);
            TryDelete(download);
            TryDelete(zip);
        }
    }

    static bool IsNeeded(ManifestPlan plan)
    {
        string sha = plan.Sha;
        if (IsSame(sha, QuarantinedSha))
        {
            TryDelete(StagedDir);
            LogInfo($"detected {Short(sha)} but it's quarantined (failed before) — skipping");
            return false;
        }

        string? active = CommittedSha(LevelSource.Root);
        if (IsSame(sha, active))
        {
            TryDelete(StagedDir);
            LogInfo($"detected {Short(sha)}; already active — up to date");
            return false;
        }

        if (IsSame(sha, CommittedSha(StagedDir)))
        {
            LogInfo($"detected {Short(sha)}; already downloaded — applies when the current attempt ends");
            return false;
        }

        TryDelete(StagedDir);
        string present = string.IsNullOrEmpty(active) ? "built-in" : Short(active);
        LogInfo($"detected {Short(sha)} for build {ClientBuild} (have {present}) — downloading {plan.Url}");
        return true;
    }

    static async Promise FetchAndCheck(ManifestPlan plan, string download, string zip, string extracted)
    {
        string sha = plan.Sha, name = Short(sha);
        Directory.CreateDirectory(LevelsDir);
        long start = Stopwatch.GetTimestamp(), lap = start;
        if (!await DownloadToFile(plan.Url, download, () => !StillDesiredTarget(sha)))
        {
            if (!Superseded("while downloading")) Warn(name + " download failed (network / 404) — keeping current");
            return;
        }

        if (!StillDesiredTarget(sha))
        {
            LogInfo(name + " download completed after a newer manifest decision — discarded");
            return;
        }

        long size = new FileInfo(download).Length;
        if (!Check(size == plan.SizeBytes, $"SIZE check failed (got {size}, expected {plan.SizeBytes}) — aborted")) return;
        LogInfo($"{name} downloaded {size} bytes in {Lap()}; hashing…");
        if (!Check(IsSame(await Task.Run(() => PackFile.HashFile(download)), sha), "SHA256 check failed — aborted")) return;
        if (Superseded("after hashing")) return;

        LogInfo($"{name} sha256 ok in {Lap()}; decompressing…");
        Directory.CreateDirectory(extracted);
        bool isGood = await Task.Run(() => PackFile.Unbrotli(download, zip));
        if (!Check(isGood, $"decompress rejected (over {PackFile.MaxExpandedBytes} bytes) — aborted")) return;
        if (Superseded("after decompressing")) return;

        LogInfo($"{name} decompressed to {new FileInfo(zip).Length} bytes in {Lap()}; extracting…");
        isGood = await Task.Run(() => PackFile.ExtractSafe(zip, extracted));
        if (!Check(isGood, "extract rejected (traversal / entry count / expanded size) — aborted")) return;
        if (Superseded("after extracting")) return;

        LogInfo($"{name} extracted in {Lap()}; validating structure…");
        isGood = await Task.Run(() => PackFile.ValidateStructure(extracted));
        if (!Check(isGood, "structure invalid (manifests / contiguity) — aborted")) return;
        LogInfo($"{name} structure ok in {Lap()}");
        if (StillDesiredTarget(sha)) Commit(plan, extracted, start);
        else LogInfo(name + " was superseded before commit — discarded");

        string Lap()
        {
            var elapsed = Stopwatch.GetElapsedTime(lap);
            lap = Stopwatch.GetTimestamp();
            return $"{(long)elapsed.TotalMilliseconds} ms";
        }

        bool Check(bool isFine, string complaint)
        {
            if (!isFine) Warn($"{name} {complaint}");
            return isFine;
        }

        bool Superseded(string when)
        {
            if (StillDesiredTarget(sha)) return false;
            LogInfo($"{name} superseded {when} — discarded");
            return true;
        }
    }

    static void Commit(ManifestPlan plan, string extracted, long start)
    {
        File.WriteAllText(Path.Combine(extracted, CommittedFile), plan.Sha);
        TryDelete(StagedDir);
        if (Directory.Exists(StagedDir))
        {
            Warn(Short(plan.Sha) + " could not clear staged/ — aborted, will retry");
            return;
        }

        Directory.Move(extracted, StagedDir);
        long elapsed = (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        LogInfo($"downloaded + committed {Short(plan.Sha)} ({plan.SizeBytes} bytes) in {elapsed} ms total "
            + "— applies when the current attempt ends");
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
                Warn($"download exceeded {MaxPackBytes} bytes — aborted (wrong CDN object?)");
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
