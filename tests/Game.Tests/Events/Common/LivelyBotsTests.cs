using Core.LiveOps;
using Core.UI;

namespace Game.Tests.Events;

public sealed class LivelyBotsTests : GameTest
{
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void Nobody_is_called_or_looks_like_the_player_or_a_neighbour(int icon)
    {
        PlayerProfile.Name = BotNames.All[5];
        PlayerProfile.Icon = icon;
        for (int seed = 0; seed < 30; seed++)
        {
            var rivals = LivelyBots.Cast(BotNames.All, new Random(seed));
            Assert.Equal(BotNames.All.Order(), rivals.Select(static rival => rival.Name).Order());
            Assert.Equal(PlayerProfile.Name, rivals[^1].Name);

            var avatars = rivals.Select(static rival => rival.Look % AssetResourceManager.KnownIcons).ToList();
            var frames = rivals.Select(static rival => rival.Look % AssetResourceManager.KnownFrames);
            Assert.Equal(8, avatars.Take(7).Append(icon).Distinct().Count());
            Assert.Equal(21, avatars.Zip(frames).Take(21).Distinct().Count());
            Assert.DoesNotContain(icon, avatars);
        }
    }
}
