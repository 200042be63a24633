using Engine.UI;

namespace Core.UI;

/// <summary>A segment of a <see cref="Storyboard"/>'s bar. The time that it takes to fill is the time of its page.</summary>
public sealed class StoryboardPageIndicator : Component
{
    /// <summary>Grows from the left within the segment.</summary>
    [Authored] Image? m_fillImage;

    /// <summary>Fill rate per second: 0.25 shows a page for four seconds.</summary>
    [Authored] float m_fillSpeed = 10;

    float m_currentFill;

    public void StartFill()
    {
        ResetFill();
        Enabled = true;
    }

    public void ResetFill() => SetFill(0);

    public void SetFill(float fill)
    {
        m_currentFill = Math.Clamp(fill, 0, 1);
        if (m_fillImage != null) m_fillImage.Rect.Width = Owner.GetOrAdd<Rect>().Width * m_currentFill;
    }

    /// <summary>Fills for one frame; the board calls it unless it is paused.</summary>
    /// <returns>Whether the segment is full.</returns>
    public bool Step()
    {
        SetFill(m_currentFill + TimeUtility.ClampedDeltaTime * m_fillSpeed);
        if (m_currentFill >= 1) Enabled = false;
        return m_currentFill >= 1;
    }
}
