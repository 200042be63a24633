namespace Foundation;

/// <summary>Thrown when a bundle can't be provided.</summary>
public sealed class CacheFirstAssetBundleProviderException(string message) : Exception(message);
