namespace Core.Economy;

/// <summary>Adds rewards to those of a won level.</summary>
public interface ILevelEndRewardContributor
{
    void Contribute(int completedLevel, List<Reward> into);
}
