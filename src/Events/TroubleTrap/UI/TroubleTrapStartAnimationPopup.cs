using Core.Analytics;
using Core.LiveOps.Traps;

namespace Core.LiveOps.TroubleTrap;

/// <summary>The lobby gathers on the shore; the bots are the same all through a window.</summary>
public sealed class TroubleTrapStartAnimationPopup : TrapStartAnimationPopup<TroubleTrapEventController>
{
    const int IconStride = 486187739, FrameStride = 268435459;

    protected override IEnumerable<(int Icon, int Frame)> Faces()
    {
        yield return (PlayerProfile.Icon, PlayerProfile.Frame);
        int hash = (int)BotRoll.StableHash(Feature.EventId);
        for (int slot = 1; ; slot++)
            yield return ((hash ^ slot * IconStride) & int.MaxValue, (hash ^ slot * FrameStride) & int.MaxValue);
    }

    protected override void Continue()
    {
        Feature.StartAnimationPlayed = true;
        Hub.ShowTroubleTrapUI(TroubleTrapScreen.OpenMode.Manual, OpenCause.Auto);
    }
}
