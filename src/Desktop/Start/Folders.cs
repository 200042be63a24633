namespace Desktop.Start;

/// <summary>Where the program finds its content and keeps what belongs to the player.</summary>
public static class Folders
{
    /// <summary>Beside the program when installed, else in the working copy that it was built from.</summary>
    public static string FindContent() => Path.Combine(FindHome(), "content");

    /// <summary>Scenes that show how content is written; only a working copy has them.</summary>
    public static string? FindSamples()
    {
        string samples = Path.Combine(FindHome(), "tests", "Scenes");
        return Directory.Exists(samples) ? samples : null;
    }

    public static string DefaultData() => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        GameProgram.Title);

    /// <summary>Makes the folder for the player's files if need be, closed to the machine's other users.</summary>
    public static void Prepare(string folder)
    {
        const UnixFileMode Own = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder); // where the player's folders are closed already
        else Directory.CreateDirectory(folder, Own);
    }

    static string FindHome()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            if (Directory.Exists(Path.Combine(folder.FullName, "content", "fonts"))) return folder.FullName;
        }

        // Its texts are missing, too.
        throw new StartException(
            $"""
            The game's files are missing. Unpack the whole folder, and start the game there.
            Oyunun dosyaları eksik. Klasörün tamamını ayıkla ve oyunu oradan başlat.

            {Path.Combine(AppContext.BaseDirectory, "content")}
            """);
    }
}
