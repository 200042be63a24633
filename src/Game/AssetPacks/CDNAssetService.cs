/*
 * Finds out whether content is on the device, fetches it from a remote host and turns it into
 * assets or instances. OnCreate has to run first, since it sets the pack source and routes
 * addresses through AddressablePathHelper. A download runs detached in DownloadAssetInternalAsync
 * while DownloadBriefly polls for its effect, so callers wait only a short time. Outcomes are
 * reported to AddressablePathHelper, which changes the host after repeated failures. Ask and
 * AskBlocking release their handle once they have the answer, whereas Take and TakeBlocking keep
 * it on success.
 */
using Engine.Content;
using Engine.Device;
using Engine.Loop;
using Foundation.Asynchronous;

namespace Core.AssetPacks;

/// <summary>
/// Checks, downloads and loads the content of features. A key is the path of an asset or the label of a pack. Failures
/// come back as false or null; only the caller's own cancellation throws.
/// </summary>
public sealed class CDNAssetService : Service<CDNAssetService>
{
    /// <summary>
    /// With PollSeconds this bounds the waiting in DownloadBriefly: 6 polls × 0.5 s = 3 s.
    /// </summary>
    const int Polls = 6;
    const float PollSeconds = 0.5f;

    /// <summary>Retries of a download that arrives corrupted.</summary>
    const int MaxRetries = 3;

    const int FramesToRetry = 2;

    /// <summary>
    /// One entry per running download. Equal priorities appear several times, and removing one
    /// leaves the others, so the maximum stays right until the last of them ends.
    /// </summary>
    readonly List<LoadingPriority> m_running = [];

    /// <summary>Empty as long as all content ships with the game.</summary>
    [Authored] public string BaseUrl { get; set; } = "";

    /// <inheritdoc cref="BaseUrl"/>
    [Authored] public string FallbackBaseUrl { get; set; } = "";

    public override int ExecutionOrder => 1;

    static bool HasInternetConnection => Platform.Network.Reachability != Reachability.None;

    public override void OnCreate()
    {
        base.OnCreate();
        // A source that was set before this service was created is kept.
        Catalogue.Source ??= new BundlePackSource();
        // A transform that is already installed runs first, and the redirect works on its result.
        // Replacing it outright would drop the earlier mapping.
        var earlier = Catalogue.AddressTransform;
        Catalogue.AddressTransform = key => AddressablePathHelper.RedirectToFallback(earlier != null ? earlier(key) : key);
        // Failures without a network are not passed on, otherwise a player who is offline would
        // push the game to the fallback host.
        CacheFirstAssetBundleProvider.HostFailed = static () =>
        {
            if (HasInternetConnection) AddressablePathHelper.ReportRemoteDownloadResult(false);
        };
        Log.Message("RemoteLoadPath: " + AddressablePathHelper.RemoteLoadPath);
    }

    public Promise<bool> IsAssetDownloaded(AssetReference? reference, CancellationToken ct = default) =>
        IsAssetDownloaded(reference?.Key, ct);

    /// <summary>
    /// A size of 0 means that nothing is left to fetch. A request that fails answers -1, so a key
    /// that can't be resolved counts as not downloaded rather than as ready.
    /// </summary>
    public async Promise<bool> IsAssetDownloaded(string? key, CancellationToken ct = default) =>
        !string.IsNullOrEmpty(key) && await Ask(Catalogue.GetDownloadSize(key), otherwise: -1, ct) == 0;

    public bool IsAssetDownloadedBlocking(AssetReference? reference) => IsAssetDownloadedBlocking(reference?.Key);

    public bool IsAssetDownloadedBlocking(string? key) =>
        !string.IsNullOrEmpty(key) && AskBlocking(Catalogue.GetDownloadSize(key), otherwise: -1) == 0;

    /// <summary>True for a label without assets, false for one that can't be listed.</summary>
    public async Promise<bool> AreLabelDependenciesDownloadedAsync(string? label, CancellationToken ct = default)
    {
        // Null means that the listing failed. An empty list passes this check, skips the loop and
        // gives true.
        if (await GetAssetsOfLabel(label, ct) is not { } keys) return false;
        foreach (string key in keys)
        {
            if (!await IsAssetDownloaded(key, ct)) return false;
        }

        return true;
    }

    /// <inheritdoc cref="AreLabelDependenciesDownloadedAsync"/>
    public bool AreLabelDependenciesDownloadedBlocking(string? label) =>
        GetAssetsOfLabelBlocking(label) is { } keys && keys.All(IsAssetDownloadedBlocking);

    public Promise<bool> EnsureDownloadedAsync(
        AssetReference? reference, bool retryOnDataProcessError, LoadingPriority priority = LoadingPriority.Normal) =>
        EnsureDownloadedAsync(reference?.Key, retryOnDataProcessError, priority);

    /// <summary>
    /// The checks run from cheap to costly: an empty key is false, content on the device is true
    /// even when offline, and only then are the network and a download tried. False can also mean
    /// that the download is still running, so a later call may succeed.
    /// </summary>
    public async Promise<bool> EnsureDownloadedAsync(
        string? key, bool retryOnDataProcessError, LoadingPriority priority = LoadingPriority.Normal) =>
        !string.IsNullOrEmpty(key) && (await IsAssetDownloaded(key)
            || (HasInternetConnection && await DownloadBriefly(key, retryOnDataProcessError, priority)));

    /// <summary>One asset after the other; false for a label without any.</summary>
    public async Promise<bool> EnsureLabelDependenciesDownloadedAsync(
        string? label, bool retryOnDataProcessError, LoadingPriority priority = LoadingPriority.Normal)
    {
        if (await GetAssetsOfLabel(label) is not { Count: > 0 } keys) return false;
        foreach (string key in keys)
        {
            // The first asset that fails or is too slow ends the loop, and the assets after it are
            // not requested. The wait applies per asset, so a label of four may take about 4 × 3
            // s.
            if (!await EnsureDownloadedAsync(key, retryOnDataProcessError, priority)) return false;
        }

        return true;
    }

    /// <summary>The instance belongs to the caller.</summary>
    public async Promise<SceneObject?> InstantiateAssetAsync(
        TemplateReference? reference, SceneObject? parent = null, CancellationToken ct = default) =>
        reference == null ? null : await Take(reference.Instantiate(parent), ct);

    /// <summary>Never downloads.</summary>
    public SceneObject? InstantiateAssetBlocking(TemplateReference? reference, SceneObject? parent = null) =>
        reference != null && IsAssetDownloadedBlocking(reference) ? TakeBlocking(reference.Instantiate(parent)) : null;

    /// <param name="fallback">Made in its place, without a parent, if the download takes too long.</param>
    public async Promise<SceneObject?> DownloadAndInstantiateAssetAsync(
        TemplateReference? reference, bool retryOnDataProcessError, TemplateReference? fallback = null,
        LoadingPriority priority = LoadingPriority.Normal, SceneObject? parent = null, CancellationToken ct = default)
    {
        if (reference == null) return null;
        if (!await IsAssetDownloaded(reference, ct))
        {
            if (!HasInternetConnection) return null;
            // The fallback goes through the same steps, with its own download if needed. It is
            // passed no fallback of its own, so the recursion ends there, and a null fallback
            // gives null.
            if (!await DownloadBriefly(reference.Key, retryOnDataProcessError, priority, ct))
                return await DownloadAndInstantiateAssetAsync(fallback, retryOnDataProcessError, priority: priority, ct: ct);
        }

        return await InstantiateAssetAsync(reference, parent, ct);
    }

    /// <summary>The asset stays loaded.</summary>
    public async Promise<T?> LoadAssetAsync<T>(AssetReference<T>? reference) where T : class =>
        reference == null ? null : await Take(reference.Load(), default);

    /// <inheritdoc cref="LoadAssetAsync"/>
    public T? LoadAssetBlocking<T>(AssetReference<T>? reference) where T : class =>
        reference == null ? null : TakeBlocking(reference.Load());

    /// <summary>Null if the label can't be listed.</summary>
    static async Promise<IReadOnlyList<string>?> GetAssetsOfLabel(string? label, CancellationToken ct = default) =>
        string.IsNullOrEmpty(label) ? null : await Ask(Catalogue.Locate(label), otherwise: null, ct);

    /// <inheritdoc cref="GetAssetsOfLabel"/>
    static IReadOnlyList<string>? GetAssetsOfLabelBlocking(string? label) =>
        string.IsNullOrEmpty(label) ? null : AskBlocking(Catalogue.Locate(label), otherwise: null);

    /// <summary>
    /// For questions whose handle isn't needed afterwards. The filter lets exceptions through once
    /// the caller has cancelled and turns the others into the given answer; the handle is released
    /// in each case.
    /// </summary>
    static async Promise<T?> Ask<T>(AssetHandle<T> request, T? otherwise, CancellationToken ct)
    {
        try { return await request.ToPromise(ct); }
        catch (Exception) when (!ct.IsCancellationRequested) { return otherwise; }
        finally { request.Release(); }
    }

    static T? AskBlocking<T>(AssetHandle<T> request, T? otherwise)
    {
        request.WaitForCompletion();
        // Failure is read from the status here, and the result is taken before the handle is
        // released.
        var answer = request.Status == AssetStatus.Succeeded ? request.Result : otherwise;
        request.Release();
        return answer;
    }

    /// <summary>Waits three seconds at most; a slower download continues in the background.</summary>
    async Promise<bool> DownloadBriefly(string key, bool retries, LoadingPriority priority, CancellationToken ct = default)
    {
        // The download isn't given the caller's token: cancelling ends the waiting below, not the
        // transfer. It isn't awaited either, so success is seen by asking for the remaining size
        // again.
        DownloadAssetInternalAsync(key, retries ? MaxRetries : 0, priority).Forget();
        for (int i = 0; i < Polls; i++)
        {
            await Promise.Wait(PollSeconds, ct);
            if (await IsAssetDownloaded(key, ct)) return true;
        }

        return false;
    }

    /// <summary>
    /// Runs one download to its end, including retries. Only corrupted data (InvalidDataException)
    /// is tried again; another error ends it at once. With retries = 3 there are at most four
    /// attempts, as the count is tested before it is lowered.
    /// </summary>
    async Promise DownloadAssetInternalAsync(string key, int retries, LoadingPriority priority)
    {
        // The entry stays through the retries and is removed just before the outcome is reported,
        // so the shared priority holds for the whole time.
        m_running.Add(priority);
        UpdatePriority();
        for (; ; retries--)
        {
            // Set anew for each attempt, so the reported duration covers the last one without
            // earlier attempts or pauses.
            double startedAt = Time.SinceStart;
            var download = Catalogue.Download(key);
            await ((IOperation)download).ToPromise();
            download.Release();
            if (download.Error is not InvalidDataException || retries == 0)
            {
                m_running.Remove(priority);
                UpdatePriority();
                ReportDownloadOutcome(download.Status == AssetStatus.Succeeded, startedAt);
                return;
            }

            await Promise.WaitFrames(FramesToRetry);
        }
    }

    /// <summary>The priority holds for all loading, so the most urgent download decides.</summary>
    void UpdatePriority() => Catalogue.Priority = m_running.Count > 0 ? m_running.Max() : LoadingPriority.Normal;

    /// <summary>A failure without a network says nothing about the host.</summary>
    static void ReportDownloadOutcome(bool success, double startedAt)
    {
        if (!success && !HasInternetConnection) return;
        // A success resets the count of consecutive failures, and a failure may switch the host.
        // Only successes go on to the analytics event, with the time in milliseconds: 1.25 s
        // becomes 1250.
        AddressablePathHelper.ReportRemoteDownloadResult(success);
        if (!success) return;
        TalvenAnalytics.SendEvent(new CdnDownloadAnalyticsEvent(success, (long)((Time.SinceStart - startedAt) * 1000),
            AddressablePathHelper.EffectiveBaseUrl, AddressablePathHelper.IsFallbackForced));
    }

    /// <summary>A failed or cancelled request is released, so that it can't create an orphaned instance later.</summary>
    static async Promise<T?> Take<T>(AssetHandle<T> request, CancellationToken ct) where T : class
    {
        // On success the handle is deliberately left unreleased, unlike in Ask, because the caller
        // goes on using what it holds.
        try { return await request.ToPromise(ct); }
        catch (Exception)
        {
            request.Release();
            // Cancellation reaches the caller as an exception, other failures as null. The release
            // comes first, so it happens in both cases.
            if (ct.IsCancellationRequested) throw;
            return null;
        }
    }

    /// <summary>
    /// The counterpart of Take without cancellation: a null result counts as failure and releases
    /// the handle.
    /// </summary>
    static T? TakeBlocking<T>(AssetHandle<T> request) where T : class
    {
        if (request.WaitForResult() is { } result) return result;
        request.Release();
        return null;
    }
}

/// <summary>A download of content has ended.</summary>
public sealed class CdnDownloadAnalyticsEvent : AnalyticsEvent
{
    public CdnDownloadAnalyticsEvent(bool success, long durationMs, string cdnHost, bool fallbackActive)
    {
        AddParameter(new("success", success));
        AddParameter(new("duration_ms", durationMs));
        AddParameter(new("cdn_host", cdnHost));
        AddParameter(new("fallback_active", fallbackActive));
    }

    public override string event_name => "cdn_download";

    /// <summary>
    /// Keeps the event from being forwarded to the attribution SDK, as
    /// AppsFlyerManager.OnBeforeTalvenEvent skips events with false here.
    /// </summary>
    public override bool SendToThirdParty => false;
}
