using Desktop.Start;
using Foundation.Tests;

namespace Game.Tests.Start;

public sealed class FoldersTests : StorageTest
{
    const UnixFileMode Private = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
    const UnixFileMode Open = Private | UnixFileMode.GroupRead | UnixFileMode.OtherRead | UnixFileMode.OtherExecute;

    [Theory]
    [InlineData(null, false, true)]
    [InlineData(null, true, true)]
    [InlineData("saves", false, true)]     // made by an earlier version
    [InlineData("", true, true)]
    [InlineData("holidays", true, false)]  // such as the player's documents
    public void Other_users_cant_read_the_players_folder(string? content, bool isChosen, bool isClosed)
    {
        if (OperatingSystem.IsWindows()) return;
        string folder = PathOf("player");
        if (content != null)
        {
            Directory.CreateDirectory(Path.Combine(folder, content));
            File.SetUnixFileMode(folder, Open);
        }

        Assert.True(Folders.TryPrepare(folder, isChosen));
        Assert.Equal(isClosed ? Private : Open, File.GetUnixFileMode(folder));
    }
}
