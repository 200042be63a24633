using Desktop.Start;
using Foundation.Tests;

namespace Game.Tests.Start;

public sealed class FoldersTests : StorageTest
{
    [Fact]
    public void Other_users_cant_read_the_players_folder()
    {
        if (OperatingSystem.IsWindows()) return;
        Folders.Prepare(PathOf("player"));
        Assert.Equal(
            UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute, File.GetUnixFileMode(PathOf("player")));
    }
}
