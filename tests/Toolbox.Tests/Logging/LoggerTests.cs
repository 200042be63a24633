/*
 * Compares the tags that named, typed and asset loggers put before their messages.
 */
namespace Toolbox.Tests.Logging;

public sealed class LoggerTests : StorageTest
{
    [Fact]
    public void Lines_and_exceptions_begin_with_their_owners_tag_once()
    {
        var logger = Log.GetLogger("FovFit");
        logger.Log("wide");
        Assert.Equal("[FovFit] wide", LogMessages[^1]);

        var exception = new InvalidOperationException("narrow");
        logger.LogException(exception);
        // Logging the same exception again must not give "[FovFit] [FovFit] narrow".
        logger.LogException(exception);
        Assert.Equal(["[FovFit] narrow", "[FovFit] narrow"], TakeProblems());

        // Without an owner the tag comes from the type argument, with its generic arguments
        // written out.
        Log.GetLogger<List<int>>(null).Log(3);
        Assert.Equal("[System.Collections.Generic.List<Int32>] 3", LogMessages[^1]);
        DataAsset.Create<BuildParameters>().LogWarning("old");
        Assert.Equal(["[BuildParameters] old"], TakeProblems());
    }
}
