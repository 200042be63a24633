using Core.LiveOps;
using Core.UI;
using Engine.Maths;

namespace Game.Tests.Events;

public sealed class BotCastTests : GameTest
{
    [Fact]
    public void Rivals_look_like_nobody_else_in_their_round_and_the_same_in_the_next()
    {
        PlayerProfile.Name = BotNames.All[5];
        PlayerProfile.Icon = 3;
        var rivals = BotCast.Draw(BotNames.All, new Rng(1).Below);
        Assert.Equal(BotNames.All.Count - 1, rivals.DistinctBy(static rival => rival.Name).Count());
        Assert.DoesNotContain(PlayerProfile.Name, rivals.Select(static rival => rival.Name));
        Assert.Equal(rivals.Order(), BotCast.Draw(BotNames.All, new Rng(2).Below).Order());

        int[] avatars = [PlayerProfile.Icon, .. rivals.Select(static rival => rival.Look % AssetResourceManager.KnownIcons)];
        int[] frames = [PlayerProfile.Frame, .. rivals.Select(static rival => rival.Look % AssetResourceManager.KnownFrames)];
        Assert.Equal(8, avatars.Take(8).Distinct().Count());
        Assert.Equal(21, avatars.Zip(frames).Take(21).Distinct().Count());
    }
}
