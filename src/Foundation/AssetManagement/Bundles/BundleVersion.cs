namespace Foundation;

/// <summary>A bundle as the <see cref="BundleCache"/> holds it.</summary>
/// <param name="BundleNameVariation">The name under which it is kept.</param>
public readonly record struct BundleVersion(string BundleNameVariation, UInt128 Hash);
