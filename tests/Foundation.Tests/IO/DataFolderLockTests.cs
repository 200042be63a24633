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
}
