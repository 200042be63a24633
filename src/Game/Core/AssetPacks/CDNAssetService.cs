using Engine.Content;
using Foundation.Asynchronous;

namespace Core.AssetPacks;

/// <summary>
/// Checks, downloads and loads the content of features. A key is the path of an asset or the label of a
/// pack. Failures come back as false or null; only the caller's own cancellation throws.
/// </summary>
public sealed partial class CDNAssetService : Service<CDNAssetService>
{
    /// <summary>Empty as long as all content ships with the game.</summary>
    [Authored] public string BaseUrl { get; set; } = "";

    /// <inheritdoc cref="BaseUrl"/>
    [Authored] public string FallbackBaseUrl { get; set; } = "";

    public override int ExecutionOrder => 1;

    public override void OnCreate()
    {
        base.OnCreate();
        Catalogue.Source ??= new BundlePackSource();
        var earlier = Catalogue.AddressTransform;
        Catalogue.AddressTransform = key => AddressablePathHelper.RedirectToFallback(earlier != null ? earlier(key) : key);
        CacheFirstAssetBundleProvider.HostFailed = static () =>
        {
            if (HasInternetConnection) AddressablePathHelper.ReportRemoteDownloadResult(false);
        };
        Log.Message("RemoteLoadPath: " + AddressablePathHelper.RemoteLoadPath);
    }

    public Promise<bool> IsAssetDownloaded(AssetReference? reference, CancellationToken ct = default) =>
        IsAssetDownloaded(reference?.Key, ct);

    public async Promise<bool> IsAssetDownloaded(string? key, CancellationToken ct = default) =>
        !string.IsNullOrEmpty(key) && await Ask(Catalogue.GetDownloadSize(key), otherwise: -1, ct) == 0;

    public bool IsAssetDownloadedBlocking(AssetReference? reference) => IsAssetDownloadedBlocking(reference?.Key);

    public bool IsAssetDownloadedBlocking(string? key) =>
        !string.IsNullOrEmpty(key) && AskBlocking(Catalogue.GetDownloadSize(key), otherwise: -1) == 0;

    /// <summary>True for a label without assets, false for one that can't be listed.</summary>
    public async Promise<bool> AreLabelDependenciesDownloadedAsync(string? label, CancellationToken ct = default)
    {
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

    /// <summary>Null if the label can't be listed.</summary>
    static async Promise<IReadOnlyList<string>?> GetAssetsOfLabel(string? label, CancellationToken ct = default) =>
        string.IsNullOrEmpty(label) ? null : await Ask(Catalogue.Locate(label), otherwise: null, ct);

    /// <inheritdoc cref="GetAssetsOfLabel"/>
    static IReadOnlyList<string>? GetAssetsOfLabelBlocking(string? label) =>
        string.IsNullOrEmpty(label) ? null : AskBlocking(Catalogue.Locate(label), otherwise: null);

    static async Promise<T?> Ask<T>(AssetHandle<T> request, T? otherwise, CancellationToken ct)
    {
        try { return await request.ToPromise(ct); }
        catch (Exception) when (!ct.IsCancellationRequested) { return otherwise; }
        finally { request.Release(); }
    }

    static T? AskBlocking<T>(AssetHandle<T> request, T? otherwise)
    {
        request.WaitForCompletion();
        var answer = request.Status == AssetStatus.Succeeded ? request.Result : otherwise;
        request.Release();
        return answer;
    }
}
