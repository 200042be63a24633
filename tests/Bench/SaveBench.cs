using Driver;
using Foundation;

namespace Bench;

/// <summary>What it costs a frame to save a change of a large game that has been offline for long.</summary>
static class SaveBench
{
    const int Values = 300, Length = 500, Frames = 1000;

    public static void Run()
    {
        QuietGame.Start();
        for (int i = 0; i < Values; i++) Config.Set($"shop_purchased_{i}", new string('x', Length), ConfigFlags.Synced);
        QuietGame.RunSeconds(3);
        int change = 0;
        for (int round = 0; round < 2; round++)
        {
            Samples.Take(Frames, static () => QuietGame.RunFrames(1)).Print("quiet frame");
            Samples.Take(Frames, Change).Print("frame with a change");
        }

        void Change()
        {
            Config.Set("shop_purchased_0", $"{++change}", ConfigFlags.Synced);
            QuietGame.RunFrames(1);
        }
    }
}
