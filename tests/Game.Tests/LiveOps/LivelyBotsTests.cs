using Core.LiveOps;
using Core.UI;

namespace Game.Tests.LiveOps;

public sealed class LivelyBotsTests : GameTest
{
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void Nobody_is_called_or_looks_like_the_player_and_whoever_is_met_again_looks_the_same(int icon)
    {
        PlayerProfile.Name = BotNames.All[5];
        PlayerProfile.Icon = icon;
        var looks = new Dictionary<string, int>();
        for (int seed = 0; seed < 30; seed++)
        {
            var rivals = LivelyBots.Cast(BotNames.All, new Random(seed));
            Assert.Equal(BotNames.All.Order(), rivals.Select(static rival => rival.Name).Order());
            Assert.Equal(PlayerProfile.Name, rivals[^1].Name);

            var avatars = rivals.Take(7).Select(static rival => rival.Look % AssetResourceManager.KnownIcons);
            Assert.Equal(8, avatars.Append(icon).Distinct().Count());
            Assert.All(rivals, rival => Assert.Equal(rival.Look, looks.TryAdd(rival.Name, rival.Look) ? rival.Look : looks[rival.Name]));
        }
    }
}
