namespace Foundation;

/// <summary>A bundle's metadata, known before it is downloaded.</summary>
public sealed class AssetBundleRequestOptions
{
    public required string BundleName { get; init; }

    /// <summary>The first 128 bits of the SHA-256 of the bundle's file, in hexadecimal digits.</summary>
    public required string Hash { get; set; }

    /// <summary>Zero if nobody has worked it out.</summary>
    public uint Crc { get; init; }

    /// <summary>Bytes to download.</summary>
    public long BundleSize { get; init; }
}
