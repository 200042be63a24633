using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.WelcomeBack;

/// <summary>The comeback gift. Time without ads flies to the Play button, like the boosters.</summary>
public sealed class WelcomeBackResultPopup : RewardResultsPopup
{
    protected override bool FliesToPlayButton(GameResourceType type) =>
        base.FliesToPlayButton(type) || RewardTypes.IsAdRemoval(type);
}
