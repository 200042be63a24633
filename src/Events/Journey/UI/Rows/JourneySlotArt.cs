namespace Core.LiveOps.Journey;

/// <summary>The track behind a row's bar: it begins in the bottom row and ends in the top row.</summary>
public sealed class JourneySlotArt : Component
{
    [Authored] SceneObject m_slotImage = null!;
    [Authored] SceneObject m_slotImageStart = null!;
    [Authored] SceneObject m_slotImageEnd = null!;

    public void Apply(bool isLadderBottom, bool isLadderTop)
    {
        m_slotImage.SetActive(!isLadderBottom && !isLadderTop);
        m_slotImageStart.SetActive(isLadderBottom);
        m_slotImageEnd.SetActive(isLadderTop && !isLadderBottom);
    }
}
