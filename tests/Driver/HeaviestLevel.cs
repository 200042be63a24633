using Core.Gameplay;

namespace Driver;

/// <summary>The level with the most toys in one stage.</summary>
static class HeaviestLevel
{
    /// <summary>Of all levels up to the first that is played again.</summary>
    public static int Find()
    {
        int heaviest = 1, most = 0;
        for (int level = 1; LevelProgression.Resolve(level, out LevelResolution resolution) && resolution.LoopIndex == 0; level++)
        {
            var entities = LevelLoaderService.LoadData(resolution.Collection, resolution.Index)!.Entities!;
            int count = entities.CountBy(static entity => entity!.Stage).Max(static stage => stage.Value);
            if (count > most) (heaviest, most) = (level, count);
        }

        return heaviest;
    }
}
