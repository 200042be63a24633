using System.Numerics;
using Engine.Input;
using Engine.Loop;
using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>A control that raises an event when it is clicked.</summary>
public class Button : Control, IPointerClick
{
    /// <summary>Seconds without a touch, in which the button stands still.</summary>
    const double Rest = 0.5;

    /// <summary>A button that moves by fewer pixels in a frame stands still.</summary>
    const float StillStep = 1;

    Vector2 m_place;
    double m_restsSince;

    /// <summary>Seconds that must pass without a tap here if the player was tapping on when the button appeared; else 0.</summary>
    double m_tapperRest;

    /// <summary>
    /// The button stays down, and hears no click, until the player has rested for a moment. For prices and for giving up: a screen
    /// may open under the finger of somebody who taps on.
    /// </summary>
    [Authored]
    public bool WaitsForRest
    {
        get;
        set
        {
            if (!Set(ref field, value)) return;
            BeginToWait();
            Refresh();
        }
    }

    /// <summary>Raised by a click while the button is interactable.</summary>
    [Authored] public AuthoredEvent Clicked { get; } = new();

    /// <summary>False only as long as the player hasn't rested.</summary>
    public bool HearsClicks { get; private set; } = true;

    protected override bool IsHeldDown => !HearsClicks || base.IsHeldDown;

    public override void OnEnable()
    {
        BeginToWait();
        base.OnEnable();
    }

    public override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (!HearsClicks) WaitForRest();
    }

    void BeginToWait() =>
        (HearsClicks, m_restsSince, m_tapperRest) = (!WaitsForRest, Time.UnscaledNow, PlayerInput.TapRhythm.SecondsToStop);

    void WaitForRest()
    {
        var rect = Rect.Of(Owner);
        var place = rect != null ? rect.ToScreen(rect.Area.Center) : default;
        bool stoodStill = Vector2.Distance(place, m_place) < StillStep;
        m_place = place;
        if (!stoodStill || PlayerInput.Touches.Length > 0) m_restsSince = Time.UnscaledNow;
        if (Time.UnscaledNow - m_restsSince < Rest || IsTappedOn()) return;
        HearsClicks = true;
        Refresh();
    }

    /// <summary>The player was tapping on where the button appeared, and may not have stopped yet.</summary>
    bool IsTappedOn()
    {
        var taps = PlayerInput.TapRhythm;
        return taps.SecondsSince < m_tapperRest && Graphic != null && Graphic.IsHit(taps.Place);
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (HearsClicks) Click();
    }

    /// <summary>What a click does, unless the button is disabled.</summary>
    [Callable]
    public void Click()
    {
        if (IsActiveAndEnabled && IsInteractable) Clicked.Invoke();
    }
}
