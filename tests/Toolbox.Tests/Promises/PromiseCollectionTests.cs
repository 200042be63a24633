using Foundation.Tests.Promises;

namespace Toolbox.Tests.Promises;

public sealed class PromiseCollectionTests : PromiseTest
{
    [Fact]
    public void A_collection_waits_for_all_and_survives_failures()
    {
        var promises = PreservedPromiseCollection.Create();
        promises.Add(SevenAsync());
        promises.Add(FailAsync());
        promises.Add(Promise.WaitFrames(5));
        RunFrames(3);
        WaitAsync().Forget();
        Assert.StartsWith("Exception while awaiting preserved promise at index 1.", TakeProblem());
        Assert.Empty(Notes);
        RunFrames(2);
        Assert.Equal(["all done"], Notes);

        async Promise WaitAsync()
        {
            await promises.WaitAllAsync();
            Notes.Add("all done");
        }
    }
}
