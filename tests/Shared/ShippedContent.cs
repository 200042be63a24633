namespace Tests.Shared;

/// <summary>Where tests find the game's own content.</summary>
static class ShippedContent
{
    public static string Folder { get; } = Find();

    static string Find()
    {
        string home = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(home, "content"))) home = Path.GetDirectoryName(home)!;
        return Path.Combine(home, "content");
    }
}
