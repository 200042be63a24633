using Engine.Loop;

namespace Engine.Tests.Objects;

public class ListenersTests : EngineTest
{
    [Fact]
    public void One_that_throws_keeps_no_other_from_hearing_of_the_end()
    {
        bool hasSaved = false;
        App.Quitting += static () => throw new InvalidOperationException("oops");
        App.Quitting += () => hasSaved = true;
        App.Shutdown();
        Assert.True(hasSaved);
        Assert.Contains("oops", Assert.Single(TakeProblems()));
    }
}
