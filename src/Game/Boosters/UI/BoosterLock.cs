using Core.Shop.Data;

namespace Core.Boosters;

/// <summary>Marks a booster that the buyer can use only from a later level on. A tap tells which.</summary>
public sealed class BoosterLock : Component
{
    /// <summary>Knows which boosters there are.</summary>
    [Authored] BoosterManager m_boosters = null!;

    int m_unlockLevel;

    /// <param name="type">What is for sale; it needn't be a booster.</param>
    public void ShowFor(GameResourceType type)
    {
        var booster = m_boosters.Catalog.FirstOrDefault(each => each.ResourceType == type);
        m_unlockLevel = booster != null ? booster.UnlockLevel : 0;
        Owner.SetActive(PlayerLevel.Value < m_unlockLevel);
    }

    [Callable]
    public void OnTapped() => UIController.Instance!.TellUnlockLevel(m_unlockLevel);
}
