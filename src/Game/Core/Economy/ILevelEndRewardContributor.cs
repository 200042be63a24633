using Core.Gameplay;

namespace Core.Economy;

/// <summary>Adds rewards to those of a won level, before anybody else is told of the win.</summary>
public interface ILevelEndRewardContributor : ILevelListener
{
    void Contribute(int completedLevel, List<Reward> into);
}
