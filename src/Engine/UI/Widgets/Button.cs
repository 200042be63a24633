using System.Numerics;
using Engine.Input;
using Engine.Loop;
using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>A control that raises an event when it is clicked.</summary>
public class Button : Control, IPointerClick, ISubmit
{
    /// <summary>Seconds without a touch, in which the button stands still.</summary>
    const double Rest = 0.5;

    /// <summary>
    /// Whoever taps on at one place is back before so many times the usual pause, and before so many seconds. A later tap is meant.
    /// </summary>
    const double Unevenness = 1.3, LongestPause = 2;

    /// <summary>A button that moves by fewer pixels in a frame stands still.</summary>
    const float StillStep = 1;

    Vector2 m_place;
    double m_restsSince;

    /// <summary>
    /// The button stays down, and hears no click, until the player has rested for a moment, or for longer than between the last taps if
    /// these were where it stands. For prices and for giving up: a screen may open under the finger of somebody who taps on.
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

    void BeginToWait() => (HearsClicks, m_restsSince) = (!WaitsForRest, Time.UnscaledNow);

    void WaitForRest()
    {
        var rect = Rect.Of(Owner);
        var place = rect != null ? rect.ToScreen(rect.Area.Center) : default;
        bool stoodStill = Vector2.Distance(place, m_place) < StillStep;
        m_place = place;
        if (!stoodStill || PlayerInput.Touches.Length > 0) m_restsSince = Time.UnscaledNow;
        if (Time.UnscaledNow - m_restsSince < Rest || (rect != null && IsTappedOn(rect))) return;
        HearsClicks = true;
        Refresh();
    }

    /// <summary>The last two taps were where the button stands, and the next one may be due.</summary>
    static bool IsTappedOn(Rect rect)
    {
        var (before, last) = PlayerInput.LastStarts;
        double pause = last.Time - before.Time;
        return pause < LongestPause && Time.UnscaledNow - last.Time < Math.Min(pause * Unevenness, LongestPause)
            && IsOn(before.Position) && IsOn(last.Position);

        bool IsOn(Vector2 place) => rect.TryFromScreen(place, out var point) && rect.Area.Contains(point);
    }

    public virtual void OnPointerClick(PointerEvent e) => ClickIfHeard();

    public virtual void OnSubmit() => ClickIfHeard();

    void ClickIfHeard()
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
