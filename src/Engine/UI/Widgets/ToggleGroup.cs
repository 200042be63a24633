using Engine.Objects;

namespace Engine.UI.Widgets;

/// <summary>Keeps one of several toggles on, such as the tabs of a screen.</summary>
public sealed class ToggleGroup : Component
{
    readonly List<Toggle> m_toggles = [];

    internal void Add(Toggle toggle)
    {
        if (m_toggles.Contains(toggle)) return;
        m_toggles.Add(toggle);
        if (toggle.IsOn) TurnOffOthers(toggle, notify: true);
    }

    internal void Remove(Toggle toggle) => m_toggles.Remove(toggle);

    internal bool MayTurnOff(Toggle toggle)
    {
        foreach (var other in m_toggles)
        {
            if (other.IsOn && other != toggle) return true;
        }

        return false;
    }

    internal void TurnOffOthers(Toggle chosen, bool notify)
    {
        for (int i = 0; i < m_toggles.Count; i++)
        {
            var other = m_toggles[i];
            if (other == chosen) continue;
            if (notify) other.IsOn = false;
            else other.SetWithoutNotify(false);
        }
    }
}
