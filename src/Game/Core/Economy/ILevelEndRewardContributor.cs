namespace Core.Economy;

/// <summary>Has something to add to what a won level pays.</summary>
public interface ILevelEndRewardContributor
{
    void Contribute(int completedLevel, List<Reward> into);
}
