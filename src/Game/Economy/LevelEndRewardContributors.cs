using Core.Gameplay;

namespace Core.Economy;

/// <summary>Adds rewards to those of a won level, before anybody else is told of the win.</summary>
public interface ILevelEndRewardContributor : ILevelListener
{
    void Contribute(int completedLevel, List<Reward> into);
}

/// <summary>The listeners of the levels that add to a won level's rewards.</summary>
public static class LevelEndRewardContributors
{
    public static void Collect(int completedLevel, List<Reward> into) => LevelListeners.Tell(listener =>
    {
        if (listener is ILevelEndRewardContributor contributor) contributor.Contribute(completedLevel, into);
    });
}
