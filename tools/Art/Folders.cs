/*
 * Finds the project's root once, when the class is first used, and derives the tool's other
 * folders from it.
 */
namespace Art;

/// <summary>Where the tool reads and writes.</summary>
static class Folders
{
    /// <summary>
    /// Must stay first: static fields are set in written order, and the others combine paths with
    /// Root.
    /// </summary>
    public static readonly string Root = FindRoot();
    public static readonly string Content = Path.Combine(Root, "content");
    public static readonly string Tool = Path.Combine(Root, "tools", "Art");

    /// <summary>The folder for intermediate pictures and sounds; never committed.</summary>
    public static readonly string Work = Directory.CreateDirectory(Path.Combine(Root, "artifacts", "art")).FullName;

    static string FindRoot()
    {
        // Climbs from the program's folder; above the drive's root the parent is null, which ends
        // the loop and throws.
        string? folder = AppContext.BaseDirectory;
        while (folder != null && !File.Exists(Path.Combine(folder, "Toys.slnx"))) folder = Path.GetDirectoryName(folder);
        return folder ?? throw new DirectoryNotFoundException("The art tool runs from within the project.");
    }
}
