using Core.LiveOps;

namespace Core;

/// <summary>The popup of the comeback gift.</summary>
public sealed partial class UIController
{
    public ResultsSlot WelcomeBackResults { get; } = new("features/welcome-back/Results") { ClosesWithAll = false };
}
