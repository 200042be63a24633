using Core.LiveOps;

namespace Core;

public sealed partial class UIController
{
    public ResultsSlot NewsRewards { get; } = new("features/news/Results");
}
