using Core.LiveOps;

namespace Game.Tests.LiveOps;

public sealed class BotRollTests
{
    [Theory]
    [InlineData(null, 0x811C9DC5)]
    [InlineData("abc", 0x1A47E90B)]
    public void The_hash_is_FNV_1a(string? text, uint hash) => Assert.Equal(hash, BotRoll.StableHash(text));

    [Theory]
    [InlineData(new[] { 1f, 0, 3 }, 0.24f, 10)]
    [InlineData(new[] { 1f, 0, 3 }, 0.25f, 30)]
    [InlineData(new[] { -1f, 1, 1 }, 0, 20)]
    [InlineData(new[] { 0f, -1, 0 }, 0.9f, 10)]
    public void A_move_is_drawn_by_its_weight(float[] weights, float roll, int move) =>
        Assert.Equal(move, BotRoll.WeightedRoll([10, 20, 30], weights, roll));
}
