using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>A switch that is on or off. While on it shows the selected state.</summary>
public class Toggle : Control, IPointerClick
{
    [Authored] bool m_isOn;
    [Authored] ToggleGroup? m_group;

    /// <summary>Raised by every change that is not made silently.</summary>
    [Authored] public AuthoredEvent<bool> Changed { get; } = new();

    /// <summary>Raised only when it is turned on; meant for tabs, since choosing one switches another off.</summary>
    [Authored] public AuthoredEvent TurnedOn { get; } = new();

    public bool IsOn
    {
        get => m_isOn;
        set => Set(value, notify: true);
    }

    /// <summary>Of the toggles in a group, one at most is on.</summary>
    public ToggleGroup? Group
    {
        get => m_group;
        set
        {
            if (m_group != null) m_group.Remove(this);
            m_group = value;
            if (m_group != null && IsActiveAndEnabled) m_group.Add(this);
        }
    }

    protected override bool IsSelected => m_isOn;

    public override void OnEnable()
    {
        base.OnEnable();
        if (m_group != null) m_group.Add(this);
    }

    public override void OnDisable()
    {
        if (m_group != null) m_group.Remove(this);
        base.OnDisable();
    }

    public void SetWithoutNotify(bool isOn) => Set(isOn, notify: false);

    /// <summary>A double click would leave it as it was.</summary>
    public virtual void OnPointerClick(PointerEvent e)
    {
        if (!e.IsSecondClick && IsActiveAndEnabled && IsInteractable) IsOn = !m_isOn;
    }

    void Set(bool isOn, bool notify)
    {
        if (m_isOn == isOn) return;
        bool isGrouped = m_group != null && IsActiveAndEnabled;
        if (!isOn && isGrouped && !m_group!.MayTurnOff(this)) return;
        Set(ref m_isOn, isOn);
        Refresh();
        if (isOn && isGrouped) m_group!.TurnOffOthers(this, notify);
        if (!notify) return;
        Changed.Invoke(isOn);
        if (isOn) TurnedOn.Invoke();
    }
}
