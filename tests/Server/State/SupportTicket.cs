using System.IO.Compression;

namespace Server;

/// <summary>A bug report.</summary>
/// <param name="Request">As the game has sent it.</param>
public sealed record SupportTicket(string Id, string PlayerId, string Path, string Request)
{
    /// <summary>Authorises the upload.</summary>
    public string UploadKey { get; init; } = Guid.NewGuid().ToString("N");

    /// <summary>Null until the logs have arrived.</summary>
    public byte[]? Zip { get; set; }

    /// <summary>The text files in the zip, by name.</summary>
    public Dictionary<string, string> ReadFiles()
    {
        if (Zip == null) return [];
        using var archive = new ZipArchive(new MemoryStream(Zip));
        return archive.Entries.ToDictionary(entry => entry.FullName, entry => new StreamReader(entry.Open()).ReadToEnd());
    }
}
