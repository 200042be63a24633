/*
 * Stores each bundle version in its own folder, Root/name/hash, and the existence of that folder
 * alone marks the version as cached. Add therefore checks the zip's hash first, unpacks into a
 * temporary folder and moves it into place only when it is complete. Temporary names start with a
 * dot, which FolderOf refuses for bundle names, so the two can't collide.
 */
using System.Globalization;
using System.IO.Compression;
using System.Security.Cryptography;
using Engine.Loop;

namespace Foundation;

/// <summary>
/// Downloaded bundles, unpacked in a folder for each name and hash. Entries are verified against their hash and added atomically.
/// Thread-safe.
/// </summary>
public static class BundleCache
{
    const int HashBytes = 16;
    /// <summary>
    /// 4 GiB, or 4,294,967,296 bytes. The L matters: as an int, 4 &lt;&lt; 30 would overflow to 0.
    /// </summary>
    const long MostUnpackedBytes = 4L << 30;

    public static string Root => Path.Combine(App.DataFolder, "Bundles");

    /// <summary>Bytes on the disk.</summary>
    public static long Size =>
        Directory.Exists(Root)
            ? new DirectoryInfo(Root).EnumerateFiles("*", SearchOption.AllDirectories).Sum(static file => file.Length)
            : 0;

    /// <summary>False if a file is in use.</summary>
    public static bool TryClear()
    {
        try
        {
            // The deletion isn't atomic: when it fails midway, some bundles may already be gone. A
            // missing root counts as cleared.
            if (Directory.Exists(Root)) Directory.Delete(Root, recursive: true);
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { return false; }
    }

    public static bool IsVersionCached(string bundleName, UInt128 hash) => Directory.Exists(FolderOf(bundleName, hash));

    /// <summary>Appends the hashes of all versions, in their order.</summary>
    public static void GetCachedVersions(string bundleName, List<UInt128> hashes)
    {
        if (!Directory.Exists(FolderOf(bundleName))) return;
        int first = hashes.Count;
        foreach (string folder in Directory.EnumerateDirectories(FolderOf(bundleName)))
        {
            // Folders still being unpacked are skipped, as their leading dot doesn't parse as
            // hexadecimal.
            if (TryParseHash(Path.GetFileName(folder), out var hash)) hashes.Add(hash);
        }
        // Sorts only what was appended: with 2 hashes already in the list and 3 found, it sorts 3
        // from index 2 and leaves the caller's own in place.
        hashes.Sort(first, hashes.Count - first, null);
    }

    /// <summary>Unpacks a downloaded bundle.</summary>
    /// <exception cref="InvalidDataException">It isn't what was asked for.</exception>
    public static void Add(string bundleName, UInt128 hash, string zipFile)
    {
        if (HashOf(zipFile) != hash)
            throw new InvalidDataException($"The bytes of bundle {bundleName} don't have the hash {ToText(hash)}.");
        if (IsVersionCached(bundleName, hash)) return;
        // Lies beside the final folder, so that the move below is a rename within one directory
        // and no reader sees a half-filled version.
        string unfinished = Path.Combine(FolderOf(bundleName), $".{Guid.NewGuid():N}");
        try
        {
            Directory.CreateDirectory(unfinished);
            using (var archive = ZipFile.OpenRead(zipFile))
            {
                if (!CompressionUtility.TryExtract(archive, unfinished, MostUnpackedBytes))
                    throw new InvalidDataException($"Bundle {bundleName} unpacks to more than it may hold, or to another folder.");
            }

            Directory.Move(unfinished, FolderOf(bundleName, hash));
        }
        finally
        {
            // After a successful move nothing is left under this name; this removes the remains of
            // a failed attempt.
            if (Directory.Exists(unfinished)) Directory.Delete(unfinished, recursive: true);
        }
    }

    /// <summary>
    /// Padded to 32 lowercase digits, so each hash has one folder name: 255 becomes 30 zeros and
    /// "ff".
    /// </summary>
    public static string ToText(UInt128 hash) => hash.ToString("x32", CultureInfo.InvariantCulture);

    /// <summary>
    /// Zero is refused as a hash, as are null and text that isn't hexadecimal.
    /// </summary>
    public static bool TryParseHash(string text, out UInt128 hash) =>
        UInt128.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out hash) && hash != UInt128.Zero;

    internal static string FolderOf(string bundleName, UInt128 hash) => Path.Combine(FolderOf(bundleName), ToText(hash));

    internal static string NewDownloadPath()
    {
        Directory.CreateDirectory(Root);
        return Path.Combine(Root, $".{Guid.NewGuid():N}.zip");
    }

    internal static UInt128 HashOf(string file)
    {
        using var stream = File.OpenRead(file);
        // Takes the first 16 of the digest's 32 bytes, which give the 32 digits that fill a
        // UInt128.
        string digits = Convert.ToHexString(SHA256.HashData(stream), 0, HashBytes);
        return UInt128.Parse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// Keeps the folder a direct child of Root: "a/b" fails since its file name is only "b", and
    /// ".." fails on its dot.
    /// </summary>
    static string FolderOf(string bundleName) =>
        bundleName.Length > 0 && bundleName[0] != '.' && Path.GetFileName(bundleName) == bundleName
            ? Path.Combine(Root, bundleName)
            : throw new ArgumentException($"\"{bundleName}\" can't be the name of a bundle.", nameof(bundleName));
}
