namespace Foundation;

/// <summary>A bundle that can't be had.</summary>
public sealed class CacheFirstAssetBundleProviderException(string message) : Exception(message);
