using Core.UI;

namespace Game.Tests.UI;

public sealed class ReferenceCountedBlockerTests
{
    /// <summary>
    /// a takes a hold and A releases it; 1 opens a scope and !1 ends it. The digits say whether it is blocked after each.
    /// </summary>
    [Theory]
    [InlineData("a b A B", "1110")]
    [InlineData("a A A b", "1001")]                 // a hold is released once
    [InlineData("a 1 b B A !1", "101000")]          // released inside the scope
    [InlineData("a 1 !1 A", "1010")]
    [InlineData("1 a !1 b A B", "010110")]          // a hold ends with its scope
    [InlineData("1 a !1 2 b A", "010011")]          // and can't release one of the next
    [InlineData("a 1 b 2 !1 !2 A", "1010010")]      // the outer scope ends first
    public void Holds_count_within_their_scope(string steps, string expected)
    {
        bool isCatching = true;
        var blocker = new ReferenceCountedBlocker("test", () => isCatching = true, () => isCatching = false);
        var open = new Dictionary<string, IDisposable>(StringComparer.OrdinalIgnoreCase);
        string seen = "";
        foreach (string step in steps.Split(' '))
        {
            if (char.IsLower(step[0])) open[step] = blocker.Block();
            else if (char.IsDigit(step[0])) open[step] = SaveAndReset(blocker);
            else open[step.TrimStart('!')].Dispose();
            Assert.Equal(blocker.IsBlocked, isCatching);
            seen += isCatching ? '1' : '0';
        }

        Assert.Equal(expected, seen);
    }

    static ReferenceCountedBlocker.BlockerState SaveAndReset(ReferenceCountedBlocker blocker)
    {
        var state = blocker.Save();
        blocker.Reset(state);
        return state;
    }
}
