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
    public void Where_nothing_can_be_written_the_game_starts_all_the_same()
    {
        File.WriteAllText(PathOf("data"), "in the way");
        using var taken = DataFolderLock.TryTake(PathOf("data"));
        Assert.NotNull(taken);
        Assert.Single(TakeProblems());
    }
}
