namespace Foundation.Tests;

public class DataFolderLockTests : StorageTest
{
    [Fact]
    public void Only_one_copy_of_the_game_holds_a_folder()
    {
        using (var first = DataFolderLock.TryTake(PathOf("data")))
        {
            Assert.NotNull(first);
            Assert.Null(DataFolderLock.TryTake(PathOf("data")));
        }
        using var next = DataFolderLock.TryTake(PathOf("data"));
        Assert.NotNull(next);
    }

    [Fact]
    public void A_folder_that_was_deleted_under_the_game_is_held_again()
    {
        using var first = DataFolderLock.TryTake(PathOf("data"))!;
        first.Renew();
        Assert.Empty(TakeProblems());
        // Windows doesn't let go of the file.
        if (OperatingSystem.IsWindows()) return;
        Directory.Delete(PathOf("data"), recursive: true);
        first.Renew();
        Assert.Null(DataFolderLock.TryTake(PathOf("data")));
        Assert.Single(TakeProblems());
    }

    [Fact]
    public void Where_nothing_can_be_written_the_game_starts_all_the_same()
    {
        File.WriteAllText(PathOf("data"), "in the way");
        using var taken = DataFolderLock.TryTake(PathOf("data"));
        Assert.NotNull(taken);
        Assert.Single(TakeProblems());
    }
}
