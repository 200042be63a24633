using Engine.Logging;
using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>
/// Base of interactive controls: tracks the state and passes it to the <see cref="IControlLook"/>s on its object.
/// </summary>
public abstract class Control : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, IParentChanged
{
    [Authored] bool m_interactable = true;
    [Authored] Graphic? m_graphic;
    bool m_isHeld, m_isPointerInside;
    bool m_groupsAllow = true;
    int m_seenGroups = -1;
    int m_shownGroups;

    /// <summary>The control's own flag; canvas groups above it can disable it too.</summary>
    public bool Interactable { get => m_interactable; set { if (Set(ref m_interactable, value)) Refresh(); } }

    /// <summary>Takes the touches and shows the state: the graphic on the same object unless another is named.</summary>
    public Graphic? Graphic
    {
        get => m_graphic != null ? m_graphic : Get<Graphic>();
        set => m_graphic = value;
    }

    public bool IsInteractable
    {
        get
        {
            if (m_seenGroups != CanvasGroup.SwitchVersion)
            {
                m_seenGroups = CanvasGroup.SwitchVersion;
                m_groupsAllow = CanvasGroup.IsInteractable(Owner);
            }

            return m_interactable && m_groupsAllow;
        }
    }

    public ControlState State { get; private set; }

    /// <summary>Whether the control is switched on, or is being written in.</summary>
    protected virtual bool IsSelected => false;

    /// <summary>Whether the control looks pressed.</summary>
    protected virtual bool IsHeldDown => m_isHeld && m_isPointerInside;

    public override void OnEnable()
    {
        m_seenGroups = -1;
        Refresh(instantly: true);
    }

    public override void OnDisable() => (m_isHeld, m_isPointerInside) = (false, false);

    /// <summary>Canvas groups raise no change events, so the control polls them once a frame.</summary>
    public override void OnLateUpdate()
    {
        if (m_shownGroups == CanvasGroup.SwitchVersion) return;
        m_shownGroups = CanvasGroup.SwitchVersion;
        Refresh();
    }

    public virtual void OnParentChanged() => m_seenGroups = m_shownGroups = -1;

    public virtual void OnPointerDown(PointerEvent e)
    {
        m_isHeld = m_isPointerInside = true;
        Refresh();
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        m_isHeld = false;
        Refresh();
    }

    public virtual void OnPointerEnter(PointerEvent e)
    {
        m_isPointerInside = true;
        Refresh();
    }

    public virtual void OnPointerExit(PointerEvent e)
    {
        m_isPointerInside = false;
        Refresh();
    }

    /// <summary>Works out the state anew and shows it if it changed.</summary>
    protected void Refresh(bool instantly = false)
    {
        if (!IsActiveAndEnabled) return;
        bool isEnabled = IsInteractable;
        var state =
            new ControlState(!isEnabled, isEnabled && IsHeldDown, IsSelected, isEnabled && m_isPointerInside);
        if (state == State && !instantly) return;
        State = state;
        for (int i = 0; i < Owner.Components.Length; i++)
        {
            if (Owner.Components[i] is not IControlLook look || Owner.Components[i].IsDestroyed) continue;
            try { look.Show(state, instantly); }
            catch (Exception e) { EngineLog.CallbackFailed(look, nameof(look.Show), e); }
        }
    }
}

/// <summary>A control's visual state; several flags can be true at once.</summary>
public readonly record struct ControlState(bool IsDisabled, bool IsPressed, bool IsSelected, bool IsHovered);
