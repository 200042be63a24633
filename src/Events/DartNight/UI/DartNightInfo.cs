using Core.UI;
using Engine.UI;

namespace Core.LiveOps.DartNight;

/// <summary>How Lantern Darts is played.</summary>
public sealed class DartNightInfo : Popup
{
    /// <summary>Tells how many darts a win can earn.</summary>
    [Authored] LocalizedText m_winText = null!;

    protected override void OnOpen() => m_winText.SetVariable("n", DartNightService.Instance.Multipliers[^1]);
}
