using Core.LiveOps;
using Core.LiveOps.WelcomeBack;

namespace Core;

/// <summary>The popup of the comeback gift.</summary>
public static class WelcomeBackScreens
{
    extension(UIController hub)
    {
        public ResultsSlot WelcomeBackResults => hub.Slot(
            static _ => new ResultsSlot("features/welcome-back/Results") { ClosesWithAll = false });
    }
}
